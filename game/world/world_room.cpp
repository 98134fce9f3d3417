#include "game/world/world_room.h"

#include <cmath>
#include <limits>

#include "engine/app/stage.h"
#include "game/avatar/struck.h"
#include "game/render/see_through.h"
#include "game/settings/scenery_switches.h"
#include "game/view/draw_order.h"
#include "game/world/inside.h"

namespace game {

using engine::Painter;
using engine::Vec2;

// ---- The start and the end

WorldRoom::WorldRoom(engine::Services& services, const Interface& interface, Settings& settings, Sounds& sounds,
                     EntryFlow& entry_flow, std::unique_ptr<WorldParts> parts)
    : services_(services),
      interface_(interface),
      settings_(settings),
      sounds_(sounds),
      entry_flow_(entry_flow),
      parts_(std::move(parts)),
      navigation_(parts_->camera, parts_->navigation),
      transition_(parts_->turns),
      lookout_(parts_->club_front),
      keys_(parts_->keys, services.user_files),
      controls_(interface.theme, keys_, services.keys, settings.runs),
      camera_distance_(parts_->camera_distance, services.user_files) {
    parts_->landscape->set_grass(grass_wanted(services.user_files));
    parts_->landscape->set_plain_sky(!sky_wanted(services.user_files));
}

WorldRoom::~WorldRoom() = default;

std::unique_ptr<const engine::DrawList> WorldRoom::first_picture() {
    auto picture = std::make_unique<engine::DrawList>();
    navigation_.focus = {MapDocument::width / 2.0, MapDocument::depth / 2.0};
    parts_->landscape->draw(Painter(*picture), screen(), navigation_.focus, 0);
    const auto own_shape = std::make_shared<const engine::Material>(OwnShape::shader());
    for (const auto& seldom : {struck_material(), giving_way(), own_shape, King::drying()})
        Painter(*picture).with(seldom).rect({0, 0, 1, 1}, {});
    return picture;
}

void WorldRoom::enter() {
    connection_ = std::move(startup_connection);
    engine::check(connection_ != nullptr, "the start hands over a connection");
    connection_->enter_scene(true);
    connection_->connect_world();  // first: what the parts ask for waits for its session
    inside_ = std::make_unique<Inside>(*this);
    resized_ = services_.display.changed.connect([this] { lay_out(); });
    lay_out();
    if (connection_->world_ready()) inside_->read(connection_->tables());
    follow_with_camera();
    entry_flow_.bind_world(*this);
}

void WorldRoom::leave() {
    entry_flow_.world_left();
    resized_ = {};
    inside_.reset();
    if (!connection_) return;  // it goes on in another scene
    connection_->stop_world("Pixel scene closed");
    connection_->leave_scene();
}

void WorldRoom::travel_to(std::string scene) {
    services_.stage.at_frame_end([this, scene = std::move(scene)]() mutable {
        if (inside_) entry_flow_.hand_over(std::move(scene), std::move(connection_));
    });
}

void WorldRoom::lay_out() {
    if (transition_.active()) turn_view(std::numeric_limits<double>::infinity());  // not across two shapes of window
    HudSpace space = HudSpace::of(services_.display, interface_.theme);
    space.editing = inside_->masters.editing();
    parts_->landscape->set_bare(space.editing);
    controls_.lay_out(space);
    inside_->lay_out(space);
}

bool WorldRoom::did_spawn() const {
    return inside_ && inside_->live.own().spawned() && inside_->live.own().avatar().look() && !inside_->reads_place();
}

void WorldRoom::notice(engine::HostNotice notice) {
    if (notice == engine::HostNotice::paused || notice == engine::HostNotice::resumed) {
        paused_ = notice == engine::HostNotice::paused;
        controls_.release();
    }
    if (connection_) connection_->notice(notice);
}

// ---- One frame

void WorldRoom::update(double dt) {
    connection_->update();
    if (paused_) return;
    seconds_ += dt;
    move_character(dt);  // first, so that a key shows in this very frame
    follow_with_camera();
    turn_view(dt);
    const ScreenMapping mapping = screen();
    inside_->update(moment(mapping, dt));
}

void WorldRoom::draw(Painter& painter) {
    // Until the character is there, frames are for the network: each of its answers waits for the next one.
    if (!inside_ || !inside_->live.own().seen()) return;
    const ScreenMapping mapping = screen();
    inside_->draw(painter, moment(mapping, 0));
    if (!inside_->masters.editing()) controls_.draw(painter.on_layer(layer::hud));
}

Moment WorldRoom::moment(const ScreenMapping& mapping, double dt) const {
    return {.dt = dt,
            .seconds = seconds_,
            .world_ms = inside_->clock.world_ms(),
            .screen = mapping,
            .place = inside_->where.place(),
            .self = inside_->where.place().local(inside_->live.own().position()),
            .height = inside_->where.place().height(inside_->live.own().position()),
            .occupied = occupied()};
}

Vec2 WorldRoom::way() {
    const Vec2 hand = controls_.axis();
    return kept_way_.follow(hand, navigation_.world_axis(hand));
}

void WorldRoom::move_character(double dt) {
    if (inside_->fight.fallen()) controls_.release();  // who gets up doesn't run on
    const Vec2 steered = way();
    inside_->live.move(occupied() ? Vec2() : steered, dt);
}

void WorldRoom::follow_with_camera() {
    if (inside_->masters.editing()) return;
    navigation_.focus = inside_->where.place().local(inside_->live.own().position());
}

void WorldRoom::turn_view(double dt) {
    if (transition_.advance(dt)) {
        navigation_.quarter = transition_.target();
        navigation_.render_angle.reset();
    }
    if (transition_.active()) {
        navigation_.render_angle = transition_.angle();
        navigation_.quarter = transition_.nearest_quarter();
    } else if (!inside_->masters.editing()) {
        turn_by_itself();
    }
}

// Where one arrives, the way on lies ahead, and whoever is still walking takes it.
void WorldRoom::face(double yaw) {
    transition_.advance(std::numeric_limits<double>::infinity());
    navigation_.reset();
    navigation_.quarter = static_cast<int>(std::lround((yaw - engine::pi) / (engine::pi / 2))) & 3;
    lookout_.arrive();
    kept_way_.forget();
    kept_way_.keep(controls_.axis(), {std::sin(yaw), std::cos(yaw)});
}

// Also while a window is open: the view never jumps.
void WorldRoom::turn_by_itself() {
    if (!inside_->where.place().outdoors()) return;
    const int before = navigation_.quarter;
    std::optional<int> wanted;
    if (navigation_.tick(navigation_.focus, parts_->landscape->map().corners))
        wanted = std::exchange(navigation_.quarter, before);
    else if (!inside_->fight.engaged())
        wanted = lookout_.visit(navigation_.focus, before);
    if (wanted) start_turn(*wanted);
}

void WorldRoom::turn_by(int quarters) {
    if (!occupied()) start_turn(((navigation_.quarter + quarters) % 4 + 4) % 4);
}

void WorldRoom::start_turn(int quarter) {
    if (!transition_.begin(navigation_.quarter, quarter)) return;
    kept_way_.keep(controls_.axis(), way());
    navigation_.render_angle = transition_.angle();
    sounds_.controls.cue("gameplay_press");
}

// An upright screen shows as much across as others do, and the character stands above what the thumbs use and what is
// offered there. Game masters see the land or the figure that they work on beside their tools.
ScreenMapping WorldRoom::screen() const {
    constexpr double lowest_feet = 500, beside_tools = 0.65;
    const HudSpace space = HudSpace::of(services_.display, interface_.theme);
    const Vec2 size = services_.display.size();
    const double scale = size.y / ScreenMapping::canvas_height;
    const RoomPolicy& room = parts_->room;
    Vec2 anchor{room.centered ? size.x / scale / 2 : room.anchor.x, room.anchor.y};
    double zoom = camera_distance_.zoom();
    if (space.upright()) {
        const double offers = space.hands_top() - 2 * HudSpace::gap - space.finger;
        anchor.y = std::min(lowest_feet, offers / space.size.y * ScreenMapping::canvas_height);
        zoom *= size.x / size.y;
    }
    if (const Sheet* panel = inside_ ? inside_->masters.panel() : nullptr) {
        const engine::Rect free = panel->free_view();
        if (free.width < size.x) anchor.x = free.center().x / scale;
        if (free.height < size.y) anchor.y = free.height * beside_tools / scale;
    }
    return ScreenMapping(navigation_, {0, 0, size.x, size.y}, anchor, zoom);
}

// ---- Input

bool WorldRoom::covered() const { return paused_ || entry_flow_.active() || services_.ui.top_window(); }

bool WorldRoom::occupied() const {
    return covered() || !connection_->world_ready() || (inside_ && inside_->occupied());
}

bool WorldRoom::early_input(const engine::InputEvent& event) {
    if (!inside_) return false;
    const auto* key = std::get_if<engine::KeyEvent>(&event);
    if (covered()) {
        if (!key) return controls_.input(event, false);
        if (inside_->keyed.press(*key, services_.ui)) return true;
        const bool strikes =
            key->pressed && !key->repeated &&
            std::ranges::any_of(keys_.meanings(key->key), [this](Action action) { return inside_->fight_on(action); });
        if (!strikes) return false;
    }
    if (inside_->minimap.input(event)) return true;
    if (!key) return controls_.input(event, !occupied());
    if (!key->pressed || key->repeated) return false;
    if (inside_->chat.is_open()) return inside_->chat.key(*key);  // it has all others
    if (services_.ui.focus()) return false;
    if (key->key == engine::Key::e && inside_->prompt.press_key()) {
        inside_->keyed.open(key->key, services_.ui.top_window());
        return true;
    }
    if (key->key == engine::Key::escape) return press(Action::menu);
    const auto meanings = keys_.meanings(key->key);
    if (std::none_of(meanings.begin(), meanings.end(), [this](Action action) { return press(action); })) return false;
    inside_->keyed.open(key->key, services_.ui.top_window());
    sounds_.controls.cue("gameplay_press");
    return true;
}

bool WorldRoom::input(const engine::InputEvent& event) { return inside_ && inside_->masters.input(event, screen()); }

bool WorldRoom::press(Action action) {
    const bool from_studio = action == Action::menu && !paused_ && inside_->masters.editing();
    if (action == Action::nothing || (covered() && !from_studio)) return false;
    if (action == Action::menu) {  // also without a connection: the way out
        controls_.release();
        inside_->menu.toggle();
        return true;
    }
    if (action == Action::chat) {  // also where a fight was lost
        controls_.release();
        inside_->chat.open();
        return true;
    }
    if (occupied()) return false;
    if (action == Action::run) {
        controls_.toggle_run();
        return true;
    }
    inside_->live.look(way());
    return inside_->press(action);
}

}  // namespace game
