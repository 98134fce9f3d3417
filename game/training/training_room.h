#pragma once
// A dojo beside the world, where nothing counts: the player walks, strikes a dummy and tries gear. The connection rests
// here and leads back to where the player came from.
#include "game/avatar/own_shape.h"
#include "game/controls/controls_dialog.h"
#include "game/controls/movement_controls.h"
#include "game/effects/attack_model.h"
#include "game/entry/entry_flow.h"
#include "game/items/equipment_lab.h"
#include "game/live/own_character.h"
#include "game/settings/settings.h"
#include "game/skills/skill_layout.h"
#include "game/sound/footfall.h"
#include "game/sound/map_playlist.h"
#include "game/sound/sounds.h"
#include "game/training/dojo.h"
#include "game/training/training_hud.h"
#include "game/ui/side_menu.h"

namespace game {

struct TrainingParts {
    std::shared_ptr<Wardrobe> wardrobe;
    TrainingPolicy policy;
    KeyBindings::Definition keys;
    LivePolicy live;
    ContactSolver contact;
    std::unique_ptr<const Place> room;
    CombatClock clock;
    AttackModel attacks;
    Dojo::Art art;
    SkillPolicy skills;
    SideMenu::Policy menu;
};

// Offers the room to the stage.
void add_training_room(engine::Services& services, const Interface& interface, Settings& settings, Sounds& sounds,
                       EntryFlow& entry_flow);

class TrainingRoom final : public ConnectedScene {
public:
    TrainingRoom(engine::Services& services, const Interface& interface, Settings& settings, Sounds& sounds,
                 EntryFlow& entry_flow, TrainingParts parts);

    void enter() override;
    void leave() override;
    void update(double dt) override;
    void draw(engine::Painter& painter) override;
    bool early_input(const engine::InputEvent& event) override;
    void notice(engine::HostNotice notice) override;

    void hold(Practice::Deed deed, double seconds);  // stands still, so long after the press

private:
    void lay_out();
    bool covered() const;  // something lies over the room, and has all input
    void press(Practice::Deed deed);
    void jump();
    void reset();
    // What a key asks for: the player's own choices come first.
    std::optional<Practice::Deed> deed_by(engine::Key key) const;
    std::optional<Practice::Deed> deed_in(int slot) const;  // of the skill bar
    std::string key_of(Practice::Deed deed) const;
    void learn_keys();
    void open_menu();
    void return_to_world();
    engine::Result<void> wear(const Loadout& loadout);

    Acting acting() const;
    void note_blows();
    std::string_view animation() const;
    std::string status() const;
    void draw_strip(engine::Painter& painter) const;
    engine::Vec2 foot() const;  // of the figure on the floor, in the canvas's pixels

    engine::Services& services_;
    const Interface& interface_;
    Sounds& sounds_;
    EntryFlow& entry_flow_;
    const TrainingParts parts_;
    std::unique_ptr<WorldConnection> connection_;
    HudSpace space_;

    KeyBindings keys_;
    MovementControls controls_;
    MotionLog log_;
    OwnCharacter own_;
    Footfall feet_;
    Practice practice_;
    Dojo dojo_;
    OwnShape own_shape_;

    struct Glass {  // from entering to leaving
        explicit Glass(TrainingRoom& room);
        TrainingHud hud;
        ControlsDialog controls;
        EquipmentLab lab;
        SideMenu menu;
        std::optional<SkillLayout> skills;  // without a connection there are none
        engine::Connections heard;
        std::optional<MapPlaylist> music;
    };
    std::unique_ptr<Glass> glass_;
    engine::Connection resized_;
    static constexpr double never = -10'000;
    double hit_at_ = never, pulsed_at_ = never, shot_at_ = never;  // by the clock of the practice
    engine::Vec2 pulse_from_, shot_from_;                          // on the ground
    bool hit_from_left_ = true, paused_ = false;
};

}  // namespace game
