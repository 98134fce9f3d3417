#pragma once
// The scene of the shared world: movement, camera and turns of the view, and around them everything that lives there.
// `Inside` (inside.h) is the one place that knows it all; docs/features.md shows how a new feature joins.
#include "engine/app/services.h"
#include "game/controls/kept_way.h"
#include "game/controls/key_bindings.h"
#include "game/controls/movement_controls.h"
#include "game/entry/entry_flow.h"
#include "game/settings/camera_distance.h"
#include "game/settings/settings.h"
#include "game/sound/sounds.h"
#include "game/view/lookout.h"
#include "game/view/moment.h"
#include "game/view/view_transition.h"

namespace game {

struct WorldParts;

class WorldRoom final : public ConnectedScene, public EnteredWorld {
public:
    WorldRoom(engine::Services& services, const Interface& interface, Settings& settings, Sounds& sounds,
              EntryFlow& entry_flow, std::unique_ptr<WorldParts> parts);
    ~WorldRoom() override;

    void enter() override;
    void leave() override;
    void update(double dt) override;
    void draw(engine::Painter& painter) override;
    bool early_input(const engine::InputEvent& event) override;
    bool input(const engine::InputEvent& event) override;
    void notice(engine::HostNotice notice) override;

    WorldConnection& connection() override { return *connection_; }
    bool did_spawn() const override;
    void rest_movement() override { controls_.release(); }

    // The land as it is first seen, before anybody has entered it.
    std::unique_ptr<const engine::DrawList> first_picture();

    void travel_to(std::string scene);  // at the end of the frame; the connection goes along
    bool press(Action action);          // true: somebody answered it
    void turn_by(int quarters);

private:
    struct Inside;

    bool covered() const;   // something lies over the world, and has all input
    bool occupied() const;  // something has the player's attention: the character rests
    void lay_out();
    engine::Vec2 way();  // in the world, that the player steers
    void move_character(double dt);
    void follow_with_camera();
    void turn_view(double dt);
    void face(double yaw);
    void turn_by_itself();
    void start_turn(int quarter);
    ScreenMapping screen() const;
    Moment moment(const ScreenMapping& screen, double dt) const;

    engine::Services& services_;
    const Interface& interface_;
    Settings& settings_;
    Sounds& sounds_;
    EntryFlow& entry_flow_;
    const std::unique_ptr<WorldParts> parts_;
    std::unique_ptr<WorldConnection> connection_;
    Navigation navigation_;
    ViewTransition transition_;
    Lookout lookout_;
    KeptWay kept_way_;
    KeyBindings keys_;
    MovementControls controls_;
    CameraDistance camera_distance_;
    std::unique_ptr<Inside> inside_;  // from entering to leaving
    engine::Connection resized_;

    bool paused_ = false;
    double seconds_ = 0;  // since the start, for what sways and drifts
};

}  // namespace game
