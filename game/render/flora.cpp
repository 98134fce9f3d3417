#include "game/render/flora.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/shipped_pictures.h"
#include "game/render/decal.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Color;
using engine::Error;
using engine::JsonReader;
using engine::Painter;
using engine::positive_modulo;
using engine::Rect;
using engine::Result;
using engine::Vec2;

namespace {

constexpr char ways_file[] = "ports/pixel-landscape-v1/ways-v1.png";

constexpr double spacing = 1.7, chunk_side = 4, tuft_reach = 16;  // metres
constexpr double beside_bodies = 0.5;                             // metres
constexpr int steps_around = 11;
constexpr std::size_t most_tufts = 256;
constexpr double sheet_cell = 32;
constexpr double wind_step = 0.2;  // seconds

constexpr double petal_reach = 18, falling_reach = 12, patch_side = 2.4;
constexpr int airborne_each = 3;
constexpr double petal_page_cell = 128;
constexpr Color petal_colors[] = {Color::rgb(0xffd2d4), Color::rgb(0xf28ca4)};

int hashed(int a, int b) {
    std::uint32_t h = static_cast<std::uint32_t>(a) * 0x85EBCA77u ^ static_cast<std::uint32_t>(b) * 0xC2B2AE3Du;
    h = (h ^ h >> 15) * 0x2C1B3C6Du;
    return static_cast<int>((h ^ h >> 13) >> 8);
}

// Of a square in an endless grid; the same for every player.
Vec2 tuft_in(std::int64_t x, std::int64_t z) {
    const std::int64_t seed = (((x * 73856093) ^ (z * 19349663)) % 104729 + 104729) % 104729;
    return {(double(x) + 0.22 + double(seed % 61) / 100) * spacing,
            (double(z) + 0.22 + double(seed / 61 % 61) / 100) * spacing};
}

}  // namespace

Result<GrassRules> GrassRules::load(const engine::Package& package, const Place& outdoors) {
    auto ways = engine::read_palette_picture(package, ways_file, 2);
    if (!ways) return Error{ways.error()};
    GrassRules rules{.area = outdoors.on_map(outdoors.bounds), .kept_free = outdoors.bare, .ways = std::move(*ways)};
    for (const House& house : outdoors.houses) rules.kept_free.push_back(house.ground.grown(beside_bodies));
    return rules;
}

bool GrassRules::bare(Vec2 place) const {
    if (ways.width() == 0 || !area.contains(place)) return false;
    const Vec2 texel = (place - area.position()) * (ways.width() / area.width);
    return *ways.at(static_cast<int>(texel.x), static_cast<int>(texel.y)) != 0;
}

bool Tufts::permitted(Vec2 p, const MapDocument& map) const {
    if (!rules_->area.contains(p) || rules_->bare(p)) return false;
    if (std::ranges::any_of(rules_->kept_free, [&](const Rect& ground) { return ground.contains(p); })) return false;
    const int x = static_cast<int>(std::floor(p.x)), z = static_cast<int>(std::floor(p.y));
    if (std::any_of(map.decorations.begin(), map.decorations.end(),
                    [&](const Decoration& d) { return std::abs(d.x - x) <= 1 && std::abs(d.z - z) <= 1; }))
        return false;
    if (!MapDocument::holds(x, z)) return true;
    if (!map.walkable[MapDocument::cell(x, z)]) return false;
    constexpr double leaf = 0.4;
    for (const Vec2 around : {Vec2{0, 0}, {-leaf, 0}, {leaf, 0}, {0, -leaf}, {0, leaf}}) {
        const int i = static_cast<int>(std::floor(p.x + around.x)), j = static_cast<int>(std::floor(p.y + around.y));
        if (MapDocument::holds(i, j) && map.ground[MapDocument::cell(i, j)] != 0) return false;
    }
    return true;
}

