#include "game/masters/map_chart.h"

namespace game {

using engine::Color;
using engine::Painter;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr double edge = 14;  // around the map
constexpr double grid_metres = 8;
constexpr Color mint = Color::rgb(0x6be3d4), violet = Color::rgb(0xae8ae2), light = Color::rgb(0xe0c9ff);

void dotted(Painter& pen, Vec2 from, Vec2 step, double length, double apart, Color color) {
    for (double way = 0; way < length; way += apart) {
        const Vec2 at = from + step * way;
        pen.rect({at.x, at.y, 2, 2}, color);
    }
}

void cross(Painter& pen, Vec2 at, double arm, double width, Color color) {
    pen.rect({at.x - arm, at.y - width / 2, 2 * arm, width}, color);
    pen.rect({at.x - width / 2, at.y - arm, width, 2 * arm}, color);
}

}  // namespace

void MapChart::present(const LiveMap* map, std::string_view chosen, bool sure) {
    if (map_.has_value() == (map != nullptr) && (!map || *map_ == *map) && chosen_ == chosen && sure_ == sure) return;
    map_ = map ? std::optional(*map) : std::nullopt;
    chosen_ = chosen;
    sure_ = sure;
    redraw();
}

void MapChart::draw(const Painter& painter) const {
    Painter pen = painter;
    const Palette& colors = interface_.theme.palette();
    const Rect all{0, 0, size().x, size().y};
    pen.rect(all, colors.edge);
    pen.frame(all, colors.raised, 2);
    if (!map_ || map_->size.x <= 0 || map_->size.y <= 0) return;

    const double scale = std::min((all.width - 2 * edge) / map_->size.x, (all.height - 2 * edge) / map_->size.y);
    const Vec2 middle{std::round(all.width / 2), std::round(all.height / 2)};
    const auto at = [&](Vec2 world) {
        const Vec2 off = (world - map_->origin) * scale;
        return middle + Vec2{std::round(off.x), std::round(off.y)};
    };
    const Vec2 half{std::round(map_->size.x * scale / 2), std::round(map_->size.y * scale / 2)};
    const Rect land{middle.x - half.x, middle.y - half.y, 2 * half.x, 2 * half.y};
    pen.rect(land, colors.paper);
    for (double metres = grid_metres; metres < map_->size.x; metres += grid_metres)
        dotted(pen, {std::round(land.x + metres * scale), land.y}, {0, 1}, land.height, 8, colors.hover.faded(0.6f));
    for (double metres = grid_metres; metres < map_->size.y; metres += grid_metres)
        dotted(pen, {land.x, std::round(land.y + metres * scale)}, {1, 0}, land.width, 8, colors.hover.faded(0.6f));
    pen.frame(land, sure_ ? colors.green : colors.hover, 2);

    pen = pen.clipped(land);
    const LiveEntry* chosen = nullptr;
    for (const LiveMap::Group& group : map_->groups)
        for (const LiveEntry& entry : group.entries)
            if (entry.place && entry.id == chosen_) chosen = &entry;
    if (chosen) {
        const Vec2 here = at(*chosen->place);
        const Color line = (sure_ ? violet : colors.muted).faded(0.7f);
        dotted(pen, {land.x, here.y - 1}, {1, 0}, land.width, 4, line);
        dotted(pen, {here.x - 1, land.y}, {0, 1}, land.height, 4, line);
    }
    for (const LiveKind kind : {LiveKind::actor, LiveKind::mob, LiveKind::boss, LiveKind::player}) {
        const engine::Icon sign = signs_.icon(kind, !sure_);
        for (const LiveEntry& entry : map_->group(kind).entries)
            if (entry.place) sign.draw(pen, at(*entry.place) - sign.size / 2);
    }
    const Vec2 spawn = at(map_->spawn);
    cross(pen, spawn, 10, 6, colors.edge);
    cross(pen, spawn, 8, 2, Color::rgb(0xffffff));

    const engine::Lettering small{.font = interface_.theme.fonts().small,
                                  .size = interface_.theme.small_font(),
                                  .outline = colors.edge,
                                  .outline_width = 2,
                                  .scale = global_scale()};
    if (chosen) {
        constexpr double ring = 16, beside = 22;
        const Vec2 here = at(*chosen->place);
        const Color color = sure_ ? light : colors.muted;
        pen.arc(here, ring, 0, 2 * engine::pi, color, 2);
        const double width = small.width(chosen->name);
        const bool at_right = here.x + beside + width < land.right() - 4;
        const double left = at_right ? here.x + beside : std::max(land.x + 4, here.x - beside - width);
        small.draw(pen, chosen->name, {std::floor(left), here.y - ring - small.line_height() / 2}, color);
    }
    small.draw(painter, "N ↑ · server positions", {land.x + 8, land.y + 6}, sure_ ? mint : colors.muted);
}

}  // namespace game
