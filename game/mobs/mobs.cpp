#include "game/mobs/mobs.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/base/output.h"
#include "game/avatar/struck.h"
#include "game/view/writing_scale.h"

namespace game {

using engine::Color;
using engine::JsonReader;
using engine::Painter;
using engine::Result;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char policy_file[] = "ports/anime-art-direction-v1/mob-policy-v1.json";
constexpr char profiles_file[] = "world-mobs-dor119-v1.json";

constexpr Color rim = Color::rgb(0x0b1325);
struct BarInk {
    Color lit, unlit;
};
constexpr BarInk health_ink = {Color::rgb(0xe85a61), Color::rgb(0x4d2f42)},
                 mana_ink = {Color::rgb(0x5da9e9), Color::rgb(0x293e68)};
constexpr int segments = 10;
constexpr Vec2 segment{9, 3};  // logical pixels
constexpr double segment_gap = 2, line_gap = 1, over_head = 8;
constexpr double near_meters = 6;
constexpr float seen_through = 0.4f;
constexpr int widest_hidden = 70;  // pixels: who is wider looks out on both sides of the own character
// The nearest of the three sides that show a face.
constexpr Facing face_shown[] = {Facing::front, Facing::front_right, Facing::front_right, Facing::front_right,
                                 Facing::front, Facing::front_left,  Facing::front_left,  Facing::front_left};
constexpr double front_edge = 0.3;    // of a picture's width: so far before its foot a body ends
constexpr double page_lifetime = 20;  // seconds without anybody who is on it

}  // namespace

Result<MobPolicy> MobPolicy::load(const engine::Package& package) {
    engine::Documents documents(package);
    MobPolicy policy = documents.read(policy_file, [](const JsonReader& json) {
        MobPolicy read{
            .atlas = json["atlas"].text(),
            .interest_meters = json["interestMeters"].number(),
            .maximum_actors = static_cast<std::size_t>(std::max<std::int64_t>(json["maximumActors"].integer(), 0))};
        for (const JsonReader& page : json["atlases"].members()) read.pages[page.key()] = page.text();
        return read;
    });
    policy.profiles = documents.read(profiles_file, [](const JsonReader& json) {
        std::map<std::string, Profile, std::less<>> profiles;
        for (const JsonReader& entry : json["profiles"].members())
            profiles[entry.key()] = {entry["profile"]["name"].text(), entry["profile"]["maxHealth"].number()};
        return profiles;
    });
    policy.dungeon = documents.load<DungeonTemplate>();
    return documents.done(std::move(policy));
}

Mobs::Mobs(const engine::Package& package, engine::Scheduler& scheduler, Landscape& landscape, const GameFonts& fonts,
           MobPolicy policy)
    : package_(package),
      scheduler_(scheduler),
      landscape_(landscape),
      policy_(std::move(policy)),
      title_{fonts.title, 12, rim, 1},
      far_title_{fonts.small, 12, rim, 1},
      details_{fonts.text, 9, rim, 1} {}

const std::string& Mobs::name(const Mob& mob) const {
    static const std::string unknown = "Mob";
    if (policy_.dungeon.boss(mob.row().id)) return policy_.dungeon.foreman.name;
    const auto profile = policy_.profiles.find(mob.row().profile);
    return profile == policy_.profiles.end() ? unknown : profile->second.name;
}

Mob* Mobs::find(std::string_view id) {
    const auto found = mobs_.find(id);
    return found == mobs_.end() ? nullptr : &found->second;
}

double Mobs::most_health(const MobRow& row) const {
    const auto profile = policy_.profiles.find(row.profile);
    const double usual = profile == policy_.profiles.end() ? row.health : profile->second.max_health,
                 here = policy_.dungeon.maximum(row.id, usual);
    return here == usual && row.max_health > 0 ? row.max_health : std::max({1.0, here, row.health});
}

void Mobs::read(const Tables& tables) {
    rows_.read(tables);
    warnings_.read(tables);
}

void Mobs::lose_world() {
    rows_.clear();
    warnings_.clear();
    mobs_.clear();
}

