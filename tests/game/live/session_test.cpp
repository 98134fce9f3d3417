// The live session above a world that the test plays, over a slow network and at uneven frames.
#include <deque>
#include <set>

#include "game/live/solid_actors.h"
#include "tests/game/live/live_session.h"

namespace game {
namespace {

using engine::Vec2;
using engine::Vec3;

struct Person {
    std::string id;
    Vec3 place;
    double speed = 0;
    std::string_view clip = "idle";
    double clip_time = 0;
    std::int64_t revision = 1, at = 1;
};

constexpr Vec3 start{-20012, 0, 4};
constexpr double uneven[] = {0.016, 0.017, 0.033, 0.008, 0.016, 0.061, 0.017, 0.016};  // seconds

struct LiveSessionTest : LiveSession {
    LiveSessionTest() { enter(); }

    void tell(const Person& person) {
        engine::Bytes now = row("world_players", {{"actorId", person.id},
                                                  {"x", person.place.x},
                                                  {"y", person.place.y},
                                                  {"z", person.place.z},
                                                  {"speed", person.speed},
                                                  {"clip", person.clip},
                                                  {"clipTime", person.clip_time},
                                                  {"motionRevision", person.revision},
                                                  {"updatedAt", person.at}});
        engine::Bytes& last = told[person.id];
        say("TransactionUpdate", change("world_players", now, last));
        last = std::move(now);
        connection->update();
    }
    void correct(std::string_view reason, Vec3 place, std::int64_t at) {
        say("TransactionUpdate", change("world_correction", row("world_correction", {{"actorId", actor},
                                                                                     {"x", place.x},
                                                                                     {"y", place.y},
                                                                                     {"z", place.z},
                                                                                     {"reason", reason},
                                                                                     {"updatedAt", at}})));
        connection->update();
    }
    std::map<std::string, engine::Bytes> told{{actor, own_player(0)}};
};

TEST_F(LiveSessionTest, WalksAtOnceAndIsNotHeldBackByOldNews) {
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    ASSERT_EQ(place(), start);
    std::deque<std::pair<double, Vec3>> under_way;  // to the world and back: 150 ms each way
    double time = 0, walked = 0;
    for (int i = 0; i < 60; ++i) {
        const double dt = uneven[static_cast<std::size_t>(i) % std::size(uneven)];
        const Vec3 before = place();
        pass(dt, {0.6, 0});
        const double step = place().x - before.x;
        EXPECT_NEAR(step, live.own().speed() * dt, 1e-6) << "frame " << i;
        EXPECT_GT(step, 0) << "frame " << i;
        EXPECT_EQ(place().z, start.z);
        walked += step;
        under_way.emplace_back(time += dt, place());
        if (under_way.front().first < time - 0.3) {
            tell({.id = actor, .place = under_way.front().second, .clip = "walk", .revision = 2, .at = 10 + i});
            under_way.pop_front();
        }
    }
    EXPECT_NEAR(walked, live.own().speed() * time, 1e-6);
    EXPECT_EQ(live.own().animation(), "walk");
    const Vec3 there = place();
    pass(0.016);
    EXPECT_EQ(place(), there) << "it never slips";
    EXPECT_EQ(live.own().animation(), "idle");
}

TEST_F(LiveSessionTest, AGestureIsPlayedOnceAndEndsWithAStepOrABlow) {
    using Gesture = OwnCharacter::Gesture;
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    OwnCharacter& own = live.own();
    own.gesture(Gesture::drink);
    pass(0.016);
    EXPECT_EQ(own.animation(), "drink");
    EXPECT_EQ(own.clip(), "drink") << "others see it too";
    for (int i = 0; i < 70; ++i) pass(0.016);
    EXPECT_EQ(own.animation(), "idle");

    own.gesture(Gesture::pickup);
    pass(0.016);
    EXPECT_EQ(own.animation(), "pickup");
    pass(0.016, {1, 0});
    pass(0.016);
    EXPECT_EQ(own.animation(), "idle");

    own.gesture(Gesture::pickup);
    live.acting = [](std::string_view) { return Acting{.clip = "combat_heavy", .jolt = {}}; };
    pass(0.016);
    live.acting = nullptr;
    pass(0.016);
    EXPECT_EQ(own.animation(), "idle");
}

TEST_F(LiveSessionTest, OnlyARealCorrectionMovesIt) {
    const Vec3 far = start + Vec3{3, 0, 0}, near = start + Vec3{0.25, 0, 0};
    struct Case {
        const char* reason;
        Vec3 place;
        std::int64_t later;  // than the own row
        bool moves;
    };
    std::int64_t now = 1000, revision = 2;
    for (const Case& c : std::vector<Case>{{"timing", far, 50, false},
                                           {"pace", far, 50, false},
                                           {"state", near, 50, false},
                                           {"state", far, 50, true},
                                           {"speed", near, 50, true},
                                           {"speed", far, 0, false},
                                           {"speed", {NAN, 0, 0}, 50, false}}) {
        now += 1000;
        tell({.id = actor, .place = start, .revision = revision++, .at = now});
        ASSERT_EQ(place(), start) << "a new revision places it";
        correct(c.reason, c.place, now + c.later);
        EXPECT_EQ(place(), c.moves ? c.place : start) << c.reason << " " << c.later;
        if (c.moves) {
            EXPECT_EQ(live.log().events().back().reason, c.reason);
        }
    }
}

TEST_F(LiveSessionTest, StandsInThePictureWhileTheWorldIsAway) {
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    tell({.id = "friend", .place = start + Vec3{2, 0, 0}, .clip = "jog"});
    for (int i = 0; i < 10; ++i) pass(0.016, {1, 0});
    ASSERT_TRUE(live.press(Action::jump));
    pass(0.1, {1, 0});
    ASSERT_GT(place().y, 0.1);
    ASSERT_EQ(live.peers().list().at(0)->animation, "run");

    line().state = engine::WebSocket::State::closed;
    connection->update();
    const double x = place().x;
    for (int i = 0; i < 60; ++i) pass(0.016, {1, 0});
    EXPECT_FALSE(live.own().spawned());
    EXPECT_TRUE(live.own().seen());
    EXPECT_EQ(place(), (Vec3{x, 0, start.z})) << "it comes down where it was";
    EXPECT_EQ(live.own().animation(), "idle");
    EXPECT_EQ(live.peers().list().at(0)->animation, "idle");

    while (sockets.lines.size() < 2) pass(0.016);
    enter();
    EXPECT_TRUE(live.own().spawned());
    EXPECT_EQ(place(), Vec3()) << "where the world has it";
}

TEST_F(LiveSessionTest, FightsPoseWhomTheyTouch) {
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    tell({.id = "friend", .place = start + Vec3{2, 0, 0}, .clip = "walk"});
    live.acting = [](std::string_view id) {
        return id == "friend" ? Acting{.jolt = {.lean = 0.1}}
                              : Acting{.clip = "combat_slash_1", .seconds = 0.3, .combo = 1};
    };
    pass(0.016, {1, 0});
    EXPECT_EQ(live.own().animation(), "strike2");
    EXPECT_EQ(live.own().animation_seconds(), 0.3);
    EXPECT_EQ(live.own().clip(), "combat_slash_1") << "as the world calls it";
    EXPECT_EQ(live.peers().list().at(0)->animation, "walk");
    EXPECT_EQ(live.peers().list().at(0)->jolt.lean, 0.1);
    live.acting = nullptr;
    pass(0.016, {1, 0});
    EXPECT_EQ(live.own().animation(), "run");
}

TEST_F(LiveSessionTest, WhoWalksBehindAGuardMovesTheFeet) {
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    tell({.id = "friend", .place = start + Vec3{2, 0, 0}, .speed = 1, .clip = "combat_guard"});
    live.acting = [](std::string_view) { return Acting{.clip = "combat_guard"}; };
    pass(0.016);
    EXPECT_EQ(live.own().animation(), "combat");
    pass(0.3, {1, 0});
    EXPECT_EQ(live.own().animation(), "prowl");
    EXPECT_EQ(live.own().clip(), "combat_guard") << "as the world calls it";
    const Peer& peer = *live.peers().list().at(0);
    EXPECT_EQ(peer.animation, "prowl");
    EXPECT_TRUE(peer.avatar.clip("prowl"));
    EXPECT_GT(live.own().animation_seconds(), 0);
    EXPECT_GT(peer.animation_seconds, 0);
}

// A friend walks ahead, in rows of 50 ms by the world's own stamps; they come at other times.
struct PeerWalkTest : LiveSessionTest {
    static constexpr double speed = 1.8, row_seconds = 0.05;

