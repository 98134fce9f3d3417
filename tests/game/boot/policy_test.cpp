#include <gtest/gtest.h>

#include <sstream>

#include "engine/base/digest.h"
#include "game/boot/build.h"
#include "game/boot/startup_policy.h"

namespace game {
namespace {

TEST(StartupPolicyTest, FollowsOnlyThePinnedRoute) {
    using Fault = StartupPolicy::RouteFault;
    const std::string table = R"({"start":"scenes/meadow"})";
    std::string capitals = engine::sha256_hex(table);
    for (char& digit : capitals) digit = char(std::toupper(digit));
    struct Case {
        std::string routes, pin, key, scene;
        Fault fault;
    };
    const Case cases[] = {
        {table, engine::sha256_hex(table), "start", "scenes/meadow", Fault::none},
        {table + " ", engine::sha256_hex(table), "start", "scenes/meadow", Fault::manifest},
        {table, capitals, "start", "scenes/meadow", Fault::manifest},
        {"", engine::sha256_hex(table), "start", "scenes/meadow", Fault::manifest},
        {table, engine::sha256_hex(table), "end", "scenes/meadow", Fault::route},
        {table, engine::sha256_hex(table), "start", "scenes/Meadow", Fault::route},
        {"[]", engine::sha256_hex("[]"), "start", "scenes/meadow", Fault::route},
    };
    const auto bytes = [](std::string_view text) { return engine::Bytes(text.begin(), text.end()); };
    for (const Case& the : cases) {
        engine::MemoryPackage package;
        if (!the.routes.empty()) package.files["routes.json"] = bytes(the.routes);
        package.files["entry.json"] = bytes(R"({"routes":{"path":"routes.json","sha256":")" + the.pin +
                                            R"("},"defaultSceneKey":")" + the.key + "\"}");
        const StartupPolicy policy{.entry_policy = "entry.json", .game_scene = the.scene};
        EXPECT_EQ(policy.check_route(package), the.fault) << the.routes << " " << the.key << " " << the.scene;
    }
    EXPECT_EQ(StartupPolicy{.entry_policy = "none.json"}.check_route(engine::MemoryPackage()), Fault::manifest);
}

TEST(BuildTest, EachHasAWayIntoTheWorldAndAnUnknownNameTellsThemAll) {
    const engine::FolderPackage package({BAKED_DATA, "data"});
    const auto unknown = Build::choose(package, "nothing");
    ASSERT_FALSE(unknown);
    const std::string start = "no build has the name nothing; there are ";
    ASSERT_TRUE(unknown.error().starts_with(start)) << unknown.error();
    std::istringstream names(unknown.error().substr(start.size()));
    int count = 0;
    for (std::string name; names >> name; ++count) {
        const auto build = Build::choose(package, name);
        ASSERT_TRUE(build) << build.error();
        for (const Build& opening : {*build, build->behind_welcome()}) {
            const auto policy = StartupPolicy::load(package, opening.policy);
            ASSERT_TRUE(policy) << policy.error();
            EXPECT_EQ(policy->check_route(package), StartupPolicy::RouteFault::none) << name;
            EXPECT_TRUE(package.has(opening.art + "breakfast-v1.png.bin")) << name;
        }
    }
    EXPECT_GT(count, 50);
    EXPECT_EQ(Build::choose(package, "weapon-afterimage-v10")->afterimages, 10);
    EXPECT_EQ(Build::choose(package, "weapon-afterimage-v11")->afterimages, 0) << "as today";
    for (const char* name : {"responsive-facing-v1", "deploy-all-v1.1", "deploy-all-v1.3"})
        EXPECT_TRUE(Build::choose(package, name)->looks_first) << name;
    EXPECT_FALSE(Build::choose(package, "pixel-club-v1")->looks_first);
}

}  // namespace
}  // namespace game
