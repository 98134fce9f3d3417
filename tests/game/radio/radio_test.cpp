/*
 * Checks the radio in three layers: the arithmetic of a program read from JSON, the sound that a
 * radio makes of it, and the dialog through which a player tunes in. The first needs no clock, as
 * the time is handed in. The second changes the server's state and listens, where silence or a
 * pitch at a known moment is the proof. The third builds its own world around the dialog and looks
 * mainly at which addresses are asked for, since a poll shows who is playing.
 */
#include "game/radio/radio_dialog.h"
#include "tests/game/radio/radio_stage.h"

namespace game {
namespace {

using engine::Json;

Json at(double position, double rate = 1) {
    return {{"position", position}, {"rate", rate}, {"playing", true}, {"at", 2000}};
}
RadioProgram program_of(const Json& state) { return *RadioProgram::read({{"state", state}}); }

TEST(RadioProgram, KnowsWhereADeckIs) {
    struct Case {
        Json deck;
        double now, place;
    };
    Json looped = at(8), backwards = at(8), resting = at(10), unstarted = at(10);
    looped["loop"] = {{"start", 8}, {"end", 12}};
    backwards["loop"] = {{"start", 12}, {"end", 8}};
    resting["playing"] = false;
    unstarted.erase("at");
    // The deck stood at its position at 2000. By 4000 at a rate of 1.5 it is at 10 + 2 * 1.5 = 13;
    // before 2000 it doesn't run backwards, and the length of 100 is the end. In the loop from 8
    // to 12, 5.5 seconds lead to 13.5, which wraps round to 9.5. A loop whose end is before its
    // start is ignored.
    for (const auto& [deck, now, place] : std::vector<Case>{{at(10, 1.5), 4000, 13},
                                                            {at(10), 1000, 10},
                                                            {at(10), 900'000, 100},
                                                            {looped, 7500, 9.5},
                                                            {backwards, 7500, 13.5},
                                                            {resting, 4000, 10},
                                                            {unstarted, 4000, 10}}) {
        const RadioProgram program = program_of({{"decks", {deck}}});
        EXPECT_DOUBLE_EQ(program.decks[0].position_at(now, 100), place) << deck << now;
    }
}

TEST(RadioProgram, FadesFromOneDeckToTheOther) {
    Json state = {{"decks", {Json::object(), {{"low", 3}}}},
                  {"transition", {{"from", 0}, {"to", 1}, {"start", 1000}, {"end", 3000}, {"out", 0}}}};
    const RadioProgram smooth = program_of(state);
    state["curve"] = "linear";
    const RadioProgram linear = program_of(state);
    // Half way, both decks have the root of a half, so their powers add up to 1, while in the
    // linear curve the gains themselves do. The lows change over by 12: the first deck goes from 0
    // to -12, the second from 3 - 12 = -9 to its own 3.
    for (const auto& [now, from, to, low, other_low] : std::vector<std::array<double, 5>>{
             {500, 1, 0, 0, -9}, {2000, std::sqrt(0.5), std::sqrt(0.5), -6, -3}, {9000, 0, 1, -12, 3}}) {
        EXPECT_NEAR(smooth.gain(0, now), from, 1e-9) << now;
        EXPECT_NEAR(smooth.gain(1, now), to, 1e-9) << now;
        EXPECT_NEAR(linear.gain(0, now) + linear.gain(1, now), 1, 1e-9) << now;
        EXPECT_EQ(smooth.low(0, now), low);
        EXPECT_EQ(smooth.low(1, now), other_low);
    }
}

struct RadioTest : RadioStage {
    RadioTest() { tune_in(); }
};

TEST_F(RadioTest, IsHeardWhereTheServerSaysThatItIs) {
    for (const auto& [rate, key_lock] : {std::pair(1.0, true), {1.024, false}, {0.8, true}}) {
        say({{"onAir", false}});
        // Silence first, so that the rest of the previous round can't be taken for the new tone.
        pass(2.5);
        say({{"onAir", true}, {"decks", {deck(400, 6, {{"rate", rate}, {"keyLock", key_lock}})}}});
        // The tone begins at 10 and the deck is at 6, so it is 4 seconds off at a rate of 1, about
        // 3.9 at 1.024 and 5 at 0.8. This leaves time for the poll and for loading the song.
        const double wanted = (begins - 6) / rate;  // seconds from now
        const std::vector<float> samples = pass(6);
        const auto first = std::find_if(samples.begin(), samples.end(), [](float each) { return each > 0.05; });
        // The samples of two sides alternate, hence the half. If no tone came, the search would
        // end at 6 seconds and miss the wanted time.
        EXPECT_NEAR(double(first - samples.begin()) / 2 / 48000, wanted, 0.05) << rate;
        // With the key lock the pitch stays at 400; without it, it rises with the rate to 409.6.
        EXPECT_GT(level(key_lock ? 400 : 400 * rate), 0.7) << rate;
    }
}

TEST_F(RadioTest, FadesAsTheDiscJockeyDoes) {
    say({{"decks", {deck(400, 11), deck(3000, 11)}},
         {"transition",
          {{"from", 0}, {"to", 1}, {"start", server_now() + 4000}, {"end", server_now() + 8000}, {"out", 0}}}});
    pass(3);
    EXPECT_NEAR(level(400), 1, 0.15);
    EXPECT_LT(level(3000), 0.001);
    // Each level() took 0.1 seconds, so this leads to about 6 seconds, the middle of the fade from
    // 4 to 8.
    pass(2.8);
    EXPECT_NEAR(level(400), 0.6, 0.2);
    EXPECT_NEAR(level(3000), 0.7, 0.1);
    pass(3);
    EXPECT_LT(level(400), 0.001);
    EXPECT_NEAR(level(3000), 1, 0.15);
}

TEST_F(RadioTest, RestsWhenNothingIsToBeHeard) {
    // Starts each part from a song that is heard, so that the silence after it has a cause.
    const auto play = [this] {
        say({{"onAir", true}, {"decks", {deck(400, 11)}}});
        pass(3);
        EXPECT_GT(level(400), 0.7);
    };
    play();
    say({{"onAir", false}});
    pass(2.2);
    EXPECT_LT(level(400), 0.001);

    play();
    say({{"decks", {deck(5, 11)}}});  // no such track
    pass(2.2);
    EXPECT_LT(level(400), 0.001);

    play();
    EXPECT_TRUE(radio->envelope().playing);
    ASSERT_TRUE(preferences.set({.muted = true}));
    // Too short for a poll: muting acts on the spot, while changes on the server need up to two
    // seconds.
    pass(0.1);
    EXPECT_LT(level(400), 0.001);
    EXPECT_FALSE(radio->envelope().playing);
    ASSERT_TRUE(preferences.set({}));

    play();
    // This part stands last, because say() needs the revision that is lost here.
    state = Json();  // no answer that makes sense
    pass(20);
    EXPECT_GT(level(400), 0.7) << "what is known holds for a while";
    pass(11);
    EXPECT_LT(level(400), 0.001);
}

TEST_F(RadioTest, ASongThatDidNotComeIsAskedForAgain) {
    replies[path(400)] = refused(503);
    say({{"decks", {deck(400, 11)}}});
    pass(4);
    EXPECT_LT(level(400), 0.001);
    replies[path(400)] = ok(song(400));
    // The song is asked for again within these 11 seconds, without a new word from the disc
    // jockey.
    pass(11);
    EXPECT_GT(level(400), 0.7);
}

TEST_F(RadioTest, BelievesNoOlderNewsAndAsksEveryTwoSeconds) {
    say({{"decks", {deck(400, 11)}}});
    pass(3);
    polls = 0;
    // Set directly, as say() would raise the revision. The state says off air, but is older than
    // the known revision 2, so the song goes on.
    state["revision"] = 1;
    state["onAir"] = false;
    pass(8);
    EXPECT_EQ(polls, 4);
    EXPECT_GT(level(400), 0.7);
}

struct RadioDialogTest : RadioTest {
    RadioDialogTest() {
        // The dialog has its own radio, so the one of the stage must not poll as well and answer
        // for it.
        radio.reset();
        replies["/api/map-playlist"] = refused(503);
        say({{"decks", {deck(400, 11)}}});
    }
    void live(double time) {
        for (; time > 0; time -= 1.0 / 60) {
            screen->player.frame();
            connection->update();
            place.update(1.0 / 60, "meadow");
            dialog.update(1.0 / 60);
        }
    }
    // What has been asked for meanwhile.
    bool asks(const char* path, double time = 2.5) {
        // Earlier calls are dropped, so the answer is about this stretch of time. The usual 2.5
        // seconds hold at least one poll.
        http.calls.clear();
        live(time);
        return std::any_of(http.calls.begin(), http.calls.end(),
                           [path](const auto& call) { return call.request.url.ends_with(path); });
    }

    std::unique_ptr<Interface> interface = *Interface::open(screen->services());
    SongMarks marks;
    MapPlaylist place{screen->services(), *connection, marks};
    RadioDialog dialog{screen->services(), *interface, *connection,
                       preferences,        place,      *RadioDialog::Data::load(package)};
    engine::Player& player = screen->player;
};

TEST_F(RadioDialogTest, TunesInInPlaceOfTheMusicOfThePlaceUntilTheWorldIsLost) {
    dialog.open();
    live(0.1);
    EXPECT_TRUE(player.sees("SANCTUARY RADIO · Tune in to listen"));
    EXPECT_FALSE(player.sees("GM · Open radio mixer"));
    EXPECT_FALSE(asks("/api/dj/state"));
    player.click("Tune in");
    EXPECT_TRUE(asks("/api/dj/state"));
    EXPECT_TRUE(player.sees("SANCTUARY RADIO · ON AIR"));
    player.tap(engine::Key::escape);
    EXPECT_TRUE(asks("/api/dj/state")) << "it plays on";
    // While the radio plays, the music of the place must not even ask for its list.
    EXPECT_FALSE(asks("/api/map-playlist", 5));

    dialog.open();
    player.click("Tune out");
    EXPECT_TRUE(asks("/api/map-playlist")) << "at once";
    player.click("Tune in");
    // Losing the world tunes out by itself, and tuning in again is refused with a message.
    connection->disconnect_world();
    live(0.1);
    EXPECT_FALSE(dialog.tuner().tuned());
    player.click("Tune in");
    EXPECT_TRUE(player.sees("This audio source is unavailable or out of range."));
}

TEST_F(RadioDialogTest, AStationThatSomebodyCarriesIsHeardNearThem) {
    RadioTuner& tuner = dialog.tuner();
    // A reach of 0 or 81 is refused at the choice, before distance plays a part.
    for (const double reach : {0.0, 81.0}) EXPECT_FALSE(tuner.choose({.actor = "them", .reach = reach}));
    ASSERT_TRUE(tuner.choose({.actor = "them", .reach = 16}));
    std::optional<double> away;
    // The capture by reference lets the test move the carrier by changing away; an empty value
    // means that nobody knows where they are.
    tuner.distance_to = [&away](std::string_view) { return away; };
    EXPECT_FALSE(tuner.tune_in());
    away = 8;
    EXPECT_TRUE(tuner.tune_in());
    live(3);
    // Half way out, at 8 of 16, a quarter of the volume is left, which fits the square of the
    // remaining half.
    EXPECT_NEAR(screen->services().sound.bus("Dor119RadioMaster").volume(), engine::to_db(0.25), 0.01);
    // Beyond the reach the next updates tune out, without a call from the test.
    away = 17;
    live(0.1);
    EXPECT_FALSE(tuner.tuned());
}

}  // namespace
}  // namespace game
