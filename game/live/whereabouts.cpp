#include "game/live/whereabouts.h"

namespace game {

using engine::JsonReader;
using engine::Vec2;

std::vector<Place> Whereabouts::read(engine::Documents& documents) {
    std::vector<Place> places =
        documents.read("ports/exterior-facade-v1/exterior-runtime-v1.json", [](const JsonReader& json) {
            std::vector<Place> read;
            for (const JsonReader& area : json["areas"].members()) {
                const Vec2 size{area["width"].number(), area["depth"].number()},
                    middle{area["origin"]["x"].number(), area["origin"]["z"].number()};
                const engine::Vec3 origin = json["visualOrigins"][area.key()].vec3();
                read.push_back({.id = area.key(),
                                .title = area["name"].text(),
                                .origin = {origin.x, origin.z},
                                .bounds = {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}});
            }
            if (read.empty()) json["areas"].refuse("is empty");
            return read;
        });
    if (places.empty()) places.emplace_back();
    return places;
}

Whereabouts::Whereabouts(std::vector<Place> places, DungeonTemplate dungeon)
    : dungeon_(std::move(dungeon)), places_(std::move(places)) {
    for (int slot = 0; slot < dungeon_.slots; ++slot) {
        const AreaDefinition area = dungeon_.definition(slot);
        places_.push_back(
            {.kind = PlaceKind::dungeon,
             .id = area.id,
             .title = dungeon_.name,
             .origin = {area.origin.x, 0},
             .bounds = {area.origin.x - area.width / 2, area.origin.y - area.depth / 2, area.width, area.depth}});
    }
}

std::size_t Whereabouts::find(Vec2 stands) const {
    if (const int slot = dungeon_.slot_at(stands.x); slot >= 0)
        return places_.size() - static_cast<std::size_t>(dungeon_.slots - slot);
    for (std::size_t i = 0; i < places_.size(); ++i)
        if (places_[i].bounds.contains(stands)) return i;
    return 0;
}

bool Whereabouts::read(const Tables& tables, std::string_view self) {
    const Table& players = tables["world_players"];
    const Row* row = players.find(players.column("actorId"), self);
    if (!row) return false;
    const Vec2 stands{(*row)["x"].number(), (*row)["z"].number()};
    const std::size_t there = find(stands);
    return std::exchange(current_, there) != there;
}

}  // namespace game
