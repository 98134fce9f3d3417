/*
 * Sets up a whole local world in memory and lets tests act in it as players. FightTest owns the
 * clock, store, rules and connected games; join makes a character and brings it in, and helpers
 * such as act and go send what a game would send. The answer comes back through Game, which
 * applies the world's messages to its own tables and keeps the last error. Time stands still until
 * beat, which moves the clock and then the world.
 */
#pragma once
// A world without a network: whole duels in a few milliseconds, with time and chance in the test's hand.
#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "local_world/messages.h"
#include "local_world/player/arguments.h"
#include "local_world/player/world_message.h"
#include "local_world/rules/ground.h"
#include "local_world/rules/rules.h"

namespace local_world {

using engine::Json;

// Writes a row as it goes over the wire, so that two rows can be compared byte by byte.
template <class Row>
Bytes wire(const Row& row) {
    WireWriter out;
    row.write(out);
    return out.take();
}

// A player's connection: keeps the reason of the last refusal.
struct Game : Line {
    void send(Frame frame) override {
        const auto message = read_world_message(*frame);
        if (!message) return;
        if (!message->error.empty()) refusal = message->error;
        for (const WorldMessage::Rows& rows : message->rows) {
            // Must come before the tables change, as it compares the rows to delete with those
            // still held.
            expect_known(rows);
            tables.apply({.rows = {rows}});
        }
    }
    // A game finds the rows to delete by their bytes.
    void expect_known(const WorldMessage::Rows& rows) const {
        // The deletes are put in as if they were new rows of an empty set of tables, which decodes
        // them. Each must then match the bytes of the row this game holds for the same actor.
        PlayerTables deleted;
        deleted.apply({.rows = {{rows.table, rows.deletes, {}}}});
        for (const auto& [actor, row] : deleted.players)
            EXPECT_TRUE(wire(row) == wire(tables.players.at(actor))) << actor;
        for (const auto& [actor, row] : deleted.combat_actors)
            EXPECT_TRUE(wire(row) == wire(tables.combat_actors.at(actor))) << actor;
    }
    void hang_up(Goodbye, std::string_view) override {}
    std::chrono::milliseconds round_trip() const override { return late; }

    Visitor* visitor = nullptr;
    std::string refusal;
    // A test can set this to play a slow connection.
    std::chrono::milliseconds late{0};
    PlayerTables tables;  // what it has subscribed to
};

class FightTest : public testing::Test {
protected:
    explicit FightTest(std::uint64_t seed = 1) : clock_(), world_(clock_) {
        auto store = Store::open(":memory:", clock_.unix_msec());
        store_.emplace(std::move(*store));
        auto rules = Rules::load(engine::FolderPackage({BAKED_DATA, "data"}));
        EXPECT_TRUE(rules) << rules.error();
        // The rules work on the world, the store, the tickets and the requests, so the store has
        // to be in place first. The fixed seed makes chance repeat from run to run.
        rules_.emplace(world_, *store_, tickets_, requests_, *rules, engine::Random(seed));
    }

    static constexpr Point first_slime{-20001, 0, -4};

    // The same player from another window.
    Game& join_again(const Game& before) { return join_as(before.visitor->account); }
    // Connects, gets a ticket for this account and identity, and joins with it; an empty refusal
    // means the world let it in. Games are held by pointer, so a reference stays good when the
    // list grows.
    Game& join_as(std::int64_t account) {
        Game& game = *games_.emplace_back(std::make_unique<Game>());
        const auto number = static_cast<std::uint8_t>(games_.size());
        game.visitor = &world_.connect(game, {number}, {number});
        const std::string ticket = tickets_.issue(account, game.visitor->identity, clock_.unix_msec());
        EXPECT_EQ(call(game, "join_android_room_v1", text_argument(ticket)), "");
        return game;
    }
    Game& join(Point place, std::vector<Item> items = {{"sword", "tamrik", true}}, std::int64_t experience = 0) {
        const std::size_t number = games_.size() + 1;
        // The number is added to each id so that two characters with the same default sword do not
        // own the same item.
        for (Item& item : items) item.id += std::to_string(number);
        const Character character{0, fmt::format("Fern_{}", number), place, 0, false};
        const auto account = store_->create_guest(character, items, clock_.unix_msec());
        // Saved before join_as, so the character comes in with these values.
        EXPECT_TRUE(store_->save_conditions({{*account, 500, 100, experience, experience ? 30 : 0}}));
        return join_as(*account);
    }

