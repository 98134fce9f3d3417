#pragma once
// The rows that the world's rules keep, column by column as data/protocol.json lists them, and all its tables.
#include <memory>

#include "local_world/table.h"

namespace local_world {

struct PlayerRow {
    std::string actor, name, robot;
    Point place;
    float rotation = 0, speed = 0;
    std::string clip = "idle";
    float clip_time = 0;
    bool clip_paused = false;
    std::uint32_t motion_revision = 1;  // rises whenever the world itself moves the player
    std::int64_t updated_at = 0;        // ms, as all times of the world

    const std::string& key() const { return actor; }
    void write(WireWriter& out) const;
};

struct CorrectionRow {
    std::string actor;
    Point place;
    std::string reason;
    std::int64_t updated_at = 0;

    const std::string& key() const { return actor; }
    const std::string& owner() const { return actor; }
    void write(WireWriter& out) const;
};

struct ChatRow {
    std::uint64_t id = 0;
    std::string name, text;

    std::uint64_t key() const { return id; }
    void write(WireWriter& out) const;
};

// Each member of a party has a copy of each line, so that nobody reads what was said before they came.
struct PartyChatRow : ChatRow {
    std::string reader;

    using Key = std::pair<std::string, std::uint64_t>;
    Key key() const { return {reader, id}; }
    const std::string& owner() const { return reader; }
};

struct StateRow {  // a JSON document about an actor
    std::string actor, state;

    const std::string& key() const { return actor; }
    void write(WireWriter& out) const;
};
struct OwnStateRow : StateRow {
    const std::string& owner() const { return actor; }
};

// How someone fares in a fight. What they have left in them is told to nobody else.
struct CombatActorRow {
    std::string actor, state, own_state;

    const std::string& key() const { return actor; }
    const std::string& owner() const { return actor; }
    void write(WireWriter& out) const;
    void write_for_owner(WireWriter& out) const;
};

struct ArmorRow {
    std::string actor;
    std::uint32_t mask = 0;

    const std::string& key() const { return actor; }
    void write(WireWriter& out) const;
};

struct FlagRow {  // world_equipment (a lightsaber in hand), world_guns (a blaster in hand)
    std::string actor;
    bool flag = false;

    const std::string& key() const { return actor; }
    void write(WireWriter& out) const;
};

struct MountRow {
    std::string actor;
    bool mounted = false;
    std::string kind;

    const std::string& key() const { return actor; }
    void write(WireWriter& out) const;
};

struct KindsRow {  // pieces worn that have no bit in the armour mask
    std::string actor;
    std::vector<std::string> kinds;

    const std::string& key() const { return actor; }
    void write(WireWriter& out) const;
};

struct MobRow {
    std::string id;  // fields split by ":", the second names the pictures
    Point place;
    float rotation = 0;  // 0 looks along +z
    int health = 0, max_health = 0;
    std::uint32_t life = 1;  // rises at each rebirth
    std::int64_t hit_at = 0, hop_at = 0, attack_at = 0, updated_at = 0;
    int mana = 0, max_mana = 0;  // slimes do without

    const std::string& key() const { return id; }
    void write(WireWriter& out) const;
};

struct CombatEventRow {
    std::string id, kind, actor, target, skill;
    double damage = 0;
    std::int64_t at = 0;
    Point place;  // of the impact
    bool poise_break = false;
    std::string reason, variant, ability, move;

    const std::string& key() const { return id; }
    void write(WireWriter& out) const;
};

struct LootRow {  // something that lies on the ground
    std::string id, kind, rarity, name;
    Point place;
    std::int64_t created_at = 0, available_at = 0, protected_until = 0, expires_at = 0;
    std::string reserved_for;  // an actor; empty: anyone's
    std::int64_t account = 0;  // the same one's, who may come anew

    const std::string& key() const { return id; }
    const std::string& owner() const { return reserved_for; }
    void write(WireWriter& out) const { write(out, false); }
    void write_for_owner(WireWriter& out) const { write(out, true); }

private:
    void write(WireWriter& out, bool reserved_for_me) const;
};

class WorldTables {
public:
    WorldTables();

    Crowd crowd;  // those near a game's character; what isn't about one of them, all games hear
    Table<PlayerRow> players{"world_players", &crowd};
    Table<CorrectionRow> corrections{"world_correction", &crowd};
    Table<CombatActorRow> combat_actors{"world_combat_actors_v1", &crowd};
    Table<StateRow> warnings{"world_combat_enemies_v1", &crowd};  // by enemy
    Table<CombatEventRow> combat_events{"world_combat_events_v1"};
    Table<MobRow> mobs{"world_mobs", &crowd};
    Table<LootRow> ground_loot{"world_ground_loot_v1"};
    Table<ArmorRow> armor{"world_armor_v1", &crowd};
    Table<FlagRow> lightsabers{"world_equipment", &crowd};
    Table<FlagRow> guns{"world_guns", &crowd};
    Table<KindsRow> formal_wear{"world_formal_davoz_equipment_v1", &crowd};
    Table<MountRow> mounts{"world_mounts_v1", &crowd};
    Table<OwnStateRow> social{"world_social_v1", &crowd};
    Table<OwnStateRow> king{"world_king_slime_v1", &crowd};
    Table<OwnStateRow> sluice{"world_sluice_v1", &crowd};
    Table<OwnStateRow> parties{"world_party_v1", &crowd};
    Table<ChatRow> general_chat{"general_chat_v1"};
    Table<PartyChatRow> party_chat{"party_chat_v1", &crowd};

    const std::vector<AnyTable*>& all() const { return all_; }
    AnyTable* find(std::string_view name) const;  // null for a name that this world doesn't serve

private:
    std::vector<AnyTable*> all_;
    std::vector<std::unique_ptr<AnyTable>> empty_;  // served, but no rule writes them yet
};

}  // namespace local_world
