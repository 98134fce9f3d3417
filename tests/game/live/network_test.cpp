// How one walks while the network is bad.
#include "tests/game/live/bad_network.h"

namespace game {
namespace {

using engine::Vec3;
using NetworkTest = BadNetwork;

TEST_F(NetworkTest, OneWalksAsOnesOwnMachineSaysAndTheWorldFollows) {
    ASSERT_TRUE(live.own().spawned());
    const int placed = live.log().count(MotionLog::Kind::revision);
    for (int i = 0; i < 900; ++i) {
        const bool runs = i / 100 % 2 == 0, back = i / 50 % 2 == 1;
        const Vec3 before = place();
        play({(back ? -1 : 1) * (runs ? 1 : 0.6), 0});
        EXPECT_NEAR(std::abs(place().x - before.x), live.own().speed() * dt, 1e-6) << "frame " << i;
        if (i % 150 == 0) live.press(Action::jump);
    }
    for (int i = 0; i < 100; ++i) play();
    EXPECT_LT((in_the_world() - place()).length(), 0.001);
    EXPECT_EQ(live.log().count(MotionLog::Kind::correction), 0);
    EXPECT_EQ(live.log().count(MotionLog::Kind::revision), placed);
}

TEST_F(NetworkTest, AStalledLineSetsNobodyBack) {
    const int placed = live.log().count(MotionLog::Kind::revision);
    double next = clock.seconds();
    for (int i = 0; i < 20'000; ++i) {  // some eight minutes
        const double time = clock.seconds();
        if (time >= next) {
            const double lasts = chance.between(0.3, 3.8);
            to_world.stall(time + lasts);
            if (chance.unit() < 0.5) to_game.stall(time + lasts);
            next = time + lasts + chance.between(0.1, 4);
        }
        play({i / 100 % 2 == 1 ? -1.0 : 1.0, 0});
        if (i % 150 == 0) live.press(Action::jump);
    }
    for (int i = 0; i < 300; ++i) play();
    EXPECT_LT((in_the_world() - place()).length(), 0.001);
    EXPECT_EQ(live.log().count(MotionLog::Kind::correction), 0);
    EXPECT_EQ(live.log().count(MotionLog::Kind::revision), placed);
}

TEST_F(NetworkTest, TheWorldHasTheLastWord) {
    world.transact([&] {
        local_world::PlayerRow row = *world.tables.players.find(visitor->actor);
        row.place = {-20000, 0, 12};
        ++row.motion_revision;
        row.updated_at = world.now();
        world.tables.players.put(row);
    });
    for (int i = 0; i < 60; ++i) play({1, 0});
    EXPECT_GT(place().x, -20000.5) << "it went on from where it was put";
    for (int i = 0; i < 60; ++i) play();
    EXPECT_LT((in_the_world() - place()).length(), 0.001);
}

TEST_F(NetworkTest, OthersWalkEvenly) {
    double x = 0;
    for (int i = 0; i < 1200; ++i) {
        play();
        ASSERT_EQ(live.peers().list().size(), 1u);
        const double now = live.peers().list()[0]->position.x,
                     step = (now - std::exchange(x, now)) / (friend_pace * dt);
        if (i < 100) continue;
        EXPECT_GT(step, 0.8) << "frame " << i;
        EXPECT_LT(step, 1.2) << "frame " << i;
    }
    EXPECT_NEAR(clock.seconds() - (x + 20030) / friend_pace, 0.15 + 0.1, 0.05) << "seconds late";
}

}  // namespace
}  // namespace game
