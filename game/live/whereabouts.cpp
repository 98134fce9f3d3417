#include "game/live/whereabouts.h"

#include "game/live/disc_jockey.h"

namespace game {

using engine::JsonReader;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr double tower_begins = -20500;  // x in the world; all that lies west of it is inside
constexpr double below_floor = 0.25;     // metres at which one counts as standing on it

PlaceKind kind_of(std::string_view area) {
    return area == "android-tamrik-interior-v1" ? PlaceKind::tower
           : area == "android-club-interior-v1" ? PlaceKind::club
                                                : PlaceKind::outdoors;
}

// `origin`: its middle, unless a document says otherwise.
Place read_area(const JsonReader& area, std::string id) {
    const Vec2 size{area["width"].number(), area["depth"].number()},
        middle{area["origin"]["x"].number(), area["origin"]["z"].number()};
    const PlaceKind kind = kind_of(id);
    return {.kind = kind,
            .id = std::move(id),
            .title = area["name"].text(),
            .origin = middle,
            .bounds = {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}};
}

}  // namespace

std::vector<Place> Whereabouts::read(engine::Documents& documents) {
    std::vector<Place> places =
        documents.read("ports/exterior-facade-v1/exterior-runtime-v1.json", [](const JsonReader& json) {
            std::vector<Place> read;
            for (const JsonReader& area : json["areas"].members()) {
                Place place = read_area(area, area.key());
                const Vec3 origin = json["visualOrigins"][area.key()].vec3();
                place.origin = {origin.x, origin.z};
                if (place.kind != PlaceKind::tower) {
                    read.push_back(std::move(place));
                    continue;
                }
                for (const JsonReader& floor : json["floors"].items()) {
                    place.floor = Floor::read(floor);
                    read.push_back(place);
                }
            }
            if (read.empty() || !read[0].outdoors()) json["areas"].refuse("has to begin outdoors");
            return read;
        });
    if (places.empty()) places.emplace_back();
    places.push_back(documents.read("ports/pixel-club-v1/policy-v4.json", [](const JsonReader& json) {
        return read_area(json["area"], json["area"]["id"].text());
    }));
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

std::size_t Whereabouts::find(Vec3 stands) const {
    if (const int slot = dungeon_.slot_at(stands.x); slot >= 0)
        return places_.size() - static_cast<std::size_t>(dungeon_.slots - slot);
    std::size_t found = 0;
    for (std::size_t i = 0; i < places_.size(); ++i) {
        const Place& place = places_[i];
        if (place.kind != PlaceKind::tower) {
            if (place.bounds.contains({stands.x, stands.z})) return i;
        } else if (stands.x < tower_begins && (found == 0 || place.floor.height <= stands.y + below_floor)) {
            found = i;
        }
    }
    return found;
}

const Place* Whereabouts::read(const Tables& tables, std::string_view self) {
    const Table& players = tables["world_players"];
    column_.emplace(players);
    const Row* row = players.find(column_->actor, self);
    if (!row) return nullptr;
    const std::size_t there = find(column_->position(*row));
    const Row* dj = places_[there].kind == PlaceKind::club ? find_disc_jockey(tables) : nullptr;
    disc_jockey_ = dj ? dj->text(column_->actor) : std::string_view();
    const std::size_t left = std::exchange(current_, there);
    return left == there ? nullptr : &places_[left];
}

bool Whereabouts::shares(const Row& player) const {
    return find(column_->position(player)) == current_ &&
           (disc_jockey_.empty() || player.text(column_->actor) != disc_jockey_);
}

}  // namespace game
