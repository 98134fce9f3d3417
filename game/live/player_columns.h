#pragma once
#include "game/net/tables.h"

namespace game {

// Where the table of players keeps what the live session reads.
struct PlayerColumns {
    explicit PlayerColumns(const Table& players)
        : actor(players.column("actorId")),
          name(players.column("name")),
          x(players.column("x")),
          y(players.column("y")),
          z(players.column("z")),
          rotation(players.column("rotation")),
          speed(players.column("speed")),
          clip(players.column("clip")),
          clip_time(players.column("clipTime")),
          clip_paused(players.column("clipPaused")),
          revision(players.column("motionRevision")),
          updated_at(players.column("updatedAt")) {}

    engine::Vec3 position(const Row& row) const { return {row.number(x), row.number(y), row.number(z)}; }

    Column actor, name, x, y, z, rotation, speed, clip, clip_time, clip_paused, revision, updated_at;
};

}  // namespace game
