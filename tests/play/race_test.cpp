// A whole race on keys, and the way there and back.
#include "engine/app/stage.h"
#include "game/racing/racing_scene.h"
#include "game/world/world_room.h"
#include "tests/play/whole_game.h"

namespace {

using engine::Key;

class Racing : public test::WholeGame {
protected:
    const game::RaceMatch* match() { return match_of(*running); }
    static const game::RaceMatch* match_of(Program& program) {
        const auto* scene = dynamic_cast<game::RacingScene*>(program.application.services().stage.current());
        return scene ? scene->match() : nullptr;
    }
    static void join(Program& program) {
        program.reach_world();
        program.player.click("Menu");
        program.player.click("Racing");
        program.player.wait_for("Join online race", 30);
        program.player.click("Join online race");
    }
    void hold(Key key, bool down) {
        if (std::exchange(held_[key], down) == down) return;
        down ? player().press(key) : player().release(key);
    }
    // As somebody does who looks at the road ahead.
    void drive(const game::Course& course) {
        const std::optional<game::Car> car = match()->own_car();
        if (!car) return;
        int nearest = 0;
        for (int i = 0; i < course.count(); ++i)
            if ((course.node(i) - car->place).length() < (course.node(nearest) - car->place).length()) nearest = i;
        const engine::Vec2 to = course.node(nearest + 4) - car->place, nose = car->ahead();
        const double aside = game::dot(to, {nose.y, -nose.x}) / to.length();
        hold(Key::w, true);
        hold(Key::d, aside > 0.08);
        hold(Key::a, aside < -0.08);
    }

private:
    std::map<Key, bool> held_;
};

// Two laps take two minutes: by default it is left on the first straight.
TEST_F(Racing, OneDrivesAndComesBack) {
    const bool whole = std::getenv("WHOLE_RUN") != nullptr;
    const auto course = game::Course::load(package, "ports/pixel-racing-v1/course-v1.json");
    ASSERT_TRUE(course) << course.error();
    join(*running);
    player().wait_for("Leave race", 30);
    ASSERT_TRUE(player().wait_until([&] { return match() && match()->playing(); }, 30));
    const engine::Vec2 start = match()->own_car()->place;
    const double until = running->clock.seconds() + (whole ? 170 : 6);
    while (running->clock.seconds() < until && !match()->state()->over_for_self()) drive(*course), player().frame();
    if (whole) {
        EXPECT_TRUE(match()->state()->self().finished);
        player().wait(2);
        player().picture("build/finish.png");
    } else {
        EXPECT_GT((match()->own_car()->place - start).length(), 30);
    }
    for (const Key key : {Key::w, Key::a, Key::d}) hold(key, false);
    player().click(whole ? "Return · save result" : "Leave race");
    player().wait_for("Menu", 30);
    EXPECT_TRUE(player().wait_until(
        [&] {
            const auto* room = dynamic_cast<game::WorldRoom*>(running->application.services().stage.current());
            return room && room->did_spawn();
        },
        30));
}

TEST_F(Racing, FriendsWhoQueueTogetherRaceTogether) {
    engine::MemoryUserFiles files;
    // The second needs its time to come.
    server->inside([](const auto& workings) { workings.races.wait_longer(20'000); });
    join(*running);
    const auto other = start_program(files);
    join(*other);
    const auto both_until = [&](const std::function<bool()>& holds) {
        for (const double end = running->clock.seconds() + 40; !holds() && running->clock.seconds() < end;)
            player().frame(), other->player.frame();
        return holds();
    };
    ASSERT_TRUE(both_until([&] {
        return match() && match()->playing() && match_of(*other) && match_of(*other)->playing();
    })) << player().screen_text()
        << "\n---\n"
        << other->player.screen_text();
    EXPECT_EQ(match()->id(), match_of(*other)->id());
    const auto seen = [&] {  // the first, by the other
        const game::RaceState& state = *match_of(*other)->state();
        return std::ranges::find(state.racers, match()->state()->self_id, &game::Racer::id)->car.place;
    };
    const engine::Vec2 start = seen();
    player().press(Key::w);
    EXPECT_TRUE(both_until([&] { return (seen() - start).length() > 10; }));
    player().release(Key::w);
}

}  // namespace
