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
#include "game/items/loot_notice.h"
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
#include "game/ui/foreground.h"
#include "game/world/log_out.h"
#include "game/world/world_hud.h"
#include "game/world/world_parts.h"
#include "game/world/world_room.h"

namespace game {

struct WorldRoom::Inside {
    explicit Inside(WorldRoom& room);
    void listen();  // to all signals

    void read(const Tables& tables);  // after each update of the world
    void go_to(const Place& place, const Place& left);
    void lose_world();               // until the tables come again
    void update(const Moment& now);  // after movement and camera
    void draw(engine::Painter painter, const Moment& now);
    void lay_out(HudSpace space);
    bool press(Action action) { return skill_grid.press(action) || quickbar.press(action) || fight.press(action); }
    // In a fight, what an empty cell offered gives way to the next blow, by a key or a finger. False: nothing has.
    bool fight_on(Action action);
    // Something of theirs has the player's attention.
    bool occupied() const { return log_out.busy() || fight.fallen() || chat.is_open() || masters.occupied(); }
    // The pictures of where one is are still on their way.
    bool reads_place() const;
    void fill(MenuEntries& entries);
    engine::Result<void> try_on(const Loadout& gear);  // nobody else sees it

    void draw_burst(const engine::Painter& painter, const Moment& now, std::string_view actor_id, engine::Vec3 place);
    void draw_figure(engine::Painter& painter, const Moment& now, const Avatar& avatar, std::uint64_t id,
                     engine::Vec3 place, const Jolt& jolt = {}, engine::Color tint = {});

    WorldRoom& scene;
    engine::Services& services = scene.services_;
    const Interface& interface = scene.interface_;
    WorldParts& parts = *scene.parts_;
    WorldConnection& connection = *scene.connection_;
    const WorldLink world = connection;
    Landscape& landscape = *parts.landscape;
    const Foreground front{services, interface, toasts, prompt};

    // Controls of members further down lie above those of the members before them.
    WorldClock clock{services.clock};
    Whereabouts where{parts.places};
    LiveController live{connection, parts.wardrobe, parts.live, std::move(parts.contact), services.clock};
    SolidActors solids{std::move(parts.solids), world, live.contact(), interface.theme.fonts().text};
    Captions captions;
    Mobs mobs{services.package, services.scheduler, landscape, interface.theme.fonts(), parts.mobs};
    GroundLoot loot{parts.items.loot, parts.items.cards, parts.items.painter, interface.theme, landscape};
    LootPickup pickup{world, parts.items.pickup};
    LootNotice loot_notice{services.ui, interface};
    BagDialog bag{services, interface, connection, parts.items, parts.wardrobe};
    Fight fight{world, clock, live, std::move(parts.fight)};
    SoundObserver sounds{scene.sounds_.effects, {world, live, fight.combat(), mobs, landscape}};
    MapPlaylist music{services, connection, scene.sounds_.marks};
    RadioDialog radio{services, interface, connection, scene.settings_.preferences, music, std::move(parts.radio)};
    Belongings belongings{world};
    Toasts toasts{services.ui, interface.theme};
    GearNews gear_news{parts.items.catalog, parts.items.cards, toasts, services.user_files};
    VictoryBand victories{services.ui, interface.theme, parts.items};
    King king{front, world, mobs, fight, scene.sounds_.effects, std::move(parts.king)};
    LogOut log_out{connection, scene.entry_flow_, toasts, services.host.page() != nullptr};
    ControlsDialog controls{services.ui, interface, scene.keys_, [this] { skills_panel.open(); }};
    CameraDialog camera{services.ui, interface, scene.camera_distance_};
    GraphicsDialog graphics{services.ui, interface, scene.settings_.quality};
    SettingsDialog settings{services.ui, interface, scene.settings_.preferences};
    MasterTools masters{front,
                        connection,
                        {landscape, scene.navigation_, live, parts.places, [this] { scene.lay_out(); }},
                        parts.items.thumbnails,
                        [this](const Loadout& gear) { return try_on(gear); },
                        std::move(parts.masters)};
    SideMenu menu{services.ui, interface, parts.menu, [this] { return masters.gate().open(); }};
    WorldHud hud{
        services.ui,
        interface,
        parts.turn_strip,
        {.menu = [this] { scene.press(Action::menu); }, .turn = [this](int quarters) { scene.turn_by(quarters); }}};
    SkillLayout skills{world, services.scheduler, std::move(parts.skills)};
    SkillGrid skill_grid{front,
                         parts.items,
                         skills,
                         scene.keys_,
                         fight,
                         {.press =
                              [this](Action action) {
                                  if (fight_on(action) || !skills_panel.place(action)) scene.press(action);
                              },
                          .choose =
                              [this] {
                                  skills_panel.open();
                                  offered = services.ui.top_window();
                              },
                          .ready_at = [this](std::string_view skill) { return king.ready_at(skill); }}};
    SkillsPanel skills_panel{services.ui, interface, skills, scene.keys_, skill_grid};
    Quickbar quickbar{front,
                      std::move(parts.quickbar),
                      parts.items,
                      scene.keys_,
                      world,
                      fight.combat(),
                      {.open_bag = [this] { bag.open(); },
                       .put_away = [this] { chat.close(); },
                       .occupied = [this] { return scene.occupied(); },
                       .indoors = [this] { return !where.place().outdoors(); },
                       .offered = [this](engine::Window& choice) { offered = choice; }}};
    FirstSteps first_steps{front, world, fight.combat(), quickbar, scene.keys_};
    PortraitPlate portrait{services, interface, parts.portrait, parts.wardrobe, world, live};
    Minimap minimap{services, interface, landscape, parts.minimap};
    DeathBand death_band{services.ui, interface.theme, parts.death};
    Company company;
    Prompt prompt{services.ui, interface.theme};
    Passage passage{world, live, prompt};
    Doors doors{parts.places, parts.doors, interface.theme, passage, prompt};
    QuestGivers givers{front, parts.city, parts.wardrobe, world};
    TowerInterior tower{front, parts.places.lift().floors, std::move(parts.tower), passage};
    Sluice sluice{front, world, landscape, company, passage, {parts.places, std::move(parts.clipper), parts.items}};
    Club club{services, interface.theme.fonts(), world, scene.settings_.preferences, std::move(parts.club)};
    PartyDialog party{front, world, company, king, [this] { skills_panel.open("Party"); }};
    PartyHud party_hud{front, parts.portrait, [this] { party.open(); }};
    DemoLabels demo_labels{interface.theme.fonts()};
    Chat chat{services, interface, std::move(parts.chat), world, company};
    KeyedWindow keyed;
    engine::Handle<engine::Window> offered;  // by an empty cell that was pressed, maybe by mistake
    Curtain curtain;
    OwnShape own_shape;
    bool fell = false;  // the own character, as last seen
    engine::Connections heard;
};

}  // namespace game