// The nearest rows around the player. Who leaves and comes back is met anew.
void Mobs::choose(const Moment& now) {
    const Vec3 player = now.place.global(now.self, now.height);
    near_.clear();
    for (const MobRow& row : rows_) {
        const double distance = (Vec3{row.place.x, 0, row.place.z} - player).length();
        if (distance <= policy_.interest_meters) near_.emplace_back(distance, &row);
    }
    std::sort(near_.begin(), near_.end());
    if (near_.size() > policy_.maximum_actors) near_.resize(policy_.maximum_actors);

    const auto id_of = [](const auto& entry) -> const std::string& { return entry.second->id; };
    std::ranges::sort(near_, {}, id_of);
    std::erase_if(mobs_, [&](const auto& entry) { return !std::ranges::binary_search(near_, entry.first, {}, id_of); });
    for (const auto& [distance, row] : near_) {
        const auto [mob, is_new] = mobs_.try_emplace(row->id, *row, now.world_ms);
        if (!is_new) mob->second.take(*row);
    }
}

void Mobs::update(const Moment& now) {
    choose(now);
    const Vec3 player = now.place.global(now.self, now.height);
    for (auto& [id, mob] : mobs_) {
        const auto warning = std::find_if(warnings_.begin(), warnings_.end(),
                                          [&own = id](const MobWarning& each) { return each.id == own; });
        mob.warn(warning == warnings_.end() ? nullptr : &*warning, now.world_ms);
        mob.update(now.dt, now.world_ms, player);
    }
}

const MobAtlas* Mobs::atlas_of(const std::string& profile, double seconds) {
    const auto own = policy_.pages.find(profile);
    const std::string& name = own == policy_.pages.end() ? policy_.atlas : own->second;
    const auto [page, is_new] = pages_.try_emplace(name);
    page->second.used_at = seconds;
    if (is_new) tasks_.start(load(name));
    return page->second.atlas.get();
}

engine::Task<> Mobs::load(std::string page) {
    auto atlas = co_await MobAtlas::load(package_, scheduler_, page);
    if (atlas)
        pages_[page].atlas = *std::move(atlas);
    else
        engine::print_line("MOBS_UNAVAILABLE " + atlas.error());
}

// Those of bosses are large, and needed near them only.
void Mobs::forget_pages(double seconds) {
    std::erase_if(pages_, [&](const auto& page) {
        return page.second.atlas && page.first != policy_.atlas && seconds - page.second.used_at > page_lifetime;
    });
}

