// Bakes the land once and reads it the way the game does.
#include <unistd.h>

#include "art/jobs.h"
#include "art/place/area.h"
#include "art/place/ground.h"
#include "engine/base/digest.h"
#include "engine/canvas/image.h"
#include "engine/files/files.h"
#include "game/places/meadow_solids.h"
#include "game/view/navigation.h"

namespace {

namespace fs = std::filesystem;
using engine::Json;

class Land : public testing::Test {
protected:
    static void SetUpTestSuite() {
        folder_ = fs::temp_directory_path() / ("land-" + std::to_string(getpid()));
        art::Bakery files;
        art::add_club_jobs(files);  // ways end at its door
        art::add_place_jobs(files);
        const auto outcome = files.bake(
            {.from = {"data"}, .to = folder_ / "baked", .code = {{"place", "test"}, {"club", "test"}}, .threads = 4});
        problems_ = outcome.problems;
        package_ = std::make_unique<engine::FolderPackage>(std::vector<fs::path>{folder_ / "baked", "data"});
    }
    static void TearDownTestSuite() { fs::remove_all(folder_); }
    void SetUp() override { ASSERT_THAT(problems_, testing::IsEmpty()); }

    static Json json(const std::string& path) {
        auto document = package_->read_json(path);
        EXPECT_TRUE(document) << path;
        return document ? *document : Json();
    }
    static std::string digest(const std::string& path) { return engine::sha256_hex(*package_->read(path)); }
    static engine::Image picture(const std::string& path) {
        auto image = engine::decode_image(*package_->read(path));
        EXPECT_TRUE(image) << path;
        return image ? *image : engine::Image();
    }