    // Steps of the drawn friend in parts of an even walk, from the 40th frame on; and how late the picture is at the
    // end.
    void expect_even(const std::function<double(int row)>& late, double slowest, double fastest) {
        tell({.id = actor, .place = start, .revision = 2, .at = 10});
        tell({.id = "friend", .place = start, .speed = speed, .clip = "walk", .at = 1000});
        double time = 0, x = start.x, seconds = 0;
        int rows = 0;
        for (int i = 0; i < 400; ++i) {
            const double dt = uneven[static_cast<std::size_t>(i) % std::size(uneven)];
            while (time >= (rows + 1) * row_seconds + late(rows)) {
                const double sent = ++rows * row_seconds;
                tell({.id = "friend",
                      .place = start + Vec3{speed * sent, 0, 0},
                      .speed = speed,
                      .clip = "walk",
                      .clip_time = sent,
                      .at = 1000 + 50 * rows});
            }
            pass(dt);
            time += dt;
            const Peer& peer = *live.peers().list().at(0);
            const SpriteClip* clip = peer.avatar.clip(peer.animation);
            ASSERT_TRUE(clip);
            const double step = (peer.position.x - x) / (speed * dt);
            if (i > 40) {
                EXPECT_GT(step, slowest) << "frame " << i;
                EXPECT_LT(step, fastest) << "frame " << i;
            }
            EXPECT_GE(std::remainder(peer.animation_seconds - seconds, clip->duration), -1e-9) << "frame " << i;
            x = peer.position.x;
            seconds = peer.animation_seconds;
        }
        EXPECT_NEAR((start.x + speed * time - x) / speed, 0.1, 0.03) << "seconds late";
    }
};

TEST_F(PeerWalkTest, OthersWalkEvenlyHoweverTheirNewsCome) {
    constexpr double jitter[] = {0.02, 0.045, 0.0, 0.03, 0.01};
    expect_even([&](int row) { return jitter[static_cast<std::size_t>(row) % std::size(jitter)]; }, 0.85, 1.15);
}

TEST_F(PeerWalkTest, OthersGoOnThroughGaps) {
    // Every second nothing comes for 400 ms, then everything at once.
    expect_even([](int row) { return row % 20 < 8 ? (8 - row % 20) * row_seconds : 0; }, 0.85, 1.15);
}

TEST_F(LiveSessionTest, WhoTurnsInAGapIsFollowedWithoutALeap) {
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    for (int row = 0; row < 10; ++row) {
        tell({.id = "friend",
              .place = start + Vec3{0.1 * row, 0, 0},
              .speed = 2,
              .clip = "walk",
              .at = 1000 + 50 * row});
        for (int i = 0; i < 3; ++i) pass(0.05 / 3);
    }
    for (int i = 0; i < 24; ++i) pass(0.05 / 3);  // 400 ms without news: it had turned
    Vec3 at = live.peers().list().at(0)->position;
    tell({.id = "friend", .place = start + Vec3{0.9, 0, 0.8}, .clip = "idle", .at = 1850});
    for (int i = 0; i < 60; ++i) {
        pass(0.05 / 3);
        const Vec3 next = live.peers().list().at(0)->position;
        EXPECT_LT((next - at).length(), 0.2) << "frame " << i;
        at = next;
    }
    EXPECT_LT((at - start - Vec3{0.9, 0, 0.8}).length(), 0.01);

    tell({.id = "friend", .place = start + Vec3{5, 0, 0}, .revision = 2, .at = 3000});
    pass(0.016);
    EXPECT_EQ(live.peers().list().at(0)->position, start + Vec3(5, 0, 0)) << "put elsewhere, it is there";
}

TEST_F(LiveSessionTest, NobodyIsPushedByThoseWhoCome) {
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    for (int i = 0; i <= 30; ++i) {
        tell({.id = "friend",
              .place = start + Vec3{1.5 - 0.05 * i, 0, 0.1},
              .speed = 1,
              .clip = "walk",
              .at = 100 + 50 * i});
        pass(0.05);
        ASSERT_EQ(place(), start) << "a friend " << 1.5 - 0.05 * i << " m away";
    }
    Vec3 at = place();
    for (int i = 0; i < 40; ++i) {
        pass(0.016, {1, 0});
        EXPECT_LT((place() - at).length(), 0.12) << "frame " << i;
        at = place();
    }
    EXPECT_GT(at.x, start.x + 1) << "and one finds a way out of the throng";
}

TEST_F(LiveSessionTest, NobodyCanBeShutIn) {
    std::int64_t round = 0;
    for (const double apart : {0.61, 0.7, 0.78})
        for (const Vec2 way : {Vec2{1, 0}, Vec2{-0.92, 0.38}, Vec2{0.2, -0.98}}) {
            ++round;
            tell({.id = actor, .place = start, .revision = 1 + round, .at = 10 + round});
            for (int i = 0; i < 8; ++i) {
                const double yaw = i * engine::pi / 4;
                tell({.id = "guest" + std::to_string(i),
                      .place = start + Vec3{std::sin(yaw), 0, std::cos(yaw)} * apart,
                      .revision = 1 + round,
                      .at = 10 + round});
            }
            Vec3 at = place();
            int shut_in = 0;
            for (int frames = 0; frames < 80; ++frames) {
                pass(0.016, way);
                EXPECT_LT((place() - at).length(), 0.12) << "nor thrown out";
                at = place();
                shut_in += planar_distance(at, start) < 0.6;
            }
            EXPECT_GT(shut_in, 25) << "one has to push, " << apart << " m apart";
            EXPECT_GT(planar_distance(at, start), 2) << apart << " m apart";
        }
}

TEST_F(LiveSessionTest, LowThingsCanBeStoodOn) {
    const Json physical = *shipped().read_json("ports/king-slime-v1/physical-v1.json");
    std::set<std::pair<double, double>> kinds;  // one of each height and width
    int low = 0;
    for (const Json& hull : physical["hulls"]) {
        const double top = hull["top"], x = hull["x"], z = hull["z"], length = hull["halfLength"];
        if (top > 0.9 || !kinds.emplace(top, hull["halfWidth"]).second) continue;
        tell({.id = actor, .place = {x, 0, z + length + 0.6}, .revision = 2 + ++low, .at = 10 + low});
        live.press(Action::jump);
        Vec3 at = place();
        for (int i = 0; i < 40; ++i) {
            pass(0.016, {0, place().z > z ? -1.0 : 0.0});
            EXPECT_LT(planar_distance(at, place()), 0.12) << hull["id"] << " throws one aside";
            at = place();
        }
        EXPECT_NEAR(at.y, top, 1e-6) << hull["id"];
    }
    EXPECT_GT(low, 4);
}

TEST_F(LiveSessionTest, NobodyIsEverThrown) {
    struct Case {
        Vec2 from, way;
    };
    const std::vector<Case> cases = {
        {{5.5, 4.0}, {0.7, 0.7}}, {{2, 6}, {1, 0}}, {{21, 9}, {-1, 0.1}}, {{8, 12}, {-0.5, -1}}};
    engine::Random chance(3);
    for (int round = 0; round < 24; ++round) {
        const std::size_t known = static_cast<std::size_t>(round);
        const Vec2 from =
            known < cases.size() ? cases[known].from : Vec2(chance.between(-18, 42), chance.between(-26, 30));
        Vec2 way = known < cases.size() ? cases[known].way : Vec2(1, 0);
        tell({.id = actor, .place = outdoors.global(from), .revision = 2 + round, .at = 10 + round});
        pass(0.016);  // it may have been put into something
        for (int i = 0; i < 30; ++i) {
            const Vec3 before = place();
            pass(0.016, way);
            EXPECT_LT(planar_distance(before, place()), 2 * live.own().speed() * 0.016 + 0.05)
                << "from " << before.x - outdoors.origin.x << ", " << before.z;
            if (known < cases.size() || i % 10) continue;
            const double angle = chance.between(0, 2 * engine::pi);
            way = {std::cos(angle), std::sin(angle)};
            if (chance.unit() < 0.3) live.press(Action::jump);
        }
    }
}

TEST_F(LiveSessionTest, AJumpPressedJustBeforeLandingIsNotLost) {
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    ASSERT_TRUE(live.press(Action::jump));
    pass(0.016);
    EXPECT_GT(place().y, 0) << "in the very frame";
    live.press(Action::jump);  // much too early: it does nothing
    double last = 0;
    while (place().y > 0.2 || place().y > last) {
        last = place().y;
        pass(0.016);
    }
    live.press(Action::jump);
    for (int i = 0; i < 8; ++i) pass(0.016);
    EXPECT_GT(place().y, 0.1);
    EXPECT_TRUE(live.own().airborne());
    for (int i = 0; i < 60; ++i) pass(0.016);
    EXPECT_EQ(place().y, 0) << "once";
}

TEST_F(LiveSessionTest, AFightMayForbidAJumpAndHoldWhoWasHit) {
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    int asked = 0;
    bool allowed = false;
    live.own().may_jump = [&] { return ++asked, allowed; };
    live.press(Action::jump);
    for (int i = 0; i < 20; ++i) pass(0.016);
    EXPECT_EQ(asked, 1) << "once for each press";
    EXPECT_FALSE(live.own().airborne());
    allowed = true;
    live.press(Action::jump);
    for (int i = 0; i < 10; ++i) pass(0.016, {1, 0});
    EXPECT_EQ(asked, 2);
    const Vec3 hit = place();
    EXPECT_GT(hit.y, 0.1);
    live.acting = [](std::string_view) { return Acting{.held = true}; };
    for (int i = 0; i < 10; ++i) pass(0.016, {1, 0});
    EXPECT_EQ(place(), hit);
    EXPECT_EQ(live.own().speed(), 0);
    live.acting = nullptr;
    for (int i = 0; i < 60; ++i) pass(0.016);
    EXPECT_EQ(place().y, 0);
}

// Before a jump or a blow the world is told once more where it begins: others see the run go on until then.
TEST_F(LiveSessionTest, WhatComesBetweenTwoPosesIsTheSameRun) {
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    for (int i = 0; i < 20; ++i) pass(0.016, {1, 0});
    auto& sent = line().from_client;
    const auto pose = [&] { return engine::Bytes(sent.back().content.end() - 12, sent.back().content.end()); };
    for (sent.clear(); sent.empty();) pass(0.016, {1, 0});
    const engine::Bytes told_anyway = pose();
    live.publish_now();
    ASSERT_EQ(sent.size(), 2u);
    EXPECT_EQ(pose(), told_anyway);
    EXPECT_GT(int(told_anyway[0]), 0) << "its speed";
}

TEST_F(LiveSessionTest, InOneBuildItLooksWhereThePlayerPushesBeforeItActs) {
    LivePolicy policy = *LivePolicy::load(package);
    policy.facing.deadzone = 0.3;
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    for (const bool looks_first : {false, true}) {
        policy.looks_first = looks_first;
        LiveController one(*connection, wardrobe(), policy, *ContactSolver::load(package), clock);
        one.go_to(places[0]);
        one.read(connection->tables());
        one.move({1, 0}, 0.016);
        ASSERT_EQ(one.own().direction(), Facing::right);
        one.look({0, -1});
        EXPECT_EQ(one.own().direction(), looks_first ? Facing::back : Facing::right);
        one.acting = [](std::string_view) { return Acting{.turning = {.yaw = rotation_towards({-1, 0})}}; };
        one.look({0, policy.facing.deadzone});
        EXPECT_EQ(one.own().direction(), looks_first ? Facing::back : Facing::right) << "hardly pushed";
        one.look({0, 1});
        EXPECT_EQ(one.own().direction(), looks_first ? Facing::left : Facing::right) << "as a dodge holds it";
        const Vec3 before = one.own().position();
        one.move({policy.facing.deadzone, 0}, 0.016);
        EXPECT_EQ(one.own().position() == before, looks_first) << "nor does that push move it";
    }
}

TEST_F(LiveSessionTest, WingsCarryOverLowThingsAndLetDownGently) {
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    const auto wear = [&](Mobility mobility) {
        return live.own().avatar().set_loadout({.back = "white_levitation_wings", .mobility = mobility});
    };
    ASSERT_TRUE(wear(Mobility::flight)) << live.own().avatar().error();
    for (int i = 0; i < 60; ++i) pass(0.016);
    EXPECT_NEAR(place().y, 1.1, 1e-6);
    EXPECT_FALSE(live.own().airborne()) << "one can act while flying";
    EXPECT_FALSE(live.press(Action::jump));
    ASSERT_TRUE(wear(Mobility::ground));
    for (int i = 0; i < 60; ++i) pass(0.016);
    EXPECT_EQ(place().y, 0);
}

struct SolidActorsTest : LiveSessionTest {
    static SolidActors::Policy hasty() {
        SolidActors::Policy policy = *SolidActors::Policy::load(shipped());
        policy.poll_seconds = 1;
        return policy;
    }
    SolidActors solids{hasty(), *connection, live.contact(), nullptr};

