#include "game/racing/racing_scene.h"

#include "engine/app/stage.h"
#include "engine/base/digest.h"
#include "engine/files/pack.h"
#include "engine/ui/ui.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Json;
using engine::Key;
using engine::Task;

namespace {

constexpr char definition_file[] = "ports/pixel-racing-v1/definition-v1.json";
constexpr char first_picture[] = "ports/pixel-racing-v1/things-dusk.png";  // all others come with it
constexpr char area[] = "glasswake";                                       // whose music is played
constexpr double poll_seconds = 2.5, cruising = 9;
constexpr double rolling = 0.2;  // seconds
constexpr double swing = 0.12;   // seconds by which the view follows the turns of the own car

constexpr char description[] =
    "2 laps · 8 racers · friends + CPU grid\n"
    "Your Davoz, your cycle, one shared circuit.\n"
    "Party members queue for Racing to enter together.\n"
    "Top three finishers: 10 / 7 / 4 XP.";

// What was made for another course would show a road that isn't there.
void check_pin(const engine::Package& package, const engine::JsonReader& definition, const char* part) {
    const engine::JsonReader pin = definition[part];
    const auto file = package.read(pin["path"].text());
    if (!file || engine::sha256_hex(*file) != pin["sha256"].text()) pin.refuse(std::string("Stale race ") + part);
}

}  // namespace

Task<engine::Result<std::shared_ptr<const RacingParts>>> RacingParts::load(engine::Services& services) {
    auto wardrobe = co_await Wardrobe::load(services.package, services.scheduler);
    if (!wardrobe) co_return engine::Error{wardrobe.error()};
    co_await engine::arrival(services.package, services.scheduler, first_picture);
    engine::Documents documents(services.package);
    auto parts = std::make_shared<RacingParts>();
    std::string course;
    documents.read(definition_file, [&](const engine::JsonReader& json) {
        for (const char* part : {"course", "scene"}) check_pin(services.package, json, part);
        course = json["course"]["path"].text();
        parts->course_revision = static_cast<int>(json["rules"]["courseRevision"].integer());
        parts->camera = ChaseCamera::read(json["camera"]);
    });
    parts->scenery = documents.load<RaceScenery>();
    parts->wardrobe = *std::move(wardrobe);
    if (documents.sound()) {
        auto loaded = Course::load(services.package, course);
        if (!loaded) co_return engine::Error{loaded.error()};
        parts->course = *std::move(loaded);
    }
    co_return documents.done(std::shared_ptr<const RacingParts>(std::move(parts)));
}

void add_racing(engine::Services& services, const Interface& interface, Sounds& sounds, EntryFlow& entry_flow) {
    services.stage.add_loader(scenes::racing, [&](engine::SceneLoad& load) -> Task<> {
        auto parts = co_await RacingParts::load(services);
        if (!parts) co_return load.fail(parts.error());
        load.finish(std::make_unique<RacingScene>(services, interface, sounds, entry_flow, *std::move(parts)));
    });
}

RacingScene::RacingScene(engine::Services& services, const Interface& interface, Sounds& sounds, EntryFlow& entry_flow,
                         std::shared_ptr<const RacingParts> parts)
    : services_(services),
      interface_(interface),
      entry_flow_(entry_flow),
      parts_(std::move(parts)),
      view_(parts_->course, parts_->camera, parts_->scenery, parts_->wardrobe,
            interface.theme.mobile() ? interface.theme.fonts().text : interface.theme.fonts().small),
      sounds_(sounds),
      race_sounds_(sounds.effects),
      lobby_(services.ui.add<Sheet>(interface, SheetForm{.title = "GLASSWAKE  /  PIXEL RACING",
                                                         .icon = "race",
                                                         .closer = "Back to starting area",
                                                         .closer_for = Purpose::previous,
                                                         .short_closer = "Back",
                                                         .modal = false})),
      hud_(
          services.ui, interface, parts_->course, [this] { match_->recover(); },
          [this] { tasks_.start(leave_match()); }) {
    auto& words = lobby_->body().add<engine::Label>(description);
    words.set_wrap(true);
    join_ = &lobby_->body().add<engine::Button>("Join online race", [this] {
        tasks_.start(ask("join", {{"gameId", "racing"}}, "Joining Glasswake…"));
    });
    lobby_->lead_with(set_picture(*join_, "race"));
    cancel_ = &lobby_->body().add<engine::Button>(
        "Cancel queue", [this] { tasks_.start(ask("cancel", Json::object(), "Leaving the minigame queue…")); });
    set_purpose(*cancel_, Purpose::clear);
    lobby_->on_close_request = [this] { tasks_.start(cancel_and_return()); };
    hud_.show(false);
}

