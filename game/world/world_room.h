#pragma once
// The scene of the shared world. It owns everything in it and says in one place each what happens at the start, in a
// frame, at a press and at the end.
#include <optional>

#include "engine/app/services.h"
#include "game/entry/entry_flow.h"
#include "game/live/live_controller.h"
#include "game/world/movement_controls.h"
#include "game/world/world_hud.h"
#include "game/world/world_parts.h"

namespace game {

class WorldRoom final : public WorldScene, public EnteredWorld {
public:
    WorldRoom(engine::Services& services, EntryFlow& entry_flow, std::unique_ptr<WorldParts> parts);

    void enter() override;
    void leave() override;
    void update(double dt) override;
    void draw(engine::Painter& painter) override;
    bool early_input(const engine::InputEvent& event) override;
    void notice(engine::HostNotice notice) override;

    WorldConnection& connection() override { return *connection_; }
    bool did_spawn() const override { return live_ && live_->own().spawned(); }
    void rest_movement() override { controls_.release(); }

    void press(std::string_view action);  // "jump"
    void turn_by(int quarters);

private:
    bool controls_open() const;  // something has the player's attention: the character rests

    void move_character(double dt);
    void follow_with_camera();
    void turn_view(double dt);
    void turn_at_corners();

    ScreenMapping screen() const;
    void draw_figures(engine::Painter& painter, const ScreenMapping& screen);
    void draw_figure(engine::Painter& painter, const ScreenMapping& screen, const Avatar& avatar, std::uint64_t id,
                     engine::Vec2 ground, double height);

    engine::Services& services_;
    EntryFlow& entry_flow_;
    const std::unique_ptr<WorldParts> parts_;
    std::unique_ptr<WorldConnection> connection_;
    Navigation navigation_;
    ViewTransition transition_;
    MovementControls controls_;
    std::optional<LiveController> live_;  // from entering to leaving

    bool paused_ = false;
    double seconds_ = 0;  // since the start, for what sways and drifts

    std::optional<WorldHud> hud_;
};

}  // namespace game
