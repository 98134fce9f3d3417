#include "game/hud/portrait_plate.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/utf8.h"
#include "engine/ui/ui.h"

namespace game {

using engine::Align;

namespace {

constexpr double news_seconds = 4;

}  // namespace

PortraitPlate::PortraitPlate(engine::Services& services, const Interface& interface, const PortraitPolicy& policy,
                             std::shared_ptr<Wardrobe> wardrobe, WorldLink world, const LiveController& live)
    : policy_(policy),
      world_(world),
      live_(live),
      layer_(services.ui),
      card_(layer_.canvas().add<PortraitCard>(policy, interface.theme.fonts(), std::move(wardrobe))),
      stamina_(card_.add<StaminaBar>(policy, interface.theme.fonts())),
      notice_(card_.add<engine::Label>()) {
    stamina_.place({0, policy.size.y - 26, policy.size.x, 26});
    notice_.set_text_align(Align::start, Align::start);
    notice_.set_wrap(true);
    notice_.set_clipping(true);
    notice_.set_visible(false);
    set_ink(notice_, policy.palette.warning);
    notice_.restyle().outline = policy.palette.edge;
    notice_.restyle().outline_width = 2;
    heard_ = world.status_changed().connect(
        [this](const WorldStatus& status) { status_ = status.usual ? "" : status.text; });
}

void PortraitPlate::announce(std::string news) {
    news_ = std::move(news);
    news_left_ = news_seconds;
    since_refresh_ = policy_.refresh_seconds;
}

void PortraitPlate::update(const Moment& now) {
    if (!now.occupied) news_left_ -= now.dt;
    if (!now.occupied || since_new_level_ > 0) since_new_level_ += now.dt;  // once begun it goes on
    const OwnCharacter& own = live_.own();
    card_.animate_figure(now.dt, own.avatar().loadout(), own.animation() == "fall" || own.animation() == "down");
    since_refresh_ += now.dt;
    if (since_refresh_ >= policy_.refresh_seconds) refresh(now.occupied);
}

void PortraitPlate::refresh(bool occupied) {
    since_refresh_ = 0;
    const Table& fighters = world_.tables()["world_combat_actors_v1"];
    const Row* self = fighters.find(fighters.column("actorId"), world_.actor_id());
    const std::shared_ptr<const Inventory>& owned = world_.inventory();
    Vitals vitals = Vitals::read(self ? self->document("state") : engine::JsonValue(),
                                 owned ? owned->progress : Inventory::Progress(), policy_);
    if (!self) vitals.hp = shown_.hp, vitals.mp = shown_.mp, vitals.stamina = shown_.stamina;  // what was last known
    vitals.online = world_.ready();
    if (owned && std::exchange(level_, vitals.level).value_or(vitals.level) < vitals.level) {
        won.emit({.title = fmt::format("Level {}", vitals.level), .line = "You hit harder now.", .brings = false});
        since_new_level_ = 0;
    }
    if (news_left_ > 0)
        vitals.notice = news_;
    else if (!occupied)
        vitals.notice = engine::first_characters(notice(), policy_.longest_notice);
    if (vitals == shown_) return;
    card_.show(vitals);
    stamina_.show(vitals.stamina);
    notice_.set_text(vitals.notice);
    notice_.set_visible(!vitals.notice.empty());
    shown_ = std::move(vitals);
}

std::string PortraitPlate::notice() const {
    const MountState* mount = live_.contact().mount(world_.actor_id());
    if (mount && mount->mounted && mount->kind != wings && mount->kind != hover_cycle) {
        std::string kind = mount->kind;
        std::replace(kind.begin(), kind.end(), '_', ' ');
        return "Riding " + kind + " · Menu → Dismount for Davoz skills";
    }
    return status_.empty() ? live_.visual_warning() : status_;
}

void PortraitPlate::lay_out(const HudSpace& space, const engine::Rect& map) {
    layer_.lay_out(space);
    const engine::Rect place = space.plate();
    card_.set_scale(space.plate_scale);
    card_.place({place.x, place.y, policy_.size.x, policy_.size.y});
    const double gap = policy_.notice_gap, room = (map.x - place.right()) / space.plate_scale - 2 * gap;
    notice_.place({policy_.size.x + gap, policy_.size.y - policy_.notice_height, std::min(policy_.notice_width, room),
                   policy_.notice_height});
}

}  // namespace game
