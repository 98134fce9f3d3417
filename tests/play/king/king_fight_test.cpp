// One at the game and four more against the King Slime, from the first blow to his fall, by everyone's rules.
#include <boost/asio/co_spawn.hpp>
#include <thread>

#include "local_world/messages.h"
#include "tests/play/king/opponent.h"
#include "tests/play/whole_game.h"

namespace {

using engine::Json;
using engine::Key;
using local_world::Point;
using test::KingWatcher;
using test::Opponent;

// Opponents run as coroutines on `io`, at first driven step by step on the test's thread by run(),
// later by `thread`. The player's side stays on the test's thread: look() reads the world, a
// KingWatcher wishes, act() turns the wish into keys. Accounts are numbered in order of arrival,
// so join() has to come before arrive().
class KingFight : public test::WholeGame {
protected:
    // The thread must have ended before any member goes, as its coroutines use the opponents, and
    // a std::thread destroyed while joinable ends the program. Without join() there is no thread,
    // hence the question.
    ~KingFight() override {
        for (const auto& opponent : opponents) opponent->stop();
        io.stop();
        if (thread.joinable()) thread.join();
    }

    // What a player of some hours has: level 5 and a better blade.
    void season(std::int64_t account) {
        server->inside([&](const auto& workings) {
            const auto fine = workings.store.save_conditions({{account, 500, 100, 2000, 30}});
            EXPECT_TRUE(fine) << fine.error();
            std::vector<local_world::Item> items = *workings.store.items(account);
            for (local_world::Item& item : items) {
                if (item.kind == "tamrik") item.rarity = "uncommon";
                if (item.kind == "hp_potion") item.quantity = 6;
                EXPECT_TRUE(workings.store.put_item(account, item));
            }
        });
    }

    template <class Body>
    void run(Body body) {
        // The handler throws again inside io.run(), so a problem in the body comes out of run()
        // and fails the test.
        boost::asio::co_spawn(io, body, [](const std::exception_ptr& problem) {
            if (problem) std::rethrow_exception(problem);
        });
        io.run();
        // Having run out of work, the context counts as stopped; without a restart the next run()
        // would return at once.
        io.restart();
    }
    // Brings in `count` opponents one after the other and only then lets them all fight. For four,
    // the places across are -1.5, -0.5, 0.5 and 1.5, so nobody stands in another.
    void join(int count, test::Person person) {
        constexpr const char* roles[] = {"tank", "healer", "dps", "dps"};
        for (int i = 0; i < count; ++i) {
            Opponent& opponent = *opponents.emplace_back(std::make_unique<Opponent>(
                io, local_world::WorldAddress{server->origin(), server->authority()}, person, roles[i % 4], 7 + i));
            // Asking for the session makes the account, which season() needs; arrive() comes after
            // both, so that the character enters with its better things.
            run([&]() -> local_world::Player::Task<> { co_await opponent.player.ask("/api/session"); });
            season(i + 1);
            run([&] { return opponent.arrive(); });
            stand_at(beside_king(static_cast<float>(i) - 1.5f, 6), i + 1);
        }
        // Each coroutine takes a reference to an element of `opponents`, so the vector must not
        // grow from here on. The empty handler keeps an opponent whose connection ends from
        // failing the test.
        for (const auto& opponent : opponents)
            boost::asio::co_spawn(
                io, [&opponent] { return opponent->fight(); }, [](const std::exception_ptr&) {});
        // Started last, because until here run() drives the same context on the test's thread.
        thread = std::thread([this] { io.run(); });
    }

    Point beside_king(float across, float toward) {
        Point place;
        server->inside([&](const auto& workings) { place = workings.world.tables.mobs.find("meadow:king")->place; });
        return {place.x + across, 0, place.z + toward};
    }

    // The player's own eyes and hands: what the world tells them, and keys.
    struct Sight {
        std::int64_t now = 0;
        Point self;
        Json king, body;
    };
    // Reads everything in one visit, so that time, place and both states belong to the same
    // moment. Needs `own`, which arrive() sets.
    Sight look() {
        Sight sight;
        server->inside([&](const auto& workings) {
            const auto& tables = workings.world.tables;
            sight.now = workings.world.now();
            sight.self = tables.players.find(own)->place;
            sight.king = *engine::parse_json(tables.king.find(own)->state);
            sight.body = *engine::parse_json(tables.combat_actors.find(own)->own_state);
        });
        return sight;
    }
    void hold(Key key, bool down) {
        // Only changes reach the program: a key held through many looks is pressed once and
        // released once.
        if (held[key] == down) return;
        held[key] = down;
        down ? player().press(key) : player().release(key);
    }
    // Whoever gets stuck at a tree goes around it.
    void act(KingWatcher::Wish wish, const Sight& sight) {
        const std::int64_t now = sight.now;
        // The clock of being stuck starts anew after half a metre, and whenever no walk is wished,
        // so standing still on purpose never counts as stuck.
        if (!wish.walk || distance_between(sight.self, was_at) > 0.5f) was_at = sight.self, moved_at = now;
        // Stuck since 1000, the walk is turned at 1501 and stays so until 2401. Whoever is still
        // stuck half a second later gets the detour prolonged.
        if (now - moved_at > 500) around_until = now + 900, moved_at = now;
        if (wish.walk && now < around_until) *wish.walk += 1.3f;
        const float x = wish.walk ? std::sin(*wish.walk) : 0, z = wish.walk ? std::cos(*wish.walk) : 0;
        // Four keys give eight directions: 0.38 is about the sine of 22.5°, so each direction
        // takes an eighth of the circle. A yaw of 0.3 has sine 0.30 and cosine 0.96 and holds only
        // S; 0.5 has 0.48 and 0.88 and holds S and D.
        hold(Key::d, x > 0.38f);
        hold(Key::a, x < -0.38f);
        hold(Key::s, z > 0.38f);
        hold(Key::w, z < -0.38f);
        // Blows are struck standing, at most one in 300 ms; `charged`, set by fight() just before,
        // chooses the key.
        if (wish.strike && !wish.walk && now >= strikes_at) {
            strikes_at = now + 300;
            player().tap(charged ? Key::b : Key::e);
        }
    }
    void picture(const std::string& name) { photograph(fmt::format("{:02}-{}", taken++, name)); }

