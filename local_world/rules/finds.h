#pragma once
// What can be found where. Nobody finds what they have already, unless it is better: so bags don't fill with the same
// five things, and no two players find the same in the same order.
#include "engine/base/random.h"
#include "local_world/rules/tiers.h"

namespace local_world {

class Finds {
public:
    struct Trove {
        std::map<std::string, double> tiers;  // how often, of what comes in tiers
        std::vector<std::string> kinds;
    };

    static engine::Result<Finds> load(const engine::Package& package);

    const std::map<std::string, Trove>& troves() const { return troves_; }  // by who leaves them
    // Nothing for whoever has the best of all that is there.
    std::optional<Item> draw(const std::string& trove, const std::vector<Item>& owned, engine::Random& random) const;

private:
    Tiers tiers_;
    std::map<std::string, Trove> troves_;
};

}  // namespace local_world
