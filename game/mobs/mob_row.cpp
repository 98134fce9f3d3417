#include "game/mobs/mob_row.h"

#include "game/fighting/mob_kinds.h"

namespace game {

MobRow::MobRow(const Row& row)
    : id(row["mobId"].text()),
      profile(kind_of_mob(id)),
      place(row["x"].number(), row["y"].number(), row["z"].number()),
      rotation(row["rotation"].number()),
      health(row["health"].number()),
      max_health(row["maxHealth"].number()),
      mana(row["mana"].number()),
      max_mana(row["maxMana"].number()),
      life(row["life"].integer()),
      hit_at(row["hitAt"].integer()),
      hop_at(row["hopAt"].integer()),
      attack_at(row["attackAt"].integer()),
      updated_at(row["updatedAt"].integer()) {}

MobWarning::MobWarning(const Row& row) : id(row["id"].text()) {
    const engine::JsonValue action = row.document("state")["action"];
    started_at = number_or(action, "startedAt", 0);
    active_at = number_or(action, "activeAt", 0);
    angle = number_or(action, "coneDegrees", 0);
}

}  // namespace game
