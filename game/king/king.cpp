#include "game/king/king.h"

#include "engine/canvas/shipped_pictures.h"
#include "game/effects/at_feet.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char sheet_file[] = "ports/king-slime-v1/icons-v1.png.bin";
constexpr Rect crown_on_sheet{132, 184, 424, 328};
constexpr double crown_scale = 0.125;  // from the sheet to art pixels

constexpr char jelly[] = "king-puddle";
constexpr double puddle_ms = 4000, fades_ms = 1200;

constexpr double hop_ms = 700;  // then he is calm again
constexpr double banner_meters = 12, fight_meters = 24, warning_meters = 32;
constexpr double evening_seconds = 2.5, evening_steps = 12, evening_lasts_ms = 7000;  // the latter after a fight
constexpr double loot_from_ms = 1000, loot_until_ms = 5000, loot_pause_ms = 140;  // after his fall, as the crown lands
constexpr double over_head = 146, leaps_high = 24, leaps_ms = 400;  // the first two: logical pixels from the feet
constexpr double stroll = 4;  // metres: he wanders, and the banner doesn't come and go with each hop

}  // namespace

engine::Result<King::Parts> King::Parts::load(const engine::Package& package) {
    engine::Documents documents(package);
    Parts parts{.policy = documents.load<KingPolicy>()};
    const auto sheet = engine::read_palette_picture(package, sheet_file);
    if (!sheet) return engine::Error{sheet.error()};
    if (sheet->width() < crown_on_sheet.right() || sheet->height() < crown_on_sheet.bottom())
        return engine::Error{fmt::format("{}: has no crown", sheet_file)};
    parts.crown = std::make_shared<engine::PaletteTexture>(sheet->cut(crown_on_sheet));
    return documents.done(std::move(parts));
}

King::King(const Foreground& front, WorldLink world, Mobs& mobs, Fight& fight, GameSound& sound, Parts parts)
    : world_(world),
      mobs_(mobs),
      fight_(fight),
      sound_(sound),
      prey_(front.interface.icons.texture("crown")),
      caller_(front.interface.icons.texture("provoke")),
      parts_(std::move(parts)),
      banner_(front.services.ui, front.interface) {}

void King::update(const Moment& now, FoundLoot& found) {
    const bool heard = world_.ready() && world_.king_supported() && news_.state().boss;
    const KingState::Boss* boss = heard ? &*news_.state().boss : nullptr;
    dress(boss, now);
    spill(boss, now);
    const Vec3 self = now.place.global(now.self);
    const Vec2 player{self.x, self.z};
    const bool fought = boss && boss->mine && boss->fights();
    const double sight = (fought ? fight_meters : banner_meters) + (told_ ? stroll : 0);
    const KingState::Boss* near = boss && (boss->place - player).length() < sight ? boss : nullptr;
    tell(near, now);
    bring_evening(near, now);
    if (!boss) return;
    speak(*boss, (boss->place - player).length());
    if (boss->called_at > 0) fight_.call_out(boss->after, boss->called_at);
    const auto warning = boss->cast ? parts_.policy.warning(*boss->cast, now.world_ms) : std::nullopt;
    if (warning && (warning->origin - Vec3(self.x, 0, self.z)).length() <= warning_meters) fight_.warn(*warning);
    if (boss->phase == "dead" && boss->mine && std::exchange(mourned_, boss->life) != boss->life) {
        won.emit({.title = "Dethroned", .line = "King Slime defeated! Check your bag for personal loot.", .after = 1});
        fell_at_ = now.world_ms;
    }
    spill_loot(*boss, now, found);
}

// It is in the bag at once, but one sees it spring out of what is left of him.
void King::spill_loot(const KingState::Boss& boss, const Moment& now, FoundLoot& found) {
    if (bag_ == world_.inventory()) return;
    const auto before = std::exchange(bag_, world_.inventory());
    if (!before || !bag_ || now.world_ms - fell_at_ > loot_until_ms) return;
    double at = std::max(now.world_ms, fell_at_ + loot_from_ms);
    for (const OwnedItem& item : bag_->items) {
        const auto had = std::ranges::find(before->items, item.id, &OwnedItem::id);
        if (had != before->items.end() && had->quantity() >= item.quantity()) continue;
        found.spring({boss.place.x, 0, boss.place.y}, now.place.global(now.self), item, at);
        at += loot_pause_ms;
    }
}

void King::bring_evening(const KingState::Boss* near, const Moment& now) {
    if (near && near->fights()) fought_at_ = now.world_ms;
    const bool comes = near && now.world_ms - fought_at_ < evening_lasts_ms;
    evening_ = std::clamp(evening_ + (comes ? now.dt : -now.dt) / evening_seconds, 0.0, 1.0);
}

