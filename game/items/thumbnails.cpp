#include "game/items/thumbnails.h"

#include "engine/canvas/shipped_pictures.h"

namespace game {

using engine::JsonReader;
using engine::Painter;
using engine::Rect;
using engine::Result;
using engine::Vec2;

Result<Thumbnails> Thumbnails::load(const engine::Package& package, const std::string& manifest) {
    Thumbnails thumbnails;
    std::string path;
    const auto read = engine::read_document(package, manifest, [&](const JsonReader& json) {
        path = json["atlas"]["path"].text();
        for (const JsonReader& item : json["items"].members()) thumbnails.places_[item.key()] = item.rect();
    });
    if (!read) return engine::Error{read.error()};
    const auto page = engine::read_texture(package, path);
    if (!page) return engine::Error{page.error()};
    thumbnails.page_ = *page;
    return thumbnails;
}

std::optional<engine::Icon> Thumbnails::icon(std::string_view kind, Vec2 room, double screen) const {
    const auto place = places_.find(kind);
    if (place == places_.end()) return {};
    const Vec2 own = place->second.size();
    const double fits = std::min(room.x / own.x, room.y / own.y) * screen, whole = std::max(1.0, std::floor(fits));
    constexpr double small = 0.75;
    return engine::Icon{page_, place->second, own * ((whole < small * fits ? fits : whole) / screen)};
}

bool Thumbnails::draw(Painter painter, std::string_view kind, const Rect& area, double screen) const {
    const auto picture = icon(kind, area.size(), screen);
    if (!picture) return false;
    const Vec2 corner = area.center() - picture->size / 2;
    painter.region(page_, picture->source,
                   {std::round(corner.x), std::round(corner.y), picture->size.x, picture->size.y});
    return true;
}

}  // namespace game
