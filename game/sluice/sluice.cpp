#include "game/sluice/sluice.h"

namespace game {

using engine::Vec2;

namespace {

constexpr double standing = 0.35;                  // metres above the ground that are none
constexpr double exit_reach = 3, arena_reach = 6;  // metres
constexpr double after_fight = 5;                  // seconds: the last blows, and a look at what lies there
constexpr char told_file[] = "sluice-told-v1.json";

std::string last_told(const engine::UserFiles& files) {
    const auto told = files.read_json(told_file);
    return told ? engine::text_or(*told, "id") : "";
}

}  // namespace

Sluice::Sluice(const Foreground& front, WorldLink world, Landscape& landscape, const Company& company, Passage& passage,
               Parts parts)
    : world_(world),
      places_(parts.places),
      passage_(passage),
      prompt_(front.prompt),
      plan_(places_.sluice()),
      view_(front.services, landscape, plan_, std::move(parts.clipper)),
      banner_(front.services.ui, front.interface),
      dialog_(front.services.ui, front.interface, world, company, parts.items),
      files_(front.services.user_files),
      told_run_(last_told(files_)) {}

// ---- What the world says

void Sluice::read(const Tables& tables, const Place& place) {
    const Table& runs = tables["world_sluice_v1"];
    if (revision_ != runs.revision()) {
        revision_ = runs.revision();
        if (const Row* own = runs.find(runs.column("actorId"), world_.actor_id()))
            expedition_ = Expedition::read(own->document("state"));
        if (expedition_) stage_ = expedition_->stage;
    }
    inside_ = place.is(SluicePlan::id);
    furnish(place);
    show_progress();
}

const Expedition& Sluice::expedition() const {
    static const Expedition none;
    return expedition_ ? *expedition_ : none;
}

// Gates open in the same moment for eyes and feet.
void Sluice::furnish(const Place& place) {
    const Furnished now = inside_ ? Furnished{place.id, stage_} : Furnished();
    if (now == furnished_) return;
    const bool arrives = std::exchange(furnished_, now).place != now.place;
    if (!inside_) {
        if (!passage_.wanted()) announced.emit("The sluice was shut. You are outside again.");
        return view_.leave();
    }
    if (arrives) view_.arrive(expedition());
    places_.shut_gates(plan_.slot_at(place.origin.x), stage_);
}

void Sluice::show_progress() {
    markers_.clear();
    if (!inside_) return banner_.hide();
    const Expedition& now = expedition();
    const Vec2 end{0, plan_.foreman.z};
    if (now.completed)
        markers_.push_back({"portal", end});
    else if (now.stage < SluicePlan::pack_count)  // later he shows himself
        markers_.push_back({"boss", end});
    banner_.show(now.progress(), now.company());
    if (now.completed && !now.id.empty() && std::exchange(told_run_, now.id) != now.id) {
        (void)files_.write_json(told_file, {{"id", now.id}});  // else it may be told again
        won.emit({.title = "Spotless", .line = "Rudada Sluice cleared! Personal loot received.", .after = 1});
        tasks_.start([](WorldLink world) -> engine::Task<> {
            (void)co_await world.api("/api/inventory", {}, "GET");  // whoever shows it hears of it by itself
        }(world_));
    }
}

// ---- The way in and out

bool Sluice::way_open(const Moment& now) const {
    if (std::abs(now.height) > standing && !passage_.rides()) return false;
    const engine::Vec3 own = now.place.global(now.self);
    const auto within = [&](Vec2 place, double reach) { return (Vec2(own.x, own.z) - place).length() <= reach; };
    if (!inside_)
        return world_.sluice_supported() && now.place.outdoors() && within(plan_.entry.place, plan_.entry.radius);
    const double x = now.place.origin.x;
    constexpr double less = 1e-9;
    return within({x, plan_.spawn_z}, exit_reach - less) ||
           (expedition_ && expedition_->completed && within({x, plan_.foreman.z}, arena_reach - less));
}

void Sluice::update(const Moment& now, bool fighting) {
    view_.update(now);
    dialog_.update(now, expedition_.has_value());
    rested_ = fighting ? 0 : rested_ + now.dt;
    if (way_open(now))
        prompt_.offer({.text = inside_ ? "Leave dungeon [E]" : "Rudada Sluice · Enter / Party [E]",
                       .take = [this] { take_way(); },
                       .purpose = inside_ ? Purpose::leave : Purpose::plain,
                       .by_key = !inside_ || rested_ > after_fight});
}

void Sluice::take_way() {
    if (inside_)
        passage_.ask(plan_.exit_portal);
    else if (passage_.rides())
        passage_.ask(plan_.entry.portal);  // the world says that one has to get off
    else
        dialog_.open(expedition_.has_value(), [this] { passage_.ask(plan_.entry.portal); });
}

// ---- On the screen

void Sluice::draw(const engine::Painter& painter, const Moment& now, const Mobs& mobs) {
    view_.draw(painter, now, expedition(), mobs);
}

void Sluice::lay_out(const HudSpace& space) { banner_.lay_out(space); }

}  // namespace game
