#include "game/world/world_room.h"

#include <limits>

#include "engine/app/stage.h"
#include "engine/ui/ui.h"
#include "game/controls/controls_dialog.h"
#include "game/effects/at_feet.h"
#include "game/effects/burst_aura.h"
#include "game/effects/fight.h"
#include "game/hud/portrait_plate.h"
#include "game/items/bag_dialog.h"
#include "game/live/belongings.h"
#include "game/live/live_controller.h"
#include "game/live/solid_actors.h"
#include "game/live/whereabouts.h"
#include "game/masters/master_tools.h"
#include "game/net/world_clock.h"
#include "game/radio/radio_dialog.h"
#include "game/render/faces.h"
#include "game/render/shade.h"
#include "game/settings/camera_dialog.h"
#include "game/settings/graphics_dialog.h"
#include "game/settings/scenery_switches.h"
#include "game/settings/settings_dialog.h"
#include "game/skills/skills_panel.h"
#include "game/social/demo_labels.h"
#include "game/social/party_dialog.h"
#include "game/social/party_hud.h"
#include "game/sound/map_playlist.h"
#include "game/sound/sound_observer.h"
#include "game/world/log_out.h"
#include "game/world/world_hud.h"

namespace game {

using engine::Painter;
using engine::Vec2;

namespace {

// "talk_to: Come closer" is nothing to players but "Come closer".
std::string without_call(const std::string& problem) {
    const std::size_t end = problem.find(": ");
    return end == std::string::npos || problem.find(' ') < end ? problem : problem.substr(end + 2);
}

// Where one gets up again.
std::string_view way_back(const Place& place) {
    return place.kind == PlaceKind::dungeon ? "Reviving at your party's last checkpoint…" : "Returning to Tamrik Corp…";
}

// The key that opened a window closes it too, unless somebody writes there.
class KeyedWindow {
public:
    void open(engine::Key key, engine::Window* window) { key_ = key, window_ = engine::Handle<engine::Window>(window); }
    bool close(const engine::KeyEvent& event, const engine::Ui& ui) const {
        const engine::Control* focus = ui.focus();
        if (!event.pressed || event.repeated || event.key != key_ || !window_ || window_.get() != ui.top_window() ||
            (focus && focus->text_kind() != engine::TextKind::none))
            return false;
        window_->request_close();
        return true;
    }

private:
    engine::Key key_{};
    engine::Handle<engine::Window> window_;
};

}  // namespace

// All that lives in the world, from entering to leaving: last made, first gone. A feature is a member here and a line
// in each phase that it takes part in; the order of the lines is the order of the game.
struct WorldRoom::Inside {
    Inside(engine::Services& services, WorldRoom& room, WorldParts& parts, WorldConnection& world);

    void read(const Tables& tables);  // after each update of the world
    void go_to(const Place& place, const Place& left);
    void lose_world();               // until the tables come again
    void update(const Moment& now);  // after movement and camera
    void draw(Painter painter, const Moment& now);
    void lay_out(const HudSpace& space);
    bool press(Action action) { return skill_grid.press(action) || quickbar.press(action) || fight.press(action); }
    // Something of theirs has the player's attention.
    bool occupied() const { return log_out.busy() || fight.fallen() || chat.is_open() || masters.occupied(); }
    void fill(MenuEntries& menu, WorldRoom& room);
    engine::Result<void> try_on(const Loadout& gear);  // nobody else sees it

    void draw_figure(Painter& painter, const Moment& now, const Avatar& avatar, std::uint64_t id, engine::Vec3 place,
                     const Jolt& jolt = {}, engine::Color tint = {});

