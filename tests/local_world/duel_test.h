/*
 * Plays a whole duel against one slime, beat by beat, for tests that measure how a fight goes.
 * DuelTest builds on FightTest, whose clock, world and helpers it uses; a Person supplies the
 * chance of noticing a warning and the time to react. The result is a Duel, taken from the
 * differences between start and end.
 */
#pragma once
// Somebody who fights slimes as people do.
#include "tests/local_world/fight_test.h"
#include "tests/support/king_watcher.h"

namespace local_world {

struct Duel {
    int blows = 0;
    double seconds = 0, health_lost = 0;
};

class DuelTest : public FightTest {
protected:
    // Walks up to a slime and fights until it falls, as people do: strikes whenever it can, and leaves the shown ground
    // if it sees it in time.
    Duel fight(Game& game, const test::Person& person, engine::Random& random, std::string_view profile = "green") {
        // Turns 3.2 metres a second into the distance of one beat; with a beat of 100 msec it
        // would be 0.32.
        constexpr float pace = 3.2f * beat_msec / 1000;
        Duel duel;
        const double before = health(game);
        const int blows = state(game)["sequence"];
        const std::int64_t start = clock_.unix_msec();
        const std::string mob = nearest_mob(place(game), profile).id;
        std::int64_t leaves_at = 0;
        bool warned = false;
        // Ends when the slime is gone from the table or has no health left, or when the player has
        // none.
        while (world_.tables.mobs.find(mob) && world_.tables.mobs.find(mob)->health > 0 && health(game) > 0) {
            const MobRow slime = *world_.tables.mobs.find(mob);
            const Point here = place(game);
            const std::optional<Patch> shown = warning_of(mob);
            // The chance is drawn once for each warning, at the beat it first appears. Whoever
            // misses it gets a time that never comes and goes on fighting.
            if (shown && !warned)
                leaves_at = random.unit() < person.sees ? clock_.unix_msec() + person.reacts_msec : INT64_MAX;
            warned = shown.has_value();
            const float away = distance_between(here, slime.place), yaw = yaw_between(here, slime.place);
            if (shown && clock_.unix_msec() >= leaves_at) {
                // Outside the shown ground the player neither strikes nor walks back in until the
                // warning is over.
                if (shown->covers(here)) stand(game, ahead(here, yaw, -pace));
            } else if (away > 2.2f) {
                stand(game, ahead(here, yaw, pace));
            } else {
                (void)act(game, "light", yaw);
            }
            beat();
            // Gives up after a minute on the world's clock, so a duel that nobody wins still
            // returns.
            if (clock_.unix_msec() - start > 60'000) break;
        }
        // Counted from the state's sequence, since the answers to single attempts are thrown away
        // above.
        duel.blows = int(state(game)["sequence"]) - blows;
        duel.seconds = double(clock_.unix_msec() - start) / 1000;
        duel.health_lost = before - health(game);
        return duel;
    }
};

}  // namespace local_world
