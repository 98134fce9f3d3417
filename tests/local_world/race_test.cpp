// Whole races, driven in a moment.
#include <gtest/gtest.h>

#include "local_world/races/races.h"
#include "tests/local_world/fight_test.h"

namespace local_world {
namespace {

using engine::Json;
using game::CarControls;

struct RaceTest : testing::Test {
    static const Races::Data& data() {
        // Loaded once and shared by all tests here, as a function's static is made on the first
        // call.
        static const Races::Data loaded = *Races::Data::load(engine::FolderPackage({BAKED_DATA, "data"}));
        return loaded;
    }
    static const Json& racer(const Json& state, std::size_t i) { return state["players"][i]; }

    // Somebody who steers toward the middle of the road ahead, as far as one sees by the messages alone.
    static CarControls follow_road(const Json& state) {
        // Racer 0 is the one who steers, here and in told_to(0).
        const Json &self = racer(state, 0), &car = self["vehicle"];
        const game::Course& course = data().race.course;
        const engine::Vec2 at{self["x"], self["z"]};
        // Aims four nodes past the nearest one. The nearest itself may lie beside or behind the
        // car and would give no direction.
        const engine::Vec2 to = course.node(course.nearest(at) + 4) - at;
        const double yaw = car["yaw"];
        // The part of the way that lies across the car, divided by its length: the sine of the
        // angle between heading and goal. With a yaw of 0 and a goal at (3, 4) it is 3 / 5 = 0.6.
        const double aside = dot(to, {std::cos(yaw), -std::sin(yaw)}) / to.length();
        // Doubled and clamped, so the wheel is turned fully from 30 degrees on; the 0.6 from above
        // becomes 1.
        return {.throttle = 1, .steer = std::clamp(aside * 2, -1.0, 1.0)};
    }

