#include "game/training/training_room.h"

#include <cmath>

#include "engine/app/stage.h"
#include "engine/files/pack.h"
#include "engine/ui/ui.h"
#include "game/effects/burst_aura.h"
#include "game/places/meadow_solids.h"
#include "game/ui/labels.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Painter;
using engine::Vec2;

namespace {

constexpr int way_back = 14;  // entries have the icons of those with the same number in the world's menu
constexpr double pulse_ms = 600, shot_ms = 180, beam_ms = 120;
constexpr Vec2 dummy_room{0.5, 0.2};                                   // metres from its middle that nobody walks into
constexpr char first_picture[] = "ports/sprite-training-v1/room.png";  // all others come with it

engine::Task<> load_room(engine::Services& services, const Interface& interface, Settings& settings, Sounds& sounds,
                         EntryFlow& entry_flow, engine::SceneLoad& load) {
    auto wardrobe = co_await Wardrobe::load(services.package, services.scheduler);
    if (!wardrobe) co_return load.fail(wardrobe.error());
    co_await engine::arrival(services.package, services.scheduler, first_picture);
    engine::Documents documents(services.package);
    TrainingParts parts{.wardrobe = *wardrobe,
                        .policy = documents.load<TrainingPolicy>(),
                        .keys = documents.load<KeyBindings::Definition>(),
                        .live = documents.load<LivePolicy>(),
                        .contact = documents.load<ContactSolver>(),
                        .clock = documents.load<CombatClock>(),
                        .attacks = documents.load<AttackModel>(),
                        .art = documents.load<Dojo::Art>(),
                        .skills = documents.load<SkillPolicy>(),
                        .menu = documents.load<SideMenu::Policy>()};
    parts.live.hover_height = parts.policy.hover_height;
    parts.menu.player = {{way_back, "Return to starting area"},
                         {1, "Controls / key assignments"},
                         {3, "Equipment preview"},
                         {2, "Welcome screen"}};
    const Hull dummy{.id = "dummy",
                     .x = parts.policy.dummy.x,
                     .z = parts.policy.dummy.y,
                     .half_width = dummy_room.x,
                     .half_length = dummy_room.y / TrainingPolicy::depth_share,
                     .top = 2};
    parts.room = std::make_unique<Place>(
        Place{.id = "training-room",
              .bounds = parts.policy.bounds,
              .solids = std::make_shared<MeadowSolids>(MeadowSolids::Rules(), HullIndex({dummy}, 8))});
    parts.contact.go_to(*parts.room);
    auto read = documents.done(std::move(parts));
    if (!read) co_return load.fail(read.error());
    load.finish(std::make_unique<TrainingRoom>(services, interface, settings, sounds, entry_flow, *std::move(read)));
}

}  // namespace

void add_training_room(engine::Services& services, const Interface& interface, Settings& settings, Sounds& sounds,
                       EntryFlow& entry_flow) {
    services.stage.add_loader(scenes::training, [&](engine::SceneLoad& load) {
        return load_room(services, interface, settings, sounds, entry_flow, load);
    });
}

TrainingRoom::TrainingRoom(engine::Services& services, const Interface& interface, Settings& settings, Sounds& sounds,
                           EntryFlow& entry_flow, TrainingParts parts)
    : services_(services),
      interface_(interface),
      sounds_(sounds),
      entry_flow_(entry_flow),
      parts_(std::move(parts)),
      keys_(parts_.keys, services.user_files),
      controls_(interface.theme, keys_, services.keys, settings.runs),
      log_(services.clock, parts_.live.log_size),
      own_(parts_.live, parts_.contact, parts_.wardrobe, log_),
      practice_(parts_.policy.practice, parts_.clock.book()),
      dojo_(interface.theme, parts_.art) {
    (void)own_.avatar().set_loadout(
        {.armor = parts_.wardrobe->resolver().pieces_of("verdant_set"), .weapon = "tamrik"});
}

