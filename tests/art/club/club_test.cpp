// Bakes the club once and looks for what a guest would stumble over.
#include <unistd.h>

#include "art/jobs.h"
#include "engine/canvas/image.h"
#include "engine/files/files.h"

namespace {

namespace fs = std::filesystem;
using engine::Json;

class ClubArt : public testing::Test {
protected:
    static void SetUpTestSuite() {
        // The process id keeps test processes that run at the same time out of each other's
        // folders.
        folder_ = fs::temp_directory_path() / ("club-" + std::to_string(getpid()));
        art::Bakery files;
        art::add_club_jobs(files);
        // "data" is a relative path, so the tests have to be started from the folder that holds
        // it.
        const auto outcome =
            files.bake({.from = {"data"}, .to = folder_ / "baked", .code = {{"club", "test"}}, .threads = 4});
        EXPECT_THAT(outcome.problems, testing::IsEmpty());
        package_ = std::make_unique<engine::FolderPackage>(std::vector<fs::path>{folder_ / "baked", "data"});
    }
    static void TearDownTestSuite() { fs::remove_all(folder_); }

    // Takes a name below the club's folder, while picture() wants the whole path. ASSERT cannot be
    // used in a function that returns a value, hence EXPECT and an empty document.
    static Json json(const std::string& name) {
        auto document = package_->read_json("ports/pixel-club-v1/" + name);
        EXPECT_TRUE(document) << name;
        return document ? *document : Json();
    }
    static engine::Image picture(const std::string& file) {
        const auto bytes = package_->read(file);
        // A file that cannot be read becomes an Error of the same type as a failed decoding, so
        // one check covers both.
        const auto image = bytes ? engine::decode_image(*bytes) : engine::Result<engine::Image>(engine::Error{file});
        EXPECT_TRUE(image) << file;
        return image ? *image : engine::Image(1, 1);
    }

    // Something is drawn there, and all of it lies on the page.
    static void expect_drawn(const engine::Image& page, const Json& rect) {
        // A rect is stored as x, y, width, height.
        const int x = rect.at(0), y = rect.at(1), width = rect.at(2), height = rect.at(3);
        // Must come before the loops, which would otherwise read outside the page. ASSERT leaves
        // only this function, and the calling test goes on. Touching the edge is allowed: x = 60
        // and width = 4 fit a page 64 wide.
        ASSERT_TRUE(x >= 0 && y >= 0 && x + width <= page.width && y + height <= page.height) << rect;
        int solid = 0;
        for (int j = y; j < y + height; ++j)
            for (int i = x; i < x + width; ++i) solid += page.at(i, j)[3] > 0;
        // A single pixel that is not fully transparent is enough.
        EXPECT_GT(solid, 0) << rect;
    }

    static inline fs::path folder_;
    static inline std::unique_ptr<engine::FolderPackage> package_;
};

TEST_F(ClubArt, EverythingIsDrawnFromAllEightSides) {
    const Json props = json("bakes-v3/manifest-v3.json").at("props"), crowd = json("bakes-v1/crowd-manifest-v1.json");
    for (int side = 0; side < 8; ++side) {
        SCOPED_TRACE(side);
        const std::string end = std::to_string(side) + ".png";
        const engine::Image things = picture("ports/pixel-club-v1/bakes-v3/props-" + end),
                            figures = picture("ports/pixel-club-v1/bakes-v1/crowd-" + end);
        // The key joins the side and a 0, such as "3:0" for side 3.
        for (const auto& [id, prop] : props.items())
            if (id != "disco") expect_drawn(things, prop.at("stateFrames").at(std::to_string(side) + ":0").at("rect"));
        ASSERT_EQ(crowd.at("frames").size(), 75);
        // The frames' rects do not depend on the side, so each of them must be filled on all eight
        // sheets.
        for (const Json& frame : crowd.at("frames")) expect_drawn(figures, frame.at("rect"));
    }
}

TEST_F(ClubArt, NobodyDancesInAnotherOrInTheWayIn) {
    constexpr double apart = 1.2, door_x = -646.75, dance_floor_ends = -389;  // metres
    const Json slots = json("bakes-v1/crowd-manifest-v1.json").at("slots");
    ASSERT_EQ(slots.size(), 24);
    for (std::size_t i = 0; i < slots.size(); ++i) {
        const double x = slots[i].at("x"), z = slots[i].at("z");
        // From z = -389 upwards a strip 1.5 to either side of the door has to stay empty, that is
        // x from -648.25 to -645.25. Below that z any x will do.
        EXPECT_TRUE(z < dance_floor_ends || std::abs(x - door_x) > 1.5) << slots[i];
        // Looks at each pair once, 276 for 24 slots. Offsets of 0.9 and 0.8 are about 1.204 apart
        // and pass; 0.9 and 0.7 give 1.14 and fail.
        for (std::size_t k = 0; k < i; ++k)
            EXPECT_GT(std::hypot(x - slots[k].at("x").get<double>(), z - slots[k].at("z").get<double>()), apart)
                << slots[i] << slots[k];
    }
}

TEST_F(ClubArt, TheChartCanSpellAllThatIsWrittenOnIt) {
    const Json art = json("chart-art-v2/manifest-v1.json");
    const engine::Image stamps = picture(art.at("stamps"));
    // Digits, the signs of a clock and a price, then the words UTC, LIVE, STALE, LOADING and
    // UNAVAILABLE run together. Letters that occur twice are simply checked twice.
    for (const char letter : std::string("0123456789.:UTCLIVESTALELOADINGUNAVAILABLE"))
        expect_drawn(stamps, art.at("glyphs").at(std::string(1, letter)));
    for (const char* kind : {"green", "red"})
        for (const char* piece : {"wick", "body", "volume"}) expect_drawn(stamps, art.at("candles").at(kind).at(piece));
}

}  // namespace