    // Has to stand before the race, which is built with it: members are made in the order they are
    // declared.
    std::int64_t now = 1'000'000;
    // One person is named, and the race fills the other places itself, which is why Ada starts as
    // the eighth.
    Race race{data().race, "race", {{"Ada"}}, engine::Random(1), now};
    std::int64_t inputs = 0;
    void beat() {
        now += 50;
        race.advance(now);
    }
};

TEST_F(RaceTest, AGoodDriverWinsOrNearlyAndEverybodyArrives) {
    EXPECT_EQ(race.told_to(0)["phase"], "countdown");
    EXPECT_EQ(racer(race.told_to(0), 0)["place"], 8) << "people start behind the others";
    // The limit is 300 seconds after the start of the test, so a driver who never arrives cannot
    // keep the loop going.
    while (!race.complete() && now < 1'300'000) {
        const Json state = race.told_to(0);
        if (state["phase"] == "playing") race.steer(0, follow_road(state), ++inputs);
        beat();
    }
    EXPECT_TRUE(race.finished(0));
    EXPECT_LE(race.place(0), 4);
    // Counted from the start signal, without the countdown.
    const double seconds = double(now - race.told_to(0)["startsAt"].get<std::int64_t>()) / 1000;
    EXPECT_GT(seconds, 100);
    EXPECT_LT(seconds, 170);

    // Goes on to 200 seconds even if the race is complete, so that the slower ones have had time
    // for a lap before each is checked.
    for (; now < 1'200'000;) beat();
    const Json state = race.told_to(0);
    for (std::size_t i = 0; i < state["players"].size(); ++i)
        EXPECT_GE(racer(state, i)["lap"], 1) << racer(state, i)["name"] << " got stuck";
}

TEST_F(RaceTest, NobodyGetsFartherThanTheRoadLeads) {
    while (race.told_to(0)["phase"] != "playing") beat();
    // The numbers are in the wrong order on purpose. The 4 comes after the 5 and must be ignored,
    // so the throttle stays at 1 and the accepted input at 5.
    race.steer(0, {.throttle = 1, .steer = 1}, 5);  // in circles
    race.steer(0, {.throttle = 0}, 4);              // an old one
    // 400 beats of 50 ms, which is 20 seconds of driving in circles without gaining a lap or a
    // place.
    for (int i = 0; i < 20 * 20; ++i) beat();
    Json self = racer(race.told_to(0), 0);
    EXPECT_EQ(self["acceptedInputSeq"], 5);
    EXPECT_EQ(self["vehicle"]["throttle"], 1);
    EXPECT_EQ(self["lap"], 0);
    EXPECT_EQ(racer(race.told_to(0), 0)["place"], 8);

    race.recover(0);
    self = racer(race.told_to(0), 0);
    EXPECT_TRUE(data().race.course.on_road({self["x"], self["z"]}, 0));
    while (!race.complete()) beat();
    // The race also ends without her. Complete is said of the race, finished of one racer.
    EXPECT_FALSE(race.finished(0));
    EXPECT_EQ(race.told_to(0)["message"], "Time's up. Roll home.");
}

TEST_F(RaceTest, WhoFacesBackIsToldAndRecoversTheRightWay) {
    while (race.told_to(0)["phase"] != "playing") beat();
    const double ahead = racer(race.told_to(0), 0)["vehicle"]["yaw"];
    // The cosine of the angle to the heading at the start: 1 is the same way, -1 the opposite. It
    // saves comparing yaws that may have gone once around.
    const auto turned = [&] { return std::cos(racer(race.told_to(0), 0)["vehicle"]["yaw"].get<double>() - ahead); };
    // Steers once and lets the beats do the rest, until the car is turned by about 154 degrees.
    // The assertion stops the loop if it never turns.
    for (race.steer(0, {.throttle = 0.5, .steer = 1}, 1); turned() > -0.9; beat()) ASSERT_LT(now, 1'100'000);
    EXPECT_EQ(race.told_to(0)["message"], "Wrong way. Press Recover.");
    race.recover(0);
    EXPECT_EQ(race.told_to(0)["message"], "Glasswake");
    // Within 60 degrees of the heading at the start.
    EXPECT_GT(turned(), 0.5);
}

class RacedTest : public FightTest {};

TEST_F(RacedTest, NoRaceBeginsForWhoHasLeftTheLobby) {
    Game& ann = join(first_slime);
    const std::int64_t account = ann.visitor->account;
    // Gives an empty string if there is no trip, so that being in no queue can be compared like a
    // phase.
    const auto phase = [&](const Game& game, const char* question) {
        const Json trip = ask(game, std::string("/api/minigames/") + question, {{"gameId", "racing"}}).body["trip"];
        return trip.is_null() ? "" : trip["phase"].get<std::string>();
    };
    EXPECT_EQ(phase(ann, "join"), "queued");
    world_.disconnect(*ann.visitor);
    // Seven seconds without a connection are enough to lose the place in the queue.
    pass(7'000);
    Game& late = join_as(account);
    EXPECT_EQ(phase(late, "status"), "") << "the game took long to start again";

    EXPECT_EQ(phase(late, "join"), "queued");
    world_.disconnect(*late.visitor);
    Game& soon = join_as(account);
    // Word from the race keeps the place in the queue, and word from the start room a moment later
    // gives it up.
    rules_->hear(account, "glasswake");
    EXPECT_EQ(phase(soon, "status"), "queued") << "the lobby's line was lost for a moment";
    rules_->hear(account, "android-start-room-v1");
    EXPECT_EQ(phase(soon, "status"), "") << "the game has started again in the world";
}

TEST_F(RacedTest, WhoFinishesIsPaidBeforeTheWorldCanEnd) {
    struct Glass : Line {  // what one sees of the race
        void send(Frame frame) override {
            const Json message = *engine::parse_json(engine::text_view(*frame));
            // Other kinds of message are passed over, so what is kept is always the latest state.
            if (message["type"] == "state") state = message["state"];
        }
        void hang_up(Goodbye, std::string_view) override {}
        std::chrono::milliseconds round_trip() const override { return {}; }
        Json state;
    } glass;
    Game& ann = join(first_slime);
    const std::int64_t account = ann.visitor->account;
    const auto trip = [&](const char* question) {
        return ask(ann, std::string("/api/minigames/") + question, {{"gameId", "racing"}}).body["trip"];
    };
    EXPECT_EQ(trip("join")["phase"], "queued");
    // The wait in the queue is over by then, and the trip has the match id that meet() needs.
    pass(7'000);
    const std::string match = trip("status").value("matchId", "");
    const auto seat = rules_->races().meet(account, match, glass);
    const auto finished = [&] { return RaceTest::racer(glass.state, 0)["status"] == "finished"; };
    const std::int64_t before = store_->condition(account)->value().experience;
    // The comma lets 50 ms pass before anything is looked at, so the first state can arrive.
    // Before that there would be no players to read.
    for (int inputs = 0; pass(50), !finished() && glass.state["phase"] != "complete";) {
        if (glass.state["phase"] != "playing") continue;
        const CarControls controls = RaceTest::follow_road(glass.state);
        const std::string input = engine::write_json(
            {{"type", "input"}, {"seq", ++inputs}, {"throttle", controls.throttle}, {"steer", controls.steer}});
        // What receive() gives back is work still to be done, and the second pair of brackets does
        // it at once.
        seat->receive(engine::as_bytes(input))();
    }
    ASSERT_TRUE(finished());
    const std::size_t place = RaceTest::racer(glass.state, 0)["place"];
    const std::vector<int>& worth = RaceTest::data().experience;
    // Saves first, because the experience is read from the store and not from the world.
    const auto earned = [&] {
        rules_->save();
        return store_->condition(account)->value().experience - before;
    };
    // The first place is paid by worth[0], and places beyond the end of the list get nothing.
    EXPECT_EQ(earned(), place <= worth.size() ? worth[place - 1] : 0) << place;
    EXPECT_TRUE(trip("return").is_null());
    // Coming back to the world must not pay the same race again.
    EXPECT_EQ(earned(), place <= worth.size() ? worth[place - 1] : 0) << "once";
}

// To drive for all that time would hold up the world for hours.
TEST_F(RaceTest, ItIsOverAtOnceWhenTheMachineHasSleptForAYear) {
    while (race.told_to(0)["phase"] != "playing") beat();
    race.steer(0, {.throttle = 1}, 1);
    // In steps of 50 ms this year would be more than 630 million, and all of it has to be dealt
    // with in the one beat that follows.
    now += 365LL * 24 * 3'600'000;
    beat();
    const Json state = race.told_to(0);
    EXPECT_EQ(state["phase"], "complete");
    EXPECT_NEAR(state["simulationTime"].get<double>(), double(now), 50) << "games go on from there";
    // The car was at full throttle when time jumped, but it must not be left driving in a race
    // that is over.
    EXPECT_NEAR(racer(state, 0)["vehicle"]["velocityForward"].get<double>(), 0, 0.5);
}

}  // namespace
}  // namespace local_world
