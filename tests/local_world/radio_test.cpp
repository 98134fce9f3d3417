/*
 * Lets a radio play from a small package made in memory and looks at the state that games would
 * get. The state has two decks, a crossfader that says which one is heard, and a transition that
 * says when the other takes over; its revision rises as that happens. The tests ask for the state
 * at chosen times, mix it by hand, open the radio anew from what it saved, and take its songs
 * away.
 */
#include "local_world/radio.h"

#include <gtest/gtest.h>

namespace local_world {
namespace {

using engine::Json;

struct RadioTest : testing::Test {
    // A fade of 32 beats at 125 a minute lasts 15.36 seconds. The songs last 115.2, 105, 15.36 and
    // 122.88 seconds, so "short" would be all fade and is the one to be left out.
    RadioTest() {
        put("local-world/playlists.json",
            R"({"playlists": {"club": {"name": "Club", "songs": ["slow", "quick", "short", "long"]}}, "maps": {}, "fights": {},
                "radio": {"playlist": "club", "beatsPerMinute": 125, "fadeBeats": 32, "volume": 0.5,
                          "dj": {"id": "vossk:1", "name": "V", "robot": "kestrel", "place": [1, 2, 3]}}})");
        add("slow", 100, 192);
        add("quick", 128, 224);
        add("short", 125, 32);
        add("long", 125, 256);
    }
    void put(const std::string& path, std::string_view text) {
        const engine::ByteView bytes = engine::as_bytes(text);
        package.files[path] = engine::Bytes(bytes.begin(), bytes.end());
    }
    void add(const std::string& name, double tempo, double beats) {
        put("audio/music/" + name + ".ogg", name);
        // The length follows from the other two, as 192 beats at 100 a minute make 115.2 seconds.
        put("audio/music/" + name + ".json",
            engine::write_json(
                {{"title", name}, {"seconds", beats * 60 / tempo}, {"beatsPerMinute", tempo}, {"beats", beats}}));
    }