void RacingScene::enter() {
    connection_ = std::move(startup_connection);
    resized_ = services_.display.changed.connect([this] { lay_out(); });
    lay_out();
    lobby_->open();
    show_trip({});
    if (!connection_) return;
    connection_->enter_scene();
    music_ = std::make_unique<MapPlaylist>(services_, *connection_, sounds_.marks);
    tasks_.start(ask("status", Json::object(), ""));
}

void RacingScene::leave() {
    tasks_.stop();
    if (match_) match_->leave();
    if (connection_) connection_->stop_world("Race scene closed");
}

void RacingScene::lay_out() { hud_.lay_out(HudSpace::of(services_.display, interface_.theme)); }

// ---- The lobby

// What the player asks for last counts; only the game's own question waits its turn.
Task<> RacingScene::ask(std::string action, Json body, std::string waiting) {
    if (!connection_ || (busy_ && waiting.empty())) co_return;
    busy_ = true;
    asked_.advance();
    const engine::Guard latest(asked_);
    if (!waiting.empty()) {
        say(std::move(waiting));
        join_->set_enabled(false);
    }
    const ApiResult reply = co_await connection_->api("/api/minigames/" + action, std::move(body));
    if (!latest.holds()) co_return;
    busy_ = false;
    if (reply) co_return show_trip(reply.data);
    if (reply.status == 401) phase_.clear();  // the session is over: nothing holds the player here
    // A race may start without the news of it, also where the answer to joining got lost.
    if (phase_ == "queued" || reply.status == 0) poll_ = seconds_ + poll_seconds;
    join_->set_enabled(phase_ != "queued");
    game::say(lobby_->line(), reply.error, Tone::warning);
}

void RacingScene::say(std::string status) { game::say(lobby_->line(), std::move(status), Tone::news); }

void RacingScene::show_trip(const Json& reply) {
    static const Json nothing = Json::object();
    const Json *told = engine::find(reply, "trip"), *queue = engine::find(reply, "queue");
    const Json& trip = told && told->is_object() ? *told : nothing;
    phase_ = engine::text_or(trip, "phase");
    const bool queued = phase_ == "queued" || (queue && queue->is_object() && !queue->empty());
    const std::string match = engine::text_or(trip, "matchId");
    join_->set_enabled(!queued);
    cancel_->set_visible(queued);
    poll_.reset();
    if (queued) {
        say(queue && queue->is_object() && !queue->empty()
                ? engine::text_or(*queue, "message", "Queued for the shared minigame")
                : "Finding friends and racers… CPU drivers fill the remaining grid.");
        poll_ = seconds_ + poll_seconds;
    } else if ((phase_ == "away" || phase_ == "complete") && !match.empty()) {
        enter_match(match);
    } else {
        say("Ready to queue. Race rewards are saved by the server.");
    }
}

Task<> RacingScene::cancel_and_return() {
    while (busy_) co_await services_.scheduler.next_frame();  // one may have just asked to join
    if (phase_ == "queued") co_await ask("cancel", Json::object(), "Leaving the minigame queue…");
    if (match_) co_return co_await leave_match();  // it had begun by then
    if (phase_ != "queued" && !returning_) return_to_world();
}

// ---- The match

void RacingScene::enter_match(std::string id) {
    if (match_) return;
    lobby_->set_visible(false);
    hud_.show(true);
    connection_->stop_world("Racing · city connection parked");
    match_ = std::make_unique<RaceMatch>(services_, *connection_, parts_->course, parts_->course_revision);
    match_->enter(std::move(id));
}

Task<> RacingScene::leave_match() {
    if (!match_ || returning_) co_return;
    returning_ = true;
    pedals_.release();
    match_->set_controls({});
    hud_.set_leaving(true);
    race_sounds_.rest();
    const bool over = match_->state() && match_->state()->over_for_self();
    Json body = {{"matchId", match_->id()}};
    const ApiResult reply =
        co_await connection_->api(over ? "/api/minigames/return" : "/api/minigames/leave", std::move(body));
    if (reply || reply.status == 401) co_return return_to_world();  // which leads to the sign-in if it has to
    returning_ = false;
    hud_.set_leaving(false);
    match_->say(reply.error);
}

