#include "game/render/map_document.h"

#include <gtest/gtest.h>

namespace game {
namespace {

using engine::Json;

const MapCatalog catalog{"view", {"ground-0", "stone"}, {"bench"}};

Json sound_map() {
    Json map = *engine::parse_json(R"({"schema":"brackenfold.pixel-map.v1","id":"map/android-pixel-start-v1",
        "viewSha256":"view","size":[24.0,16.0],"tileMeters":1,"groundY":0,"revision":3,
        "decorations":{"3:4":{"x":3,"z":4,"asset":"bench","turn":1}},
        "corners":{"5:6":{"x":5,"z":6,"targetView":1,"returnView":0,"depth":true}},"kept":"whatever"})");
    for (int i = 0; i < MapDocument::cell_count; ++i) {
        map["ground"].push_back(i == 25 ? "stone" : "ground-0");
        map["walkable"].push_back(i % 24 != 10);
    }
    return map;
}

TEST(MapDocumentTest, ReadsASoundMap) {
    const auto map = MapDocument::read(sound_map(), catalog);
    ASSERT_TRUE(map) << map.error();
    EXPECT_EQ(map->revision, 3);
    EXPECT_EQ(map->ground[MapDocument::cell(1, 1)], 1);
    ASSERT_EQ(map->decorations.size(), 1u);
    EXPECT_EQ(map->decorations[0].key(), "3:4");
    ASSERT_EQ(map->corners.size(), 1u);
    EXPECT_EQ(map->corners[0].target_view, 1);
}

TEST(MapDocumentTest, RefusesWithTheFirstFault) {
    struct Case {
        const char *place, *value, *error;  // a JSON pointer
    };
    for (const Case& c : std::initializer_list<Case>{
             {"", "[]", "Wrong map document"},
             {"/schema", "\"other\"", "Wrong map document"},
             {"/size", "[24,17]", "Map camera, dimensions or support contract mismatch"},
             {"/viewSha256", "\"other\"", "Map camera, dimensions or support contract mismatch"},
             {"/groundY", "null", "Map camera, dimensions or support contract mismatch"},
             {"/revision", "-1", "Incomplete map document"},
             {"/revision", "1.5", "Incomplete map document"},
             {"/ground", "[]", "Incomplete map document"},
             {"/walkable/7", "1", "Missing ground support mask"},
             {"/ground/7", "\"lava\"", "Unknown ground tile"},
             {"/decorations/3:4/more", "1", "Invalid decoration placement"},
             {"/decorations/3:4/x", "4", "Invalid decoration placement"},
             {"/decorations/3:4/turn", "4", "Invalid decoration placement"},
             {"/decorations/3:4/asset", "\"throne\"", "Invalid decoration placement"},
             {"/corners", "[]", "Invalid corner table"},
             {"/corners/5:6/depth", "1", "Invalid view boundary"},
             {"/corners/5:6/z", "7", "Invalid view boundary"},
         }) {
        Json map = sound_map();
        map[Json::json_pointer(c.place)] = *engine::parse_json(c.value);
        const auto read = MapDocument::read(map, catalog);
        ASSERT_FALSE(read) << c.place;
        EXPECT_EQ(read.error(), c.error) << c.place << " = " << c.value;
    }

    Json crowded = sound_map();
    for (int i = 0; i < MapDocument::most_corners; ++i)
        crowded["corners"][cell_key(i % 24, i / 24)] = {
            {"x", i % 24}, {"z", i / 24}, {"targetView", 0}, {"returnView", 0}, {"depth", true}};
    EXPECT_EQ(MapDocument::read(crowded, catalog).error(), "Invalid corner table");
}

}  // namespace
}  // namespace game