TrainingRoom::Glass::Glass(TrainingRoom& room)
    : hud(room.services_.ui, room.interface_, room.parts_.policy,
          {.press = [&room](Practice::Deed deed) { room.press(deed); },
           .jump = [&room] { room.jump(); },
           .reset = [&room] { room.reset(); },
           .menu = [&room] { room.open_menu(); },
           .key_of = [&room](Practice::Deed deed) { return room.key_of(deed); }}),
      controls(room.services_.ui, room.interface_, room.keys_, nullptr),
      lab(room.services_.ui, room.interface_, room.parts_.wardrobe->resolver(), room.connection_.get(),
          [&room](const Loadout& loadout) { return room.wear(loadout); }),
      menu(room.services_.ui, room.interface_, room.parts_.menu, [] { return false; }) {
    menu.entries().add(way_back, [&room] { room.return_to_world(); });
    menu.entries().add(1, [this] { controls.open(); });
    menu.entries().add(2, [&room] { room.entry_flow_.leave_world(); });
    menu.entries().add(3, [this, &room] { lab.open(room.own_.avatar().loadout()); });
    heard.push_back(room.keys_.changed.connect([&room] { room.learn_keys(); }));
    if (!room.connection_) return;
    music.emplace(room.services_, *room.connection_, room.sounds_.marks);
    skills.emplace(*room.connection_, room.services_.scheduler, room.parts_.skills);
    heard.push_back(skills->changed.connect([&room] { room.learn_keys(); }));
}

// ---- There and back

void TrainingRoom::enter() {
    connection_ = std::move(startup_connection);
    if (connection_) {
        connection_->enter_scene();
        if (const auto saved = connection_->inventory()) {  // one sees oneself, on foot: nobody strikes from a mount
            Loadout own = parts_.wardrobe->resolver().resolve_saved(*saved).loadout;
            own.mobility = Mobility::ground;
            (void)wear(own);
        }
        connection_->stop_world("Local sprite practice");
    }
    glass_ = std::make_unique<Glass>(*this);
    resized_ = services_.display.changed.connect([this] { lay_out(); });
    learn_keys();
    reset();
}

void TrainingRoom::leave() {
    resized_ = {};
    glass_.reset();
    if (!connection_) return;  // it goes on in another scene
    connection_->stop_world("Training closed");
    connection_->leave_scene();
}

void TrainingRoom::return_to_world() {
    controls_.release();
    services_.stage.at_frame_end([this] {
        if (glass_) entry_flow_.hand_over(scenes::world, std::move(connection_));
    });
}

void TrainingRoom::lay_out() {
    space_ = HudSpace::of(services_.display, interface_.theme);
    controls_.lay_out(space_);
    dojo_.lay_out(space_);
    glass_->hud.lay_out(space_);
}

void TrainingRoom::notice(engine::HostNotice notice) {
    if (notice == engine::HostNotice::paused || notice == engine::HostNotice::resumed) {
        paused_ = notice == engine::HostNotice::paused;
        controls_.release();
    }
    if (connection_) connection_->notice(notice);
}

// ---- What the player asks for

bool TrainingRoom::covered() const { return paused_ || services_.ui.top_window(); }

bool TrainingRoom::early_input(const engine::InputEvent& event) {
    const auto* key = std::get_if<engine::KeyEvent>(&event);
    if (!key) return controls_.input(event, !covered());
    if (covered()) return false;
    if (!key->pressed || key->repeated) return false;
    if (const auto deed = deed_by(key->key)) return press(*deed), true;
    if (key->key == engine::Key::escape) return open_menu(), true;
    for (const Action action : keys_.meanings(key->key)) {
        if (action == Action::jump) return jump(), true;
        if (action == Action::menu) return open_menu(), true;
        if (action == Action::run) return controls_.toggle_run(), true;
    }
    return false;
}

std::optional<Practice::Deed> TrainingRoom::deed_in(int slot) const {
    const Skill* skill = glass_ && glass_->skills ? glass_->skills->skill_in(slot) : nullptr;
    switch (skill ? skill->action : Action::nothing) {
        case Action::strike:
            return Practice::Deed::strike;
        case Action::pulse:
            return Practice::Deed::pulse;
        case Action::guard:
            return Practice::Deed::guard;
        case Action::burst:
            return Practice::Deed::burst;
        default:
            return {};
    }
}

