#include "game/mobs/mobs.h"

#include <algorithm>
#include <cmath>

#include "engine/base/output.h"
#include "game/avatar/struck.h"
#include "game/render/see_through.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Color;
using engine::JsonReader;
using engine::Painter;
using engine::Rect;
using engine::Result;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char policy_file[] = "ports/anime-art-direction-v1/mob-policy-v1.json";

constexpr double near_meters = 6;
constexpr float outlined = 0.2f;   // so thin that nothing but its dashes are left
constexpr int widest_hidden = 70;  // pixels: who is wider looks out on both sides of the own character
// The nearest of the three sides that show a face.
constexpr Facing face_shown[] = {Facing::front, Facing::front_right, Facing::front_right, Facing::front_right,
                                 Facing::front, Facing::front_left,  Facing::front_left,  Facing::front_left};
constexpr double front_edge = 0.3;    // of a picture's width: so far before its foot a body ends
constexpr double page_lifetime = 20;  // seconds without anybody who is on it
constexpr double patience = 1;        // seconds for a page: whoever is on it isn't seen yet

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
    policy.kinds = documents.load<MobKinds>();
    policy.sluice = documents.load<SluicePlan>();
    return documents.done(std::move(policy));
}

Mobs::Mobs(const engine::Package& package, engine::Scheduler& scheduler, Landscape& landscape, const GameFonts& fonts,
           MobPolicy policy)
    : package_(package), scheduler_(scheduler), landscape_(landscape), policy_(std::move(policy)), labels_(fonts) {}

Mob* Mobs::find(std::string_view id) {
    const auto found = mobs_.find(id);
    return found == mobs_.end() ? nullptr : &found->second;
}

double Mobs::most_health(const MobRow& row) const {
    const double known = policy_.kinds.of(row.id).health, usual = known > 0 ? known : row.health,
                 here = policy_.sluice.maximum(row.id, usual);
    return here == usual ? std::max(0.001, row.max_health) : std::max({1.0, here, row.health});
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
    const Vec3 player = now.feet();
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
    const Vec3 player = now.feet();
    for (auto& [id, mob] : mobs_) {
        const auto warning = std::find_if(warnings_.begin(), warnings_.end(),
                                          [&own = id](const MobWarning& each) { return each.id == own; });
        mob.warn(warning == warnings_.end() ? nullptr : &*warning, now.world_ms);
        mob.update(now.dt, now.world_ms, player);
    }
}

