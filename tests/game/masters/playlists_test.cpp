// The playlists of the world: what is edited stays until it is saved, and songs arrive piece by piece.
#include <fstream>

#include "game/masters/playlist_editor.h"
#include "tests/support/feature_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct PlaylistsTest : FeatureTest {
    PlaylistsTest() {
        const auto usual = http.rule;
        // The usual rule is kept and asked last, so the scripted replies still serve the other
        // addresses. Pieces of a song are only noted here and then answered by that rule, which
        // leaves a piece with no reply waiting.
        http.rule = [this, usual](const engine::HttpRequest& request) -> std::optional<engine::HttpReply> {
            const std::string path = request.url.substr(connection->origin().size());
            if (path == "/api/playlists") return edit(*engine::parse_json(request.body));
            if (path.starts_with("/api/playlists/upload/chunk/")) pieces.push_back(request.body);
            return usual(request);
        };
        for (const char* path : {"/api/session", "/api/account"})
            replies[path] = ok(R"({"id":"u1","role":"game_master","registered":true})");
        replies["/api/playlists/upload/jobs"] = ok(R"({"jobs":[]})");
        // The world is handed over as a parameter because a coroutine keeps its parameters, while
        // captures would die with the temporary lambda at the end of this statement. The answer
        // carries the role, so it has to arrive before the editor opens.
        tasks.start([](WorldConnection& world) -> engine::Task<> { co_await world.api("/api/session"); }(*connection));
        pass(0.1);
        editor.open();
        pass(0.1);
    }
    engine::HttpReply edit(const Json& body) {
        // Noted before anything is refused, so failed requests are counted too. An expired session
        // refuses everything, a refusal spares reading, and whatever passes is answered with the
        // whole library.
        asked.push_back(body);
        if (expired) return refused(401);
        if (body["action"] != "read" && !refusal.empty()) return refused(409, refusal);
        // A save lands in the first place with revision 8, even that of a new playlist.
        if (body["action"] == "save")
            library["playlists"][0] = {
                {"id", body["id"]}, {"name", body["name"]}, {"trackIds", body["trackIds"]}, {"revision", 8}};
        return ok(engine::write_json(library));
    }
    void pass(double seconds) {
        for (double left = seconds; left > 0; left -= 0.05) {
            frame(0.05);
            editor.update(0.05);
        }
        game.player.frame();
    }
    void click(const char* text) { game.player.click(text), pass(0.1); }
    std::string screen() { return game.player.screen_text(); }

    void upload(std::string_view content) {
        const std::filesystem::path file = testing::TempDir() + "/Rain on tin.wav";
        // The temporary stream is closed at the end of the statement, so the file is complete
        // before it is chosen.
        std::ofstream(file, std::ios::binary) << content;
        game.host->choose_next(file);
        click("+ Upload songs");
    }

    // The song "gone" and the playlist "no more" are referred to but not listed, to show what
    // stands in for something missing.
    Json library = *engine::parse_json(R"({
        "playlists": [{"id": "a", "name": "Meadow", "trackIds": ["s1", "gone"], "revision": 7},
                      {"id": "b", "name": "Tower", "trackIds": [], "revision": 1}],
        "tracks": [{"id": "s1", "title": "Cat on the Bench"}, {"id": "s2", "title": "First Train"}],
        "maps": [{"id": "m", "name": "Sakura Meadow", "playlistId": "no more", "gainDb": -6, "revision": 3}]})");
    std::string refusal;
    bool expired = false;
    std::vector<Json> asked;
    std::vector<std::string> pieces;
    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    MasterGate gate{*connection};
    engine::Tasks tasks;
    PlaylistEditor editor{game.services(), *interface, *connection, gate};
};

TEST_F(PlaylistsTest, ADraftStaysUntilTheWorldHasIt) {
    EXPECT_THAT(screen(), HasSubstr("2. Unavailable song"));
    EXPECT_THAT(screen(), HasSubstr("Silence")) << "the map's playlist is no more";
    click("First Train");
    click("Add selected song");
    EXPECT_THAT(screen(), HasSubstr("3. First Train"));
    // The added song is the chosen one, so it moves from third to second place: s1, s2, gone.
    click("Move up");
    click("Refresh");
    EXPECT_THAT(screen(), HasSubstr("Save your playlist before refreshing."));
    click("+ New");
    EXPECT_THAT(screen(), HasSubstr("Save your playlist before creating another."));

    refusal = R"({"error": "Someone was faster."})";
    click("Save playlist");
    EXPECT_THAT(screen(), HasSubstr("Someone was faster. · Edits retained"));
    refusal.clear();
    click("Save playlist");
    EXPECT_THAT(screen(), HasSubstr("Playlist saved"));
    EXPECT_EQ(asked.back()["trackIds"], Json({"s1", "s2", "gone"}));
    EXPECT_EQ(asked.back()["expectedRevision"], 7);

    click("+ New");
    // The name can be typed at once after + New, with no click on a field. Blanks at its ends are
    // cut off, and revision 0 goes out for a playlist the world doesn't have yet.
    game.player.type(" Rain ");
    click("Save playlist");
    EXPECT_EQ(asked.back()["name"], "Rain");
    EXPECT_EQ(asked.back()["expectedRevision"], 0);
    EXPECT_EQ(asked.back()["id"].get<std::string>().size(), 41u);
}