std::optional<Practice::Deed> TrainingRoom::deed_by(engine::Key key) const {
    for (const Action action : keys_.meanings(key)) {
        if (action >= Action::left && action <= Action::menu) return {};
        for (int slot = 0; slot < slot_count; ++slot)
            if (const auto deed = deed_in(slot); deed && action == slot_action(slot)) return deed;
    }
    for (const TrainingPolicy::Keys& each : parts_.policy.keys)
        if (std::ranges::count(each.keys, key) > 0) return each.deed;
    return {};
}

std::string TrainingRoom::key_of(Practice::Deed deed) const {
    for (int slot = 0; slot < slot_count; ++slot)
        if (deed_in(slot) == deed && !keys_.key_name(slot_action(slot)).empty())
            return std::string(keys_.key_name(slot_action(slot)));
    for (const TrainingPolicy::Keys& each : parts_.policy.keys)
        for (const engine::Key key : each.keys)
            if (deed_by(key) == deed) return std::string(engine::key_name(key));
    return {};
}

void TrainingRoom::learn_keys() {
    std::array<engine::Key, slot_count> keys{};
    std::array<std::string, slot_count> skills;
    for (std::size_t i = 0; glass_->skills && i < keys.size(); ++i) {
        keys[i] = KeyBindings::key_named(glass_->skills->slots()[i].key);
        if (const Skill* skill = glass_->skills->skill_in(static_cast<int>(i))) skills[i] = skill->label;
    }
    keys_.set_slot_keys(keys, std::move(skills));
    lay_out();
}

void TrainingRoom::press(Practice::Deed deed) {
    if (covered() || !practice_.press(deed)) return;
    if (deed == Practice::Deed::burst) sounds_.effects.play_action("bankai");
    if (deed == Practice::Deed::pulse) sounds_.effects.play_action("blaster");
    if (deed == Practice::Deed::strike)
        sounds_.effects.play_action(own_.avatar().loadout().weapon == no_item ? "punch" : "swing");
}

void TrainingRoom::hold(Practice::Deed deed, double seconds) {
    paused_ = true;
    const bool blow = deed == Practice::Deed::strike || deed == Practice::Deed::pulse;
    blow ? practice_.reset() : practice_.stop();
    practice_.press(deed);
    practice_.advance(seconds, {.ahead = 2, .faced = true});
    own_.step({}, 0, acting());
    glass_->hud.show(practice_);
    glass_->hud.say(status());
}

void TrainingRoom::jump() {
    if (!covered()) own_.jump();
}

void TrainingRoom::reset() {
    controls_.release();
    practice_.reset();
    own_.land();
    own_.stand({parts_.policy.start.x, 0, parts_.policy.start.y}, rotation_towards({1, 0}));
    hit_at_ = pulsed_at_ = shot_at_ = never;
}

void TrainingRoom::open_menu() {
    controls_.release();
    glass_->menu.toggle();
}

engine::Result<void> TrainingRoom::wear(const Loadout& loadout) {
    if (practice_.busy()) return engine::Error{"Finish the current action before changing gear."};
    if (!own_.avatar().set_loadout(loadout)) return engine::Error{own_.avatar().error()};
    practice_.take(loadout.weapon, loadout.mobility);
    own_.land();
    pulsed_at_ = shot_at_ = never;
    return {};
}

// ---- One frame

// As the world would show what the practice does.
Acting TrainingRoom::acting() const {
    const CombatState& state = practice_.state();
    const double now_ms = practice_.now_ms();
    Acting acting{.form = practice_.burst() ? Form::burst : Form::normal,
                  .pace = parts_.clock.movement_multiplier(state, now_ms),
                  .turning = parts_.clock.turning(state, now_ms)};
    if (const auto pose = parts_.clock.pose(state, now_ms)) {
        acting.clip = pose->clip;
        acting.seconds = pose->seconds;
        acting.combo = state.acts(now_ms) ? state.action->combo : 0;
    }
    if (!practice_.transforming()) return acting;
    if (practice_.burst()) acting.transforming = practice_.since_burst() / 1000;
    acting.pace = 0;
    acting.turning = {.speed = 0};
    return acting;
}

