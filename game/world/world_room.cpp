#include "game/world/world_room.h"

#include <algorithm>

#include "engine/app/display.h"

namespace game {

using engine::Vec2;

WorldRoom::WorldRoom(engine::Services& services, EntryFlow& entry_flow, std::unique_ptr<WorldParts> parts)
    : services_(services),
      entry_flow_(entry_flow),
      parts_(std::move(parts)),
      navigation_(parts_->camera, parts_->navigation),
      transition_(parts_->turns),
      controls_(services.keys) {}

// ---- The start and the end

void WorldRoom::enter() {
    connection_ = std::move(startup_connection);
    engine::check(connection_ != nullptr, "the start hands over a connection");
    connection_->enter_scene(true);
    hud_.emplace(
        services_, parts_->hud, [this] { press("jump"); }, [this](int quarters) { turn_by(quarters); });
    live_.emplace(*connection_, parts_->wardrobe, parts_->live, std::move(parts_->contact), services_.clock);
    live_->start();
    follow_with_camera();
    entry_flow_.bind_world(*this);
}

void WorldRoom::leave() {
    entry_flow_.world_left();
    hud_.reset();
    live_.reset();
    connection_->stop_world("Pixel scene closed");
    connection_->leave_scene();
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
    live_->update_peers(dt, navigation_);
    hud_->set_status(live_->summary());
}

void WorldRoom::move_character(double dt) {
    controls_.set_scale(WorldHud::canvas_scale(services_.display));
    const Vec2 axis = controls_open() ? Vec2() : navigation_.world_axis(controls_.axis());
    live_->move(axis, dt);
}

void WorldRoom::follow_with_camera() { navigation_.focus = live_->local(live_->own().position()); }

void WorldRoom::turn_view(double dt) {
    if (transition_.advance(dt)) {
        navigation_.quarter = transition_.target();
        navigation_.render_angle.reset();
    }
    if (transition_.active()) {
        navigation_.render_angle = transition_.angle();
        navigation_.quarter = transition_.nearest_quarter();
    } else {
        turn_at_corners();
    }
}

void WorldRoom::turn_at_corners() {
    const int before = navigation_.quarter;
    if (!navigation_.tick(navigation_.focus, parts_->landscape->map().corners)) return;
    const int wanted = navigation_.quarter;
    navigation_.quarter = before;
    turn_by(wanted - before);
}

void WorldRoom::turn_by(int quarters) {
    if (controls_open() || !transition_.begin(navigation_.quarter, ((navigation_.quarter + quarters) % 4 + 4) % 4))
        return;
    navigation_.render_angle = transition_.angle();
    controls_.release();
}

// ---- The picture

ScreenMapping WorldRoom::screen() const {
    const Vec2 size = services_.display.size();
    const RoomPolicy& room = parts_->room;
    return ScreenMapping(navigation_, {0, 0, size.x, size.y},
                         {room.centered ? size.x / 2 : room.anchor.x, room.anchor.y});
}

void WorldRoom::draw(engine::Painter& painter) {
    const ScreenMapping mapping = screen();
    parts_->landscape->draw(painter, mapping, navigation_.focus, seconds_);
    if (live_) draw_figures(painter, mapping);
    if (services_.display.screen().touch || controls_.held()) controls_.draw(painter.on_layer(WorldHud::order));
}

void WorldRoom::draw_figures(engine::Painter& painter, const ScreenMapping& mapping) {
    for (const auto& peer : live_->peers().list())
        draw_figure(painter, mapping, peer->avatar, reinterpret_cast<std::uintptr_t>(peer.get()),
                    live_->local(peer->position), peer->position.y);
    OwnCharacter& own = live_->own();
    if (!own.seen()) return;
    own.avatar().present(Form::normal, navigation_.facing(own.direction()), own.animation(), own.animation_seconds());
    draw_figure(painter, mapping, own.avatar(), 0, navigation_.focus, own.position().y);
}

void WorldRoom::draw_figure(engine::Painter& painter, const ScreenMapping& mapping, const Avatar& avatar,
                            std::uint64_t id, Vec2 ground, double height) {
    if (!avatar.picture()) return;
    Landscape& landscape = *parts_->landscape;
    landscape.shadows().cast(id, *avatar.picture(), ground, height);
    avatar.draw(painter.at(navigation_.depth_order(ground)), mapping.screen_pixel(ground, height),
                mapping.sprite_scale(ground), landscape.lighting().figure_light(ground));
}

// ---- Input

bool WorldRoom::controls_open() const {
    return paused_ || transition_.active() || entry_flow_.active() || services_.ui.top_window();
}

bool WorldRoom::early_input(const engine::InputEvent& event) {
    if (controls_open()) return false;
    const auto* key = std::get_if<engine::KeyEvent>(&event);
    if (!key) return controls_.input(event);
    if (!key->pressed || key->repeated || services_.ui.focus()) return false;
    if (key->key != engine::Key::space) return false;
    press("jump");
    return true;
}

void WorldRoom::press(std::string_view action) {
    if (!controls_open()) live_->press(action);
}

}  // namespace game