void RacingScene::return_to_world() {
    returning_ = true;
    services_.stage.at_frame_end([this] {
        if (connection_) entry_flow_.hand_over(scenes::world, std::move(connection_));
    });
}

// ---- One frame

void RacingScene::update(double dt) {
    seconds_ += dt;
    if (!connection_) return;
    connection_->update();
    music_->update(dt, area);
    if (poll_ && seconds_ >= *poll_ && !busy_) {
        poll_.reset();
        tasks_.start(ask("status", Json::object(), ""));
    }
    if (!match_ || returning_) return;

    match_->set_controls(pedals_.controls());
    match_->update();
    const std::optional<Car> before = std::exchange(own_, match_->own_car());
    if (before && own_ && !match_->drives())  // behind the finish it rolls from news to news
        own_->place = before->place + (own_->place - before->place) * (1 - std::exp(-dt / rolling));
    if (own_) heading_ = own_->yaw - shortest_turn(heading_.value_or(own_->yaw), own_->yaw) * std::exp(-dt / swing);
    hud_.update(*match_, own_);
    if (own_) race_sounds_.update(*match_->state(), match_->clock(), own_->forward);
}

bool RacingScene::early_input(const engine::InputEvent& event) {
    if (!match_) return false;
    if (services_.ui.top_window()) {  // it has all input; the car rolls on
        pedals_.release();
        return false;
    }
    pedals_.input(event, [this](engine::Vec2 point) { return hud_.pedal_at(point); });
    const auto* key = std::get_if<engine::KeyEvent>(&event);
    if (!key || !key->pressed) return false;
    if (key->key == Key::escape) pedals_.release();
    const bool over = match_->state() && match_->state()->over_for_self();
    if (over && !key->repeated && (key->key == Key::escape || key->key == Key::enter))
        return tasks_.start(leave_match()), true;
    if (key->key == Key::r && !key->repeated) match_->recover();
    return key->key == Key::r || Pedals::of(key->key);
}

void RacingScene::notice(engine::HostNotice notice) {
    if (notice == engine::HostNotice::unfocused || notice == engine::HostNotice::paused) focused_ = false;
    if (notice == engine::HostNotice::focused || notice == engine::HostNotice::resumed) focused_ = true;
    if (!focused_) pedals_.release();
    if (match_) match_->set_listening(focused_);
    if (connection_) connection_->notice(notice);
}

void RacingScene::look_out() {
    const Course& course = parts_->course;
    const double node = course.start + 4 + seconds_ * cruising / 5;
    const int i = static_cast<int>(node);
    const engine::Vec2 way = course.node(i + 1) - course.node(i), next = course.node(i + 2) - course.node(i + 1);
    seen_.place = course.node(i) + way * (node - i);
    seen_.yaw = yaw_along(way) + shortest_turn(yaw_along(way), yaw_along(next)) * (node - i);
    seen_.speed = cruising;
    if (const auto saved = connection_ ? connection_->inventory() : nullptr)
        view_.expect(parts_->wardrobe->resolver().resolve_saved(*saved).loadout, seconds_);
}

void RacingScene::look() {
    const RaceState& state = *match_->state();
    const Racer& self = state.self();
    seen_.place = own_->place;
    seen_.yaw = *heading_;
    seen_.speed = own_->forward;
    seen_.hour = RaceView::hour_of(self);
    seen_.riders.clear();
    for (const Racer& racer : state.racers) {
        const bool is_self = &racer == &self;
        Car car = is_self ? *own_ : racer.car;
        if (!is_self) {
            const RaceMatch::Seen seen = match_->seen(racer);
            car.place = seen.place, car.yaw = seen.yaw;
        }
        seen_.riders.push_back(RaceView::Rider::of(racer, car, is_self));
    }
}

void RacingScene::draw(engine::Painter& painter) {
    seen_.seconds = seconds_;
    own_ ? look() : look_out();
    const engine::Vec2 size = services_.display.size();
    view_.draw(painter, size, seen_);
    if (match_) hud_.draw(painter.on_layer(layer::hud), *match_, own_);
}

}  // namespace game