// In steps, as everything here has few tones.
double King::evening() const { return std::round(evening_ * evening_steps) / evening_steps; }

std::optional<double> King::ready_at(std::string_view skill) const {
    const KingPolicy::Role* role = parts_.policy.role(news_.state().role);
    if (!role || role->skill != skill || !world_.king_supported()) return {};
    return news_.state().cooldown_until;
}

void King::dress(const KingState::Boss* boss, const Moment& now) {
    Mob* mob = mobs_.find(parts_.policy.id);
    if (!mob) return;
    if (boss) pose_.update(now.dt, now.world_ms, *boss, *mob);
    mob->guise = {
        .clip = boss ? pose_.clip() : "",
        .seconds = pose_.seconds(),
        .hat = parts_.crown,
        .hat_part = {0, 0, crown_on_sheet.width, crown_on_sheet.height},
        .hat_size = crown_on_sheet.size() * crown_scale,
        .announced = told_.has_value(),
        .receives = boss && boss->phase == "idle" && now.world_ms - static_cast<double>(mob->row().hop_at) > hop_ms};
}

void King::speak(const KingState::Boss& boss, double away) {
    if (!boss.cast || boss.cast->started_at <= spoke_at_) return;
    spoke_at_ = boss.cast->started_at;
    std::string cue = "king-" + boss.cast->skill;
    std::replace(cue.begin(), cue.end(), '_', '-');
    sound_.play_action(cue, away, 1, GameSound::By::others);
}

// What he spits lies about for a while.
void King::spill(const KingState::Boss* boss, const Moment& now) {
    std::erase_if(puddles_, [&](const Puddle& puddle) { return now.world_ms - puddle.at > puddle_ms; });
    std::optional<KingCast> spit;
    if (boss && boss->cast && boss->cast->marker && boss->cast->skill == "gel_spit") spit = boss->cast;
    if (spit == spit_) return;
    if (spit_ && boss && boss->fights()) puddles_.push_back({*spit_->marker, now.world_ms});
    spit_ = spit;
}

const std::shared_ptr<const engine::Material>& King::drying() {
    static const std::shared_ptr<const engine::Material> material =
        std::make_shared<engine::Material>(std::make_shared<engine::Shader>("drying", "", R"(
vec4 fragment(vec2 uv, vec4 color) {
    vec2 drop = floor(uv * vec2(textureSize(source, 0)) / 2.0);
    float lasts = fract(sin(dot(drop, vec2(12.9898, 78.233))) * 43758.5453);
    vec4 drawn = textureLod(source, uv, 0.0);
    return lasts < color.a ? vec4(drawn.rgb * color.rgb, drawn.a) : vec4(0.0);
})"));
    return material;
}

void King::draw(const engine::Painter& painter, const Moment& now, const Landscape& landscape) const {
    for (const Puddle& puddle : puddles_) {
        const double left = (puddle_ms - (now.world_ms - puddle.at)) / fades_ms;
        landscape.draw_flat(painter.at(order::puddles).with(drying()), now.screen, jelly,
                            now.place.local({puddle.place.x, 0, puddle.place.y}), float(std::min(1.0, left)));
    }
    if (!fight_.combat().held()) return;
    landscape.draw_flat(painter.at(order::puddles), now.screen, jelly, now.self, 1);
    landscape.draw_flat(painter.at(now.person_order(now.feet()) + 1), now.screen, jelly, now.self, 1, true);
}

void King::mark(const engine::Painter& painter, const Moment& now, std::string_view actor_id, Vec3 place) const {
    const auto& boss = news_.state().boss;
    if (!told_ || !boss || boss->after != actor_id || now.screen.sprite_scale(now.place.local(place)) <= 0) return;
    const std::optional<engine::Icon>& mark = boss->called_at > 0 ? caller_ : prey_;
    if (!mark) return;
    const double since = std::max(0.0, (now.world_ms - boss->called_at) / leaps_ms),  // it leaps when he is provoked
        leap = since < 1 ? leaps_high * std::sin(engine::pi * since) : 0;
    mark->draw(at_feet(painter, now, place, 1), {-mark->size.x / 2, -over_head - mark->size.y - on_art(leap)});
}

void King::tell(const KingState::Boss* near, const Moment& now) {
    std::optional<Told> news;
    if (near) news = Told{news_.revision(), now.world_ms < near->vulnerable_until};
    if (std::exchange(told_, news) == news) return;
    if (!near) return banner_.hide();
    banner_.show(*near, std::string(parts_.policy.advice(*near, now.world_ms)));
}

}  // namespace game