void TrainingRoom::update(double dt) {
    if (connection_) connection_->update();
    if (paused_) return;
    if (glass_->music) glass_->music->update(dt, parts_.room->id);
    const Vec2 axis = covered() ? Vec2() : controls_.axis();
    const LivePolicy::Steps steps = parts_.live.steps(dt);
    for (int i = 0; i < steps.count; ++i) own_.step(axis, steps.seconds, acting());

    const Vec2 way = forward(own_.direction()), self{own_.position().x, own_.position().z};
    Vec2 target = parts_.policy.dummy - self;
    target.y *= TrainingPolicy::depth_share;
    const double ahead = target.x * way.x + target.y * way.y;
    if (practice_.advance(dt, {std::abs(ahead), std::abs(target.x * way.y - target.y * way.x), ahead >= 0})) {
        hit_at_ = practice_.now_ms();
        hit_from_left_ = target.x > 0;
        sounds_.effects.play_action("wood-hit");
        sounds_.effects.play_action(own_.avatar().loadout().weapon == no_item ? "body-hit" : "blade-hit");
    }
    if (feet_.come_down(own_)) sounds_.effects.play_action("step-wood");
    note_blows();
    dojo_.look_at(self.x);
    dojo_.keep_within(glass_->lab.panel().free_view().size() / space_.scale);
    glass_->hud.show(practice_);
    glass_->hud.say(status());
}

void TrainingRoom::note_blows() {
    const std::optional<CombatAction>& action = practice_.state().action;
    if (!action) return;
    const double now_ms = practice_.now_ms();
    const Vec2 here{own_.position().x, own_.position().z};
    if (action->skill == "skill") {
        if (now_ms >= action->active_at && pulsed_at_ < action->started_at) pulsed_at_ = now_ms, pulse_from_ = here;
    } else if (action->weapon_kind == "pixel_blaster" && now_ms - action->started_at < shot_ms) {
        shot_at_ = now_ms, shot_from_ = here;
    }
}

// The cycle is ready to go also while it stands.
std::string_view TrainingRoom::animation() const {
    const bool rides = own_.avatar().loadout().mobility == Mobility::cycle;
    return rides && own_.animation() == "idle" ? "walk" : own_.animation();
}

std::string TrainingRoom::status() const {
    const Loadout& worn = own_.avatar().loadout();
    const bool flies = worn.mobility == Mobility::flight;
    const std::string pose = !flies ? in_words(animation()) : animation() == "idle" ? "Hover" : "Glide";
    const std::string gear = flies                              ? "Flight"
                             : worn.mobility == Mobility::cycle ? "Cycle"
                             : practice_.burst()                ? "BANKAI"
                             : worn.weapon == no_item           ? "Unarmed"
                                                                : in_words(worn.weapon);
    return fmt::format("{} · {}   /   Target {} HP   /   {}", pose, gear, practice_.target_health(),
                       counted(practice_.hits(), "hit"));
}

Vec2 TrainingRoom::foot() const {
    return dojo_.point(own_.position().x, own_.position().z * TrainingPolicy::depth_share);
}

