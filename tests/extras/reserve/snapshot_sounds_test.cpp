/*
 * Checks which sounds follow from the difference between two snapshots. Each case takes a fresh
 * SnapshotSounds, lets it hear a common first snapshot, then a copy with one change, and compares
 * the names and distances it returns. The first hearing must come before the second, as it sets
 * what counts as already known.
 */
#include "extras/reserve/snapshot_sounds.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace reserve {
namespace {

using Snapshot = SnapshotSounds::Snapshot;

TEST(SnapshotSounds, TellWhatHasChanged) {
    Snapshot first;
    // The distances below are measured from "me": "bo" at (3, 4) is 5 away, the slime at (0, 2) is
    // 2 away.
    first.players = {{"me", {}}, {"bo", {.place = {3, 4}, .clip = "slash_low", .clip_seconds = 0.4}}};
    first.mobs = {{"slime", {.place = {0, 2}, .health = 10, .life = 1}}};
    first.blows = {{.id = "old", .damage = 5}};
    struct Case {
        const char* what;
        std::function<void(Snapshot&)> change;
        std::vector<SnapshotSounds::Heard> heard;
    };
    // A clip counts as started anew when its time runs backwards, from 0.4 to 0.1, but not when it
    // goes on to 0.5.
    const std::vector<Case> cases = {
        {"nothing", [](Snapshot&) {}, {}},
        {"the same blow again", [](Snapshot& s) { s.players["bo"].clip_seconds = 0.1; }, {{"slash-low", 5}}},
        {"a clip that goes on", [](Snapshot& s) { s.players["bo"].clip_seconds = 0.5; }, {}},
        {"a jump", [](Snapshot& s) { s.players["bo"].clip = "jump_start"; }, {{"jump", 5}}},
        {"the own jump", [](Snapshot& s) { s.players["me"].clip = "jump_start"; }, {}},
        {"a drawn blade", [](Snapshot& s) { s.players["bo"].armed = true; }, {{"equip", 5}}},
        {"a last blow",
         [](Snapshot& s) {
             // The whole mob is replaced, so its health of 10 falls back to the default, while the
             // same life marks it as the same slime.
             s.mobs["slime"] = {.place = {0, 2}, .hit_at = 9, .life = 1};
         },
         {{"slime-death", 2}}},
        {"a wound", [](Snapshot& s) { s.mobs["slime"].hit_at = 9; }, {{"slime-hit", 2}}},
        {"a cut, where its target stands",
         [](Snapshot& s) { s.blows.push_back({.id = "new", .actor = "bo", .target = "me", .damage = 5}); },
         {{"blade-hit", 0}}},
        {"a miss", [](Snapshot& s) { s.blows.push_back({.id = "new", .actor = "bo"}); }, {}},
        {"nobody who listens", [](Snapshot& s) { s.players.erase("me"), s.mobs["slime"].hit_at = 9; }, {}},
    };
    for (const Case& c : cases) {
        SnapshotSounds sounds;
        EXPECT_THAT(sounds.hear(first, "me"), testing::IsEmpty()) << "it was so before";
        Snapshot next = first;
        c.change(next);
        EXPECT_EQ(sounds.hear(next, "me"), c.heard) << c.what;
    }
}

}  // namespace
}  // namespace reserve