void Mobs::draw(Painter painter, const Moment& now, OwnShape& own, Captions& captions) {
    const int own_order = now.view().depth_order(now.self);
    for (const auto& [id, mob] : mobs_) {
        const MobAtlas* atlas = atlas_of(mob.row().profile, now.seconds);
        if (!atlas) continue;
        const double yaw = mob.row().rotation;
        Facing facing = now.view().facing(world_facing({std::sin(yaw), std::cos(yaw)}));
        if (mob.guise.receives) facing = face_shown[static_cast<std::size_t>(facing)];
        const MobClip* clip = atlas->clip(mob.row().profile, facing, mob.clip());
        if (!clip) clip = atlas->clip(mob.row().profile, facing, "hop");
        if (!clip || mob.gone(*clip)) continue;

        const MobFrame& frame = mob.frame(*clip);
        const FigurePicture& picture = atlas->picture(frame);
        const Vec2 ground = now.place.local(mob.place());
        const double scale = now.screen.sprite_scale(ground);
        if (scale <= 0) continue;
        if (!now.place.has_rooms()) landscape_.shadows().cast(std::hash<std::string>()(id), picture, ground);
        const Vec2 corner = now.screen.screen_pixel(ground) - picture.pivot * scale;
        const Vec2 size = Vec2(picture.texture->width(), picture.texture->height()) * scale;
        const double away = (ground - now.self).length();
        const engine::Rect area{std::round(corner.x), std::round(corner.y), size.x, size.y};
        const Color light = landscape_.lighting().figure_light(ground);
        const Painter body = mob.flashes() ? painter.with(struck_material()) : painter;
        engine::Rect hat;
        if (mob.guise.hat && frame.hat > 0) {
            const Vec2 whole = mob.guise.hat_size * scale,
                       at = corner + Vec2(picture.pivot.x, picture.pivot.y - frame.hat) * scale - whole / 2;
            hat = {std::round(at.x), std::round(at.y), whole.x, whole.y};
        }
        const auto draw_at = [&, &mob = mob](int order, float opacity) {
            body.at(order).picture(picture.texture, area, light.faded(opacity));
            if (!hat.empty()) painter.at(order).region(mob.guise.hat, mob.guise.hat_part, hat, light.faded(opacity));
        };
        const double front = front_edge * picture.texture->width() / now.view().camera().bake.pixels_per_meter;
        int order = now.view().depth_order(ground + now.view().world_axis({0, front}));  // no grass in its face
        draw_at(order, 1);
        if (auto shape = own.pen(painter, area, order)) shape->picture(picture.texture, area);
        if (auto shape = own.pen(painter, hat, order)) shape->region(mob.guise.hat, mob.guise.hat_part, hat);
        if (order <= own_order && away < near_meters && picture.texture->width() <= widest_hidden) {
            order = own_order + 1;  // one sees whom one fights through one's own back
            draw_at(order, seen_through);
        }
        if (mob.row().alive() && now.screen.viewport().grown(size.x).contains(corner))
            draw_label(painter.at(order + 1), now, {&mob, {corner.x + size.x / 2, corner.y}, away}, captions);
    }
    forget_pages(now.seconds);
}

// Where it would lie over another, who is near has a bar alone, and who is far has nothing.
void Mobs::draw_label(const Painter& painter, const Moment& now, const Label& label, Captions& captions) const {
    const Mob& mob = *label.mob;
    const bool near = label.away < near_meters;
    const engine::Lettering& title = near ? title_ : far_title_;
    const std::string& name = this->name(mob);
    const double scale = writing_scale(now.screen);
    const double most = most_health(mob.row());

    Painter pen = painter.transformed(engine::Transform::translation(label.top) * engine::Transform::scaling(scale));
    const double bar_width = segments * (segment.x + segment_gap) - segment_gap,
                 width = std::max(bar_width, title.width(name)),
                 height = details_.line_height() + title.line_height() + segment.y + 2 * line_gap;
    double y = -over_head - mob.guise.label_rise;
    const engine::Rect place{label.top.x - width * scale / 2, label.top.y + (y - height) * scale, width * scale,
                             height * scale};
    const bool free = captions.claim(place, label.away, std::hash<std::string>()(mob.row().id));
    if (!free && !near) return;
    const auto draw_bar = [&](double share, const BarInk& ink) {
        y -= segment.y;
        pen.rect({-bar_width / 2 - 1, y - 1, bar_width + 2, segment.y + 2}, rim);
        for (int i = 0; i < segments; ++i)
            pen.rect({i * (segment.x + segment_gap) - bar_width / 2, y, segment.x, segment.y},
                     share >= (i + 1.0) / segments ? ink.lit : ink.unlit);
    };
    if (mob.row().max_mana > 0) {
        draw_bar(mob.row().mana / mob.row().max_mana, mana_ink);
        y -= line_gap;
    }
    draw_bar(mob.row().health / most, health_ink);

    if (!free) return;
    const auto write = [&](const engine::Lettering& letters, std::string_view text) {
        y -= line_gap + letters.line_height();
        letters.draw(pen, text, {-letters.width(text) / 2, y}, {});
    };
    const double told = mob.guise.max_health > 0 ? mob.guise.max_health : most;
    std::array<char, 32> health;  // a string would ask for memory in each frame
    const auto written = fmt::format_to_n(health.data(), health.size(), "{} / {} HP",
                                          static_cast<int>(mob.row().health), static_cast<int>(told));
    write(details_, std::string_view(health.data(), written.size));
    write(title, name);
}

}  // namespace game
