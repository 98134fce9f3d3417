#pragma once
// Tells of gear that has come into the bag: who walks over a better blade has it, and would hardly notice. Once for
// each kind, and again when there is a better one. Of gifts it always tells.
#include <set>

#include "game/items/gear_cards.h"
#include "game/ui/toasts.h"

namespace game {

class GearNews {
public:
    GearNews(const ItemCatalog& catalog, const CardPolicy& policy, Toasts& toasts, engine::UserFiles& files);

    // What is in the first one is no news, except gifts. `shown`: the player sees it otherwise.
    void take(const Inventory& inventory, bool shown = false);

private:
    void keep(const std::vector<Inventory::Gift>& told);

    const ItemCatalog& catalog_;
    const CardPolicy& policy_;
    Toasts& toasts_;
    engine::UserFiles& files_;
    std::map<std::string, int, std::less<>> tiers_;  // the best that the player has had, by kind
    std::set<std::string, std::less<>> gifts_;       // that were told, also before one was elsewhere
    bool primed_ = false;
};

}  // namespace game
