// Whole races, and the way there and back. Two laps take more than two minutes: by default one leaves on the first
// straight.
#include "tests/play/racing.h"

namespace {

using game::Pedal;

class RaceDay : public test::Racing {
protected:
    // From the lobby to the finish, or some way along the first straight, and back.
    void race(Program& program, Driver& driver, const std::string& album) {
        driver.join();
        program.player.wait_for("Leave race", 30);
        ASSERT_TRUE(program.player.wait_until([&] { return driver.races(); }, 30)) << program.player.screen_text();
        const engine::Vec2 start = driver.match()->own_car()->place;
        const double begin = program.clock.seconds(), until = begin + (whole_run() ? 185 : 6);
        for (double shot = begin + 3; program.clock.seconds() < until && !driver.arrived();) {
            driver.steer();
            program.player.frame();
            if (program.clock.seconds() < shot) continue;
            photograph(program.player, fmt::format("{}-{:03.0f}", album, shot - begin));
            shot += 12;
        }
        if (whole_run())
            EXPECT_TRUE(driver.arrived() && driver.match()->state()->self().lap > 0);  // a busy machine drives badly
        else
            EXPECT_GT((driver.match()->own_car()->place - start).length(), 30);
        driver.let_go();
        program.player.wait(2);
        photograph(program.player, album + "-end");
        driver.press(whole_run() ? "Return · save result" : "Leave race");
        EXPECT_TRUE(driver.back_in_world());
    }
    // Frames for both of them.
    bool both_until(Program& other, const std::function<bool()>& holds, double at_most = 40) {
        for (const double end = running->clock.seconds() + at_most; !holds() && running->clock.seconds() < end;)
            player().frame(), other.player.frame();
        return holds();
    }
};

TEST_F(RaceDay, OneDrivesOnKeys) { race(*running, me, "keys"); }

TEST_F(RaceDay, OneDrivesWithTwoThumbsOnAPhone) {
    player().set_screen(
        {.width = 1200, .height = 540, .dots_per_inch = 200, .touch = true, .safe_area = {45, 0, 0, 20}});
    Driver thumbs(*running, course, Hands::thumbs);
    race(*running, thumbs, "thumbs");
}

TEST_F(RaceDay, FriendsWhoQueueTogetherRaceTogether) {
    engine::MemoryUserFiles files;
    // The second needs its time to come.
    server->inside([](const auto& workings) { workings.races.wait_longer(20'000); });
    me.join();
    player().wait_for("Cancel queue");
    const auto other = start_program(files);
    Driver friendly(*other, course, Hands::keys);
    friendly.join();
    ASSERT_TRUE(both_until(*other, [&] { return me.races() && friendly.races(); }))
        << player().screen_text() << "\n---\n"
        << other->player.screen_text();
    EXPECT_EQ(me.match()->id(), friendly.match()->id());
    const auto seen = [&] {  // the first, by the other
        const game::RaceState& state = *friendly.match()->state();
        return std::ranges::find(state.racers, me.match()->state()->self_id, &game::Racer::id)->car.place;
    };
    const engine::Vec2 start = seen();
    const auto drive = [&](const std::function<bool()>& enough) {
        return [&, enough] {
            me.steer(), friendly.steer();
            return enough();
        };
    };
    EXPECT_TRUE(both_until(*other, drive([&] { return (seen() - start).length() > 10; })));
    if (!whole_run()) return;
    EXPECT_TRUE(both_until(*other, drive([&] { return me.arrived() && friendly.arrived(); }), 185));
    photograph("two-end");
}

// News are old then, and none of it shows in how one's own car moves.
TEST_F(RaceDay, TheOwnCarObeysAtOnceOnASlowLine) {
    server->inside([](const auto& workings) { workings.faults.delay = std::chrono::milliseconds(150); });
    me.join();
    ASSERT_TRUE(player().wait_until([&] { return me.races(); }, 40)) << player().screen_text();
    player().wait(0.5);
    EXPECT_EQ(me.match()->own_car()->forward, 0);
    me.hold(Pedal::throttle, true);
    player().frame(), player().frame();
    EXPECT_GT(me.match()->own_car()->forward, 0);

    double least = 1, before = running->clock.seconds();
    game::Car last = *me.match()->own_car();
    for (const double end = before + 9; before < end;) {
        me.steer();
        player().frame();
        const game::Car car = *me.match()->own_car();
        const double dt = running->clock.seconds() - std::exchange(before, running->clock.seconds());
        const double moved = dot(car.place - last.place, last.ahead());
        if (last.forward > 10) least = std::min(least, moved / (last.forward * dt));
        last = car;
    }
    EXPECT_GT(least, 0.3) << "of its speed: it was pulled back";  // in bends a slow frame covers less
}

}  // namespace
