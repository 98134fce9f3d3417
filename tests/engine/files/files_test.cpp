/*
 * Checks reading from layered folders, writing to a player's folder, and packs that hold many
 * files in one run of bytes. Packs are made from a FolderPackage by pack_files, opened by
 * PackedPackage and extended with add. A pack can also name files that lie in another pack:
 * reading such a file orders that pack, take_orders hands the order out, and a task waiting in
 * arrival goes on once the pack was added.
 */
#include "engine/files/files.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/base/clock.h"
#include "engine/files/pack.h"

namespace engine {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre, testing::IsEmpty;

struct FilesTest : testing::Test {
    // Named after the running test, so no two tests of this fixture share a folder.
    fs::path folder = fs::path(testing::TempDir()) / testing::UnitTest::GetInstance()->current_test_info()->name();
    // Cleared at the start as well, since a run that broke off leaves its files behind.
    FilesTest() { fs::remove_all(folder), fs::create_directories(folder); }
    ~FilesTest() override { fs::remove_all(folder); }
    void put(std::string_view name, std::string_view text) {
        fs::create_directories((folder / name).parent_path());
        // The stream is a temporary, so it is closed and the text written out when the statement
        // ends.
        std::ofstream(folder / name) << text;
    }
};

TEST_F(FilesTest, PackageLayersFoldersAndStaysInside) {
    put("hand/a.json", R"({"from":"hand"})");
    put("baked/a.json", "{}");
    put("baked/b.json", "{broken");
    put("secret", "x");
    // The folder named first wins: a.json is found in hand although baked has one too.
    FolderPackage package({folder / "hand", folder / "baked"});
    EXPECT_EQ(text_or(*package.read_json("a.json"), "from"), "hand");
    EXPECT_EQ(package.read_json("b.json").error(), "b.json: not valid JSON");
    // The first path leads to a file that does exist, but outside both layers. It gets the same
    // answer as an absent file, and so do an empty path, an absolute one and the folder itself.
    for (std::string path : {"../secret", "c.json", "", "/etc/hostname", "."}) {
        EXPECT_FALSE(package.has(path)) << path;
        EXPECT_EQ(package.read(path).error(), path + ": no such file");
    }
}

TEST_F(FilesTest, WritesReplaceWholeFilesOrChangeNothing) {
    // The folder player doesn't exist yet; the first write has to create it along with drafts.
    FolderUserFiles files(folder / "player");
    ASSERT_TRUE(files.write("drafts/one.json", as_bytes("first")));
    ASSERT_TRUE(files.write("drafts/one.json", as_bytes("second")));
    EXPECT_EQ(text_view(*files.read("drafts/one.json")), "second");
    EXPECT_EQ(files.list("drafts"), std::vector<std::string>{"one.json"});

    fs::create_directories(folder / "player/drafts/blocked/full");  // renaming over it fails
    EXPECT_EQ(files.write("drafts/blocked", as_bytes("x")).error(), "drafts/blocked: can't be replaced");
    // The list leaves out the folder blocked, so one.json alone shows both that files are listed
    // and that the failed write has cleaned up.
    EXPECT_EQ(files.list("drafts"), std::vector<std::string>{"one.json"}) << "nothing half-written stays";
    // A folder in the place where the write would put its unfinished file, so it fails before
    // anything is written.
    fs::create_directories(folder / "player/begun.new");
    EXPECT_EQ(files.write("begun", as_bytes("x")).error(), "begun: can't be begun");
    EXPECT_EQ(files.write("drafts/one.json/x", as_bytes("x")).error(), "drafts/one.json/x: has no folder");
    EXPECT_FALSE(files.write("../escaped", as_bytes("x")));
    EXPECT_TRUE(files.remove("drafts/one.json"));
    // Removing a file that is already gone counts as success.
    EXPECT_TRUE(files.remove("drafts/one.json"));
}

TEST_F(FilesTest, PacksHoldWhatTheFoldersShow) {
    put("hand/a.txt", "hand");
    put("baked/a.txt", "baked");
    put("baked/same.txt", "baked");
    put("baked/deep/b.txt", "");
    // Here baked comes first, so a.txt must read "baked" in the packs.
    const std::vector<fs::path> folders = {folder / "baked", folder / "hand"};
    EXPECT_EQ(*list_files(folders), (std::vector<std::string>{"a.txt", "deep/b.txt", "same.txt"}));
    const FolderPackage shipped(folders);
    const Bytes first = *pack_files(shipped, {"a.txt", "deep/b.txt"}), rest = *pack_files(shipped, {"same.txt"});

    const auto package = *PackedPackage::open(first);
    EXPECT_EQ(text_view(*package->read("a.txt")), "baked");
    EXPECT_TRUE(package->read("deep/b.txt")->empty());
    EXPECT_EQ(package->read("same.txt").error(), "same.txt: no such file");

    // Every shortened pack, down to an empty one, must be refused as a whole and leave the package
    // as it was.
    for (std::size_t cut = 0; cut < rest.size(); ++cut)
        EXPECT_FALSE(package->add(Bytes(rest.begin(), rest.begin() + static_cast<std::ptrdiff_t>(cut)))) << cut;
    EXPECT_FALSE(package->has("same.txt"));
    ASSERT_TRUE(package->add(rest));
    EXPECT_EQ(text_view(*package->read("same.txt")), "baked");
    EXPECT_EQ(text_view(*package->read("a.txt")), "baked");
}

TEST_F(FilesTest, WhatAnotherPackHoldsIsOrderedByReadingIt) {
    put("hand/coat.txt", "a coat");
    put("hand/hat.txt", "a hat");
    put("hand/self.txt", "myself");
    const FolderPackage shipped({folder / "hand"});
    // The last argument names files that this pack lacks, each with the pack that holds it.
    const auto package =
        *PackedPackage::open(*pack_files(shipped, {"self.txt"}, {{"coat.txt", "coats"}, {"hat.txt", "hats"}}));
    EXPECT_FALSE(package->has("coat.txt"));
    EXPECT_THAT(package->take_orders(), IsEmpty()) << "who looks doesn't order";
    // Reading the coat twice gives one order. The shoes are in no pack and the hat isn't read, so
    // neither adds one.
    for (const char* file : {"self.txt", "coat.txt", "coat.txt", "shoes.txt"}) (void)package->read(file);
    EXPECT_THAT(package->take_orders(), ElementsAre("coats"));

    const ManualClock clock;
    Scheduler scheduler(clock);
    Tasks tasks;
    bool came = false;
    // The lambda is gone when this statement ends, while its coroutine runs on. It therefore
    // captures nothing and takes what it needs as parameters, which live in the coroutine itself.
    tasks.start([](const Package& files, Scheduler& frames, bool& done) -> Task<> {
        for (const char* file : {"self.txt", "coat.txt", "shoes.txt"}) co_await arrival(files, frames, file);
        done = true;
    }(*package, scheduler, came));
    // The task gets past self.txt, which is here, and stops at the coat until its pack is added.
    scheduler.run();
    EXPECT_FALSE(came);
    ASSERT_TRUE(package->add(*pack_files(shipped, {"coat.txt"})));
    scheduler.run();
    EXPECT_TRUE(came) << "what nobody has never comes, and isn't waited for";
    EXPECT_EQ(text_view(*package->read("coat.txt")), "a coat");
    // The pack was ordered once already, so neither waiting for the coat nor reading it after it
    // came orders it anew.
    EXPECT_THAT(package->take_orders(), IsEmpty());
}

}  // namespace
}  // namespace engine