    void answer(const Json& actors) {
        replies["/api/world/solid-actors"] = ok(engine::write_json({{"actors", actors}}));
        for (int i = 0; i < 20; ++i) {
            frame(0.1);
            look();
        }
    }
    static Json row(double x, double z, double at = 5) {
        return {{"id", "rivizere"}, {"x", x}, {"y", 0}, {"z", z}, {"yaw", 0}, {"updatedAt", at}, {"revision", 3}};
    }
    void look() {
        const ScreenMapping screen(view, {0, 0, 1280, 720}, {640, 430});
        solids.update(moment(screen, 0.1));
    }
};

TEST_F(SolidActorsTest, OneStandsInTheWayAsTheServerSays) {
    const double x = start.x + 2, z = start.z;
    answer(Json::array({row(x, z)}));
    ASSERT_EQ(solids.hulls().size(), 1u) << solids.error();
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    for (int i = 0; i < 60; ++i) pass(0.016, {1, 0});
    EXPECT_LT(place().x, x - 0.9);

    Json other = row(x, z, 9), outdated = row(x, z, 9), old = row(x, z, 4);
    other["id"] = "somebody", outdated["revision"] = 2;
    for (const Json& refused : {Json::array({other}), Json::array({outdated}), Json::array({old}),
                                Json::array({row(x, z, 9), row(x, z, 9)}), Json()}) {
        answer(refused);
        EXPECT_EQ(solids.hulls().size(), 1u) << refused;
        EXPECT_EQ(solids.error(), "World collision state unavailable") << refused;
    }
    answer(Json::array({row(x + 90, z)}));
    EXPECT_TRUE(solids.hulls().empty()) << "far away";
    EXPECT_EQ(solids.error(), "");

    answer(Json::array({row(x, z)}));
    ASSERT_EQ(solids.hulls().size(), 1u);
    replies.erase("/api/world/solid-actors");
    line().state = engine::WebSocket::State::closed;
    connection->update();
    look();
    EXPECT_TRUE(solids.hulls().empty()) << "until the world is back";
}

}  // namespace
}  // namespace game
