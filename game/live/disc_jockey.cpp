/*
 * Looks through the player rows for the robot that dances at the turntables; the first row that
 * passes the tests is the answer, and without one there is none.
 */
#include "game/live/disc_jockey.h"

#include "game/live/player_columns.h"

namespace game {
namespace {

constexpr engine::Vec2 turntables{-650, -431};  // in the world
constexpr double beside = 0.5;                  // metres from them that are too far

}  // namespace

const Row* find_disc_jockey(const Tables& tables) {
    const Table& players = tables["world_players"];
    const PlayerColumns column(players);
    const Column robot = players.column("robot");
    for (const Row& row : players) {
        const std::string_view body = row.text(robot);
        // An empty robot column passes like the two named bodies, so the clip and the place decide
        // then.
        if (row.text(column.actor).starts_with("vossk:") && (body.empty() || body == "kestrel" || body == "mecha") &&
            row.text(column.clip) == "dance_loop" &&
            (engine::Vec2(row.number(column.x), row.number(column.z)) - turntables).length() < beside)
            return &row;
    }
    return nullptr;
}

}  // namespace game
