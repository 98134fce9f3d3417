#pragma once
// Two potions at hand, the bag and the mount, below the portrait. A tap drinks at once; holding a potion, or the right
// mouse button, chooses another for its place. Which ones lie there is kept on this device.
#include "game/combat/combat_controller.h"
#include "game/controls/key_bindings.h"
#include "game/fighting/potions.h"
#include "game/items/item_parts.h"
#include "game/ui/foreground.h"
#include "game/ui/hud_layer.h"
#include "game/ui/sheet.h"

namespace game {

struct QuickbarPolicy {
    using Kinds = std::array<std::string, 2>;  // empty: a free place
    Kinds usual;
    std::string storage, endpoint;
    double hold_seconds = 0;
    Potions potions;
    static engine::Result<QuickbarPolicy> load(const engine::Package& package);
};

class Quickbar {
public:
    struct Uses {
        std::function<void()> open_bag;
        std::function<void()> put_away;  // what the player was writing, to see the bag or ride
        std::function<bool()> occupied;  // the player has something else to do
        std::function<bool()> indoors;
        std::function<void(engine::Window&)> offered = {};  // a choice, in place of what isn't there
    };
    Quickbar(const Foreground& front, QuickbarPolicy policy, const ItemParts& items, KeyBindings& keys, WorldLink world,
             CombatController& combat, Uses uses);

    void take(const std::shared_ptr<const Inventory>& inventory);
    void lay_out(const HudSpace& space);
    void update();              // lights the potion that whoever is badly hurt needs
    bool can_heal() const;      // there is one
    bool press(Action action);  // the keys of bag and mount

    // The kind "": nothing lies there. What to tell the player; nothing: that can't be done.
    std::optional<std::string> assign(std::size_t place, std::string_view kind);

    engine::Signal<const Potion&> drunk;

private:
    class Cell;
    void load();
    void sync();
    void tap(Action action);  // of bag or mount
    bool resting() const { return busy_ || (uses_.occupied && uses_.occupied()); }
    std::int64_t count(std::string_view kind) const;
    bool heals(std::string_view kind) const;  // and there is one
    const OwnedItem* packed_mount() const;    // in the bag, while none is worn
    void use(std::size_t place);
    void choose(std::size_t place);
    engine::Task<> drink(engine::Json question, std::string item, std::string kind);
    engine::Task<> ride();
    void refuse(const ApiResult& reply);  // the world did
    void take_out(const std::string& item);

    const Foreground front_;
    const QuickbarPolicy policy_;
    const ItemCatalog& catalog_;
    const KeyBindings& keys_;
    const WorldLink world_;
    CombatController& combat_;
    const Uses uses_;

    QuickbarPolicy::Kinds kinds_;
    GearCards cards_;
    bool known_ = false;  // what is in the bag
    bool busy_ = false;   // the world is being asked
    HudLayer layer_;
    std::array<Cell*, 2> potions_{};
    Cell &bag_, &mount_;
    engine::Owned<Sheet> chooser_;
    engine::Connection rebound_;
    engine::Tasks tasks_;
};

}  // namespace game