    // Clears the old refusal first, so the returned reason belongs to this call and an empty one
    // means that none was given.
    std::string call(Game& game, std::string reducer, Bytes arguments) {
        game.refusal.clear();
        world_.receive(*game.visitor, CallReducer{1, std::move(reducer), std::move(arguments)});
        return game.refusal;
    }
    std::string act(Game& game, std::string_view verb, float yaw = 0) {
        return call(game, "combat_action_v_1", combat_action(verb, yaw));
    }
    std::string meet(Game& game, std::string_view action, std::string_view target = "") {
        return call(game, "social_action_v_1", social_action(action, target));
    }
    std::string go(Game& game, std::string_view portal) { return call(game, "enter_portal", text_argument(portal)); }
    std::string pick_up(Game& game, std::string_view id) {
        return call(game, "pickup_ground_loot_v1", text_argument(id));
    }
    // Calls the handler for the path directly, with the account as the store has it now.
    ApiReply ask(const Game& game, const std::string& path, const Json& body) {
        return requests_.find(path)->at("POST")(*store_->account(game.visitor->account), body);
    }

    // The clock moves first, so the world works through the beat at its new time.
    void beat() {
        clock_.advance(beat_msec / 1000.0);
        world_.beat();
    }
    // Rounds up to whole beats: if a beat were 50 msec, 120 would take three. Zero or less does
    // nothing.
    void pass(std::int64_t msec) {
        for (; msec > 0; msec -= beat_msec) beat();
    }
    // Their games are in a race or in training, without a line to the world.
    void pass_beside(std::int64_t msec, const std::map<std::int64_t, std::string>& maps) {
        // Each account is heard from every 15 seconds, at the start of each stretch. The time is
        // rounded up to whole stretches, so 40,000 msec take three of them, 45 seconds.
        for (; msec > 0; msec -= 15'000) {
            for (const auto& [account, map] : maps) rules_->hear(account, map);
            pass(15'000);
        }
    }
    // Puts the player there by writing the row itself, without any walking in between.
    void stand(const Game& game, Point place) {
        world_.transact([&] {
            PlayerRow row = *world_.tables.players.find(game.visitor->actor);
            row.place = place;
            world_.tables.players.put(row);
        });
    }
    // Strikes the nearest slime once, wherever it hops; its id.
    std::string provoke(Game& game, std::string_view profile = "green") {
        const std::string mob = nearest_mob(place(game), profile).id;
        const int before = world_.tables.mobs.find(mob)->health;
        while (world_.tables.mobs.find(mob)->health == before) {
            const Point slime = world_.tables.mobs.find(mob)->place;
            // Strikes only when the state allows the next action, so no refusal is expected. The
            // place is taken anew for each try because the slime moves on, and a blow that misses
            // is simply followed by another.
            if (state(game)["gcdUntil"] <= clock_.unix_msec()) {
                stand(game, {slime.x, 0, slime.z + 1.6f});
                EXPECT_EQ(act(game, "light", yaw_between(place(game), slime)), "");
            }
            beat();
        }
        return mob;
    }
    Point place(const Game& game) const { return world_.tables.players.find(game.visitor->actor)->place; }
    // The own state, as its owner is told.
    Json state(const Game& game) const {
        return *engine::parse_json(world_.tables.combat_actors.find(game.visitor->actor)->own_state);
    }
    double health(const Game& game) const { return state(game)["health"]; }
    // The ground that a slime is about to strike, as its row of warnings tells it.
    std::optional<Patch> warning_of(const std::string& mob) const {
        const StateRow* row = world_.tables.warnings.find(mob);
        if (!row) return {};
        const Json state = *engine::parse_json(row->state);
        const Json& action = state["action"];
        return Patch{{state["x"], 0, state["z"]}, action["yaw"], action["range"], action["coneDegrees"], 0};
    }

    MobRow nearest_mob(const Point& to, std::string_view profile = "green") const {
        std::optional<MobRow> nearest;
        world_.tables.mobs.each([&](const MobRow& row) {
            // Skips the dead, and takes the profile as a part of the id. Of two at the same
            // distance the first one seen stays; if none fits, the result is a default row.
            if (row.health <= 0 || row.id.find(profile) == std::string::npos) return;
            if (!nearest || distance_between(row.place, to) < distance_between(nearest->place, to)) nearest = row;
        });
        return nearest.value_or(MobRow());
    }

    engine::ManualClock clock_;
    World world_;
    std::optional<Store> store_;
    Tickets tickets_;
    Requests requests_;
    std::optional<Rules> rules_;
    std::vector<std::unique_ptr<Game>> games_;
};

}  // namespace local_world
