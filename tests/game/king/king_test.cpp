#include "game/king/king_policy.h"
#include "game/king/king_pose.h"
#include "tests/support/feature_test.h"

namespace game {
namespace {

using engine::Vec2;

struct KingStateTest : FeatureTest {
    void say(const std::string& state, const std::string& whose = "") {
        tell("world_king_slime_v1", {{{"actorId", whose.empty() ? connection->actor_id() : whose}, {"state", state}}});
    }
    bool read() { return news.read(connection->tables(), connection->actor_id()); }

    KingNews news;
};

TEST_F(KingStateTest, KeepsTheOwnRowAndWhatMakesSense) {
    enter();
    EXPECT_FALSE(read());
    say(R"({"role":"tank","cooldownUntil":1500,"party":[{"actorId":"a","name":"Ada","role":"dps","health":7.5},3],
            "boss":{"x":1,"z":2,"health":900,"maxHealth":1200,"phase":"angry","life":3,"mine":true,
                    "cast":{"skill":"gel_spit","marker":{"x":4,"z":5},"origin":{"x":"far"}}}})");
    ASSERT_TRUE(read());
    EXPECT_FALSE(read()) << "nothing is new";
    const KingState state = news.state();
    EXPECT_EQ(state.role, "tank");
    EXPECT_EQ(state.cooldown_until, 1500);
    ASSERT_EQ(state.party.size(), 1u);
    EXPECT_EQ(state.party[0].health, 7);
    ASSERT_TRUE(state.boss && state.boss->cast);
    EXPECT_EQ(state.boss->place, Vec2(1, 2));
    EXPECT_EQ(state.boss->cast->marker, Vec2(4, 5));
    EXPECT_FALSE(state.boss->cast->origin);
    EXPECT_TRUE(state.role_is_fixed());

    say(R"({"role":"healer"})", "somebody else");
    EXPECT_FALSE(read()) << "the own row is gone, what it said holds";
    EXPECT_EQ(news.state().role, "tank");

    for (const char* nonsense : {"", "[1]", "{\"boss\":[]}", R"({"boss":{"x":1}})", R"({"party":{"a":1},"boss":3})"}) {
        say(nonsense);
        EXPECT_TRUE(read()) << nonsense;
        EXPECT_FALSE(news.state().boss) << nonsense;
        EXPECT_TRUE(news.state().party.empty()) << nonsense;
    }
}

struct KingPolicyTest : testing::Test {
    const KingPolicy policy = *KingPolicy::load(engine::FolderPackage({"data"}));
};

TEST_F(KingPolicyTest, AWarningLiesWhereTheCastWillLand) {
    const KingCast spit{.skill = "gel_spit", .origin = Vec2(1, 2), .marker = Vec2(5, 6)};
    EXPECT_EQ(policy.warning(spit, 0)->origin.x, 5);
    EXPECT_FALSE(policy.warning({.skill = "gel_spit", .origin = Vec2(1, 2)}, 0));
    EXPECT_FALSE(policy.warning({.skill = "waves", .origin = Vec2(1, 2)}, 0));

    const auto crush = policy.warning(
        {.skill = "crown_crush", .origin = Vec2(1, 2), .direction = {0, 3}, .started_at = 1000, .active_at = 2000},
        1250);
    ASSERT_TRUE(crush);
    EXPECT_EQ(crush->origin.x, 1);
    EXPECT_EQ(crush->direction, Vec2(0, 1));
    EXPECT_NEAR(crush->angle, engine::pi / 2, 1e-9);
    EXPECT_EQ(crush->ripe, 0.25);
    EXPECT_FALSE(crush->color);
    EXPECT_TRUE(policy.warning({.skill = "royal_feast", .origin = Vec2()}, 0)->color) << "there one goes in";
}

TEST_F(KingPolicyTest, TheBannerSaysWhatToDo) {
    KingState::Boss boss{.phase = "angry", .vulnerable_until = 1000};
    EXPECT_EQ(policy.advice(boss, 999), "Attack the opening!");
    EXPECT_EQ(policy.advice(boss, 1000), "Keep moving · protect your party");
    boss.cast = KingCast{.skill = "crown_crush"};
    EXPECT_EQ(policy.advice(boss, 999), policy.abilities.at("crown_crush").label);
    boss.cast = KingCast{.skill = "waves"};
    boss.phase = "dead";
    EXPECT_EQ(policy.advice(boss, 999), "Defeated · moving to another clearing");
}

struct KingPoseTest : FeatureTest {
    void say(Json changes) {
        for (const auto& [column, value] : changes.items()) row[column] = value;
        row["updatedAt"] = row["updatedAt"].get<int>() + 50;
        tell("world_mobs", {row});
        const MobRow next(*connection->tables()["world_mobs"].begin());
        if (mob)
            mob->take(next);
        else
            mob.emplace(next, 0);
    }
    std::string_view after(double seconds) {
        for (double left = seconds; left > 0; left -= 0.01) {
            now += 10;
            mob->update(0.01, now, {});
            pose.update(0.01, now, boss, *mob);
        }
        return pose.clip();
    }

    Json row = {{"mobId", "meadow:king"}, {"health", 4000}, {"maxHealth", 4000}, {"life", 1}, {"updatedAt", 50}};
    std::optional<Mob> mob;
    KingState::Boss boss;
    KingPose pose;
    std::int64_t now = 60'000;
};

TEST_F(KingPoseTest, ShowsWhatHeIsUpTo) {
    enter();
    say({});
    EXPECT_EQ(after(0.1), "idle");
    boss.phase = "awake";
    EXPECT_EQ(after(0.1), "notice");
    EXPECT_EQ(after(1.1), "idle_1");

    boss.cast = KingCast{.skill = "gel_spit", .marker = Vec2(1, 1)};
    EXPECT_EQ(after(1), "wind_up_spit");
    say({{"health", 3900}, {"hitAt", now}});
    EXPECT_EQ(after(0.1), "wind_up_spit") << "a wound doesn't hide the warning";
    boss.cast->marker = Vec2(2, 2);
    after(0.1);
    EXPECT_LT(pose.seconds(), 0.2) << "another one";

    boss.cast = KingCast{.skill = "crown_crush"};
    after(0.1);
    boss.cast.reset();
    boss.vulnerable_until = static_cast<double>(now) + 2000;
    EXPECT_EQ(after(0.1), "crush");
    EXPECT_EQ(after(0.5), "rest");
    say({{"health", 3800}, {"hitAt", now}});
    EXPECT_EQ(after(0.1), "rest") << "the opening stays in sight";
    boss.phase = "angry";
    EXPECT_EQ(after(1.5), "roar");
    EXPECT_EQ(after(0.6), "idle_2");
    say({{"hopAt", now}});
    EXPECT_EQ(after(0.5), "chase");

    say({{"health", 0}});
    EXPECT_EQ(after(0.1), "") << "he falls like everybody";
    boss.phase = "idle";
    say({{"health", 4000}, {"life", 2}, {"hopAt", 0}});
    EXPECT_EQ(after(0.1), "");
    EXPECT_EQ(after(1), "idle");
}

}  // namespace
}  // namespace game
