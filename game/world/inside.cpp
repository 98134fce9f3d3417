#include "game/world/inside.h"

#include "game/avatar/struck.h"
#include "game/effects/at_feet.h"
#include "game/effects/burst_aura.h"
#include "game/effects/level_up.h"
#include "game/render/shade.h"

namespace game {

using engine::Painter;
using engine::Vec2;

namespace {

constexpr double elsewhere = 10;         // metres that nobody walks between two updates
constexpr double birdsong_seconds = 25;  // on the meadow, after each song: so the next is an event

// As strong is the own shape on somebody of its size, who would be covered by it nearly whole.
constexpr engine::Color friends_too{1, 1, 1, 0.55f};

}  // namespace

WorldRoom::Inside::Inside(WorldRoom& room) : scene(room) {
    live.present = [this](const Row& player) { return where.shares(player); };
    live.go_to(where.place());
    death_band.say_return(where.place().way_back);
    listen();
    fill(menu.entries());
}

void WorldRoom::Inside::listen() {
    heard.push_back(connection.snapshot.connect([this](const Tables& tables) { read(tables); }));
    heard.push_back(connection.status_changed.connect([this](const auto&) {
        if (!world.ready()) lose_world();
    }));
    heard.push_back(connection.command_error.connect([this](const Refusal& refusal) {
        if (fight.combat().calls(refusal.call)) return;
        // Where one talks or forms a party, it is said there.
        const bool told = refusal.call.starts_with("send_")     ? chat.is_open()
                          : refusal.call.starts_with("social_") ? services.ui.top_window() != nullptr
                                                                : false;
        if (refusal.call.starts_with("enter_portal"))
            passage.refuse(refusal.text);
        else if (!told)
            toasts.show(refusal.text);
    }));
    heard.push_back(connection.inventory_received.connect([this](const auto& inventory) {
        if (!masters.dresses()) live.wear(*inventory);
        fight.take(*inventory);
        quickbar.take(inventory);
        gear_news.take(*inventory, victories.brings());
        victories.take(*inventory);
        givers.take(*inventory);
    }));
    heard.push_back(connection.command_completed.connect([this](const std::string& reducer, bool succeeded) {
        if (!pickup.calls(reducer)) return;
        std::optional<LootRow> taken = pickup.answered();
        if (!succeeded) return;
        belongings.refresh();  // what was taken shows at once
        if (taken) loot.found().take(*std::move(taken), clock.world_ms());
    }));
    heard.push_back(fight.combat().won.connect([this] { belongings.refresh(); }));  // what it brought shows at once
    heard.push_back(fight.combat().refused.connect([this](const Refusal& refusal) { toasts.remind(refusal.text); }));
    heard.push_back(quickbar.drunk.connect([this, &effects = scene.sounds_.effects](const Potion& potion) {
        effects.play_action(potion.sound);
        live.own().gesture(OwnCharacter::Gesture::drink);
    }));
    givers.dialog().on_reward = [this, &effects = scene.sounds_.effects] {
        belongings.refresh();
        effects.play_action("heal");
    };
    for (auto* won : {&portrait.won, &king.won, &sluice.won, &givers.dialog().won})
        heard.push_back(won->connect([this](const Victory& victory) { victories.tell(victory); }));
    heard.push_back(sluice.announced.connect([this](const std::string& news) { portrait.announce(news); }));
    bag.quick_slots = [this](std::size_t place, const std::string& kind) { return quickbar.assign(place, kind); };
    log_out.on_leave = [this] { scene.controls_.walk(); };
    settings.on_volume = [&effects = scene.sounds_.effects] { effects.play_action("equip"); };
}

void WorldRoom::Inside::fill(MenuEntries& entries) {
    entries.add(1, [this] { controls.open(); });
    entries.add(2, [this] { scene.entry_flow_.leave_world(); });
    entries.add(5, [this] { bag.open(); });
    entries.add(7, [this] {
        if (!pickup.take_nearest(live.own().position(), loot.rows())) toasts.show("No reachable loot nearby");
    });
    entries.add(9, [this] { chat.open(); });
    entries.add(993, [this] { party.open(); });
    entries.add(4, [this] { scene.travel_to(scenes::training); });
    entries.add(12, [this] {
        if (world.ready()) scene.travel_to(scenes::racing);
    });
    entries.add(
        8, [this] { quickbar.press(Action::mount); },
        [this] {
            const MountState* mount = live.contact().mount(world.actor_id());
            return mount && mount->mounted ? "Dismount" : "";
        });
    entries.add(16, [this] { skills_panel.open(); });
    entries.add(13, [this] { camera.open(); });
    entries.add(25, [this] { radio.open(); });
    entries.add(30, [this] { graphics.open(); });
    entries.add(990, [this] { settings.open(); });
    entries.add(992, [this] {
        scene.controls_.release();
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
    clock.read(tables, world.actor_id());
    company.read(tables, world.actor_id());
    const bool was_there = live.own().spawned();
    const engine::Vec3 before = live.own().position();
    const Place* left = where.read(tables, world.actor_id());
    if (left) go_to(where.place(), *left);
    sluice.read(tables, where.place());
    club.read(tables);
    live.read(tables);
    if (left) scene.face(parts.places.ahead(where.place(), *left, live.own().position()));
    if (left || (was_there && (live.own().position() - before).length() > elsewhere)) {
        services.ui.close_windows();  // they belong to where one was, and would hide where one is
        king.arrive();
    }
    mobs.read(tables);
    loot.read(tables);
    fight.read(tables);
    if (offered && fight.combat().fought()) offered->request_close();
    if (!masters.editing()) sounds.read();
    king.read(tables);
    chat.read(tables);
    if (party_hud.read(company)) scene.lay_out();
}

void WorldRoom::Inside::go_to(const Place& place, const Place& left) {
    live.go_to(place);
    passage.arrive();
    curtain.fall();
    landscape.set_indoor(!place.outdoors());
    death_band.say_return(place.way_back);
    if (place.id != left.id) prompt.arrive();  // another floor isn't another place
    if (!place.floor.name.empty()) toasts.show(place.title + " · " + place.floor.name);
}

bool WorldRoom::Inside::fight_on(Action action) {
    if (!fight.engaged() || !offered || offered.get() != services.ui.top_window()) return false;
    const bool fights =
        action == Action::dash || (action >= Action::strike && action < Action::slot_0) || skill_grid.holds(action);
    if (!fights || skills_panel.chooses()) return false;  // that goes where one presses
    offered->request_close();
    return true;
}

bool WorldRoom::Inside::reads_place() const {
    const Place& here = where.place();
    return tower.reads(here) || club.reads(here) || sluice.reads(here);
}

void WorldRoom::Inside::lose_world() {
    clock.lose_world();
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
    engine::Laps& laps = services.laps;
    curtain.update(now.dt);
    solids.update(now);
    live.update(now);
    mobs.update(now);
    const OwnCharacter& own = live.own();
    pickup.update(now, own.position(), loot.rows(),
                  own.spawned() && !own.airborne() && !fight.fallen() && !masters.editing());
    if (const FoundLoot::News news = loot.update(now); news.lifted) live.own().gesture(OwnCharacter::Gesture::pickup);
    laps.lap("people");
    const auto& boss = king.news().state().boss;
    if (own.seen()) {  // their first pictures are the right ones
        portrait.update(now);
        minimap.update(now, {.heading = forward(own.direction()),
                             .peers = live.peers(),
                             .mobs = mobs,
                             .king = boss && boss->phase != "dead" ? std::optional(boss->place) : std::nullopt,
                             .marks = now.place.outdoors() ? givers.markers() : sluice.markers(),
                             .rooms = tower.rooms(now.place)});
    }
    laps.lap("plates and map");
    fight.update(now);
    laps.lap("fight");
    masters.editing() ? sounds.lose_world() : sounds.update(now);
    music.update(now.dt, world.ready() ? std::string_view(now.place.id) : "", sounds.boss_fight(),
                 now.place.outdoors() ? birdsong_seconds : 0);
    radio.update(now.dt);
    laps.lap("sound");
    king.update(now, loot.found());
    landscape.lighting().set_evening(king.evening());
    skill_grid.update(skills_panel.is_open());
    belongings.update(now.dt);
    sluice.update(now, fight.engaged() || fight.busy() || fight.fallen());
    club.update(now, music);
    doors.update(now);
    tower.update(now);
    givers.update(now, {.engaged = fight.engaged(), .hunts = fight.hunts()});
    passage.update(now.dt, reads_place());
    laps.lap("places");
    prompt.update(now);
    quickbar.update();
    first_steps.update(now, world.inventory().get());
    loot_notice.show(now.occupied || prompt.near_hands() ? "" : pickup.notice(now));
    toasts.update(now.dt, chat.covers_news());
    victories.update(now, fight.engaged());
    chat.update(now.dt, prompt.near_hands());
    party.update(now);
    masters.update(now);
    menu.update();
    death_band.end_above(chat.open_top());
    death_band.update(fight.fallen(), now.dt);
    if (const bool now_fallen = fight.fallen(); std::exchange(fell, now_fallen) != now_fallen) {
        if (now_fallen)
            services.ui.hide_tooltip();
        else
            curtain.fall();  // up again, elsewhere
    }
    laps.lap("messages");
}

void WorldRoom::Inside::draw(Painter painter, const Moment& now) {
    engine::Laps& laps = services.laps;
    OwnCharacter& own = live.own();
    captions.begin(own.seen() ? now.person(own.position()) : engine::Rect());
    if (own.seen()) {
        own.present(now.view());
        masters.pose(own.avatar());
    }
    own_shape.set(own.seen() ? own.avatar().picture() : nullptr, now.pixel(own.position()),
                  now.screen.sprite_scale(now.self), own.jolt(), now.person_order(own.position()));
    if (!now.place.built) landscape.draw(painter, now.screen, now.self, now.seconds);
    doors.draw(painter, now, landscape);
    const bool night = landscape.lighting().night();
    tower.draw(painter, now, night);
    if (const auto above = tower.surroundings(now).above; above != TowerFloor::Surroundings::ceiling)
        landscape.draw_sky(painter, now.screen, night || above == TowerFloor::Surroundings::stars, now.seconds);
    sluice.draw(painter, now, mobs);
    club.draw(painter, now, own_shape);
    solids.draw(painter, now);
    laps.lap("places drawn");
    for (const auto& peer : live.peers().list()) {
        draw_burst(painter, now, peer->actor_id, peer->position);
        draw_figure(painter, now, peer->avatar, std::hash<std::string>()(peer->actor_id), peer->position, peer->jolt);
        king.mark(painter, now, peer->actor_id, peer->position);
    }
    demo_labels.draw(painter, now, live.peers(), captions);
    if (now.place.outdoors())
        for (const QuestGivers::Person& person : givers.people())
            draw_figure(painter, now, person.avatar, std::hash<std::string>()(person.about.id),
                        now.place.global(person.about.place), {}, person.about.tint);
    givers.draw(painter, now, captions);
    laps.lap("people drawn");
    mobs.draw(painter, now, own_shape, captions, fight.aims_at(now));
    loot.draw(painter, now, captions);
    laps.lap("mobs drawn");
    if (own.seen()) {
        draw_burst(painter, now, world.actor_id(), own.position());
        draw_figure(painter, now, own.avatar(), 0, own.position(), own.jolt());
        king.mark(painter, now, world.actor_id(), own.position());
        draw_level_up(at_feet(painter, now, own.position(), -1), at_feet(painter, now, own.position(), 1),
                      portrait.since_new_level());
    }
    king.draw(painter, now, landscape);
    fight.draw(painter, now, {.hidden = own_shape.hidden(), .aimed = mobs.aimed()});
    masters.draw(painter, now);
    curtain.draw(painter, now.screen.viewport());
    laps.lap("fight drawn");
}

void WorldRoom::Inside::draw_burst(const Painter& painter, const Moment& now, std::string_view actor_id,
                                   engine::Vec3 place) {
    const auto burst = fight.since_burst(actor_id);
    if (!burst || now.screen.sprite_scale(now.place.local(place)) <= 0) return;
    const double lasts = fight.combat().rules().book().burst().lasts_ms / 1000.0;
    draw_burst_aura(at_feet(painter, now, place, -1), at_feet(painter, now, place, 1), *burst, lasts - *burst,
                    parts.room.petals);
}

void WorldRoom::Inside::draw_figure(Painter& painter, const Moment& now, const Avatar& avatar, std::uint64_t id,
                                    engine::Vec3 place, const Jolt& jolt, engine::Color tint) {
    if (!avatar.picture()) return;
    const Vec2 ground = now.place.local(place);
    const double height = now.place.height(place);
    const Vec2 foot = now.pixel(place);
    const double scale = now.screen.sprite_scale(ground);
    if (now.place.built) {  // where it is equally light everywhere
        const double floor = height > 0 ? live.contact().support(place) : place.y;
        draw_shade(painter, now.screen, ground, now.place.height({place.x, floor, place.z}));
        tint = tint * now.place.light;
    } else {
        landscape.shadows().cast(id, *avatar.picture(), ground, height);
        tint = tint * landscape.lighting().figure_light(ground);
    }
    const int order = now.person_order(place);
    const Painter pen = painter.at(order);
    avatar.draw(jolt.struck ? pen.with(struck_material()) : pen, foot, scale, tint, jolt);
    const FigurePicture& picture = *avatar.picture();
    const Vec2 corner = foot - picture.pivot * scale;
    const engine::Rect area{corner.x, corner.y, picture.texture->width() * scale, picture.texture->height() * scale};
    if (const auto shape = own_shape.pen(painter, area, order)) avatar.draw(*shape, foot, scale, friends_too, jolt);
    if (&avatar != &live.own().avatar()) captions.stands(id, now.person(place));
}

void WorldRoom::Inside::lay_out(HudSpace space) {
    minimap.lay_out(space);
    party_hud.lay_out(space, minimap.area());
    space.menu_top = party_hud.bottom();
    space.friends = party_hud.beside_plate();
    space.map_left = minimap.area().x;
    chat.lay_out(space);
    toasts.lay_out(space);
    loot_notice.lay_out(space, chat.top());
    hud.lay_out(space);
    skill_grid.lay_out(space);
    quickbar.lay_out(space);
    loot.lay_out(space);
    portrait.lay_out(space, minimap.area());
    king.lay_out(space);
    victories.lay_out(space);
    death_band.lay_out(space);
    sluice.lay_out(space);
    prompt.lay_out(space);
    masters.lay_out(space);
}

}  // namespace game
