#pragma once
// What characters own, and what it is worth in a fight.
#include "engine/base/random.h"
#include "game/fighting/potions.h"
#include "local_world/outfits.h"
#include "local_world/rules/fighters.h"

namespace local_world {

// One of the names, each as often as its share of all says.
std::string pick(const std::map<std::string, double>& shares, engine::Random& random);

class Bag {
public:
    struct Worth {  // of one tier
        int attack_power = 0, defence = 0;
    };
    struct Data {
        std::map<std::string, Worth> tiers;
        game::Potions potions;
        std::map<std::string, std::string> names;                           // by kind
        std::map<std::string, std::map<std::string, std::string>> remarks;  // by slot or kind, then by tier
        std::size_t places = 0;

        static engine::Result<Data> load(const engine::Package& package);
    };

    Bag(World& world, Store& store, const ItemCatalog& catalog, Fighters& fighters, const Data& data);

    static constexpr char full[] = "Bag full. Drop something first";
    // What can be worn takes a place each, everything else one for all of its kind.
    Result<void> add(std::int64_t account, const std::string& kind, const std::string& rarity, std::int64_t count = 1);
    Result<void> take(std::int64_t account, const Item& item);  // one of them
    // A potion; refused where it has nothing to give back.
    Result<void> drink(Fighter& fighter, const Item& item);

    Worth worth(const Item& item) const;
    std::string remark(const Item& item) const;  // what a better one has to tell
    std::string name(const std::string& kind) const;

private:
    World& world_;
    Store& store_;
    const ItemCatalog& catalog_;
    Fighters& fighters_;
    const Data& data_;
};

}  // namespace local_world
