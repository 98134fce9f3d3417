/*
 * Checks two layers of the music that a server names for a place. The first tests drive the track
 * store alone: it fetches a file, compares it with the size and digest it was promised, and keeps
 * a few on the disk. The others run a playlist in a scripted world, where answer() sets what the
 * server says, pass() lets time go by and returns what was fetched, and level() tells whether
 * anything sounds. Songs last well under a second, so the lengths given to pass() decide which
 * song is reached.
 */
#include "game/sound/map_playlist.h"

#include "tests/game/sound/shipped_sounds.h"
#include "tests/support/scripted_world.h"

namespace game {
namespace {

using engine::HttpRequest;
using engine::ScriptedHttp;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

MusicTrack track_of(const std::string& file) {
    return {.sha256 = engine::sha256_hex(file),
            .bytes = static_cast<std::int64_t>(file.size()),
            .url = "https://game.test/audio/music/a"};
}

struct TrackStoreTest : ShippedSounds {
    std::string acquire(const MusicTrack& track) {  // what went wrong
        std::string problem = "still waits";
        // The lambda captures nothing, since it is gone before the coroutine ends; what the
        // coroutine needs comes as parameters, which live in its own frame.
        tasks.start([](VerifiedTrackStore& from, MusicTrack wanted, std::string& out) -> engine::Task<> {
            const auto clip = co_await from.acquire(std::move(wanted));
            out = clip ? "" : clip.error();
        }(store, track, problem));
        // One frame has to be enough for the scripted answer to arrive, or the text "still waits"
        // is returned.
        player.frame();
        return problem;
    }
    void serve(const std::string& body, int status = 200) {
        // Captures copies, because the rule is called long after serve() has returned.
        machine.http.rule = [=](const HttpRequest&) { return ScriptedHttp::answer(status, body); };
    }

