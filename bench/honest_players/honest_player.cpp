/*
 * Plays the game without a person, wandering, fighting, riding, chatting and using doors, and
 * notes what goes wrong. Two flows share its state: play() is a coroutine that decides, sets axis_
 * and presses keys, while update() moves the body along axis_ and steps the fight. Tables from the
 * connection arrive through read(). Refusals, lost connections and unexpected shifts of place are
 * gathered in troubles_, and what was done in deeds_.
 */
#include "bench/honest_players/honest_player.h"

#include "bench/data.h"

namespace bench {

using engine::Json;
using engine::Task;
using engine::Vec2;
using game::Action;

void Troubles::add(const Troubles& others) {
    // Moves keep every single amount, so lists are joined; the others are counts, where a new key
    // starts at zero.
    for (const auto& [why, metres] : others.moves) moves[why].insert(moves[why].end(), metres.begin(), metres.end());
    for (const auto& [what, times] : others.refusals) refusals[what] += times;
    for (const auto& [what, times] : others.rules) rules[what] += times;
    for (const auto& [what, times] : others.losses) losses[what] += times;
    stalls += others.stalls;
}

HonestPlayer::Parts HonestPlayer::Parts::load(const engine::Package& package) {
    engine::Documents documents(package);
    return {.connection = sound(game::ConnectionData::load(package)),
            .places = sound(game::Places::load(package)),
            .live = sound(game::LivePolicy::load(package)),
            .contact = sound(game::ContactSolver::load(package)),
            .fight = game::Fight::Parts::read(documents),
            .view = {sound(game::HorizonCamera::load(package)), sound(game::NavigationPolicy::load(package))},
            .wardrobe = sound(
                engine::at_once([&](engine::Scheduler& frames) { return game::Wardrobe::load(package, frames); }))};
}

HonestPlayer::HonestPlayer(const Machine& machine, const Parts& parts, const std::string& origin)
    : scheduler_(machine.scheduler),
      random_(machine.random.next()),
      places_(parts.places),
      view_(parts.view),
      connection_(machine.scheduler, machine.random, machine.http, machine.web_sockets, parts.connection,
                  {.origin = origin}),
      clock_(machine.scheduler.clock()),
      live_(connection_, parts.wardrobe, parts.live, parts.contact, machine.scheduler.clock()),
      fight_(connection_, clock_, live_, parts.fight) {
    // The handlers below hold this pointer too, so the player must stay at its address while they
    // are connected.
    live_.present = [this](const game::Row& player) { return where_.shares(player); };
    live_.go_to(where_.place());
    heard_.push_back(connection_.snapshot.connect([this](const game::Tables& tables) { read(tables); }));
    heard_.push_back(connection_.status_changed.connect([this](const game::WorldStatus& status) {
        if (connection_.world_ready()) return;
        live_.lose_world();
        fight_.lose_world();
        // One outage can change the status several times; lost_ lets it count once, until read()
        // gets tables again.
        if (connection_.interrupted() && !std::exchange(lost_, true)) ++troubles_.losses[status.text];
    }));
    // Before the next, the fight has heard the same, and told its player where they should have known.
    heard_.push_back(fight_.combat().refused.connect([this](const game::Refusal& refusal) {
        // A mark for the command_error handler below, which takes it away again.
        if (!refusal.call.empty()) known_ = true;
    }));
    heard_.push_back(connection_.command_error.connect([this](const game::Refusal& refusal) {
        const bool full = refusal.text.starts_with("All sluices");  // for so many there aren't enough
        // Refusals the player should have foreseen count as faults, the others as plain rules of
        // the game. The exchange stands first, so the mark is cleared even when the sluices are
        // full and can't excuse a later refusal.
        ++(std::exchange(known_, false) || full ? troubles_.rules : troubles_.refusals)[refusal.text];
    }));
    heard_.push_back(connection_.inventory_received.connect([this](const auto& inventory) {
        live_.wear(*inventory);
        fight_.take(*inventory);
    }));
}

void HonestPlayer::read(const game::Tables& tables) {
    // Clock and place come first, so that movement and fight take in the tables with the new time
    // and in the right place.
    clock_.read(tables, connection_.actor_id());
    if (where_.read(tables, connection_.actor_id())) live_.go_to(where_.place());
    live_.read(tables);
    fight_.read(tables);
    lost_ = false;
}

void HonestPlayer::update(double dt) {
    connection_.update();
    const engine::Vec3 before = live_.own().position();
    // The fallen stand still, even if play() has left axis_ set.
    live_.move(fallen_ ? Vec2() : axis_, dt);
    const double step = (live_.own().position() - before).length();
    // Five metres or more within one update is a shift of place and not walking, so it stays out
    // of the distance.
    if (step < 5) deeds_.metres += step;
    const game::ScreenMapping screen(view_, {0, 0, 1280, 720}, {640, 430});
    const game::Place& place = where_.place();
    fight_.update({.dt = dt,
                   .seconds = scheduler_.clock().seconds(),
                   .world_ms = clock_.world_ms(),
                   .screen = screen,
                   .place = place,
                   .self = place.local(live_.own().position()),
                   .height = place.height(live_.own().position()),
                   .occupied = false});
    if (belongings_) belongings_->update(dt);
    // True on falling and on getting up alike, but adding fallen_ counts the fall alone: 1 on the
    // way down, 0 on the way up.
    if (std::exchange(fallen_, fight_.fallen()) != fallen_) {
        deeds_.falls += fallen_;
        moved_until_ = scheduler_.clock().seconds() + 3;  // it gets up elsewhere
    }
    // Comes last, so that shifts logged in this update are judged by the newest fallen_ and
    // moved_until_.
    note_moves();
}

void HonestPlayer::note_moves() {
    using Kind = game::MotionLog::Kind;
    const game::MotionLog& log = live_.log();
    std::size_t all = 0;
    for (const Kind kind : {Kind::stale_correction, Kind::frame_stall, Kind::revision, Kind::correction})
        all += static_cast<std::size_t>(log.count(kind));
    // The log gives totals and a list of events; the difference to the last total tells how many
    // at the end of the list are new. With 12 now and 9 noted, the last 3 are read; if the list
    // holds just 2, those. This counts on the list having no kinds beyond the four summed above.
    const std::size_t fresh = std::min(all - std::exchange(noted_, all), log.events().size());
    for (std::size_t i = log.events().size() - fresh; i < log.events().size(); ++i) {
        const game::MotionLog::Event& event = log.events()[i];
        if (event.kind == Kind::correction) troubles_.moves["set back, " + event.reason].push_back(event.amount);
        // Being put elsewhere is expected after a fall or a door, so until moved_until_ it is no
        // trouble.
        if (event.kind == Kind::revision && !fallen_ && event.seconds > moved_until_)
            troubles_.moves["put elsewhere"].push_back(event.amount);
        troubles_.stalls += event.kind == Kind::frame_stall;
    }
}

Vec2 HonestPlayer::any_point(const engine::Rect& area) {
    return {random_.between(area.x, area.right()), random_.between(area.y, area.bottom())};
}

bool HonestPlayer::rides() const {
    const game::MountState* mount = live_.contact().mount(connection_.actor_id());
    return mount && mount->mounted;
}

void HonestPlayer::press(Action action) {
    // What the fight doesn't accept isn't counted as a deed.
    if (!fight_.press(action)) return;
    deeds_.jumps += action == Action::jump;
    deeds_.strikes += action == Action::strike;
}

void HonestPlayer::say(std::string_view text) {
    // A negative result means the call didn't go out, and the line isn't counted.
    deeds_.lines += connection_.call_reducer("send_general_chat_v1", {{"text", text}}) >= 0;
}

// Both strings come by value, since the coroutine still needs them after the caller's own may be
// gone. A stale reply gives false but counts as no refusal.
Task<bool> HonestPlayer::ask(std::string action, std::string item) {
    Json question = {{"action", action}};
    if (!item.empty()) question["itemId"] = item;
    const game::ApiResult reply = co_await connection_.api("/api/inventory", std::move(question));
    if (!reply && !reply.stale) ++troubles_.rules[reply.error];
    co_return bool(reply);
}

// Straight on, as one does; past what stands in the way, or not.
Task<> HonestPlayer::walk(Vec2 goal, double near, double patience) {
    const double until = scheduler_.clock().seconds() + patience;
    // A copy, to be compared with later places: the goal means nothing once the player is
    // somewhere else.
    const std::string place = where_.place().id;
    const double push = chance(0.8) ? 1 : 0.6;
    while (scheduler_.clock().seconds() < until && !fallen_ && where_.place().id == place) {
        const Vec2 way = goal - ground();
        if (way.length() < near) break;
        const Vec2 before = ground();
        // Brings the way to the length of push: (3, 4) at 0.6 becomes (0.36, 0.48). The check on
        // near above has ruled out a length of zero, provided near is positive.
        axis_ = way * (push / way.length());
        if (chance(0.15)) press(Action::jump);
        if (chance(0.05)) press(Action::dash);
        co_await scheduler_.seconds(random_.between(0.2, 0.6));
        // Less than 0.1 m in this stretch means stuck. Then it turns by up to 2 radians to either
        // side, goes that way for a moment, and the next round aims at the goal again.
        if ((ground() - before).length() > 0.1) continue;
        const double turn = random_.between(-2, 2);
        axis_ = Vec2{axis_.x * std::cos(turn) - axis_.y * std::sin(turn),
                     axis_.x * std::sin(turn) + axis_.y * std::cos(turn)};
        co_await scheduler_.seconds(random_.between(0.3, 1));
    }
    // However the walk ended, the body stops here; otherwise update() would keep it moving.
    axis_ = {};
}

Task<> HonestPlayer::fight() {
    const game::Table& mobs = connection_.tables()["world_mobs"];
    const game::Column x = mobs.column("x"), z = mobs.column("z"), health = mobs.column("health");
    // Searched anew for each blow, as mobs move and fall; empty when none is alive.
    const auto nearest = [&] {
        std::optional<Vec2> found;
        for (const game::Row& mob : mobs) {
            const Vec2 there{mob.number(x), mob.number(z)};
            if (mob.number(health) > 0 && (!found || (there - ground()).length() < (*found - ground()).length()))
                found = there;
        }
        return found;
    };
    for (int blow = 0; blow < 15 && !fallen_; ++blow) {
        const std::optional<Vec2> mob = nearest();
        if (!mob || (*mob - ground()).length() > 30) break;
        // Stops at 1.2 m, inside the 1.5 m asked for here, so a small step of the mob doesn't
        // start another walk at once.
        if ((*mob - ground()).length() > 1.5) co_await walk(*mob, 1.2, 4);
        // Strike fills four of the eight places, so half of all blows are strikes.
        constexpr Action blows[] = {Action::strike, Action::strike, Action::strike, Action::strike,
                                    Action::pulse,  Action::kick,   Action::guard,  Action::burst};
        const Action action = blows[static_cast<std::size_t>(random_.integer(0, std::ssize(blows) - 1))];
        press(action);
        co_await scheduler_.seconds(random_.between(0.2, 0.6));
        if (action == Action::guard) press(Action::guard);  // down again
    }
}

Task<> HonestPlayer::ride() {
    if (!co_await ask("toggle_mount")) co_return;
    ++deeds_.rides;
    for (int i = 0; i < 4; ++i) co_await walk(any_point(where_.place().bounds), 1, 4);
    axis_ = chance(0.5) ? Vec2(1, 0) : Vec2();  // also while it flies
    // The request toggles, so it must be left out if the player is already off the mount, or it
    // would put them back on.
    if (rides()) co_await ask("toggle_mount");
    co_await scheduler_.seconds(0.5);
    axis_ = {};
}

Task<> HonestPlayer::go_through(std::string portal, engine::Rect zone) {
    const std::string place = where_.place().id;
    // Up to four walks of 15 seconds each, as one may end at an obstacle or with a fall.
    for (int tries = 0; tries < 4 && !zone.contains(ground()); ++tries) co_await walk(zone.center(), 0.3, 15);
    // Asked again after the walks: the zone is measured in the old place and says nothing about a
    // new one.
    if (!zone.contains(ground()) || where_.place().id != place || fallen_) co_return;
    if (rides() && !co_await ask("toggle_mount")) co_return;
    // Sends the position in the doorway ahead of the request to pass through it.
    live_.publish_now();
    if (connection_.call_reducer("enter_portal", {{"portalId", std::string_view(portal)}}) < 0) co_return;
    moved_until_ = scheduler_.clock().seconds() + 6;
    ++deeds_.doors;
    co_await scheduler_.seconds(2);
}

Task<> HonestPlayer::go_somewhere_else() {
    const game::Lift& lift = places_.lift();
    const std::string& here = where_.place().id;
    // Gathers every way out of the present place, then picks one with equal chances.
    std::vector<std::pair<std::string, engine::Rect>> ways;
    for (const game::Door& door : places_.doors())
        if (door.area == here) ways.emplace_back(door.portal, door.zone);
    if (!where_.place().floor.id.empty())
        for (const game::Floor& floor : lift.floors)
            if (floor.id != where_.place().floor.id) ways.emplace_back(game::Lift::portal + floor.id, lift.zone);
    const game::SluicePlan& sluice = places_.sluice();
    // The entry is a mere point; grown(1) makes an area of it in which a player can stand.
    if (where_.place().outdoors())
        ways.emplace_back(sluice.entry.portal, engine::Rect{sluice.entry.place.x, sluice.entry.place.y, 0, 0}.grown(1));
    if (sluice.slot_at(where_.place().origin.x) >= 0)
        ways.emplace_back(sluice.exit_portal, engine::Rect{where_.place().origin.x, sluice.spawn_z, 0, 0}.grown(1));
    // Without this, the draw below would index into an empty list.
    if (ways.empty()) co_return;
    const auto& [portal, zone] = ways[static_cast<std::size_t>(random_.integer(0, std::int64_t(ways.size()) - 1))];
    co_await go_through(portal, zone);
}

Task<> HonestPlayer::play(double delay) {
    co_await scheduler_.seconds(delay);
    connection_.enter_scene();
    connection_.connect_world();
    while (!present()) co_await scheduler_.next_frame();
    // Made once the player is present; update() leaves the belongings alone until then.
    belongings_.emplace(connection_);
    while (!connection_.inventory()) co_await scheduler_.next_frame();
    for (const game::OwnedItem& item : connection_.inventory()->items)
        if (item.kind.ends_with("wings")) {
            co_await ask("equip", item.id);
            break;
        }
    for (;;) {
        co_await scheduler_.seconds(random_.between(0.1, 2));
        if (fallen_ || !present()) continue;
        // One number decides: below 0.1 a door, to 0.15 a line of chat, to 0.3 a ride, to 0.7 a
        // fight, else a walk. Indoors the ride and the fight fall through to walking, so 0.2 rides
        // on the meadow but walks inside.
        const double wish = random_.unit();
        if (wish < 0.1)
            co_await go_somewhere_else();
        else if (wish < 0.15)
            say("Hello, does anybody want to fight the King?");
        else if (wish < 0.3 && where_.place().outdoors())
            co_await ride();
        else if (wish < 0.7 && where_.place().outdoors())
            co_await fight();
        else
            co_await walk(any_point(where_.place().bounds), 1, 10);
    }
}

}  // namespace bench