    WorldRoom& scene;
    WorldConnection& connection;
    Landscape& landscape;
    WorldClock clock;
    Whereabouts where;
    LiveController live;
    SolidActors solids;
    Captions captions;
    Mobs mobs;
    CardPainter card_painter;
    GroundLoot loot;
    LootPickup pickup;
    BagDialog bag;
    Fight fight;
    SoundObserver sounds;
    MapPlaylist music;
    RadioDialog radio;
    Belongings belongings;
    Toasts toasts;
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
    PortraitPlate portrait;
    Minimap minimap;
    DeathBand death_band;
    Company company;
    Prompt prompt;
    Passage passage;
    Doors doors;
    QuestGivers givers;
    TowerInterior tower;
    Dungeon dungeon;
    Club club;
    PartyDialog party;
    PartyHud party_hud;
    DemoLabels demo_labels;
    Chat chat;
    KeyedWindow keyed;
    engine::Connections heard;
};

WorldRoom::Inside::Inside(engine::Services& services, WorldRoom& room, WorldParts& parts, WorldConnection& world)
    : scene(room),
      connection(world),
      landscape(*parts.landscape),
      clock(services.clock),
      where(std::move(parts.places), parts.dungeon.plan),
      live(world, parts.wardrobe, parts.live, std::move(parts.contact), services.clock),
      solids(std::move(parts.solids), world, live.contact(), room.interface_.theme.fonts().text),
      mobs(services.package, services.scheduler, landscape, room.interface_.theme.fonts(), parts.mobs),
      card_painter(parts.items.style),
      loot(parts.items.loot, parts.items.cards, card_painter, room.interface_.theme.fonts()),
      pickup(world, parts.items.pickup),
      bag(services, room.interface_, world, parts.items, card_painter, parts.wardrobe,
          [this](std::size_t place, const std::string& kind) { quickbar.assign(place, kind); }),
      fight(world, clock, live, std::move(parts.fight)),
      sounds(room.sounds_.effects, {world, live, fight.combat(), mobs, landscape}),
      music(services, world),
      radio(services, room.interface_, world, room.settings_.preferences, music, std::move(parts.radio)),
      belongings(world),
      toasts(services.ui, room.interface_.theme),
      king(services.ui, room.interface_, world, landscape, mobs, fight, toasts, room.sounds_.effects,
           std::move(parts.king)),
      log_out(world, room.entry_flow_, toasts, services.host.page() != nullptr),
      controls(services.ui, room.interface_, room.keys_, [this] { skills_panel.open(); }),
      camera(services.ui, room.interface_, room.camera_distance_),
      graphics(services.ui, room.interface_, room.settings_.quality),
      settings(services.ui, room.interface_, room.settings_.preferences),
      masters(
          services, room.interface_, world, {landscape, room.navigation_, live, [&room] { room.lay_out(); }},
          parts.items.thumbnails, parts.wardrobe->resolver(), [this](const Loadout& gear) { return try_on(gear); },
          std::move(parts.masters)),
      menu(services.ui, room.interface_, parts.menu, [this] { return masters.gate().open(); }),
      hud(services.ui, room.interface_, parts.turn_strip,
          {.menu = [&room] { room.press(Action::menu); }, .turn = [&room](int quarters) { room.turn_by(quarters); }}),
      skills(world, services.scheduler, std::move(parts.skills)),
      skill_grid(services.ui, room.interface_, std::move(parts.strike_icons), king, parts.items.catalog, skills,
                 room.keys_, fight,
                 {.press =
                      [this, &room](Action action) {
                          if (!skills_panel.place(action)) room.press(action);
                      },
                  .choose = [this] { skills_panel.open(); }}),
      skills_panel(services.ui, room.interface_, skills, room.keys_, skill_grid),
      quickbar(services, room.interface_, std::move(parts.quickbar), parts.items, world, fight.combat(), toasts,
               {.open_bag = [this] { bag.open(); },
                .occupied = [&room] { return room.occupied(); },
                .indoors = [this] { return !where.place().outdoors(); }}),
      portrait(services, room.interface_, parts.portrait, parts.wardrobe, world, live),
      minimap(services, room.interface_, landscape, parts.minimap),
      death_band(services.ui, room.interface_.theme, parts.death),
      prompt(services.ui, room.interface_.theme),
      passage(world, live, prompt),
      doors(std::move(parts.doors), room.interface_.theme, live.contact(), passage, prompt),
      givers(services.ui, room.interface_, parts.city, parts.wardrobe, world, prompt, toasts),
      tower(services, room.interface_, std::move(parts.tower), passage, prompt, toasts),
      dungeon(services, room.interface_, landscape, world, live, company, passage, prompt, std::move(parts.dungeon),
              [this](std::string news) { portrait.announce(std::move(news)); }),
      club(services, room.interface_.theme.fonts(), world, room.settings_.preferences, std::move(parts.club)),
      party(services.ui, room.interface_, king.policy(), world, company, king.news(), toasts,
            [this] { skills_panel.open("Party"); }),
      party_hud(services.ui, room.interface_, parts.portrait, toasts, [this] { party.open(); }),
      demo_labels(room.interface_.theme.fonts()),
      chat(services, room.interface_, std::move(parts.chat), world, company) {
    live.present = [this](const Row& player) { return where.shares(player); };
    death_band.say_return(way_back(where.place()));
    heard.push_back(world.snapshot.connect([this](const Tables& tables) { read(tables); }));
    heard.push_back(world.status_changed.connect([this](const std::string&) {
        if (!connection.world_ready()) lose_world();
    }));
    heard.push_back(world.command_error.connect([this](const std::string& problem) {
        const std::string reason = without_call(problem);
        if (problem.starts_with("combat_action") || problem.starts_with("fire_gun"))
            toasts.remind(reason);
        else if (problem.starts_with("enter_portal"))
            passage.refuse(reason);
        else
            toasts.show(reason);
    }));
    heard.push_back(world.inventory_received.connect([this](const auto& inventory) {
        if (!masters.dresses()) live.wear(*inventory);
        fight.take(*inventory);
        quickbar.take(inventory);
        givers.take(*inventory);
    }));
    heard.push_back(world.command_completed.connect([this](const std::string& reducer, bool succeeded) {
        if (succeeded && pickup.calls(reducer)) belongings.refresh();  // what was taken shows at once
    }));
    heard.push_back(fight.combat().won.connect([this] { belongings.refresh(); }));  // what it brought shows at once
    heard.push_back(fight.combat().refused.connect([this](const std::string& reason) { toasts.remind(reason); }));
    heard.push_back(quickbar.drunk.connect([&effects = room.sounds_.effects](const std::string& kind) {
        effects.play_action(kind == "mana_potion" ? "mana" : "heal");
    }));
    givers.dialog().on_reward = [this, &effects = room.sounds_.effects] {
        belongings.refresh();
        effects.play_action("heal");
    };
    settings.on_volume = [&effects = room.sounds_.effects] { effects.play_action("equip"); };
    fill(menu.entries(), room);
}

void WorldRoom::Inside::fill(MenuEntries& entries, WorldRoom& room) {
    entries.add(1, [this] { controls.open(); });
    entries.add(2, [&room] { room.entry_flow_.leave_world(); });
    entries.add(5, [this] { bag.open(); });
    entries.add(7, [this] {
        if (!pickup.take_nearest(live.own().position(), loot.rows())) toasts.show("No reachable loot nearby");
    });
    entries.add(9, [this] { chat.open(); });
    entries.add(993, [this] { party.open(); });
    entries.add(4, [&room] { room.travel_to("scenes/training-room"); });
    entries.add(12, [this, &room] {
        if (connection.world_ready()) room.travel_to("scenes/racing");
    });
    entries.add(
        8, [this] { quickbar.press(Action::mount); },
        [this] {
            const MountState* mount = live.contact().mount(connection.actor_id());
            return mount && mount->mounted ? "Dismount" : "";
        });
    entries.add(16, [this] { skills_panel.open(); });
    entries.add(13, [this] { camera.open(); });
    entries.add(25, [this] { radio.open(); });
    entries.add(30, [this] { graphics.open(); });
    entries.add(990, [this] { settings.open(); });
    entries.add(992, [this, &room] {
        room.controls_.release();
        room.controls_.walk();
        log_out.start();
    });
    masters.fill(entries);
}

engine::Result<void> WorldRoom::Inside::try_on(const Loadout& gear) {
    if (fight.busy()) return engine::Error{"Finish the current action before changing gear."};
    Avatar& own = live.own().avatar();
    if (!own.set_loadout(gear)) return engine::Error{own.error()};
    return {};
}

void WorldRoom::Inside::read(const Tables& tables) {
    clock.read(tables, connection.actor_id());
    company.read(tables, connection.actor_id());
    if (const Place* left = where.read(tables, connection.actor_id())) go_to(where.place(), *left);
    dungeon.read(tables, where.place());
    club.read(tables);
    live.read(tables);
    mobs.read(tables);
    loot.read(tables);
    fight.read(tables);
    sounds.read();
    king.read(tables);
    chat.read(tables);
    party_hud.read(company);
}

void WorldRoom::Inside::go_to(const Place& place, const Place& left) {
    live.go_to(place);
    passage.arrive();
    landscape.set_indoor(!place.outdoors());
    death_band.say_return(way_back(place));
    if (place.id != left.id) scene.face_forward();  // another floor isn't another place
    if (place.kind == PlaceKind::tower) toasts.show(place.title + " · " + place.floor.name);
}

void WorldRoom::Inside::lose_world() {
    clock.reset();
    live.lose_world();
    mobs.lose_world();
    loot.lose_world();
    fight.lose_world();
    sounds.lose_world();
    passage.lose_world();
    tower.lose_world();
    party.lose_world();
}

void WorldRoom::Inside::update(const Moment& now) {
    solids.update(now);
    live.update(now);
    mobs.update(now);
    const OwnCharacter& own = live.own();
    pickup.update(now, own.position(), loot.rows(),
                  own.spawned() && !own.airborne() && !fight.fallen() && !masters.editing());
    if (const std::string notice = pickup.notice(now); !notice.empty()) toasts.show(notice);
    const auto& boss = king.news().state().boss;
    minimap.update(now, forward(live.own().direction()), live.peers(), mobs,
                   boss && boss->phase != "dead" ? std::optional(boss->place) : std::nullopt, givers.markers(),
                   now.place.kind == PlaceKind::club ? Club::grounds : tower.rooms());
    fight.update(now);
    if (!masters.editing()) sounds.update(now);
    music.update(now.dt, connection.world_ready() ? std::string_view(now.place.id) : "", sounds.boss_fight());
    radio.update(now.dt);
    king.update(now);
    skill_grid.update(skills_panel.is_open());
    belongings.update(now.dt);
    dungeon.update(now);
    club.update(now, music);
    doors.update(now);
    tower.update(now);
    givers.update(now, fight.engaged());
    passage.update(now.dt);
    prompt.update(now);
    toasts.update(now.dt, prompt.near_hands());
    chat.update(now.dt, prompt.near_hands());
    party.update(own.position());
    masters.update(now);
    menu.update();
    portrait.update(now);
    death_band.update(fight.fallen(), now.dt);
}

void WorldRoom::Inside::draw(Painter painter, const Moment& now) {
    captions.begin();
    if (!now.place.has_rooms()) landscape.draw(painter, now.screen, now.self, now.seconds);
    const bool night = landscape.lighting().night();
    tower.draw(painter, now, night);
    if (const auto above = tower.surroundings(now).above; above != TowerFloor::Surroundings::ceiling)
        landscape.draw_sky(painter, now.screen, night || above == TowerFloor::Surroundings::stars, now.seconds);
    dungeon.draw(painter, now, mobs);
    club.draw(painter, now);
    solids.draw(painter, now);
    for (const auto& peer : live.peers().list())
        draw_figure(painter, now, peer->avatar, std::hash<std::string>()(peer->actor_id), peer->position, peer->jolt);
    demo_labels.draw(painter, now, live.peers(), captions);
    if (now.place.outdoors())
        for (const QuestGivers::Person& person : givers.people())
            draw_figure(painter, now, person.avatar, std::hash<std::string>()(person.about.id),
                        now.place.global(person.about.place), {}, person.about.tint);
    givers.draw(painter, now, captions);
    mobs.draw(painter, now, captions);
    loot.draw(painter, now);
    OwnCharacter& own = live.own();
    if (own.seen()) {
        own.present(now.view());
        masters.pose(own.avatar());
        if (const auto burst = fight.since_burst())
            draw_burst_aura(at_feet(painter, now, own.position(), -1), *burst, scene.parts_->room.petals);
        draw_figure(painter, now, own.avatar(), 0, own.position(), own.jolt());
    }
    king.draw(painter, now);
    fight.draw(painter, now);
    masters.draw(painter, now);
}

void WorldRoom::Inside::draw_figure(Painter& painter, const Moment& now, const Avatar& avatar, std::uint64_t id,
                                    engine::Vec3 place, const Jolt& jolt, engine::Color tint) {
    if (!avatar.picture()) return;
    const Vec2 ground = now.place.local(place);
    const double height = now.place.height(place);
    const Vec2 foot = now.pixel(place);
    const double scale = now.screen.sprite_scale(ground);
    if (now.place.has_rooms()) {  // where it is equally light everywhere
        const double floor = height > 0 ? live.contact().support(place) : place.y;
        draw_shade(painter, now.screen, ground, now.place.height({place.x, floor, place.z}));
        if (now.place.kind == PlaceKind::club) tint = tint * Club::light;
        return avatar.draw(painter.at(standing_order(now.view(), ground, height)), foot, scale, tint, jolt);
    }
    landscape.shadows().cast(id, *avatar.picture(), ground, height);
    int order = now.view().depth_order(ground);
    if (const Hull* thing = height > 0 ? live.contact().below(place) : nullptr)  // it stands on that: before it
        order = std::max(order, now.view().depth_order(now.place.local({thing->x, 0, thing->z})) + 1);
    avatar.draw(painter.at(order), foot, scale, tint * landscape.lighting().figure_light(ground), jolt);
}

void WorldRoom::Inside::lay_out(const HudSpace& space) {
    chat.lay_out(space);
    toasts.lay_out(space, chat.top());
    party_hud.lay_out(space);
    hud.lay_out(space);
    skill_grid.lay_out(space);
    skills_panel.lay_out(space);
    quickbar.lay_out(space);
    minimap.lay_out(space);
    portrait.lay_out(space);
    king.lay_out(space);
    death_band.lay_out(space);
    dungeon.lay_out(space);
    prompt.lay_out(space);
    masters.lay_out(space);
}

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
      controls_(interface.theme, keys_, services.keys),
      camera_distance_(parts_->camera_distance, services.user_files) {
    parts_->landscape->set_grass(grass_wanted(services.user_files));
    parts_->landscape->set_plain_sky(!sky_wanted(services.user_files));
}

WorldRoom::~WorldRoom() = default;

std::unique_ptr<const engine::DrawList> WorldRoom::first_picture() {
    auto picture = std::make_unique<engine::DrawList>();
    navigation_.focus = {MapDocument::width / 2.0, MapDocument::depth / 2.0};
    parts_->landscape->draw(Painter(*picture), screen(), navigation_.focus, 0);
    return picture;
}

void WorldRoom::enter() {
    connection_ = std::move(startup_connection);
    engine::check(connection_ != nullptr, "the start hands over a connection");
    connection_->enter_scene(true);
    connection_->connect_world();  // first: what the parts ask for waits for its session
    inside_ = std::make_unique<Inside>(services_, *this, *parts_, *connection_);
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

bool WorldRoom::did_spawn() const { return inside_ && inside_->live.own().spawned(); }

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
    if (!inside_->masters.editing()) controls_.draw(painter.on_layer(HudLayer::order));
}

Moment WorldRoom::moment(const ScreenMapping& mapping, double dt) const {
    return {.dt = dt,
            .seconds = seconds_,
            .world_ms = inside_->clock.now(),
            .screen = mapping,
            .place = inside_->where.place(),
            .self = inside_->where.place().local(inside_->live.own().position()),
            .height = inside_->where.place().height(inside_->live.own().position()),
            .occupied = occupied()};
}

void WorldRoom::move_character(double dt) {
    const Vec2 hand = controls_.axis(), way = kept_way_.follow(hand, navigation_.world_axis(hand));
    inside_->live.move(occupied() ? Vec2() : way, dt);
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

// Where one arrives, the way on lies ahead.
void WorldRoom::face_forward() {
    controls_.release();
    transition_.advance(std::numeric_limits<double>::infinity());
    navigation_.reset();
    lookout_.arrive();
    kept_way_.forget();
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
    if (!wanted) return;
    const Vec2 hand = controls_.axis();
    kept_way_.keep(hand, kept_way_.follow(hand, navigation_.world_axis(hand)));
    start_turn(*wanted);
}

void WorldRoom::turn_by(int quarters) {
    if (occupied()) return;
    kept_way_.forget();
    controls_.release();
    start_turn(((navigation_.quarter + quarters) % 4 + 4) % 4);
}

void WorldRoom::start_turn(int quarter) {
    if (!transition_.begin(navigation_.quarter, quarter)) return;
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
    return covered() || transition_.active() || !connection_->world_ready() || (inside_ && inside_->occupied());
}

bool WorldRoom::early_input(const engine::InputEvent& event) {
    if (!inside_) return false;
    const auto* key = std::get_if<engine::KeyEvent>(&event);
    if (covered()) return key ? inside_->keyed.close(*key, services_.ui) : controls_.input(event, false);
    if (inside_->minimap.input(event)) return true;
    if (!key) return controls_.input(event, !occupied());
    if (!key->pressed || key->repeated) return false;
    if (inside_->chat.is_open()) return inside_->chat.key(*key);  // it has all others
    if (services_.ui.focus()) return false;
    if (key->key == engine::Key::e && inside_->prompt.take()) return true;  // also while the view turns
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
    return inside_->press(action);
}

}  // namespace game