    static inline fs::path folder_;
    static inline std::vector<std::string> problems_;
    static inline std::unique_ptr<engine::FolderPackage> package_;
};

TEST_F(Land, AtlasPagesAreWhatTheManifestPins) {
    const Json atlas = json("ports/compact-scenery-base-v1/world-atlas-v1.json");
    EXPECT_EQ(atlas.at("viewSha256"), digest(atlas.at("view")));
    for (const auto& [page, pin] :
         {std::pair{"texture", "decodedRgbaSha256"}, std::pair{"depthTexture", "depthDecodedRgbaSha256"}}) {
        const engine::Image image = picture(atlas.at(page));
        EXPECT_EQ(atlas.at("size"), Json({image.width, image.height})) << page;
        EXPECT_EQ(atlas.at(pin), engine::sha256_hex(image.pixels)) << page;
    }
    for (const auto& frame : atlas.at("frames").items()) {
        const std::vector<int> rect = frame.value().at("rect");
        EXPECT_LE(rect[0] + rect[2], atlas.at("size").at(0)) << frame.key();
        EXPECT_LE(rect[1] + rect[3], atlas.at("size").at(1)) << frame.key();
    }
}

TEST_F(Land, MapNamesOnlyWhatTheAtlasShows) {
    const Json atlas = json("ports/compact-scenery-base-v1/world-atlas-v1.json"),
               trees = json("ports/sakura-environment-v1/tree-atlas-v1.json");
    const Json map = json("ports/pixel-landscape-v1/starting-map-v3.json");
    EXPECT_EQ(map.at("viewSha256"), atlas.at("viewSha256"));
    ASSERT_EQ(map.at("ground").size(), 384);
    for (const std::string tile : map.at("ground")) {
        EXPECT_THAT(atlas.at("ground"), testing::Contains(tile));
        EXPECT_TRUE(atlas.at("frames").contains(tile + "/0")) << tile;
    }
    for (const auto& entry : map.at("decorations").items()) {
        const std::string asset = entry.value().at("asset"), turn = std::to_string(entry.value().at("turn").get<int>());
        EXPECT_THAT(atlas.at("decoration"), testing::Contains(asset));
        EXPECT_TRUE(atlas.at("frames").contains(asset + "/" + turn) || trees.at("frames").contains(asset + "/0"))
            << entry.key();
    }
}

TEST_F(Land, MeadowIsPinned) {
    const std::string folder = "ports/pixel-landscape-v1/heightfield-start-v1/";
    const Json manifest = json(folder + "manifest-v1.json");
    EXPECT_EQ(manifest.at("viewSha256"),
              digest(manifest.at("view").get<std::string>().substr(7)));  // without "client/"
    for (const Json& chunk : manifest.at("chunks"))
        EXPECT_EQ(chunk.at("sha256"), digest(folder + chunk.at("file").get<std::string>()));
}

TEST_F(Land, EveryTreeThrowsAShadow) {
    const Json manifest = json("ports/baked-tree-shadows-v1/manifest-v1.json");
    ASSERT_EQ(manifest.at("frames").size(), 16);
    for (const Json& row : manifest.at("frames")) {
        const engine::Image mask = picture("ports/baked-tree-shadows-v1/" + row.at("image").get<std::string>());
        int dark = 0, cut_off = 0;
        for (int y = 0; y < mask.height; y++)
            for (int x = 0; x < mask.width; x++) {
                dark += mask.at(x, y)[0] > 0;
                const bool edge = x == 0 || y == 0 || x == mask.width - 1 || y == mask.height - 1;
                cut_off += edge && mask.at(x, y)[0];
            }
        EXPECT_EQ(cut_off, 0) << row.dump();
        EXPECT_GT(dark, mask.width * mask.height / 20) << row.dump();
    }
}

// The nearest hull to a point on the map, when a body there would touch it.
const game::Hull* in_the_way(const game::MeadowSolids& floors, double x, double z) {
    constexpr double body = 0.35;
    const engine::Vec3 feet{x + art::place::server_x, 0, z + art::place::server_z};
    std::vector<const game::Hull*> near;
    floors.hulls().find(feet, feet, body, near);
    for (const game::Hull* hull : near) {
        const engine::Vec2 p = hull->local(feet);
        if (std::hypot(std::max(0.0, std::fabs(p.x) - hull->half_width),
                       std::max(0.0, std::fabs(p.y) - hull->half_length)) < body)
            return hull;
    }
    return nullptr;
}

TEST_F(Land, NothingStandsBetweenTheSquareAndTheDoor) {
    const auto camera = game::HorizonCamera::load(*package_);
    EXPECT_TRUE(camera) << (camera ? "" : camera.error());
    const auto floors = game::MeadowSolids::load(*package_);
    ASSERT_TRUE(floors) << floors.error();
    for (double z = art::place::map_depth - 0.5; z > art::place::wall_z + 1; z -= 0.25) {
        const double x = z >= 0 ? art::place::path_middle(z) : art::place::axis_x;
        const game::Hull* hull = in_the_way(*floors, x, z);
        EXPECT_FALSE(hull) << hull->id << " at " << x << ", " << z;
    }
}

TEST_F(Land, WhatCanBeJumpedOntoCanBeStoodOn) {
    const auto floors = game::MeadowSolids::load(*package_);
    ASSERT_TRUE(floors) << floors.error();
    constexpr double highest_jump = 1;
    for (const game::Hull& hull : floors->hulls().hulls())
        EXPECT_TRUE(hull.support || hull.top > highest_jump) << hull.id << " throws aside whoever lands on it";
}

TEST_F(Land, EnemiesHaveRoom) {
    const auto floors = game::MeadowSolids::load(*package_);
    ASSERT_TRUE(floors) << floors.error();
    const Json fights = json("local-world/fights.json");
    struct Home {
        std::string whose;
        Json place;
        double room;
    };
    std::vector<Home> homes;
    for (const Json& clearing : fights["king"]["clearings"]) homes.push_back({"the King's clearing", clearing, 7.5});
    for (const auto& kind : fights["slimes"].items())
        if (kind.value().contains("places"))
            for (const Json& place : kind.value()["places"]) homes.push_back({kind.key(), place, 1});
    for (const Home& home : homes)
        for (const game::Hull& hull : floors->hulls().hulls()) {
            const double x = home.place[0], z = home.place[1];
            const engine::Vec2 p = hull.local({x + art::place::server_x, 0, z + art::place::server_z});
            EXPECT_GT(std::hypot(std::max(0.0, std::fabs(p.x) - hull.half_width),
                                 std::max(0.0, std::fabs(p.y) - hull.half_length)),
                      home.room)
                << hull.id << " stands in " << home.whose << " at " << x << ", " << z;
        }
}

TEST_F(Land, CompanionsWalkWhereNothingStands) {
    const auto floors = game::MeadowSolids::load(*package_);
    ASSERT_TRUE(floors) << floors.error();
    const auto companions = package_->read_json("local-world/companions.json");
    ASSERT_TRUE(companions) << companions.error();
    for (const Json& who : (*companions)["companions"]) {
        const Json& stroll = who["stroll"];
        for (std::size_t i = 0; i < stroll.size(); ++i) {
            const Json &from = stroll[i]["at"], &to = stroll[(i + 1) % stroll.size()]["at"];
            for (double part = 0; part < 1; part += 0.02) {
                const double x = engine::lerp(from[0], to[0], part) - art::place::server_x,
                             z = engine::lerp(from[1], to[1], part) - art::place::server_z;
                const game::Hull* hull = in_the_way(*floors, x, z);
                EXPECT_FALSE(hull) << who["name"] << " walks into " << hull->id << " at " << x << ", " << z;
            }
        }
    }
}

}  // namespace
