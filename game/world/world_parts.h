#pragma once
// What the world is made of, read and verified in slices before its scene exists.
#include "game/avatar/wardrobe.h"
#include "game/city/doors.h"
#include "game/city/quest_givers.h"
#include "game/club/club.h"
#include "game/controls/key_bindings.h"
#include "game/controls/turn_strip.h"
#include "game/effects/fight.h"
#include "game/hud/death_band.h"
#include "game/hud/minimap.h"
#include "game/hud/portrait_policy.h"
#include "game/hud/quickbar.h"
#include "game/items/item_parts.h"
#include "game/king/king.h"
#include "game/live/live_policy.h"
#include "game/live/solid_actors.h"
#include "game/masters/master_tools.h"
#include "game/mobs/mobs.h"
#include "game/movement/contact_solver.h"
#include "game/places/places.h"
#include "game/radio/radio_dialog.h"
#include "game/render/landscape.h"
#include "game/settings/camera_distance.h"
#include "game/skills/skill_grid.h"
#include "game/sluice/sluice.h"
#include "game/social/chat.h"
#include "game/tower/tower_interior.h"
#include "game/ui/side_menu.h"
#include "game/view/lookout.h"
#include "game/view/view_transition.h"

namespace game {

struct RoomPolicy {
    engine::Vec2 anchor;    // where on the canvas the camera's focus lies, logical pixels
    bool centered = false;  // across: in the middle of the view instead
    int petals = 0;         // about who has taken the second form
    static engine::Result<RoomPolicy> load(const engine::Package& package);
};

struct WorldParts {
    std::shared_ptr<Wardrobe> wardrobe;
    std::unique_ptr<Landscape> landscape;
    HorizonCamera camera;
    NavigationPolicy navigation;
    ViewTransition::Policy turns;
    Lookout::Spot club_front;
    RoomPolicy room;
    KeyBindings::Definition keys;
    TurnStrip::Gesture turn_strip;
    SideMenu::Policy menu;
    CameraDistance::Definition camera_distance;
    RadioDialog::Data radio;
    Places places;
    MobPolicy mobs;
    MinimapPolicy minimap;
    ItemParts items;
    PortraitPolicy portrait;
    LivePolicy live;
    ContactSolver contact;
    SolidActors::Policy solids;
    Fight::Parts fight;
    SkillPolicy skills;
    King::Parts king;
    QuickbarPolicy quickbar;
    DeathPolicy death;
    Doors::Policy doors;
    CityRules city;
    TowerInterior::Files tower;
    Clipper clipper;
    Club::Parts club;
    ChatPolicy chat;
    MasterTools::Parts masters;

    using Report = std::function<void(double progress)>;  // 0 to 1
    static engine::Task<engine::Result<std::unique_ptr<WorldParts>>> load(const engine::Package& package,
                                                                          engine::Scheduler& scheduler, Report report);
};

}  // namespace game
