#include "game/render/props.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/base/blend.h"
#include "game/render/see_through.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Color;
using engine::Error;
using engine::JsonReader;
using engine::Painter;
using engine::Rect;
using engine::Result;
using engine::Vec2;

namespace {

constexpr char solids_file[] = "ports/solid-world-v1/policy-v1.json";

constexpr double rooted = 0.12;  // of its height: the foot of what gives way stays
constexpr double margin = 600;   // screen pixels around the viewport in which a foot still counts

}  // namespace

void clear_shade_by_lamps(GroundCover& cover, const LightingScene& light) {
    for (const PointLight& lamp : light.throwing())
        cover.clear_shade(Rect{lamp.position.x, lamp.position.z, 0, 0}.grown(lamp.range + light.limits.shadow_extent),
                          GroundCover::Shade::lamp);
}

void shade_by_lamps(GroundCover& cover, const std::vector<Prop>& props, const LightingScene& light) {
    clear_shade_by_lamps(cover, light);
    for (const PointLight& lamp : light.throwing())
        for (const Prop& prop : props)
            if (const auto over = lamp.over(prop.ground))
                cover.add_shade(prop.ground,
                                prop.kind->shadow(static_cast<std::size_t>(prop.turn), light.thrown_from(*over)),
                                GroundCover::Shade::lamp);
}

Result<PropRules> PropRules::load(const engine::Package& package, const Place& outdoors) {
    return engine::read_document(package, solids_file, [&](const JsonReader& json) {
        return PropRules{.houses = outdoors.houses, .hidden = json["hiddenPropKeys"].texts()};
    });
}

Color Gloom::at(const Navigation& view, Vec2 ground) const {
    constexpr double fading = 2, sooner = 3, steps = 6;  // metres; the ground's mist covers what is low first
    const double away = (ground - view.focus).length();
    if (away >= reach) return {0, 0, 0, 0};
    const HorizonCamera& camera = view.camera();
    const double begin = camera.fog_start - sooner,
                 mist = engine::smooth((view.depth(ground) - begin) / (camera.fog_end - begin));
    Color tint = engine::lerp(Color(), far_things, std::ceil(mist * steps) / steps);
    tint.a = static_cast<float>(std::min(1.0, (reach - away) / fading));
    return tint;
}

void Props::add(std::string key, std::string_view asset, Vec2 ground, int turn) {
    const SceneryKind* const kind = scenery_->kind(asset);
    if (!kind || std::find(rules_.hidden.begin(), rules_.hidden.end(), key) != rules_.hidden.end()) return;
    all_.push_back({kind, std::move(key), ground, turn});
}

void Props::gather(const MapDocument& map, const Chunks& chunks) {
    all_.clear();
    std::set<std::string> taken;
    for (const Decoration& d : map.decorations) {
        taken.insert(d.key());
        add(d.key(), d.asset, Vec2{d.x + 0.5, d.z + 0.5}, d.turn);
    }
    for (const auto& [id, chunk] : chunks.held())
        for (const ChunkProp& prop : chunk.props) {
            const bool designed = MapDocument::holds(prop.x, prop.z);  // there the document rules
            const Vec2 middle{prop.x + 0.5, prop.z + 0.5};
            const auto holds = [&](const House& house) { return house.ground.contains(middle); };
            if (designed || std::ranges::any_of(rules_.houses, holds)) continue;
            if (taken.insert(prop.id).second) add(prop.id, prop.asset, middle, prop.turn);
        }
}

bool Props::gave_way(Vec2 ground) const {
    return std::ranges::any_of(seen_, [&](const Seen& thing) { return thing.gave_way && thing.ground == ground; });
}

int Props::order_before(const Rect& picture, int order) const {
    for (const Seen& thing : seen_)
        if (thing.order >= order && !thing.place.intersection(picture).empty()) order = thing.order + 1;
    return order;
}

void Props::draw(const Painter& painter, const ScreenMapping& screen, const Lighting& lighting, Vec2 character,
                 double seconds) {
    const Navigation& navigation = screen.navigation();
    const Rect near = screen.viewport().grown(margin);
    seen_.clear();
    for (const Prop& prop : all_) {
        const double scale = screen.sprite_scale(prop.ground);
        if (scale <= 0) continue;
        const Vec2 foot = screen.screen_pixel(prop.ground);
        const SceneryFrame& frame =
            prop.kind->frames[static_cast<std::size_t>((prop.turn - navigation.quarter) & 3)].at(seconds);
        if (frame.source.empty() || !near.contains(foot)) continue;
        const Rect place{std::round(foot.x - frame.pivot.x * scale), std::round(foot.y - frame.pivot.y * scale),
                         frame.source.width * scale, frame.source.height * scale};
        if (place.intersection(screen.viewport()).empty()) continue;

        Color light = lighting.prop_light(prop.ground);
        if (gloom_) light = light * gloom_->at(navigation, prop.ground);
        if (light.a <= 0) continue;
        const int level = prop.kind->flat ? order::on_ground : navigation.depth_order(prop.ground);
        Painter standing = painter.at(level);
        const float seen = prop.kind->fades ? see_through(screen, prop.ground, place, character) : 1;
        seen_.push_back({prop.ground, place, level, seen < 1});
        if (seen < 1) {
            const double rows = std::round(frame.source.height * rooted);
            const Rect root{frame.source.x, frame.source.bottom() - rows, frame.source.width, rows};
            standing.region(scenery_->texture, root,
                            {place.x, place.bottom() - rows * scale, place.width, rows * scale}, light);
            standing = painter.at(navigation.depth_order(character) - 1).with(giving_way());
            light.a = seen;
        }
        standing.region(scenery_->texture, frame.source, place, light);
        if (lighting.lamps() > 0 && seen == 1 && !frame.glow.empty())
            standing.region(scenery_->texture, frame.glow,
                            {place.x + frame.glow_at.x * scale, place.y + frame.glow_at.y * scale,
                             frame.glow.width * scale, frame.glow.height * scale},
                            Color{}.faded(float(lighting.lamps())));
    }
}

void Props::draw_flat(Painter painter, const ScreenMapping& screen, const Lighting& lighting, std::string_view asset,
                      Vec2 ground, float opacity, bool over_feet) const {
    const SceneryKind* const kind = scenery_->kind(asset);
    const double scale = screen.sprite_scale(ground);
    if (!kind || scale <= 0) return;
    Rect source = kind->frames[0].at(0).source;
    const Vec2 middle = screen.screen_pixel(ground), size = source.size() * scale;
    Rect place{std::round(middle.x - size.x / 2), std::round(middle.y - size.y / 2), size.x, size.y};
    if (over_feet) {
        const double behind = std::floor(source.height * 0.3);
        source = {source.x, source.y + behind, source.width, source.height - behind};
        place = {place.x, place.y + behind * scale, place.width, source.height * scale};
    }
    painter.region(scenery_->texture, source, place, lighting.prop_light(ground).faded(opacity));
}

}  // namespace game