    VerifiedTrackStore store{services, {.root = "songs", .most_tracks = 2, .most_bytes = 60000}};
    // Declared after the store, so the tasks are destroyed before the store they refer to.
    engine::Tasks tasks;
};

TEST_F(TrackStoreTest, KeepsNothingButTheVeryFileThatWasNamed) {
    const std::string song = wav(0.1);
    std::string damaged = song;
    // Byte 500 lies behind the 44 bytes of the header, so length and format stay right and just
    // the digest tells the damage.
    damaged[500] ^= 1;
    const char* refused = "Music download failed integrity or transport checks";
    for (const std::string& wrong : {damaged, song.substr(0, 700), std::string()}) {
        serve(wrong);
        EXPECT_EQ(acquire(track_of(song)), refused);
    }
    // The right bytes under a wrong status are refused too.
    serve(song, 404);
    EXPECT_EQ(acquire(track_of(song)), refused);
    EXPECT_THAT(machine.user_files.files, IsEmpty());

    serve(song);
    machine.user_files.full = true;
    EXPECT_EQ(acquire(track_of(song)), "") << "it plays also where it can't be kept";
    EXPECT_THAT(machine.user_files.files, IsEmpty());
    machine.user_files.full = false;
    // The song heard from the full disk was not stored, so this call has to fetch it once more;
    // the next one finds it.
    EXPECT_EQ(acquire(track_of(song)), "");
    const std::size_t asked = machine.http.calls.size();
    EXPECT_EQ(acquire(track_of(song)), "");
    EXPECT_EQ(machine.http.calls.size(), asked) << "it lies here";

    machine.user_files.files.at("songs/" + track_of(song).sha256 + ".audio")[500] ^= 1;  // on the disk
    EXPECT_EQ(acquire(track_of(song)), "");
    EXPECT_EQ(machine.http.calls.size(), asked + 1) << "and is fetched again when it is damaged";
}

TEST_F(TrackStoreTest, MakesRoomByWhatWasNotHeardForTheLongestTime) {
    const std::string songs[] = {wav(0.1), wav(0.11), wav(0.12)};
    const auto fetch = [&](const std::string& song) {
        serve(song);
        EXPECT_EQ(acquire(track_of(song)), "");
    };
    fetch(songs[0]);
    fetch(songs[1]);
    // Hearing the first song again makes the second the one unheard for longest. The three files
    // have about 32000 bytes together, under the limit of 60000, so it is the limit of two tracks
    // that drives one out.
    fetch(songs[0]);
    fetch(songs[2]);
    EXPECT_TRUE(store.find(track_of(songs[0])));
    EXPECT_FALSE(store.find(track_of(songs[1])));
    EXPECT_TRUE(store.find(track_of(songs[2])));
    // One second is 48000 samples of 2 bytes and a header, 96044 bytes, more than the whole cache
    // may hold.
    EXPECT_EQ(acquire(track_of(wav(1))), "Music cache budget exceeded");
}

struct MapPlaylistTest : ScriptedWorld {
    MapPlaylistTest() {
        screen.emplace(static_cast<test::Machine&>(*this));
        enter();
        music.emplace(screen->services(), *connection, marks);
        http.calls.clear();
        answer({"one", "two", "three"});
        for (const char* id : {"one", "two", "three"}) replies[path(id)] = ok(song(id));
    }
    static std::string path(const std::string& id) { return "/audio/music/" + id; }
    static std::string song(const std::string& id) {
        // Different lengths give the songs different digests; the tests also count on these times.
        return ShippedSounds::wav(id == "one" ? 0.5 : id == "two" ? 0.6 : id == "three" ? 0.7 : 0.8);
    }
    void answer(const std::vector<std::string>& ids, int revision = 1) {
        Json tracks = Json::array();
        for (const std::string& id : ids) {
            const Json vorbis = {
                {"url", path(id)}, {"sha256", engine::sha256_hex(song(id))}, {"bytes", song(id).size()}};
            tracks.push_back({{"id", id}, {"codecs", {{"vorbis", vorbis}}}});
        }
        const Json body = {{"mapId", "meadow"},
                           {"binding", {{"playlistId", "songs"}, {"revision", 1}, {"gainDb", 0}}},
                           {"playlist", {{"revision", revision}, {"tracks", tracks}}}};
        replies["/api/map-playlist"] = ok(engine::write_json(body));
    }
    double level() {  // the loudest of what is heard now
        std::vector<float> samples;
        speaker.record_into(&samples);
        screen->player.wait(0.05);
        speaker.record_into(nullptr);
        return *std::max_element(samples.begin(), samples.end());
    }
    // Lets time pass in the place, and tells what was fetched meanwhile.
    std::vector<std::string> pass(double seconds, const char* area = "meadow") {
        http.calls.clear();
        // The time saved up in unheard goes into one single update and is spent by it, so the next
        // pass() starts from zero again.
        music->update(std::exchange(unheard, 0), area, fight, rest);
        for (; seconds > 0; seconds -= 0.02) {
            screen->player.frame();
            connection->update();
            music->update(0.02, area, fight, rest);
        }
        std::vector<std::string> asked;
        for (const ScriptedHttp::Call& call : http.calls) {
            const std::string what = call.request.url.substr(17);
            if (what.starts_with("/audio") || what == "/api/map-playlist")
                asked.push_back(what.substr(what.rfind('/') + 1));
        }
        return asked;
    }

