#pragma once
// Tells of gear that has come into the bag: who walks over a better blade has it, and would hardly notice. Once for
// each kind, and again when there is a better one. Of gifts it always tells.
#include <set>

#include "game/items/gear_cards.h"
#include "game/ui/toasts.h"

namespace game {

class GearNews {
public:
    GearNews(const ItemCatalog& catalog, const CardPolicy& policy, Toasts& toasts)
        : catalog_(catalog), policy_(policy), toasts_(toasts) {}

    // What is in the first one is no news, except gifts. `shown`: the player sees it otherwise.
    void take(const Inventory& inventory, bool shown = false);

private:
    const ItemCatalog& catalog_;
    const CardPolicy& policy_;
    Toasts& toasts_;
    std::map<std::string, int, std::less<>> tiers_;  // the best that the player has had, by kind
    std::set<std::string, std::less<>> gifts_;       // that were told
    bool primed_ = false;
};

}  // namespace game
