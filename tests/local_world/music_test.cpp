#include "local_world/music.h"

#include "engine/base/digest.h"

namespace local_world {
namespace {

TEST(Music, EachPlaceHasThePlaylistOfItsSongsThatAreThere) {
    engine::MemoryPackage package;
    const auto put = [&](const std::string& path, std::string_view text) {
        const engine::ByteView bytes = engine::as_bytes(text);
        package.files[path] = engine::Bytes(bytes.begin(), bytes.end());
    };
    put("local-world/playlists.json", R"({"playlists": {"low": {"gainDb": -3, "songs": ["drip", "lost"]},
                                                        "drums": {"gainDb": 0, "songs": []}},
                                          "areas": {"cellar": "low"}, "fights": {"rat": "drums"}})");
    put("audio/music/drip.ogg", "drip, drip");
    const auto music = Music::load(package);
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
    EXPECT_FALSE(music->file("/audio/music/lost.ogg"));
}

}  // namespace
}  // namespace local_world
