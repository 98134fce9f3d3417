#pragma once
// All that lives in the world, from entering to leaving: last made, first gone. A feature is a member here and a line
// in each phase that it takes part in; the order of the lines is the order of the game. docs/features.md shows how.
#include "game/controls/controls_dialog.h"
#include "game/controls/keyed_window.h"
#include "game/effects/fight.h"
#include "game/hud/first_steps.h"
#include "game/hud/portrait_plate.h"
#include "game/hud/victory_band.h"
#include "game/items/bag_dialog.h"
#include "game/items/gear_news.h"
#include "game/live/belongings.h"
#include "game/live/live_controller.h"
#include "game/live/solid_actors.h"
#include "game/live/whereabouts.h"
#include "game/masters/master_tools.h"
#include "game/net/world_clock.h"
#include "game/radio/radio_dialog.h"
#include "game/settings/camera_dialog.h"
#include "game/settings/graphics_dialog.h"
#include "game/settings/settings_dialog.h"
#include "game/skills/skills_panel.h"
#include "game/social/demo_labels.h"
#include "game/social/party_dialog.h"
#include "game/social/party_hud.h"
#include "game/sound/map_playlist.h"
#include "game/sound/sound_observer.h"
#include "game/ui/curtain.h"
#include "game/world/log_out.h"
#include "game/world/world_hud.h"
#include "game/world/world_room.h"

namespace game {

struct WorldRoom::Inside {
    Inside(engine::Services& services, WorldRoom& room, WorldParts& parts, WorldConnection& world);

    void read(const Tables& tables);  // after each update of the world
    void go_to(const Place& place, const Place& left);
    void lose_world();               // until the tables come again
    void update(const Moment& now);  // after movement and camera
    void draw(engine::Painter painter, const Moment& now);
    void lay_out(const HudSpace& space);
    bool press(Action action) { return skill_grid.press(action) || quickbar.press(action) || fight.press(action); }
    // Something of theirs has the player's attention.
    bool occupied() const { return log_out.busy() || fight.fallen() || chat.is_open() || masters.occupied(); }
    // The pictures of where one is are still on their way.
    bool reads_place() const;
    void fill(MenuEntries& entries);
    engine::Result<void> try_on(const Loadout& gear);  // nobody else sees it

    int order_of(const Moment& now, engine::Vec3 place) const;  // of a figure there
    void draw_burst(const engine::Painter& painter, const Moment& now, std::string_view actor_id, engine::Vec3 place);
    void draw_figure(engine::Painter& painter, const Moment& now, const Avatar& avatar, std::uint64_t id,
                     engine::Vec3 place, const Jolt& jolt = {}, engine::Color tint = {});

    WorldRoom& scene;
    WorldConnection& connection;
    Landscape& landscape;
    WorldClock clock;
    Whereabouts where;
    LiveController live;
    SolidActors solids;
    Captions captions;
    Mobs mobs;
    GroundLoot loot;
    LootPickup pickup;
    BagDialog bag;
    Fight fight;
    SoundObserver sounds;
    MapPlaylist music;
    RadioDialog radio;
    Belongings belongings;
    Toasts toasts;
    GearNews gear_news;
    VictoryBand victories;
    King king;
    LogOut log_out;
    ControlsDialog controls;
    CameraDialog camera;
    GraphicsDialog graphics;
    SettingsDialog settings;
    MasterTools masters;
    SideMenu menu;
    WorldHud hud;
    SkillLayout skills;
    SkillGrid skill_grid;
    SkillsPanel skills_panel;
    Quickbar quickbar;
    FirstSteps first_steps{fight.combat(), quickbar, toasts};
    PortraitPlate portrait;
    Minimap minimap;
    DeathBand death_band;
    Company company;
    Prompt prompt;
    Passage passage;
    Doors doors;
    QuestGivers givers;
    TowerInterior tower;
    Sluice sluice;
    Club club;
    PartyDialog party;
    PartyHud party_hud;
    DemoLabels demo_labels;
    Chat chat;
    KeyedWindow keyed;
    Curtain curtain;
    OwnShape own_shape;
    bool fell = false;  // the own character, as last seen
    engine::Connections heard;
};

}  // namespace game