TEST_F(PlaylistsTest, AMapGetsTheChosenPlaylistOnceItIsApplied) {
    click("Music of Sakura Meadow");
    click("Tower");
    // The one request is the reading at the start; choosing alone sends nothing.
    EXPECT_EQ(asked.size(), 1u);
    click("Apply to Sakura Meadow");
    const Json wanted = *engine::parse_json(
        R"({"action": "assign", "mapId": "m", "playlistId": "b", "gainDb": -6, "expectedRevision": 3})");
    // nlohmann::json sorts its keys, so converting both sides leaves the order out of the
    // comparison.
    EXPECT_EQ(nlohmann::json(asked.back()), nlohmann::json(wanted)) << "in whatever order";
    EXPECT_THAT(screen(), HasSubstr("Sakura Meadow default saved"));
}

TEST_F(PlaylistsTest, WhatSomebodyElseHasSavedIsEditedFromThenOn) {
    library["playlists"][0] = *engine::parse_json(R"({"id": "a", "name": "Dew", "trackIds": ["s2"], "revision": 9})");
    // The answer to this request brings the whole library. With no unsaved changes the editor
    // takes over revision 9 from it. Later, with some, it keeps both its songs and the 9 though
    // revision 10 has come, so that the save tells which version it builds on.
    click("Apply to Sakura Meadow");
    EXPECT_THAT(screen(), HasSubstr("1. First Train"));
    click("Cat on the Bench");
    click("Add selected song");
    library["playlists"][0]["revision"] = 10;
    click("Apply to Sakura Meadow");
    click("Save playlist");
    EXPECT_EQ(asked.back()["trackIds"], Json({"s2", "s1"}));
    EXPECT_EQ(asked.back()["expectedRevision"], 9) << "what one has changed oneself stays";
}

// By another window, for example. All windows close then, or they would hide the ways on.
TEST_F(PlaylistsTest, UnsavedChangesWaitForAWorldThatWasLost) {
    enter();
    click("First Train");
    click("Add selected song");
    line().state = engine::WebSocket::State::closed;
    line().close_code = 4001;
    pass(0.1);
    game.services().ui.close_windows();
    pass(0.1);
    EXPECT_FALSE(game.player.sees("PLAY ORDER"));
    // Nothing opens the editor here: it comes back by itself with its draft once the world is
    // there again.
    enter();
    pass(0.1);
    EXPECT_THAT(screen(), AllOf(HasSubstr("3. First Train"), HasSubstr("Unsaved changes")));
}

TEST_F(PlaylistsTest, ClosingAsksOnlyWhereWorkWouldBeLost) {
    click("First Train");
    click("Add selected song");
    game.player.tap(engine::Key::escape);
    click("Stay");
    EXPECT_THAT(screen(), HasSubstr("3. First Train"));
    game.player.tap(engine::Key::escape);
    // This throws the changes away, so the editor opens without the third song, and the last
    // escape closes it without asking.
    click("Close anyway");
    EXPECT_FALSE(game.player.sees("PLAY ORDER"));
    editor.open();
    pass(0.1);
    EXPECT_FALSE(game.player.sees("3. First Train"));
    game.player.tap(engine::Key::escape);
    EXPECT_FALSE(game.player.sees("PLAY ORDER"));
}

