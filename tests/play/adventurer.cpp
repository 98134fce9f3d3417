/*
 * Plays like a person of middling skill: it reads the surroundings straight from the server's
 * tables but acts only through keys and frames of its Hands. Each call of walk_to, fight or
 * fight_king is one step that looks, decides and ends with one frame, so a caller repeats it.
 * look() fills sight_, which the decisions read, and so has to come first. The times kept between
 * steps slow it to human pace: when it last looked, struck, drank or got ahead.
 */
#include "tests/play/adventurer.h"

namespace test {

using engine::Json;
using engine::Key;
using engine::Vec2;

namespace {

constexpr double reacts_after = 0.3, notices = 0.85;  // seconds; the share of warnings
constexpr double arm = 1.9, looks_for_finds = 10;     // metres
constexpr double detour_seconds = 0.7, gives_up_after = 8;

// Drops the height: the y of a Vec2 is the world's z from here on.
Vec2 flat(const local_world::Point& place) { return {place.x, place.z}; }

// The ground that a mob is about to strike.
local_world::Patch patch_of(const Json& state) {
    const Json& action = state.at("action");
    return {{state.at("x"), 0, state.at("z")}, action.at("yaw"), action.at("range"), action.at("coneDegrees"), 0};
}

}  // namespace

// The account seeds the chance, so the same account draws the same row of random numbers each
// time.
Adventurer::Adventurer(Hands& hands, local_world::Server& server, const engine::Clock& clock, std::int64_t account)
    : hands_(hands), server_(server), clock_(clock), account_(account), random_(static_cast<std::uint64_t>(account)) {
    hands_.tap(Key::left_shift);  // runs from now on
}

void Adventurer::look() {
    // Sees at most ten times a second. In between, the last sight stays in use.
    if (clock_.seconds() - looked_at_ < 0.1) return;
    looked_at_ = clock_.seconds();
    const bool stood = sight_.health > 0;
    server_.inside([&](const local_world::Server::Workings& workings) {
        const local_world::Visitor* visitor = workings.world.visitor_of(account_);
        if (!visitor) return;
        const auto& tables = workings.world.tables;
        const local_world::Point self = tables.players.find(visitor->actor)->place;
        // Starts afresh, so a mob, warning, find or king that is gone doesn't linger. Only the run
        // is carried over and outlasts its row.
        sight_ = {.self = flat(self), .nearest = {}, .danger = {}, .run = sight_.run, .now = workings.world.now()};
        const Json state = *engine::parse_json(tables.combat_actors.find(visitor->actor)->own_state);
        sight_.health = state.at("health"), sight_.most_health = state.at("maxHealth");
        if (const auto* run = tables.sluice.find(visitor->actor)) sight_.run = *engine::parse_json(run->state);
        if (const auto* king = tables.king.find(visitor->actor)) sight_.king = *engine::parse_json(king->state);
        constexpr double far = 30;
        double nearest = far;
        tables.mobs.each([&](const local_world::MobRow& mob) {
            if (mob.id == "meadow:king") return;  // nobody alone begins with him
            const double away = (flat(mob.place) - sight_.self).length();
            if (mob.health > 0 && away < nearest) nearest = away, sight_.nearest = flat(mob.place);
        });
        tables.warnings.each([&](const local_world::StateRow& row) {
            const local_world::Patch patch = patch_of(*engine::parse_json(row.state));
            // The margin of 0.4 counts standing just beside the patch as danger too. If several
            // patches cover the place, the last one read stays.
            if (patch.covers(self, 0.4f)) sight_.danger = patch;
        });
        // Needs self and now in sight_, which are set above.
        look_for_finds(workings, visitor->actor);
    });
    // Counts the moment of falling, not each look while lying there.
    if (stood && sight_.health <= 0) ++falls_;
    // The dice are thrown once, when a warning begins. Thrown at every look, they would soon let
    // it notice everything. Warnings that follow without a gap count as one.
    if (sight_.danger && !warned_) warned_at_ = clock_.seconds(), notices_ = random_.unit() < notices, dashed_ = false;
    warned_ = sight_.danger.has_value();
}

void Adventurer::look_for_finds(const local_world::Server::Workings& workings, const std::string& actor) {
    const double now = clock_.seconds();
    double nearest = looks_for_finds;
    workings.world.tables.ground_loot.each([&](const local_world::LootRow& row) {
        const double away = (flat(row.place) - sight_.self).length();
        // Loot reserved for this player is free from available_at, for others only once
        // protected_until has passed.
        const bool free = sight_.now >= (row.reserved_for == actor ? row.available_at : row.protected_until);
        // try_emplace keeps the time a find was first considered. One first considered at 20 s is
        // left alone after 28 s, so something out of reach can't hold the player forever.
        if (!free || away >= nearest || now - sought_.try_emplace(row.id, now).first->second > gives_up_after) return;
        nearest = away, sight_.find = flat(row.place);
    });
}

bool Adventurer::has_potions() {
    bool has = false;
    server_.inside([&](const local_world::Server::Workings& workings) {
        const auto items = workings.store.items(account_);
        // If the items can't be read, it counts as having none.
        has = items && std::ranges::count(*items, "hp_potion", &local_world::Item::kind) > 0;
    });
    return has;
}

void Adventurer::steer(Vec2 way) {
    // Each round turns the way by 90 degrees, (1, 0) to (0, 1), to match keys to the view.
    for (int turn = 0; turn < quarter_; ++turn) way = {-way.y, way.x};
    // 0.38 is about the sine of 22.5 degrees, which splits the circle into eight equal directions.
    // (0.3, 0.95) holds only s, while (0.6, 0.8) holds s and d.
    const bool wanted[] = {way.y<-0.38, way.y> 0.38, way.x<-0.38, way.x> 0.38};
    constexpr Key keys[] = {Key::w, Key::s, Key::a, Key::d};
    for (std::size_t i = 0; i < held_.size(); ++i) {
        // Only changes reach the hands, so a held key isn't pressed again every frame.
        if (held_[i] == wanted[i]) continue;
        held_[i] = wanted[i];
        wanted[i] ? hands_.press(keys[i]) : hands_.release(keys[i]);
    }
}

// Expects a way of length 1, as steer() compares its parts with fixed limits.
void Adventurer::go(Vec2 way) {
    const double now = clock_.seconds();
    if ((sight_.self - stuck_at_).length() > 0.4) stuck_at_ = sight_.self, moved_at_ = now;
    if (now - moved_at_ > 1) {
        detour_ = Vec2{way.y, -way.x} * (random_.unit() < 0.5 ? 1 : -1);
        // Lies in the future on purpose: stuck at 10 s, it walks sideways until 10.7 s. Getting
        // more than 0.4 metres away sets it back to now and ends the detour early.
        moved_at_ = now + detour_seconds;
    }
    steer(now < moved_at_ ? detour_ : way);
}

void Adventurer::walk_to(Vec2 place, double metres) {
    look();
    const Vec2 way = place - sight_.self;
    // metres must be above 0, or standing exactly on the place would divide by zero.
    way.length() < metres ? rest() : go(way / way.length());
    hands_.frame();
}

void Adventurer::drink_if_hurt() {
    if (sight_.health >= 0.4 * sight_.most_health || clock_.seconds() - drank_at_ < 3) return;
    // Set before looking for a potion, so the store is also asked only once in three seconds.
    drank_at_ = clock_.seconds();
    if (has_potions()) hands_.drink();
}

void Adventurer::strike() {
    rest();
    if (clock_.seconds() - struck_at_ < 0.3) return;
    struck_at_ = clock_.seconds();
    // The second throw is a new one, so e gets 85 percent and r and b 7.5 each.
    hands_.tap(random_.unit() < 0.85 ? Key::e : random_.unit() < 0.5 ? Key::r : Key::b);
}

void Adventurer::fight_king() {
    look();
    // Without a row for this player the king is no object, and there is nothing to watch.
    if (!stands() || !sight_.king.is_object()) {
        rest();
        return hands_.frame();
    }
    drink_if_hurt();
    const KingWatcher::Wish wish = watcher_.look({.now = sight_.now,
                                                  .self = {float(sight_.self.x), 0, float(sight_.self.y)},
                                                  .health = sight_.health / sight_.most_health,
                                                  .king = sight_.king});
    // Walking goes before striking. The angle 0 leads along z, as sine gives x and cosine z.
    if (wish.walk)
        go({std::sin(*wish.walk), std::cos(*wish.walk)});
    else if (wish.strike)
        strike();
    else
        rest();
    hands_.frame();
}

void Adventurer::fight() {
    look();
    const double now = clock_.seconds();
    if (!stands() || !(sight_.nearest || sight_.find)) {
        rest();
        return hands_.frame();
    }
    drink_if_hurt();
    // A warning that went unnoticed changes nothing, and the player fights on inside it.
    if (sight_.danger && notices_ && now - warned_at_ > reacts_after) {
        const Vec2 from = sight_.self - flat(sight_.danger->from);
        // The lower bound avoids dividing by zero when it stands right where the strike comes
        // from.
        go(from / std::max(0.01, from.length()));
        // exchange lets the dash happen once per warning, while walking away goes on.
        if (!std::exchange(dashed_, true)) hands_.tap(Key::v);
    } else if (sight_.nearest && (*sight_.nearest - sight_.self).length() <= arm) {
        strike();
    } else {
        // A find goes before a mob that is still out of reach.
        const Vec2 to = *(sight_.find ? sight_.find : sight_.nearest) - sight_.self;
        go(to / std::max(0.01, to.length()));
    }
    hands_.frame();
}

}  // namespace test
