#include "game/dungeon/dungeon.h"

namespace game {

using engine::Vec2;

namespace {

constexpr double standing = 0.35;                  // metres above the ground that are none
constexpr double exit_reach = 3, arena_reach = 6;  // metres
constexpr double refusal_seconds = 4;
constexpr double prompt_width = 400, above_edge = 116;  // logical pixels

}  // namespace

Dungeon::Dungeon(engine::Services& services, const Interface& interface, Landscape& landscape,
                 WorldConnection& connection, LiveController& live, const Company& company, Parts parts,
                 std::function<void(std::string)> announce)
    : connection_(connection),
      live_(live),
      plan_(std::move(parts.plan)),
      announce_(std::move(announce)),
      view_(services, landscape, plan_, std::move(parts.clipper)),
      banner_(services.ui, interface),
      dialog_(services.ui, interface, connection, company),
      layer_(services.ui),
      prompt_(layer_.canvas().add<GlassButton>(interface.theme, "", [this] { activate(); })) {
    prompt_.set_visible(false);
}

// ---- What the world says

void Dungeon::read(const Tables& tables, const Place& place) {
    const Table& runs = tables["world_sluice_v1"];
    if (revision_ != runs.revision()) {
        revision_ = runs.revision();
        if (const Row* own = runs.find(runs.column("actorId"), connection_.actor_id()))
            expedition_ = Expedition::read(own->document("state"));
        if (expedition_) stage_ = expedition_->stage;
    }
    inside_ = place.kind == PlaceKind::dungeon;
    furnish(place);
    show_progress();
}

const Expedition& Dungeon::expedition() const {
    static const Expedition none;
    return expedition_ ? *expedition_ : none;
}

// Gates open in the same moment for eyes and feet.
void Dungeon::furnish(const Place& place) {
    const Furnished now = inside_ ? Furnished{place.id, stage_} : Furnished();
    if (now == furnished_) return;
    const bool arrives = std::exchange(furnished_, now).place != now.place;
    const bool asked = arrives && std::exchange(travels_, false);
    if (!inside_) {
        if (!asked) announce_("The sluice was shut. You are outside again.");
        return view_.leave();
    }
    if (arrives) view_.arrive(expedition());
    std::vector<Hull> hulls = plan_.gates(stage_, place.origin.x);
    for (Hull& thing : plan_.props(place.origin.x)) hulls.push_back(std::move(thing));
    live_.contact().furnish(std::move(hulls));
}

void Dungeon::show_progress() {
    if (!inside_) return banner_.hide();
    const Expedition& now = expedition();
    banner_.show(now.progress(), now.company());
    if (now.completed && !now.id.empty() && now.id != rewarded_run_) {
        rewarded_run_ = now.id;
        announce_("Rudada Sluice cleared! Personal loot received.");
        tasks_.start([](WorldConnection& connection) -> engine::Task<> {
            (void)co_await connection.api("/api/inventory", {}, "GET");  // whoever shows it hears of it by itself
        }(connection_));
    }
}

// ---- The way in and out

bool Dungeon::available(const Moment& now) const {
    if (now.occupied || std::abs(now.height) > standing) return false;
    const engine::Vec3 own = now.place.global(now.self);
    const auto within = [&](Vec2 place, double reach) { return (Vec2(own.x, own.z) - place).length() <= reach; };
    if (!inside_)
        return connection_.sluice_supported() && now.place.outdoors() && within(plan_.entry.place, plan_.entry.radius);
    const double x = now.place.origin.x;
    constexpr double less = 1e-9;
    return within({x, plan_.spawn_z}, exit_reach - less) ||
           (expedition_ && expedition_->completed && within({x, plan_.foreman.z}, arena_reach - less));
}

void Dungeon::update(const Moment& now) {
    view_.update(now);
    dialog_.update(now.place.global(now.self));
    if (now.view().render_angle) return;  // the prompt doesn't blink while the view turns
    refusal_left_ -= now.dt;
    prompt_.set_visible(available(now));
    if (!prompt_.visible()) return;
    prompt_.set_text(refusal_left_ > 0 ? refusal_
                     : inside_         ? "Leave dungeon [E]"
                                       : "Rudada Sluice · Enter / Party [E]");
}

bool Dungeon::activate() {
    if (!prompt_.visible()) return false;
    if (inside_)
        travel(plan_.exit_portal);
    else
        dialog_.open(expedition_.has_value(), [this] { travel(plan_.entry.portal); });
    return true;
}

bool Dungeon::take_refusal(std::string_view reason) {
    if (!std::exchange(travels_, false)) return false;
    refusal_ = reason;
    refusal_left_ = refusal_seconds;
    return true;
}

void Dungeon::travel(std::string_view portal) {
    travels_ = true;
    live_.publish_now();
    connection_.call_reducer("enter_portal", {{"portalId", portal}});
}

// ---- On the screen

void Dungeon::draw(const engine::Painter& painter, const Moment& now, const Mobs& mobs) {
    view_.draw(painter, now, expedition(), mobs);
}

void Dungeon::lay_out(const HudSpace& space) {
    banner_.lay_out(space);
    layer_.lay_out(space);
    const double width = std::min(prompt_width, space.size.x - 32),
                 bottom = space.upright() ? space.hands_top() - HudSpace::gap
                                          : space.size.y - space.safe_area.bottom - above_edge;
    prompt_.restyle().font_size = space.letters;
    prompt_.place({(space.size.x - width) / 2, bottom - space.finger, width, space.finger});
}

}  // namespace game
