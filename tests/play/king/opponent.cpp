/*
 * Plays one fighter against the King over its own connection, as coroutines on the caller's
 * io_context. arrive() comes first: it enters the world, subscribes to the King's table and
 * announces the role. fight() then starts listen() beside itself to take in news, and on each beat
 * hands health, place and the King's state to the KingWatcher, whose wish act() turns into calls.
 * Both loops look at `stopped_` only between their waits, so stop() takes effect at the next turn.
 */
#include "tests/play/king/opponent.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/use_awaitable.hpp>

#include "local_world/world.h"

namespace test {

using engine::Json;
using local_world::beat_msec;
using local_world::Player;
using local_world::Point;

namespace {

constexpr std::int64_t between_blows_msec = 250, between_potions_msec = 2000;
constexpr float runs = 3.7f;  // metres a second

// Looked up with at(), which throws for a role not named here.
const std::map<std::string, std::string> role_skills = {{"tank", "provoke"}, {"dps", "break"}, {"healer", "mend"}};

}  // namespace

Opponent::Opponent(boost::asio::io_context& io, local_world::WorldAddress address, Person person, std::string role,
                   std::uint64_t seed)
    : player(io, std::move(address)), timer_(io), watcher_(person, seed), role_(std::move(role)) {}

Player::Task<> Opponent::arrive() {
    co_await player.enter();
    std::vector<std::string> king = {"world_king_slime_v1"};
    co_await player.subscribe(3, std::move(king));
    co_await player.call("social_action_v_1", local_world::social_action("king_role", role_));
}

Player::Task<> Opponent::listen() {
    while (!stopped_) co_await player.hear();
}

Player::Task<> Opponent::fight() {
    // On the same executor: with one thread running it, what listen() does happens only while
    // fight() waits, so the rows found below stay good until the next co_await.
    boost::asio::co_spawn(
        timer_.get_executor(), [this] { return listen(); }, [](const std::exception_ptr&) {});
    while (!stopped_) {
        timer_.expires_after(std::chrono::milliseconds(beat_msec));
        co_await timer_.async_wait(boost::asio::use_awaitable);
        const auto king = player.tables.kings.find(player.actor);
        const auto body = player.tables.combat_actors.find(player.actor);
        // Until both rows have arrived there is nothing to decide on, and the beat is passed over.
        if (king == player.tables.kings.end() || body == player.tables.combat_actors.end()) continue;
        const auto news = engine::parse_json(king->second.state), state = engine::parse_json(body->second.state);
        if (!news || !state) continue;
        const double health = engine::number_or(*state, "health", 0);
        // Counts the step from standing to down, not the beats spent there: three beats at health
        // 0 are one fall. Missing health is read as 0.
        const bool was_down = std::exchange(down_, health <= 0);
        falls += down_ && !was_down;
        if (down_) continue;
        charged_ = engine::number_or(*state, "energy", 0) >= 50;
        const Point self = player.tables.players.at(player.actor).place;
        co_await act(watcher_.look({.now = clock_.unix_msec(),
                                    .self = self,
                                    .health = health / engine::number_or(*state, "maxHealth", 100),
                                    .king = *news}),
                     self);
    }
}

// A drink and the role's skill may go before a step or a blow in the same beat, but a step rules
// out a blow. Each time limit is set before the call is awaited, so a refused call has to wait its
// turn as well.
Player::Task<> Opponent::act(const KingWatcher::Wish& wish, Point self) {
    const std::int64_t now = clock_.unix_msec();
    if (wish.drink && now >= drinks_at_) {
        drinks_at_ = now + between_potions_msec;
        co_await drink();
    }
    if (wish.use_role && now >= uses_at_) {
        uses_at_ = now + 3000;
        co_await use("king:" + role_skills.at(role_), 0);
    }
    if (wish.walk) {
        // One beat's worth of running; if a beat were 100 ms, that would be 0.37 m.
        co_await player.walk(ahead(self, *wish.walk, runs * beat_msec / 1000));
    } else if (wish.strike && now >= strikes_at_) {
        strikes_at_ = now + between_blows_msec;
        co_await use(charged_ ? "burst" : "light", *wish.strike);
    }
}

Player::Task<> Opponent::use(std::string verb, float yaw) {
    co_await player.call("combat_action_v_1", local_world::combat_action(verb, yaw));
}

// Drinks the first hp_potion in the bag, found by listing it anew because consuming needs the
// item's id. Without one nothing happens, and only an answer of 200 counts as a potion.
Player::Task<> Opponent::drink() {
    Json list = {{"action", "list"}};
    const Player::Answer bag = co_await player.ask("/api/inventory", std::move(list));
    for (const Json& item : bag.body.value("items", Json::array())) {
        if (item["kind"] != "hp_potion") continue;
        Json sip = {{"action", "consume"}, {"itemId", item["id"]}};
        const Player::Answer drunk = co_await player.ask("/api/inventory", std::move(sip));
        potions += drunk.status == 200;
        co_return;
    }
}

}  // namespace test
