#pragma once
// What characters own.
#include "game/fighting/potions.h"
#include "local_world/rules/fighters.h"
#include "local_world/rules/tiers.h"

namespace local_world {

class Bag {
public:
    struct Data {
        Tiers tiers;
        game::Potions potions;
        std::map<std::string, std::string> names;  // by kind
        std::size_t places = 0;

        static engine::Result<Data> load(const engine::Package& package);
    };

    Bag(World& world, Store& store, const Wearables& catalog, Fighters& fighters, const Data& data);

    static constexpr char full[] = "Bag full. Drop something first";
    Result<std::vector<Item>> items(std::int64_t account) const { return store_.items(account); }
    // What can be worn takes a place each, everything else one for all of its kind.
    Result<void> add(std::int64_t account, const std::string& kind, const std::string& rarity, std::int64_t count = 1);
    // One of them; who uses it up takes a bound one first.
    Result<void> take(std::int64_t account, const Item& item, bool used_up);
    // A potion; refused where it has nothing to give back.
    Result<void> drink(Fighter& fighter, const Item& item);

    const Tiers& tiers() const { return data_.tiers; }
    std::string name(const std::string& kind) const;

private:
    World& world_;
    Store& store_;
    const Wearables& catalog_;
    Fighters& fighters_;
    const Data& data_;
};

}  // namespace local_world