TEST_F(PlaylistsTest, ASongGoesOutInPiecesAndIsThereOnceItIsReady) {
    const std::string id(32, 'f');
    replies["/api/playlists/upload/start"] = ok(fmt::format(R"({{"id": "{}", "chunkSize": 4}})", id));
    for (int number : {0, 1, 2}) replies[fmt::format("/api/playlists/upload/chunk/{}/{}", id, number)] = ok("{}");
    replies["/api/playlists/upload/finish/" + id] = ok("{}");
    // Ten bytes in pieces of 4 make 4, 4 and 2; the last isn't filled up.
    upload("0123456789");
    pass(0.5);
    EXPECT_THAT(pieces, ElementsAre("0123", "4567", "89"));
    EXPECT_THAT(screen(), HasSubstr("Uploaded · converting for playback…"));
    // Two things have to come together: the job reports the song as ready, and the library, read
    // again, contains it.
    library["tracks"].push_back({{"id", id}, {"title", "Rain on tin"}});
    replies["/api/playlists/upload/jobs"] =
        ok(fmt::format(R"({{"jobs": [{{"status": "ready", "metadata": {{"id": "{}"}}}}]}})", id));
    pass(7.5);
    EXPECT_THAT(screen(), AllOf(HasSubstr("New songs are ready"), HasSubstr("Rain on tin")));
    const std::size_t questions = asked.size();
    // The same job is still reported as ready, but has been dealt with, so the library isn't read
    // again.
    pass(7.5);
    EXPECT_EQ(asked.size(), questions);
}

TEST_F(PlaylistsTest, ASongArrivesThoughTheLineToTheWorldBreaks) {
    enter();
    const std::string id(32, 'f'), piece = "/api/playlists/upload/chunk/" + id;
    replies["/api/playlists/upload/start"] = ok(fmt::format(R"({{"id": "{}", "chunkSize": 4}})", id));
    replies[piece + "/1"] = replies["/api/playlists/upload/finish/" + id] = ok("{}");
    // Eight bytes make exactly two pieces. The first has no scripted reply and is still under way
    // when the line closes; answering it afterwards lets the second piece and the finish follow.
    upload("01234567");
    pass(0.1);
    line().state = engine::WebSocket::State::closed;
    pass(0.1);
    http.calls.back().reply.resolve(ok("{}"));
    pass(0.5);
    EXPECT_THAT(screen(), HasSubstr("Uploaded · converting for playback…"));
}

TEST_F(PlaylistsTest, AFailedUploadSaysWhy) {
    const std::string id(32, 'f'), start = fmt::format(R"({{"id": "{}", "chunkSize": 4}})", id);
    const std::string piece = "/api/playlists/upload/chunk/" + id + "/0";
    struct Case {
        engine::HttpReply started, sent;
        const char* says;
    };
    // The start may fail by refusal, by an id that is too short or by a piece size one byte above
    // 5 MiB; the piece may fail by status or by an answer that is no JSON. The server's own words
    // come before the general ones. Each round starts a new upload, so a failure mustn't block the
    // next.
    for (const Case& c : std::vector<Case>{
             {refused(409, R"({"error": "One song at a time."})"), {}, "One song at a time."},
             {ok(R"({"id": "short", "chunkSize": 4})"), {}, "Invalid upload session"},
             {ok(fmt::format(R"({{"id": "{}", "chunkSize": 5242881}})", id)), {}, "Invalid upload session"},
             {ok(start), refused(302), "Upload connection failed"},
             {ok(start), ok("soon"), "Upload response unavailable"},
             {ok(start), refused(507), "Upload declined"},
             {ok(start), refused(507, R"({"error": "No room."})"), "No room."}}) {
        replies["/api/playlists/upload/start"] = c.started;
        replies[piece] = c.sent;
        upload("0123456789");
        pass(0.3);
        EXPECT_THAT(screen(), HasSubstr(c.says));
    }
    upload("");
    EXPECT_THAT(screen(), HasSubstr("Choose audio up to 100 MiB"));
}

TEST_F(PlaylistsTest, AnAnswerMayEndTheSessionThatAsked) {
    expired = true;
    click("Refresh");
    EXPECT_FALSE(game.player.sees("PLAY ORDER"));
    pass(10);
    // Opening and refreshing make two; after the 401 nothing is asked again, even in ten seconds.
    EXPECT_EQ(asked.size(), 2u);
}

TEST_F(PlaylistsTest, WhoeverLosesTheRoleSendsNothingFurther) {
    replies["/api/playlists/upload/start"] = ok(fmt::format(R"({{"id": "{}", "chunkSize": 4}})", std::string(32, 'f')));
    upload("0123456789");  // the first piece gets no answer
    pass(0.3);
    ASSERT_EQ(pieces.size(), 1u);
    // A 401 costs the role even when the request wasn't the editor's own. The piece under way is
    // then given up, and the other two never leave.
    replies["/api/elsewhere"] = refused(401);
    tasks.start([](WorldConnection& world) -> engine::Task<> { co_await world.api("/api/elsewhere"); }(*connection));
    pass(1);
    EXPECT_FALSE(game.player.sees("PLAY ORDER"));
    EXPECT_EQ(pieces.size(), 1u);
    EXPECT_TRUE(std::ranges::any_of(http.calls, &engine::ScriptedHttp::Call::abandoned));
}

}  // namespace
}  // namespace game