const Mobs::Page& Mobs::page_of(const std::string& profile, double seconds) {
    const auto own = policy_.pages.find(profile);
    const std::string& name = own == policy_.pages.end() ? policy_.atlas : own->second;
    const auto [page, is_new] = pages_.try_emplace(name, Page{.asked_at = seconds});
    page->second.used_at = seconds;
    if (is_new) tasks_.start(load(name));
    return page->second;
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

void Mobs::draw(Painter painter, const Moment& now, OwnShape& own, Captions& captions, std::string_view aimed_at) {
    aimed_ = {};
    for (const auto& [id, mob] : mobs_) {
        const Page& page = page_of(mob.row().profile, now.seconds);
        const bool pictured = page.atlas && page.atlas->clip(mob.row().profile, Facing::front, "hop");
        if (pictured ? !draw_body(painter, now, mob, *page.atlas, own) : now.seconds - page.asked_at < patience)
            continue;
        if (!mob.row().alive()) continue;
        const Rect body = pictured ? standing(now, mob, *page.atlas) : draw_plain(painter, now, mob);
        const double away = (now.place.local(mob.place()) - now.self).length();
        const bool is_aimed = id == aimed_at, is_hurt = mob.row().health < most_health(mob.row());
        const bool is_large = body.width > widest_hidden * now.screen.sprite_scale(now.place.local(mob.place()));
        captions.stands(std::hash<std::string>()(id), body, is_large);
        if (is_aimed) aimed_ = body;
        if (mob.guise.announced || !(is_aimed || is_hurt) || body.intersection(now.screen.viewport()).empty()) continue;
        labels_.draw(painter.at(order::mob_names), now, about(mob, body, away, is_aimed), captions);
    }
    forget_pages(now.seconds);
}

bool Mobs::draw_body(Painter& painter, const Moment& now, const Mob& mob, const MobAtlas& atlas, OwnShape& own) {
    const std::string& profile = mob.row().profile;
    const double yaw = mob.row().rotation;
    Facing facing = now.view().facing(world_facing({std::sin(yaw), std::cos(yaw)}));
    if (mob.guise.receives) facing = face_shown[static_cast<std::size_t>(facing)];
    const MobClip* clip = atlas.clip(profile, facing, mob.clip());
    if (!clip) clip = atlas.clip(profile, facing, "hop");
    if (!clip || mob.gone(*clip)) return false;

    const MobFrame& frame = mob.frame(*clip);
    const FigurePicture& picture = atlas.picture(frame);
    const Vec2 ground = now.place.local(mob.place());
    const double scale = now.screen.sprite_scale(ground);
    if (scale <= 0) return false;
    if (!now.place.built) landscape_.shadows().cast(std::hash<std::string>()(mob.row().id), picture, ground);
    Vec2 foot = now.screen.screen_pixel(ground);
    if (mob.gives_way()) foot += recoil(foot - now.screen.screen_pixel(now.self)) * scale;
    const Vec2 corner = foot - picture.pivot * scale,
               size = Vec2(picture.texture->width(), picture.texture->height()) * scale;
    const Rect area{std::round(corner.x), std::round(corner.y), size.x, size.y};
    const Color light = landscape_.lighting().figure_light(ground);
    Rect hat;
    if (mob.guise.hat && frame.hat > 0) {
        const Vec2 whole = mob.guise.hat_size * scale, at = foot - Vec2(0, frame.hat) * scale - whole / 2;
        hat = {std::round(at.x), std::round(at.y), whole.x, whole.y};
    }
    const double front = front_edge * picture.texture->width() / now.view().camera().bake.pixels_per_meter;
    const int own_order = now.person_order(now.feet());
    const bool is_near = (ground - now.self).length() < near_meters;
    const int order = now.view().depth_order(ground + now.view().world_axis({0, front}));  // no grass in its face
    const auto show = [&](Painter pen) {
        (mob.flashes() ? pen.with(struck_material()) : pen).picture(picture.texture, area, light);
        if (!hat.empty()) pen.region(mob.guise.hat, mob.guise.hat_part, hat, light);
    };
    if (mob.lies() && is_near && order > own_order) {  // one stands in what is left of it, but no grass does
        Rect self = now.person(now.feet());
        self = {self.x - self.width, self.y, 3 * self.width, self.height};  // with what is in hand
        show(painter.at(own_order - 1));
        for (const Rect& beside : {Rect{area.x, area.y, self.x - area.x, area.height},
                                   Rect{self.right(), area.y, area.right() - self.right(), area.height},
                                   Rect{self.x, area.y, self.width, self.y - area.y},
                                   Rect{self.x, self.bottom(), self.width, area.bottom() - self.bottom()}})
            if (beside.width > 0 && beside.height > 0) show(painter.at(order).clipped(beside));
        return true;
    }
    show(painter.at(order));
    if (auto shape = own.pen(painter, area, order)) shape->picture(picture.texture, area);
    if (auto shape = own.pen(painter, hat, order)) shape->region(mob.guise.hat, mob.guise.hat_part, hat);
    if (order <= own_order && is_near && picture.texture->width() <= widest_hidden)
        painter.at(own_order + 1)
            .clipped(now.person(now.feet()))
            .with(giving_way())
            .picture(picture.texture, area, Color{}.faded(outlined));  // on one's own back one sees whom one fights
    return true;
}

Rect Mobs::draw_plain(const Painter& painter, const Moment& now, const Mob& mob) const {
    constexpr double radius = 18;
    const Vec2 ground = now.place.local(mob.place());
    const double pixel = now.screen.sprite_scale(ground) / ScreenMapping::art_pixel;
    const Color light = landscape_.lighting().figure_light(ground);
    Painter pen = painter.at(now.view().depth_order(ground)).moved(now.screen.screen_pixel(ground));
    pen.circle(Vec2{0, -radius} * pixel, radius * pixel, Color::rgb(0x87978a) * light);
    for (const double eye : {-6, 6}) pen.circle(Vec2{eye, -22} * pixel, 2 * pixel, Color::rgb(0x0b1325) * light);
    const Vec2 corner = now.screen.screen_pixel(ground) - Vec2{radius, 2 * radius} * pixel;
    return {corner.x, corner.y, 2 * radius * pixel, 2 * radius * pixel};
}

// What it takes of the screen as it stands there, so that neither its name nor the marker hops along.
Rect Mobs::standing(const Moment& now, const Mob& mob, const MobAtlas& atlas) const {
    const MobClip* clip = atlas.clip(mob.row().profile, Facing::front, "idle");
    if (!clip) return {};
    const MobFrame& frame = clip->frames.front();
    Rect body = atlas.body(frame);
    if (const double over = body.y + frame.hat + mob.guise.hat_size.y / 2; mob.guise.hat && over > 0)
        body.y -= over, body.height += over;
    const Vec2 ground = now.place.local(mob.place()), foot = now.screen.screen_pixel(ground);
    const double scale = now.screen.sprite_scale(ground);
    return {foot.x + body.x * scale, foot.y + body.y * scale, body.width * scale, body.height * scale};
}

MobLabels::About Mobs::about(const Mob& mob, const Rect& body, double away, bool is_aimed) const {
    const MobRow& row = mob.row();
    return {.id = std::hash<std::string>()(row.id),
            .away = away,
            .body = body,
            .name = is_aimed ? std::string_view(kind(mob).name) : std::string_view(),
            .health = std::min(1.0, row.health / most_health(row)),
            .mana = row.max_mana > 0 ? row.mana / row.max_mana : 0,
            .has_mana = row.max_mana > 0};
}

}  // namespace game
