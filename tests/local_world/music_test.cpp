#include "local_world/music.h"

#include "engine/base/digest.h"

namespace local_world {
namespace {

struct MusicTest : testing::Test {
    MusicTest() {
        put("local-world/playlists.json", R"({
            "playlists": {"low": {"name": "Low", "songs": ["drip", "lost"]}, "drums": {"name": "Drums", "songs": []}},
            "maps": {"arena": {"name": "Arena", "playlist": "drums", "gainDb": 2}},
            "fights": {"rat": {"playlist": "drums", "gainDb": 0}}})");
        put("audio/music/drip.ogg", "drip, drip");
    }
    void put(const std::string& path, std::string_view text) {
        const engine::ByteView bytes = engine::as_bytes(text);
        package.files[path] = engine::Bytes(bytes.begin(), bytes.end());
    }

    engine::MemoryPackage package;
    const game::Places places{{{.id = "cellar:1", .title = "Cellar", .music = {"low", -3}}}};
};

TEST_F(MusicTest, EachPlaceHasThePlaylistOfItsSongsThatAreThere) {
    const auto music = Music::load(package, places);
    ASSERT_TRUE(music) << music.error();

    const engine::Json answer = music->playlist({{"mapId", "cellar:7"}}).body;
    EXPECT_EQ(answer["mapId"], "cellar:7");
    EXPECT_EQ(answer["binding"]["gainDb"], -3);
    ASSERT_EQ(answer["playlist"]["tracks"].size(), 1u);
    const engine::Json& file = answer["playlist"]["tracks"][0]["codecs"]["vorbis"];
    const std::string* song = music->file(file["url"].get<std::string>());
    ASSERT_TRUE(song);
    EXPECT_EQ(file["sha256"], engine::sha256_hex(*song));
    EXPECT_EQ(file["bytes"], song->size());

    const engine::Json fought = music->playlist({{"mapId", "cellar:7"}}, {"mouse", "rat"}).body;
    EXPECT_EQ(fought["binding"]["playlistId"], "drums");
    EXPECT_TRUE(music->playlist({{"mapId", "attic"}}).body["playlist"].is_null());
    EXPECT_EQ(music->playlist({{"mapId", "arena"}}).body["binding"]["gainDb"], 2);
    EXPECT_FALSE(music->file("/audio/music/lost.ogg"));
}

TEST_F(MusicTest, WhoeverChangesWhatSomebodyElseHasChangedIsTold) {
    Music music = *Music::load(package, places);
    engine::Json kept;
    bool full = false;
    music.keep_changes([&](const engine::Json& changes) -> engine::Result<void> {
        if (full) return engine::Error{"the disk is full"};
        kept = changes;
        return {};
    });
    const auto save = [&](std::string_view id, std::string_view name, engine::Json songs, int revision) {
        return music.edit({{"action", "save"},
                           {"id", id},
                           {"name", name},
                           {"trackIds", std::move(songs)},
                           {"expectedRevision", revision}});
    };
    const auto assign = [&](engine::Json playlist, double gain, int revision) {
        return music.edit({{"action", "assign"},
                           {"mapId", "cellar"},
                           {"playlistId", std::move(playlist)},
                           {"gainDb", gain},
                           {"expectedRevision", revision}});
    };
    const engine::Json twice = {"drip", "drip"};
    EXPECT_EQ(save("low", "Deep", twice, 1).status, 200);
    EXPECT_EQ(save("low", "Deep", twice, 1).status, 200) << "only the answer was lost";
    EXPECT_EQ(save("low", "Mine", twice, 1).status, 409);
    EXPECT_EQ(assign(nullptr, -99, 1).body["maps"][0]["gainDb"], -40);
    EXPECT_EQ(assign("drums", 0, 1).status, 409);
    full = true;
    EXPECT_EQ(save("low", "Mine", twice, 2).status, 500);
    full = false;

    EXPECT_EQ(save("low", "  ", twice, 2).status, 400);
    EXPECT_EQ(save("low", "Deep", {"drip", "lost"}, 2).status, 400);
    EXPECT_EQ(save("low", "Deep", engine::Json(201, "drip"), 2).status, 400);
    EXPECT_EQ(save("playlist-../x", "New", twice, 0).status, 400);
    EXPECT_EQ(save("playlist-" + std::string(32, '0'), "New", twice, 0).status, 200);

    const engine::Json before = music.edit({{"action", "read"}}).body;
    EXPECT_EQ(before["playlists"][0]["name"], "Deep");
    EXPECT_TRUE(before["maps"][0]["playlistId"].is_null());
    EXPECT_EQ(Music::load(package, places, kept)->edit({{"action", "read"}}).body, before) << "as after a restart";
}

}  // namespace
}  // namespace local_world
