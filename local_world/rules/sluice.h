#pragma once
// The party sluice: each expedition has a place of its own. Three packs of slimes keep three gates shut, behind the
// last one waits the Foreman. An open gate heals everyone, and whoever falls gets up at the last one.
#include "local_world/rules/parties.h"
#include "local_world/rules/portals.h"
#include "local_world/rules/quests.h"
#include "local_world/rules/realm.h"
#include "local_world/rules/slimes.h"

namespace local_world {

class Sluice {
public:
    using Wave = std::vector<std::string>;  // kinds of slimes
    struct Data {
        std::vector<std::vector<Wave>> packs;  // as many as there are gates
        std::string boss;
        float notices_at = 0;
        std::vector<std::pair<std::string, int>> items;  // for everyone who clears it, and one of the stones
        std::vector<std::string> stones;
        int experience = 0;

        static engine::Result<Data> load(const engine::Package& package);
    };

    Sluice(const Realm& realm, const Presence& presence, Portals& portals, Slimes& slimes, Loot& loot, Quests& quests,
           const Data& data, engine::Random random);

    struct Expedition {
        std::string id, name, area;
        Point spawn;
        std::string status;
        std::size_t members = 0;
    };
    std::vector<Expedition> expeditions() const;
    bool is_foreman(const Mob& mob) const { return kind_of(mob) == data_.boss; }

private:
    struct Member {
        std::string name;
        bool inside = false;  // when the world last saw them
        std::int64_t seen_at = 0;
        bool is_owed = false;  // what the end of the expedition brings
    };
    struct Run {
        std::int64_t id = 0;
        int slot = 0, size = 1;
        std::size_t stage = 0, wave = 0;
        std::map<std::int64_t, Member> members;  // by account
        std::unique_ptr<Ground> ground;
        std::vector<const Mob*> mobs;
        bool completed = false, over = false;
        std::int64_t empty_since = 0, fallen_since = 0;  // the latter: all mobs have; 0: not now
        std::int64_t fought_at = 0;                      // by one of its people
        std::string stone;                               // for who clears it
        std::string told;                                // what its members know
    };

    Result<void> enter(Visitor& visitor);
    Result<void> leave(Visitor& visitor);
    bool has_room(const Run& run, const std::vector<Fighter*>& group) const;
    Run* begin();  // null: all places are taken
    void bring(Run& run, Fighter& fighter, std::string name);
    void beat(Run& run);
    void end(Run& run);    // whoever is still in it finds themselves outside
    void go_on(Run& run);  // to the next wave, pack, or the Foreman
    int strength_of(const Run& run) const;
    void send(Run& run, const std::string& kind, std::size_t number, std::size_t of);
    void complete(Run& run);
    void reward(Run& run, Fighter& fighter);  // who has seen its end
    void tell(Run& run);
    void arrive(Visitor& visitor);

    Run* run_of(std::int64_t account);
    bool at_boss(const Run& run) const { return run.stage == data_.packs.size(); }
    float gate(std::size_t pack) const { return static_cast<float>(plan_.packs[pack].gate_z); }
    Point checkpoint(const Run& run) const;
    Point outside() const;
    int slot_of(const Fighter& fighter) const { return plan_.slot_at(fighters_.place_of(fighter).x); }  // -1: outside
    bool is_here(const Run& run, const Fighter& fighter) const { return slot_of(fighter) == run.slot; }

    World& world_;
    game::Places& places_;
    Fighters& fighters_;
    Slimes& slimes_;
    const Parties& parties_;
    const Presence& presence_;
    Loot& loot_;
    Quests& quests_;
    const Data& data_;
    const game::SluicePlan& plan_;
    engine::Random random_;
    std::vector<std::unique_ptr<Run>> runs_;
    std::int64_t next_run_;
    engine::Connections connections_;
};

}  // namespace local_world
