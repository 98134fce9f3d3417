// Bakes the sluice once and walks through it by the rules of its policy.
#include <unistd.h>

#include "art/jobs.h"
#include "engine/files/files.h"

namespace {

namespace fs = std::filesystem;
using engine::Json;

class Sluice : public testing::Test {
protected:
    static void SetUpTestSuite() {
        folder_ = fs::temp_directory_path() / ("sluice-" + std::to_string(getpid()));
        art::Bakery files;
        art::add_sluice_jobs(files);
        const auto outcome =
            files.bake({.from = {"data"}, .to = folder_ / "baked", .code = {{"sluice", "test"}}, .threads = 4});
        EXPECT_THAT(outcome.problems, testing::IsEmpty());
        package_ = std::make_unique<engine::FolderPackage>(std::vector<fs::path>{folder_ / "baked", "data"});
    }
    static void TearDownTestSuite() { fs::remove_all(folder_); }

    static Json json(const std::string& name) {
        auto document = package_->read_json("ports/slime-dungeon-v1/" + name);
        EXPECT_TRUE(document) << name;
        return document ? *document : Json();
    }

    static inline fs::path folder_;
    static inline std::unique_ptr<engine::FolderPackage> package_;
};

TEST_F(Sluice, FloorAndFurnitureAreInTheAtlas) {
    const Json atlas = json("scenery-v1.json"), ground = json("ground-v1.json"), policy = json("policy-v2.json");
    ASSERT_EQ(ground.at("tiles").size(), 28 * 104);
    for (const std::size_t tile : ground.at("tiles")) ASSERT_LT(tile, atlas.at("ground").size());
    ASSERT_GT(policy.at("props").size(), 50);
    for (const Json& prop : policy.at("props"))
        for (int turn = 0; turn < 4; turn++)
            EXPECT_TRUE(atlas.at("frames").contains(fmt::format("{}/{}", prop.at("asset").get<std::string>(), turn)))
                << prop;
}

// Slimes wait halfway to each gate and come out from under it, up to 7.8 m to both sides; all of the way down the
// middle is for people.
TEST_F(Sluice, NothingStandsWherePeopleWalkAndFight) {
    const Json policy = json("policy-v2.json");
    struct Place {
        std::string what;
        double z, half_width, half_depth;
    };
    const double spawn = policy.at("instances").at("spawnZ"), boss = policy.at("boss").at("z");
    std::vector<Place> kept{{"the way", (spawn + boss) / 2, 2.2, (spawn - boss) / 2 + 4}, {"the Foreman", boss, 8, 8}};
    double begin = spawn;
    for (const Json& pack : policy.at("packs")) {
        const double gate = pack.at("gateZ");
        kept.push_back({"who waits", (begin + gate) / 2, 8.2, 2});
        kept.push_back({"who comes from the gate", gate + 3, 8.2, 1});
        begin = gate;
    }
    for (const Json& prop : policy.at("props"))
        for (const Place& place : kept)
            EXPECT_FALSE(std::abs(prop.at("x").get<double>()) < place.half_width + prop.at("halfWidth").get<double>() &&
                         std::abs(prop.at("z").get<double>() - place.z) <
                             place.half_depth + prop.at("halfLength").get<double>())
                << prop.at("id") << " stands in the way of " << place.what;
}

}  // namespace
