// What the game expects of the pages of enemies and of the documents that lead to them.
#include "art/mobs/mobs.h"

#include <unistd.h>

#include <fstream>

#include "engine/base/digest.h"
#include "engine/canvas/image.h"
#include "engine/files/files.h"

namespace {

namespace fs = std::filesystem;
using engine::Json;

TEST(MobPictures, PageShowsEveryClipInAllFacings) {
    const fs::path folder = fs::temp_directory_path() / ("mobs-" + std::to_string(getpid()));
    art::Bakery files;
    files.add(
        {"mobs/test", {}, [](art::Tray& tray) { art::mobs::write_pages(tray, "mobs", {&art::mobs::mob("horn")}); }});
    const auto outcome = files.bake({.from = {"data"}, .to = folder, .code = {{"mobs", "test"}}, .threads = 1});
    ASSERT_THAT(outcome.problems, testing::IsEmpty());
    const engine::FolderPackage package({folder, "data"});
    const Json page = *package.read_json("mobs.json");
    const engine::Image colours = *engine::decode_image(*package.read(page.at("texture").get<std::string>()));
    EXPECT_EQ(page.at("viewSha256"), engine::sha256_hex(*package.read("ports/pixel-landscape-v1/view-v1.json")));
    EXPECT_EQ(page.at("decodedRgbaSha256"), engine::sha256_hex(colours.pixels));
    for (const std::string facing :
         {"front", "front_right", "right", "back_right", "back", "back_left", "left", "front_left"})
        for (const std::string clip : {"hop", "hit", "death", "wind_up", "strike", "rest"}) {
            const Json& frames = page.at("clips").at("horn/" + facing + "/" + clip).at("frames");
            EXPECT_EQ(frames.at(0).at("sampleSeconds"), 0) << facing << clip;
            for (const Json& frame : frames) {
                const std::vector<int> rect = frame.at("rect"), pivot = frame.at("pivot");
                EXPECT_TRUE(rect[0] + rect[2] <= colours.width && rect[1] + rect[3] <= colours.height) << frame;
                EXPECT_TRUE(pivot[0] * 2 == rect[2] && pivot[1] < rect[3]) << frame;  // its name stands over its middle
            }
        }
    fs::remove_all(folder);
}

TEST(MobPictures, EveryoneWithHealthHasPictures) {
    const engine::FolderPackage package({"data"});
    const Json mobs = *package.read_json("world-mobs-dor119-v1.json");
    for (const auto& mob : mobs.at("profiles").items()) EXPECT_NO_THROW(art::mobs::mob(mob.key())) << mob.key();
}

}  // namespace