    // Until it holds; pictures of everything new.
    template <class Until>
    void fight(Until until, double minutes) {
        KingWatcher watcher(test::middling, 3);
        std::set<std::string> seen;
        std::string before;
        std::int64_t since = 0;
        // The end is reckoned in the world's time, one minute being 60,000 ms. Running out of it
        // only leaves the loop, so the caller has to check afterwards whether `until` came true.
        for (const std::int64_t end = look().now + static_cast<std::int64_t>(minutes * 60'000);;) {
            const Sight sight = look();
            if (until(sight) || sight.now >= end) break;
            const Json& boss = sight.king["boss"];
            // A cast goes before an opening; with neither, the key is the phase and a bare hyphen.
            std::string now = boss.contains("cast")                 ? boss["cast"]["skill"].get<std::string>()
                              : boss["vulnerableUntil"] > sight.now ? "opening"
                                                                    : "";
            const std::string key = boss["phase"].get<std::string>() + "-" + now;
            // `since` is when the present key began. A picture is taken once it has lasted 600 ms,
            // and only then is the key marked as seen, so one that passes too quickly gets another
            // chance later.
            if (key != std::exchange(before, key)) since = sight.now;
            if (sight.now - since > 600 && seen.insert(key).second) picture(key);
            const double health = sight.body["health"];
            charged = sight.body["energy"] >= 50;
            if (health > 0)
                act(watcher.look({.now = sight.now,
                                  .self = sight.self,
                                  .health = health / sight.body["maxHealth"].get<double>(),
                                  .king = sight.king}),
                    sight);
            player().wait(0.03);
        }
        // An empty wish lets go of all four direction keys; otherwise the character would run on
        // after the fight.
        act({}, {});
    }

    void arrive() {
        player().resize(1280, 720);
        // The next number after the opponents': 1 when alone, 5 after join(4).
        const auto account = static_cast<std::int64_t>(opponents.size()) + 1;
        enter_as_guest();
        // Entering takes a while, and season() can change only an account the store already knows.
        player().wait_until([&] {
            bool known = false;
            server->inside([&](const auto& workings) { known = bool(workings.store.account(account)); });
            return known;
        });
        season(account);  // before the character comes into the world
        player().wait_for_line("ENTRY_CHARACTER_READY", 60);
        server->inside([&](const auto& workings) { own = workings.world.visitor_of(account)->actor; });
        stand_at(beside_king(0, 7), account);
        player().tap(Key::left_shift);  // to run
        player().wait(1);
    }

    // Declared before the opponents and so destroyed after them: their timers and connections need
    // the context to the end.
    boost::asio::io_context io{1};
    std::vector<std::unique_ptr<Opponent>> opponents;
    std::thread thread;
    std::string own;  // the player's actor
    std::map<Key, bool> held;
    bool charged = false;
    std::int64_t strikes_at = 0, moved_at = 0, around_until = 0;
    Point was_at;
    int taken = 0;
};

TEST_F(KingFight, HisFirstCastIsSeenAndARestartCalmsHim) {
    arrive();
    player().wait_for("World boss · Bring two friends");
    picture("idle");
    fight([](const Sight& sight) { return sight.king["boss"].contains("cast"); }, 1);
    player().wait_for("Gel spit · leave the pink circle", 3);
    picture("first-cast");

    // Stopped during a cast, the world has to come back with an idle King at full health, and the
    // game has to find him again by itself.
    stop_world();  // in the midst of it
    player().wait_for("Connection interrupted · reconnecting…");
    EXPECT_FALSE(player().sees("KING SLIME"));
    start_world();
    player().wait_for("World boss · Bring two friends", 30);
    EXPECT_TRUE(player().sees("KING SLIME · 4000 / 4000 HP"));
    // 3 is the number under which Opponent::arrive() asks for world_king_slime_v1. Refused that
    // table, the game has to hide the King.
    server->inside(
        [](const auto& workings) { workings.faults.say(local_world::subscription_error(3, "No such table")); });
    EXPECT_TRUE(player().wait_until([&] { return !player().sees("KING SLIME"); })) << "a world without a King";
}

TEST_F(KingFight, FiveBeatHim) {
    if (!whole_run()) GTEST_SKIP() << "takes minutes";
    join(4, test::middling);
    arrive();
    const std::int64_t start = look().now;
    fight([](const Sight& sight) { return sight.king["boss"]["phase"] == "dead"; }, 9);
    const Sight sight = look();
    int falls = 0, potions = 0;
    for (const auto& opponent : opponents) falls += opponent->falls, potions += opponent->potions;
    fmt::print("{:.1f} minutes, {} falls, {} potions\n", double(sight.now - start) / 60'000, falls, potions);
    // fight() also returns when its nine minutes are over, so his fall is checked here.
    EXPECT_EQ(sight.king["boss"]["phase"], "dead");
    player().wait_for("King Slime defeated! Check your bag for personal loot.", 3);
    picture("fallen");
}

}  // namespace
