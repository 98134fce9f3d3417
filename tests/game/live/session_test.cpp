// The live session above a world that the test plays, over a slow network and at uneven frames.
#include <deque>

#include "game/live/live_controller.h"
#include "tests/support/scripted_world.h"

namespace game {
namespace {

using engine::Vec2;
using engine::Vec3;

const engine::FolderPackage& shipped() {
    static const engine::FolderPackage files({BAKED_DATA, "data"});
    return files;
}

std::shared_ptr<Wardrobe> wardrobe() {
    static const std::shared_ptr<Wardrobe> shared = [] {
        const engine::SystemClock clock;
        engine::Scheduler scheduler(clock);
        engine::Tasks tasks;
        std::shared_ptr<Wardrobe> loaded;
        tasks.start([](engine::Scheduler& frames, std::shared_ptr<Wardrobe>& out) -> engine::Task<> {
            auto result = co_await Wardrobe::load(shipped(), frames);
            EXPECT_TRUE(result) << result.error();
            if (result) out = *result;
        }(scheduler, loaded));
        while (!tasks.empty()) scheduler.run();
        return loaded;
    }();
    return shared;
}

struct Person {
    std::string id;
    Vec3 place;
    std::string_view clip = "idle";
    double clip_time = 0;
    std::int64_t revision = 1, at = 1;
};

constexpr Vec3 start{-20012, 0, 4};
constexpr double uneven[] = {0.016, 0.017, 0.033, 0.008, 0.016, 0.061, 0.017, 0.016};  // seconds

struct LiveSessionTest : ScriptedWorld {
    LiveSessionTest() {
        heard.push_back(connection->snapshot.connect([this](const Tables& tables) { live.read(tables); }));
        heard.push_back(connection->status_changed.connect([this](const std::string&) {
            if (!connection->world_ready()) live.lose_world();
        }));
        enter();
    }

    void tell(const Person& person) {
        engine::Bytes now = row("world_players", {{"actorId", person.id},
                                                  {"x", person.place.x},
                                                  {"y", person.place.y},
                                                  {"z", person.place.z},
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
    void pass(double seconds, Vec2 axis = {}) {
        frame(seconds);
        live.move(axis, seconds);
        const ScreenMapping screen(view, {0, 0, 1280, 720}, {640, 430});
        live.update({.dt = seconds,
                     .seconds = 0,
                     .screen = screen,
                     .place = place_,
                     .self = {},
                     .height = 0,
                     .occupied = false});
    }
    Vec3 place() const { return live.own().position(); }

    std::map<std::string, engine::Bytes> told{{actor, own_player(0)}};
    LiveController live{*connection, wardrobe(), *LivePolicy::load(package), *ContactSolver::load(package), clock};
    Place place_;
    Navigation view{*HorizonCamera::load(package), *NavigationPolicy::load(package)};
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

TEST_F(LiveSessionTest, OthersGlideHoweverUnevenlyTheirNewsCome) {
    constexpr double speed = 1.8, row_seconds = 0.05, late[] = {0.02, 0.045, 0.0, 0.03, 0.01};
    tell({.id = actor, .place = start, .revision = 2, .at = 10});
    tell({.id = "friend", .place = start, .clip = "walk"});
    double time = 0, x = start.x, seconds = 0;
    int rows = 0;
    for (int i = 0; i < 150; ++i) {
        const double dt = uneven[static_cast<std::size_t>(i) % std::size(uneven)];
        time += dt;
        while (time >= rows * row_seconds + late[static_cast<std::size_t>(rows) % std::size(late)]) {
            const double sent = ++rows * row_seconds;
            tell({.id = "friend",
                  .place = start + Vec3{speed * sent, 0, 0},
                  .clip = "walk",
                  .clip_time = sent,
                  .at = 1 + rows});
        }
        pass(dt);
        const Peer& peer = *live.peers().list().at(0);
        const SpriteClip* clip = peer.avatar.clip(peer.animation);
        ASSERT_TRUE(clip);
        const double step = peer.position.x - x;
        if (i > 20) {
            EXPECT_GT(step, 0.3 * speed * dt) << "frame " << i;
            EXPECT_LT(step, 1.7 * speed * dt) << "frame " << i;
        }
        EXPECT_GE(std::remainder(peer.animation_seconds - seconds, clip->duration), -1e-9) << "frame " << i;
        x = peer.position.x;
        seconds = peer.animation_seconds;
    }
    EXPECT_NEAR(x, start.x + speed * time, 0.3);
}

}  // namespace
}  // namespace game
