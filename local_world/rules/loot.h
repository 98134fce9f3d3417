#pragma once
// What fallen enemies leave behind: experience at once, and things on the ground. Each who fought has their own, which
// nobody else can take for a while.
#include "engine/base/random.h"
#include "local_world/rules/bag.h"
#include "local_world/rules/finds.h"
#include "local_world/rules/parties.h"
#include "local_world/rules/realm.h"
#include "local_world/rules/ways.h"

namespace local_world {

class Loot {
public:
    struct Gift {
        std::string kind, rarity;
        std::string trove;  // in place of both: whatever is found there
    };
    struct Data {
        Finds finds;
        std::map<std::int64_t, Gift> gifts;  // by how many a character has beaten

        static engine::Result<Data> load(const engine::Package& package);
    };

    Loot(const Realm& realm, const Data& data, engine::Random random);

    // From the hands of a player; anyone may take it.
    void put_down(const Fighter& fighter, const Item& item);
    // Something to wear that this player doesn't have yet, or not as good.
    std::optional<Item> find(const Fighter& fighter, const std::string& trove);
    // Into the bag, or before the feet where that is full. Within a transaction.
    void give(const Fighter& fighter, const std::string& kind, const std::string& rarity, int count = 1);

    engine::Signal<Fighter&, const Mob&> earned;  // by everyone who has a share in the victory

private:
    Result<void> pick_up(Visitor& visitor, const std::string& id);
    void share(const Mob& mob);
    void roll(Fighter& fighter, const Mob& mob);
    void give_back(const Visitor& visitor);
    void drop(const Fighter& fighter, const Point& place, const std::string& kind, const std::string& rarity);
    Point spot_beside(const Point& here);
    LootRow lying(std::string_view origin, const std::string& kind, const std::string& rarity, const Point& place,
                  std::int64_t lands_after);

    World& world_;
    Fighters& fighters_;
    const Parties& parties_;
    Bag& bag_;
    const Ways ways_;
    const Data& data_;
    engine::Random random_;
    std::uint64_t next_id_;
    engine::Connections connections_;
};

}  // namespace local_world
