/*
 * Checks when the bakery runs a job again and when it leaves the earlier result alone. Each test
 * has a folder of its own with data and out in it, and bake() sets up the same two jobs there with
 * a new Bakery. The jobs note their names in ran_, so a test changes a file or the code, bakes,
 * and compares who ran.
 */
#include "art/core/bakery.h"

#include <gmock/gmock.h>

#include <fstream>

namespace art {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;

// Two jobs: "soup" packs what data/carrot says, "menu" pins the soup.
class BakeryTest : public testing::Test {
protected:
    BakeryTest() {
        fs::create_directories(root_ / "data");
        write("data/carrot", "orange");
    }
    ~BakeryTest() override { fs::remove_all(root_); }

    // The stream is a temporary and closes at the end of the statement, so the text is in the file
    // before the next bake.
    void write(const std::string& path, const std::string& text) { std::ofstream(root_ / path) << text; }
    // A file that is missing reads as an empty string.
    std::string made(const std::string& path) {
        std::ifstream in(root_ / "out" / path);
        return {std::istreambuf_iterator<char>(in), {}};
    }

    Bakery::Outcome bake(const std::string& code = "1") {
        // Afterwards ran_ tells of the latest bake alone.
        ran_.clear();
        Bakery bakery;
        bakery.add({"kitchen/soup", {}, [this](Tray& tray) {
                        // Noted before the carrot is read, so a soup that fails still counts as
                        // having run.
                        ran_.push_back("soup");
                        tray.write("soup", "hot " + tray.read("carrot").substr(0, 3));
                    }});
        // The pattern makes the menu wait for the soup. That fixes the order in ran_ and keeps the
        // two from writing to it at once, in spite of three threads.
        bakery.add({"kitchen/menu", {"kitchen/so*"}, [this](Tray& tray) {
                        ran_.push_back("menu");
                        tray.write_json("menu", tray.pin("soup"));
                    }});
        return bakery.bake({.from = {root_ / "data"}, .to = root_ / "out", .code = {{"kitchen", code}}, .threads = 3});
    }

    fs::path root_ = fs::path(testing::TempDir()) / testing::UnitTest::GetInstance()->current_test_info()->name();
    std::vector<std::string> ran_;
};

TEST_F(BakeryTest, BakesAgainOnlyWhatChanged) {
    bake();
    EXPECT_THAT(ran_, ElementsAre("soup", "menu"));
    const std::string menu = made("menu");

    bake();
    EXPECT_THAT(ran_, ElementsAre()) << "nothing changed";

    // Only the first three letters reach the soup: "orange" and "orange and long" both give "hot
    // ora", while "purple" gives "hot pur".
    write("data/carrot", "orange and long");
    bake();
    EXPECT_THAT(ran_, ElementsAre("soup")) << "the soup came out the same, so the menu still holds";

    write("data/carrot", "purple");
    bake();
    EXPECT_THAT(ran_, ElementsAre("soup", "menu"));
    EXPECT_NE(made("menu"), menu) << "the pin follows the file";

    // The soup is made anew as "hot pur", just what the menu had pinned, so the menu need not run.
    write("out/soup", "cold");
    bake();
    EXPECT_THAT(ran_, ElementsAre("soup")) << "somebody touched what was made";

    // The carrot is as before, but the code's version counts for both jobs.
    bake("2");
    EXPECT_THAT(ran_, ElementsAre("soup", "menu")) << "other code";
}

TEST_F(BakeryTest, AFailedJobStopsThoseAfterItAndIsTriedAgain) {
    // The constructor has already written the carrot.
    fs::remove(root_ / "data/carrot");
    EXPECT_THAT(bake().problems, ElementsAre(testing::HasSubstr("there is no carrot")));
    EXPECT_THAT(ran_, ElementsAre("soup"));
    write("data/carrot", "back");
    EXPECT_THAT(bake().problems, ElementsAre());
    EXPECT_THAT(ran_, ElementsAre("soup", "menu"));
}

TEST_F(BakeryTest, RemovesWhatNobodyMakesAnyMore) {
    bake();
    // It has no jobs but the same target folder, so the soup there belongs to nobody.
    Bakery empty;
    (void)empty.bake({.from = {root_ / "data"}, .to = root_ / "out", .code = {}, .threads = 1});
    EXPECT_FALSE(fs::exists(root_ / "out/soup"));
}

}  // namespace
}  // namespace art