    double unheard = 0;  // seconds that pass at once, before the next
    double rest = 0;
    bool fight = false;
    std::optional<test::HeadlessScreen> screen;
    SongMarks marks;
    std::optional<MapPlaylist> music;
};

TEST_F(MapPlaylistTest, IsAlsoHeardBesideTheWorld) {
    connection->stop_world("Local practice");
    pass(0.2);
    EXPECT_GT(level(), 0.1);
}

TEST_F(MapPlaylistTest, PlaysOneSongAfterTheOtherAndPassesOverWhatCanNotBeHad) {
    replies[path("two")] = ok("something else");
    EXPECT_THAT(pass(0.4), ElementsAre("map-playlist", "one"));
    EXPECT_GT(level(), 0.05);
    // The first song ends at 0.5 s, within this pass. The second fails its digest, so the third is
    // fetched right after it.
    EXPECT_THAT(pass(0.4), ElementsAre("two", "three"));
    EXPECT_GT(level(), 0.05);
    EXPECT_THAT(pass(0.8), IsEmpty()) << "the first lies here";
    EXPECT_GT(level(), 0.05);
}

TEST_F(MapPlaylistTest, IsHeardInTheEndThoughNoSongCameAtFirst) {
    for (const char* id : {"one", "two", "three"}) replies[path(id)] = refused(503);
    // In ten seconds each song is tried once, not in every frame; a later round tries again.
    EXPECT_THAT(pass(10), ElementsAre("map-playlist", "one", "two", "three"));
    replies[path("one")] = ok(song("one"));
    EXPECT_THAT(pass(30), Contains("one"));
    EXPECT_GT(level(), 0.05);
}

TEST_F(MapPlaylistTest, ANewRevisionStartsAnewAndTheSameOneGoesOn) {
    answer({"one"});
    EXPECT_THAT(pass(0.2), ElementsAre("map-playlist", "one"));
    // Under the same revision the changed list is ignored and just the question is seen. Under
    // revision 2 the new song is fetched. The 15 seconds at once make the next question due.
    for (const auto& [ids, revision, fetched] :
         std::vector<std::tuple<std::vector<std::string>, int, std::vector<std::string>>>{
             {{"two"}, 1, {"map-playlist"}}, {{"two"}, 2, {"map-playlist", "two"}}}) {
        answer(ids, revision);
        unheard = 15;
        EXPECT_EQ(pass(0.2), fetched) << revision;
        EXPECT_GT(level(), 0.05);
    }
    answer({}, 3);
    unheard = 15;
    pass(2);
    EXPECT_EQ(level(), 0);
}

TEST_F(MapPlaylistTest, GoesOnWhereItWasLeft) {
    // The first song takes 0.5 s, so the second is left after about 0.2 of its 0.6 s.
    EXPECT_THAT(pass(0.7), ElementsAre("map-playlist", "one", "two"));
    pass(2, "cellar");
    EXPECT_THAT(pass(0.2), ElementsAre("map-playlist")) << "it has the second song, and is in its midst";
    EXPECT_THAT(pass(0.4), ElementsAre("three"));

    // The marks live outside the playlist, so a new one takes up what the old one left.
    music.emplace(screen->services(), *connection, marks);  // in another scene
    EXPECT_THAT(pass(0.2), ElementsAre("map-playlist"));
    EXPECT_LT(marks.at("songs 1 1").seconds, 0.7);
    // Songs count from 0, so 2 is the third, left before the end of its 0.7 s.
    EXPECT_EQ(marks.at("songs 1 1").song, 2u);

    pass(0.1, "cellar");
    // The mark belongs to the old revision; under the new one the list begins with its first song.
    answer({"new", "one"}, 2);
    replies[path("new")] = ok(song("new"));
    EXPECT_THAT(pass(0.2), ElementsAre("map-playlist", "new")) << "another playlist by now";
}

TEST_F(MapPlaylistTest, RestsBetweenSongsButNotInAFight) {
    rest = 3;
    EXPECT_THAT(pass(1), ElementsAre("map-playlist", "one"));
    EXPECT_EQ(level(), 0);
    EXPECT_THAT(pass(2), IsEmpty());
    // The first song ended at 0.5 s, so the rest of 3 s is over at about 3.5 s, in the middle of
    // this pass.
    EXPECT_THAT(pass(1.5), ElementsAre("two"));
    fight = true;
    // The second song ends at about 4.1 s and its rest would last to 7.1 s; this pass is over
    // before 5.6 s, so the fight must have cut it short.
    EXPECT_THAT(pass(1), Contains("three"));
}

TEST_F(MapPlaylistTest, AsksAtOnceWhenAFightBeginsOrEnds) {
    pass(0.2);
    for (const bool now : {true, false}) {
        fight = now;
        EXPECT_THAT(pass(0.2), Contains("map-playlist"));
        // A change of the fight asks once, not for as long as it lasts.
        EXPECT_THAT(pass(0.2), Not(Contains("map-playlist")));
    }
}

TEST_F(MapPlaylistTest, AnotherPlaceHasItsOwnMusic) {
    pass(0.2);
    EXPECT_GT(level(), 0.05);
    EXPECT_THAT(pass(2, "cellar"), ElementsAre("map-playlist")) << "the answer is for the meadow";
    EXPECT_EQ(level(), 0);
    EXPECT_THAT(pass(0.2), ElementsAre("map-playlist"));
    EXPECT_GT(level(), 0.05);
}

}  // namespace
}  // namespace game
