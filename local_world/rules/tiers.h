#pragma once
// How good things are: what can be worn comes in tiers, and a better one helps more in a fight.
#include "local_world/outfits.h"

namespace local_world {

class Tiers {
public:
    struct Worth {  // per cent
        int attack_power = 0, defence = 0;
    };

    static engine::Result<Tiers> load(const engine::Package& package);

    std::size_t count() const { return tiers_.size(); }
    std::size_t rank(std::string_view rarity) const;  // from 0, the plainest
    const std::string& at(std::size_t rank) const { return tiers_[rank].name; }
    // What one of this kind is that doesn't say; mostly empty, for the plainest.
    std::string usual(const std::string& kind) const;
    std::string of(const Item& item) const { return item.rarity.empty() ? usual(item.kind) : item.rarity; }

    bool matter(const std::string& kind) const { return slot(kind) != nullptr; }  // for things of this kind
    Worth worth(const Item& item) const;
    std::string remark(const Item& item) const;  // what a better one has to tell

private:
    struct Tier {
        std::string name;
        Worth worth;
    };
    const std::string* slot(const std::string& kind) const;  // null: only the looks count

    Wearables catalog_;
    std::vector<Tier> tiers_;
    std::map<std::string, std::string> usual_;                           // by kind
    std::map<std::string, std::map<std::string, std::string>> remarks_;  // by slot or kind, then by tier
};

}  // namespace local_world