void Tufts::grow(const MapDocument& map, const std::vector<Prop>& props) {
    places_.clear();
    const Vec2 center{(chunk_->first + 0.5) * chunk_side, (chunk_->second + 0.5) * chunk_side};
    const auto x0 = static_cast<std::int64_t>(std::floor(center.x / spacing)),
               z0 = static_cast<std::int64_t>(std::floor(center.y / spacing));
    const auto away = [&](Vec2 p) { return (p - center).length(); };
    for (int z = -steps_around; z <= steps_around; ++z)
        for (int x = -steps_around; x <= steps_around; ++x)
            if (const Vec2 place = tuft_in(x0 + x, z0 + z); away(place) <= tuft_reach && permitted(place, map))
                places_.push_back(place);
    for (const Prop& prop : props) {  // none out of a rock
        const auto body = scenery_->catalog.bodies.find(prop.kind->id);
        if (body == scenery_->catalog.bodies.end() || away(prop.ground) > tuft_reach) continue;
        const double reach = std::max(body->second.x, body->second.z) + beside_bodies;
        std::erase_if(places_, [&](Vec2 place) { return (place - prop.ground).length() < reach; });
    }
    std::sort(places_.begin(), places_.end(), [&](Vec2 a, Vec2 b) { return away(a) < away(b); });
    if (places_.size() > most_tufts) places_.resize(most_tufts);
}

void Tufts::draw(const Painter& painter, const ScreenMapping& screen, const MapDocument& map,
                 const std::vector<Prop>& props, Color light, double seconds) {
    const Navigation& navigation = screen.navigation();
    const std::pair chunk{static_cast<int>(std::floor(navigation.focus.x / chunk_side)),
                          static_cast<int>(std::floor(navigation.focus.y / chunk_side))};
    if (chunk_ != chunk) {
        chunk_ = chunk;
        grow(map, props);
    }
    const int wind = static_cast<int>(seconds / wind_step);
    for (const Vec2 place : places_) {
        const double scale = screen.sprite_scale(place);
        if (scale <= 0 || (place - navigation.focus).length() >= tuft_reach) continue;
        const Vec2 foot = screen.screen_pixel(place);
        const double side = sheet_cell * scale;
        const Rect target{std::round(foot.x - side / 2), std::round(foot.y - side), side, side};
        if (target.intersection(screen.viewport()).empty()) continue;
        const int variant = hashed(int(place.x * 100), int(place.y * 100)) & 3,
                  phase = hashed(int(place.x * 73), int(place.y * 73)) & 3;
        const Vec2 cell = scenery_->tufts + Vec2(variant, (phase + wind) & 3) * sheet_cell;
        painter.at(navigation.depth_order(place))
            .region(scenery_->texture, {cell.x, cell.y, sheet_cell, sheet_cell}, target, light);
    }
}

void Petals::draw(const Painter& painter, const ScreenMapping& screen, const std::vector<Prop>& props, Color light,
                  double seconds) const {
    const auto away = [&](const Prop& prop) { return (prop.ground - screen.navigation().focus).length(); };
    const Painter lying = painter.at(order::on_ground).tinted(light);
    for (const Prop& tree : props) {
        if (!scenery_->petals || !tree.kind->tree || away(tree) > petal_reach) continue;
        const int variant = hashed(int(tree.ground.x * 2), int(tree.ground.y * 2)) & 3;
        const Vec2 cell = *scenery_->petals + Vec2(variant % 2, variant / 2) * petal_page_cell;
        draw_decal(lying, screen, scenery_->texture,
                   {{cell.x, cell.y, petal_page_cell, petal_page_cell},
                    tree.ground - Vec2{patch_side, patch_side} / 2,
                    {patch_side, 0},
                    {0, patch_side}});
    }

    // Each falls from the crown to the ground again and again, swaying and drifting with the wind.
    Painter falling = painter.at(order::petals);
    for (const Prop& tree : props)
        for (int j = 0; tree.kind->tree && away(tree) <= falling_reach && j < airborne_each; ++j) {
            const int own = hashed(int(tree.ground.x * 2), int(tree.ground.y * 2) + 977 * j);
            const double fall = positive_modulo(seconds / (5 + own % 4) + own % 101 / 101.0, 1);
            const Vec2 start{std::sin((own % 123 + j) * 2.7) * 0.9, std::cos(j * 3.3) * 0.9};
            const Vec2 drift{fall * 2.5 + 0.2 * std::sin(seconds * 1.7 + own % 7), 0.3 * std::sin(seconds + own % 11)};
            const Vec2 ground = tree.ground + start + drift;
            const double scale = screen.sprite_scale(ground);
            if (scale <= 0) continue;
            const Vec2 at = screen.screen_pixel(ground, 2.6 * (1 - fall));
            const double size = std::max(1.0, std::round(scale));
            falling.rect({std::round(at.x), std::round(at.y), 2 * size, size}, petal_colors[own % 2] * light);
        }
}

}  // namespace game