    // The world is built with the clock, so the clock has to be declared before it.
    engine::MemoryPackage package;
    engine::ManualClock clock;
    World world{clock};
    Requests requests;
};

TEST_F(RadioTest, FadesFromEachSongIntoTheNextAndNeverStops) {
    const Music music = *Music::load(package, {});
    Radio radio(world, requests, music, *Radio::Data::load(package));
    Json before;
    std::vector<std::string> heard;
    // Ten minutes in steps of half a second, long enough for the songs to come around again.
    for (std::int64_t now = 1'800'000'000'000; now < 1'800'000'600'000; now += 500) {
        const Json state = radio.state(now)["state"];
        const std::size_t side = state["crossfader"], other = 1 - side;
        const Json &deck = state["decks"][side], &next = state["decks"][other], &fade = state["transition"];
        if (before.is_null() || before["revision"] != state["revision"]) {
            heard.push_back(deck["trackId"]);
            if (!before.is_null()) {
                EXPECT_EQ(state["revision"], before["revision"].get<std::int64_t>() + 1);
                // The deck that is heard now was the waiting one a step before and has to be the
                // same in everything, or a game would start the song again.
                EXPECT_EQ(deck, before["decks"][side]) << "it plays on";
                // The change is noticed at most one step after the end of the fade.
                EXPECT_NEAR(double(now), before["transition"]["end"].get<double>(), 500);
            }
        }
        EXPECT_LT(deck["at"], now);
        EXPECT_LT(now, fade["end"]);
        EXPECT_EQ(next["at"], fade["start"]);
        // The next deck must be announced as playing 4 seconds before the fade at the latest, so
        // that a game has two chances to hear of it.
        EXPECT_TRUE(next["playing"] || double(now) < fade["start"].get<double>() - 4000) << "games ask every 2 s";
        // A beat at 125 a minute takes 60'000 / 125 = 480 ms.
        EXPECT_NEAR(fade["end"].get<double>() - fade["start"].get<double>(), 32 * 480, 0.01);
        before = state;
    }
    ASSERT_GT(heard.size(), 6u);
    // Three songs take turns, so each must equal the one three before it. With at least seven
    // heard, four or more pairs are compared.
    for (std::size_t i = 3; i < heard.size(); ++i) EXPECT_EQ(heard[i], heard[i - 3]) << "what is too short stays out";
}

TEST_F(RadioTest, GameMastersMixItAndFindItSoAfterARestart) {
    // The clock counts seconds while state() takes milliseconds.
    clock.advance(1'800'000'000);
    Json kept;
    const Music music = *Music::load(package, {});
    // Opens the radio with what was last kept, which is nothing the first time. The callback
    // stands in for the disk: it stores the mix in kept and reports success.
    const auto open = [&] {
        Radio::Data data = *Radio::Data::load(package);
        data.mixed = kept;
        return std::make_unique<Radio>(world, requests, music, std::move(data),
                                       [&](const Json& mixed) { return kept = mixed, engine::Result<void>(); });
    };
    auto radio = open();
    const Json before = radio->state(world.now())["state"];
    const std::size_t side = before["crossfader"], other = 1 - side;
    EXPECT_EQ(radio->mix({{"action", "next"}, {"trackId", "short"}}).status, 409)
        << "nothing of it would be heard alone";
    EXPECT_EQ(radio->mix({{"action", "next"}, {"trackId", "quick"}}).status, 200);
    // The tone is far below what is allowed and gets limited to -24 instead of being refused.
    EXPECT_EQ(radio->mix({{"action", "tone"}, {"deck", side}, {"low", -99}, {"echo", 0.5}}).status, 200);
    EXPECT_EQ(radio->mix({{"action", "master"}, {"volume", 0.25}}).status, 200);
    const Json fade = {{"action", "fade"}};
    const Json mixed = radio->mix(fade).body["state"];
    EXPECT_EQ(mixed["decks"][other]["trackId"], "quick");
    EXPECT_EQ(mixed["decks"][side]["at"], before["decks"][side]["at"]) << "it plays on";
    EXPECT_EQ(mixed["decks"][side]["low"], -24);
    EXPECT_EQ(mixed["master"], 0.25);
    // Asked for by hand, the fade begins 4 to 8 seconds from now and not at the end of the song.
    EXPECT_NEAR(mixed["transition"]["start"].get<double>(), double(world.now()) + 6000, 2000);
    // Asking again during the same fade is no error, and the revision below shows that it did not
    // cause a second change.
    EXPECT_EQ(radio->mix(fade).status, 200);
    EXPECT_EQ(radio->mix({{"action", "air"}, {"on", false}}).body["state"]["onAir"], false);

    // The new radio is made before the old one goes, so it has to take the mix from kept.
    radio = open();
    // Thirty seconds are more than the wait of up to 8 and the fade of 15.36 together, so "quick"
    // has taken over and the revision is one higher.
    clock.advance(30);
    const Json after = radio->state(world.now())["state"];
    EXPECT_EQ(after["revision"], before["revision"].get<std::int64_t>() + 1);
    EXPECT_EQ(after["decks"][other]["trackId"], "quick");
    EXPECT_EQ(after["onAir"], false);
}

TEST_F(RadioTest, IsOffTheAirOnceItsSongsAreTakenAway) {
    // Not const here, because the playlist is edited while the radio already plays from it.
    Music music = *Music::load(package, {});
    Radio radio(world, requests, music, *Radio::Data::load(package));
    const Json before = radio.state(1'800'000'000'000)["state"];
    const Json emptied = {
        {"action", "save"}, {"id", "club"}, {"name", "Club"}, {"trackIds", Json::array()}, {"expectedRevision", 1}};
    ASSERT_EQ(music.edit(emptied).status, 200);
    const Json after = radio.state(1'800'000'001'000)["state"];
    EXPECT_EQ(after["onAir"], false);
    // Going off the air must not set the revision back to the beginning.
    EXPECT_EQ(after["revision"], before["revision"]) << "games believe nothing older than what they know";
}

TEST_F(RadioTest, ItsDjDancesOnlyWhileThereAreSongs) {
    // The order matters: the second round spoils the package, and nothing mends it again.
    for (const bool songs : {true, false}) {
        // A world for each round, or the DJ of the first would still be found in the second.
        World own(clock);
        // Each song falls out for a different reason: one loses its sound, one its description,
        // one becomes too short. The fourth was too short from the start.
        if (!songs)
            package.files.erase("audio/music/slow.ogg"), put("audio/music/quick.json", "{}"), add("long", 125, 8);
        const Music music = *Music::load(package, {});
        Radio radio(own, requests, music, *Radio::Data::load(package));
        EXPECT_EQ(radio.state(0)["state"]["onAir"], songs);
        const PlayerRow* dj = own.tables.players.find("vossk:1");
        ASSERT_EQ(dj != nullptr, songs);
        if (!songs) continue;
        // Copied before the beat, since the row may change under the pointer. Afterwards it is
        // looked up anew.
        const float pose = dj->clip_time;
        clock.advance(0.4);
        own.beat();
        EXPECT_NE(own.tables.players.find("vossk:1")->clip_time, pose);
    }
}

}  // namespace
}  // namespace local_world
