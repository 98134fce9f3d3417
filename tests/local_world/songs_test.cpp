// Songs on their way from a game master to everybody's ears, over real connections.
#include <fstream>

#include "engine/base/digest.h"
#include "engine/sound/clip.h"
#include "engine/sound/recording.h"
#include "local_world/song_uploads.h"
#include "tests/local_world/server_test.h"

namespace local_world {
namespace {

using engine::Json;

// Reads the bytes unchanged, as hashes and lengths depend on them. A file that can't be opened
// gives an empty string.
std::string content(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

// Makes a steady tone and returns the saved WAV file's bytes. The tone turns 0.05 radians a frame,
// about 382 Hz at 48000 frames a second. Loudness 0 makes silence of the same length. Each call
// overwrites the same recording.wav and leaves it there.
std::string recording(double seconds, double loudness = 0.3) {
    // Left and right alternate, so 8 seconds are 384000 frames but 768000 values. Below, i / 2
    // gives both sides of a frame the same value.
    std::vector<float> stereo(2 * static_cast<std::size_t>(seconds * 48000));
    for (std::size_t i = 0; i < stereo.size(); ++i)
        stereo[i] = static_cast<float>(loudness * std::sin(static_cast<double>(i / 2) * 0.05));
    const std::filesystem::path file = testing::TempDir() + "/recording.wav";
    EXPECT_TRUE(engine::save_recording(stereo, file));
    return content(file);
}

class SongsTest : public ServerTest {
protected:
    // Each call brings in another player, so two calls give two separate senders.
    Player& master() {
        Player& made = player();
        set_role(made, "game_master");
        return made;
    }

    Player::Answer start(Player& by, std::size_t size, std::string_view name = "Rain_on tin.wav") {
        return run(by.ask("/api/playlists/upload/start", {{"name", name}, {"size", size}}));
    }
    // Cuts out piece number `number`, counted from 0. The last one may be shorter, as substr stops
    // at the end of the file. A number that starts beyond the end throws.
    Player::Answer send(Player& by, const std::string& id, std::size_t number, const std::string& file) {
        constexpr std::size_t piece = SongUploads::piece_bytes;
        return run(by.send(fmt::format("/api/playlists/upload/chunk/{}/{}", id, number),
                           file.substr(number * piece, piece), "application/octet-stream"));
    }
    Player::Answer finish(Player& by, const std::string& id) {
        return run(by.ask("/api/playlists/upload/finish/" + id, Json::object()));
    }
    // The last job in the list is taken for the newest one, so a test looks at one upload at a
    // time.
    Json job(Player& by) { return run(by.ask("/api/playlists/upload/jobs")).body["jobs"].back(); }
    // The job once it is done.
    Json upload(Player& by, const std::string& file) {
        // The number of pieces follows from the chunkSize in the answer, while send() cuts by
        // piece_bytes. The two have to agree, or bytes would be skipped or sent twice.
        const Player::Answer started = start(by, file.size());
        const std::string id = engine::text_or(started.body, "id");
        const auto piece = started.body["chunkSize"].get<std::size_t>();
        for (std::size_t number = 0; number * piece < file.size(); ++number)
            EXPECT_EQ(send(by, id, number, file).status, 200) << number;
        EXPECT_EQ(finish(by, id).status, 200);
        // Finishing only begins the conversion, so this asks again until the status changes. A
        // failed job ends the wait too, and the caller checks which it was.
        while (job(by)["status"] == "converting") {
        }
        return job(by);
    }
    // Counts whatever lies in the songs folder, finished or half sent, so a test sees leftovers of
    // both kinds.
    std::size_t files_left() const {
        return static_cast<std::size_t>(std::ranges::distance(std::filesystem::directory_iterator(state_ / "songs")));
    }
};

TEST_F(SongsTest, WhatIsSentIsHeardWhereItIsAssignedAlsoAfterARestart) {
    Player& ada = master();
    const Json sent = upload(ada, recording(8));
    ASSERT_EQ(sent["status"], "ready") << sent;
    // The song stands in the list twice on purpose: both entries must come back as tracks, though
    // there is just one file.
    const std::string song = sent["metadata"]["id"], list = "playlist-" + std::string(32, 'a');
    Json state = run(ada.ask("/api/playlists", {{"action", "save"},
                                                {"id", list},
                                                {"name", " Rain "},
                                                {"trackIds", {song, song}},
                                                {"expectedRevision", 0}}))
                     .body;
    // Assigning names the revision of the map, not that of the playlist, so it is taken from the
    // answer to the save.
    const Json meadow = state["maps"][0];
    state = run(ada.ask("/api/playlists", {{"action", "assign"},
                                           {"mapId", meadow["id"]},
                                           {"playlistId", list},
                                           {"gainDb", -6},
                                           {"expectedRevision", meadow["revision"]}}))
                .body;
    EXPECT_EQ(state["maps"][0]["playlistId"], list);

    // The first round listens in the running server, the second after a restart, when list,
    // assignment and song must come from what was kept.
    for (const bool again : {false, true}) {
        if (again) restart();
        Player& bob = player();
        run(bob.ask("/api/session"));
        const Json heard = run(bob.ask("/api/map-playlist", {{"mapId", meadow["id"]}})).body;
        EXPECT_EQ(heard["binding"]["gainDb"], -6);
        ASSERT_EQ(heard["playlist"]["tracks"].size(), 2u) << heard;
        const Json& track = heard["playlist"]["tracks"][0];
        // The title comes from the file name "Rain_on tin.wav": the underscore became a space and
        // the ending went.
        EXPECT_EQ(track["title"], "Rain on tin");
        const Json& source = track["codecs"]["vorbis"];
        const std::string file = run(bob.ask(source["url"], nullptr, "GET")).content;
        EXPECT_EQ(engine::sha256_hex(file), source["sha256"]);
        const engine::ByteView bytes = engine::as_bytes(file);
        const auto clip = engine::Clip::decode({bytes.begin(), bytes.end()});
        ASSERT_TRUE(clip) << clip.error();
        EXPECT_NEAR((*clip)->seconds(), 8, 0.01);
    }
    // What was sent is gone after the conversion, and neither the double entry nor the restart
    // made another copy.
    EXPECT_EQ(files_left(), 1u);
}

TEST_F(SongsTest, EveryUsualKindIsTaken) {
    Player& ada = master();
    // Called for the recording.wav it leaves behind, which ffmpeg turns into each kind below.
    recording(2);
    for (const std::string kind : {"m4a", "aac", "webm", "mp3"}) {
        const std::string sent = testing::TempDir() + "/sent." + kind;
        const std::string convert = "ffmpeg -v error -y -i " + testing::TempDir() + "/recording.wav -ar 48000 " + sent;
        ASSERT_EQ(std::system(convert.c_str()), 0);
        const Json done = upload(ada, content(sent));
        ASSERT_EQ(done["status"], "ready") << kind << done;
        const std::string song = content(state_ / "songs" / (done["metadata"]["id"].get<std::string>() + ".ogg"));
        const auto clip = engine::Clip::decode({song.begin(), song.end()});
        ASSERT_TRUE(clip) << kind << ": " << clip.error();
        // Looser than for the WAV, because these lossy formats work in whole frames and may pad
        // the ends.
        EXPECT_NEAR((*clip)->seconds(), 2, 0.1) << kind;
    }
}

TEST_F(SongsTest, WhatCannotBePlayedIsRefusedWithAReasonAndLeavesNothing) {
    Player& ada = master();
    EXPECT_EQ(start(ada, 0).body["error"], "There's no music in this file. Choose another.");
    // The limit itself is allowed: 100 << 20 is 104857600 bytes, and one more is refused. Only the
    // announced size counts here, as nothing has been sent yet.
    EXPECT_EQ(start(ada, (100 << 20) + 1).body["error"], "Too big. Save it as MP3 or Ogg, under 100 MiB.");
    EXPECT_EQ(start(ada, 100 << 20).status, 200);
    constexpr std::string_view broken = "We can't play this file. Save it as MP3 and try again.";
    // A good recording right beside the uploads. If the converter followed the list of files
    // below, it would find music there and the job would be ready instead of failed.
    const std::filesystem::path other = state_ / "songs/other.wav";
    std::ofstream(other) << recording(1);
    const std::pair<std::string, std::string_view> files[] = {
        {std::string(3000, 'x'), broken},
        {recording(1).substr(0, 40), broken},
        {"ffconcat version 1.0\nfile other.wav\n", broken},  // a list of files
        {recording(1, 0), "There's no music in this file. Choose another."},
    };
    // These files are refused only after the whole upload, since their sizes are fine. The forty
    // bytes stop before the end of a plain WAV header, which takes 44, and the last file is sound
    // in form but silent.
    for (const auto& [file, reason] : files) {
        const Json done = upload(ada, file);
        EXPECT_EQ(done["status"], "failed");
        EXPECT_EQ(done["error"], reason);
    }
    // The test put this one there itself, so it must go before counting what the failed uploads
    // left.
    std::filesystem::remove(other);
    EXPECT_EQ(files_left(), 0u);
}

TEST_F(SongsTest, PiecesComeInOrderFromTheirOwnSenderAndAllOfThem) {
    Player &ada = master(), &bea = master();
    const std::string file = recording(12);  // three pieces
    const std::string id = engine::text_or(start(ada, file.size()).body, "id");
    EXPECT_EQ(send(ada, id, 1, file).status, 409) << "the first is missing";
    EXPECT_EQ(send(ada, id, 0, file).status, 200);
    EXPECT_EQ(send(ada, id, 0, file).status, 409) << "it was there already";
    // Another game master gets the same answer as for an id that doesn't exist.
    EXPECT_EQ(send(bea, id, 1, file).status, 404);
    EXPECT_EQ(send(ada, "../../x", 1, file).status, 404);
    // The extra bytes hang on the end of the file, so piece 1 is still the same full piece and is
    // taken. They show only in piece 2.
    EXPECT_EQ(send(ada, id, 1, file + "more").status, 200);
    // Finishing too early is refused but doesn't end the upload: piece 2 is still taken at the end
    // of this test.
    EXPECT_EQ(finish(ada, id).body["error"], "Part of the song got lost. Upload it again.");
    EXPECT_EQ(send(ada, id, 2, file + "more").status, 409) << "more than was announced";

    // The role is asked for with every piece, not just at the start. Losing it stops the sender,
    // and getting it back lets the same upload go on.
    set_role(ada, "player");
    EXPECT_EQ(send(ada, id, 2, file).status, 403);
    set_role(ada, "game_master");
    EXPECT_EQ(send(ada, id, 2, file).status, 200);
}

TEST_F(SongsTest, WhatNobodyFinishesGoes) {
    Player& ada = master();
    const std::string file = recording(12);
    const auto begin = [&] { return engine::text_or(start(ada, file.size()).body, "id"); };
    const std::string first = begin();
    send(ada, first, 0, file);
    EXPECT_EQ(files_left(), 1u);
    // A new start by the same sender drops the one before, file and id. It makes no file of its
    // own until its first piece comes, hence the count of 0.
    const std::string second = begin();
    EXPECT_EQ(files_left(), 0u);
    EXPECT_EQ(send(ada, first, 1, file).status, 404);
    send(ada, second, 0, file);
    pass(301);
    EXPECT_EQ(files_left(), 0u);

    send(ada, begin(), 0, file);
    // A half sent song doesn't outlive a restart, unlike a finished one.
    restart();
    EXPECT_EQ(files_left(), 0u);
}

}  // namespace
}  // namespace local_world