void TrainingRoom::draw(Painter& screen) {
    if (!glass_) return;
    Painter painter = screen.transformed(engine::Transform::scaling(space_.scale));
    const TrainingPolicy& policy = parts_.policy;
    const double now_ms = practice_.now_ms();
    const Vec2 target = dojo_.point(policy.dummy.x, policy.dummy.y * TrainingPolicy::depth_share);
    dojo_.draw(painter, target);
    draw_strip(painter);
    const Dojo::Blow blow{(now_ms - hit_at_) / 1000, hit_from_left_};
    const auto draw_target = [&] {
        dojo_.draw_dummy(painter, target, blow, practice_.target_health() / double(Practice::most_health));
    };
    const bool before = own_.position().z >= policy.dummy.y;  // who stands nearer to the viewer is drawn later
    if (before) draw_target();
    const Vec2 feet = foot(), lifted = feet - Vec2{0, own_.position().y * policy.pixels_per_meter};
    Avatar& figure = own_.avatar();
    figure.present(
        {own_.direction(), animation(), own_.animation_seconds(), practice_.burst() ? Form::burst : Form::normal});
    figure.draw(screen.faded(Dojo::mirrored), (feet * 2 - lifted) * space_.scale, 2 * space_.scale, {},
                {.stretch = {1, -1}});
    dojo_.draw_shadow(painter, feet + Vec2{0, 5}, 39);
    if (practice_.burst())
        draw_burst_aura(painter.moved(lifted), painter.at(1).moved(lifted), practice_.since_burst() / 1000, INFINITY,
                        policy.petals);
    figure.draw(screen, lifted * space_.scale, 2 * space_.scale);
    if (!before) {
        draw_target();
        own_shape_.set(figure.picture(), lifted * space_.scale, 2 * space_.scale, {}, -1);
        const Vec2 all = services_.display.size();
        if (const auto shape = own_shape_.pen(screen, {0, 0, all.x, all.y}, 0))
            dojo_.draw_wood(shape->transformed(engine::Transform::scaling(space_.scale)), target, blow);
    }
    if (now_ms - shot_at_ < beam_ms)
        dojo_.draw_beam(painter, dojo_.point(shot_from_.x, shot_from_.y * TrainingPolicy::depth_share), target);
    if (now_ms - pulsed_at_ < pulse_ms)
        dojo_.draw_pulse(painter, dojo_.point(pulse_from_.x, pulse_from_.y * TrainingPolicy::depth_share),
                         (now_ms - pulsed_at_) / pulse_ms);
    controls_.draw(screen.on_layer(layer::hud));
    glass_->hud.draw(screen.on_layer(layer::hud), own_.position().x);
}

// The ground that the next blow covers, or the one under way.
void TrainingRoom::draw_strip(Painter& painter) const {
    if (own_.avatar().loadout().mobility != Mobility::ground) return;
    const CombatState& state = practice_.state();
    const bool acts = state.acts(practice_.now_ms());
    const Ability* ability =
        practice_.ability(acts && state.action->skill == "skill" ? Practice::Deed::pulse : Practice::Deed::strike);
    const CombatPhase phase = CombatClock::phase(state, practice_.now_ms());
    if (!ability || phase == CombatPhase::guard) return;
    const AttackModel::Policy& looks = parts_.attacks.policy();
    const AttackModel::Style& style = looks.styles[static_cast<std::size_t>(AttackRole::self)];
    const engine::Color color = (phase == CombatPhase::active ? style.active : style.color)
                                    .faded(looks.phase_opacity[static_cast<std::size_t>(phase)]);
    const Vec2 way = forward(own_.direction()), side = Vec2{way.y, -way.x} * parts_.policy.practice.attack_depth;
    const Vec2 from{own_.position().x, own_.position().z * TrainingPolicy::depth_share},
        to = from + way * ability->ground.range;
    std::array<Vec2, 4> corners{from - side, to - side, to + side, from + side};
    for (Vec2& corner : corners) corner = dojo_.point(corner.x, corner.y);
    painter.polygon(corners, color.faded(static_cast<float>(looks.fill_fraction)));
    painter.polyline(corners, color, looks.outline_pixels / 2, true);

    const engine::Lettering letters{interface_.theme.fonts().small, 16, engine::Color::rgb(0x0b1325), 2};
    const std::string words = fmt::format("PRACTICE {} · {:.1f}M", ability->ground.label, ability->ground.range);
    const double begins = foot().x - (way.x < 0 ? letters.width(words) : 0),
                 below = std::ranges::max_element(corners, {}, &Vec2::y)->y + 4;
    letters.draw(painter.at(1), words, {begins, below}, style.color);  // over what the floor mirrors
}

}  // namespace game
