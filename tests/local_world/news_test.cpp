// What games may ask for, and what they then hear of the world.
#include "tests/local_world/fight_test.h"

namespace local_world {
namespace {

// A refused query must change nothing, since later steps lean on that: set 1 is still free after
// the unknown query, and set 2 after the table that was already held.
TEST_F(FightTest, AGameMayAskForSoMuchAndNoMore) {
    Game& game = join({first_slime.x, 0, 9});
    const auto subscribe = [&](std::uint32_t set, std::string query) {
        // An accepted query is known by an empty refusal, so the last one has to be wiped first or
        // it would pass for the answer to this one.
        game.refusal.clear();
        world_.receive(*game.visitor, Subscribe{1, set, {std::move(query)}});
        return game.refusal;
    };
    EXPECT_EQ(subscribe(1, "SELECT * FROM world_players; DROP TABLE accounts"), "Unknown query");
    EXPECT_EQ(subscribe(1, "SELECT * FROM world_social_v1"), "");
    EXPECT_EQ(subscribe(1, "SELECT * FROM world_party_v1"), "Query set already in use");
    EXPECT_EQ(subscribe(2, "SELECT * FROM world_social_v1"), "Table already subscribed to");
    // The number is raised before use, so the loop opens sets 2 to 16 beside set 1, and the
    // seventeenth is one too many. The social table is passed over because set 1 holds it.
    std::uint32_t set = 1;
    for (const AnyTable* table : world_.tables.all()) {
        if (set == 16 || table->name() == "world_social_v1") continue;
        EXPECT_EQ(subscribe(++set, fmt::format("SELECT * FROM {}", table->name())), "");
    }
    EXPECT_EQ(subscribe(17, "SELECT * FROM player_view_preferences_v1"), "Too many query sets");
}

TEST_F(FightTest, WhatOneHasLeftInThemIsToldToNobodyElse) {
    Game* players[] = {&join({first_slime.x, 0, 9}), &join({first_slime.x, 0, 11})};
    for (Game* game : players)
        world_.receive(*game->visitor, Subscribe{1, 1, {"SELECT * FROM world_combat_actors_v1"}});
    const std::string ann = players[0]->visitor->actor;
    const auto seen_by = [&](int player) { return players[player]->tables.combat_actors.at(ann).state; };
    // The second game must see the sequence go 0, 1, 2, so it hears of each strike although the
    // stamina is kept from it. The comma in the pattern keeps a 1 from matching 10.
    for (int strikes = 0; strikes < 3; ++strikes) {
        EXPECT_THAT(seen_by(0), testing::HasSubstr("\"stamina\""));
        EXPECT_THAT(seen_by(1), testing::Not(testing::HasSubstr("\"stamina\"")));
        EXPECT_THAT(seen_by(1), testing::HasSubstr(fmt::format("\"sequence\":{},", strikes)));
        EXPECT_EQ(act(*players[0], "light"), "");
        pass(2'000);
    }
}

TEST_F(FightTest, GamesHearOfThoseAroundTheirCharacter) {
    const Point here{first_slime.x, 0, 9}, far{first_slime.x, 0, 109};
    Game &ann = join(here), &bob = join(far);
    for (Game* game : {&ann, &bob})
        world_.receive(*game->visitor, Subscribe{1,
                                                 1,
                                                 {"SELECT * FROM world_players", "SELECT * FROM world_combat_actors_v1",
                                                  "SELECT * FROM world_armor_v1"}});
    const std::string& actor = bob.visitor->actor;
    // Counts one for each table in which ann knows bob: 3 means that she has all of him, 0 that
    // nothing stayed behind.
    const auto rows_of_bob = [&] {
        return ann.tables.players.count(actor) + ann.tables.combat_actors.count(actor) + ann.tables.armor.count(actor);
    };
    EXPECT_EQ(bob.tables.players.size(), 1u) << "the own character alone";
    for (int visits = 0; visits < 3; ++visits) {
        EXPECT_EQ(rows_of_bob(), 0u);
        // He strikes unseen, so what ann gets when he appears has to be his present state and not
        // the one from his last visit.
        EXPECT_EQ(act(bob, "light"), "") << "out of sight";
        stand(bob, {here.x + 2, 0, here.z});
        pass(250);
        EXPECT_EQ(rows_of_bob(), 3u);
        EXPECT_EQ(ann.tables.combat_actors.at(actor).state, world_.tables.combat_actors.find(actor)->state);
        EXPECT_EQ(act(ann, "light"), "");
        stand(bob, far);
        // Time enough for his rows to go, since the next round begins by expecting none. Three
        // rounds also try his coming back after he was removed.
        pass(2'000);
    }

    // Of a crowd only the nearest. Everybody moves, strikes and hears; expect_known() looks whether it fits.
    for (int i = 0; i < 70; ++i) join({here.x + static_cast<float>(i) / 10, 0, here.z + 1});
    stand(bob, {here.x, 0, here.z - 1});
    for (int beats = 0; beats < 40; ++beats) {
        const auto number = static_cast<std::size_t>(beats);
        // Over the 40 beats this moves games 2 to 41, while those from 70 down to 31 strike, so 31
        // to 41 do both.
        stand(*games_[2 + number], {here.x + static_cast<float>(beats % 7) * 5, 0, here.z});
        act(*games_[70 - number], "light");
        act(ann, "guard");
        act(bob, beats % 2 ? "guard_end" : "guard");
        beat();
    }
    EXPECT_EQ(rows_of_bob(), 3u);
    EXPECT_EQ(ann.tables.players.count(ann.visitor->actor), 1u);
    // At least 72 characters stand close by: ann, bob and the 70. She must know more than 40 of
    // them but fewer than 60, with herself and bob, the nearest, among them.
    EXPECT_LT(ann.tables.players.size(), 60u);
    EXPECT_GT(ann.tables.players.size(), 40u);
}

TEST_F(FightTest, ThoseFarAwayAreToldOfWithEverySecondBeat) {
    const Point here{first_slime.x, 0, 9};
    Game &ann = join(here), &bob = join({here.x + 5, 0, here.z}), &cleo = join({here.x, 0, here.z - 20});
    world_.receive(*ann.visitor, Subscribe{1, 1, {"SELECT * FROM world_players"}});
    // Both move along z, so comparing z alone shows whether ann's row is behind where the
    // character really stands.
    const auto is_late = [&](const Game& game) {
        return ann.tables.players.at(game.visitor->actor).place.z != place(game).z;
    };
    int late = 0, near = 0;
    bool was_late = false;
    for (int i = 0; i < 240; ++i) {
        // Runs between 12 and 20 metres, once around in about 126 beats. Bob shifts by a tenth of
        // it and stays between 5 and 6 metres from ann.
        const float away = 16 + 4 * std::cos(static_cast<float>(i) / 20);  // metres: to and fro
        stand(bob, {here.x + 5, 0, here.z + away / 10});
        stand(cleo, {here.x, 0, here.z - away});
        beat();
        EXPECT_FALSE(is_late(bob)) << i;
        // Being late twice running would mean a row more than one beat old.
        EXPECT_FALSE(was_late && is_late(cleo)) << i;
        was_late = is_late(cleo);
        late += was_late;
        near += away < 15;
        EXPECT_FALSE(was_late && away < 14) << i;
    }
    // About half of the beats at 15 metres or more must be late. Here 105 of the 240 are nearer,
    // so (240 - 105) / 2 gives 67, and 62 to 72 will do.
    EXPECT_NEAR(late, (240 - near) / 2, 5);
}

}  // namespace
}  // namespace local_world
