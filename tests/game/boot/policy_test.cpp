#include <gtest/gtest.h>

#include "engine/base/digest.h"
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

}  // namespace
}  // namespace game
