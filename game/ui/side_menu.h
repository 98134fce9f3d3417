#pragma once
// The menu of a scene: one page for players, and in the world one more for game masters. Choosing an entry closes it.
#include "engine/ui/tabs.h"
#include "game/ui/menu_entries.h"
#include "game/ui/sheet.h"

namespace game {

class SideMenu {
public:
    struct Policy {
        struct Item {
            int id = 0;
            std::string label;
        };
        std::vector<Item> player, game_master;
        double width = 0, edge_gap = 0;  // points

        static engine::Result<Policy> load(const engine::Package& package);
    };
    SideMenu(engine::Ui& ui, const Interface& interface, Policy policy, std::function<bool()> is_game_master);

    MenuEntries& entries() { return entries_; }
    void toggle();
    void update();  // closes where the role has changed since it was opened

private:
    void build();
    engine::Control& add_page(const std::vector<Policy::Item>& items, bool for_game_masters);
    void fit();
    void choose(int id, bool for_game_masters);

    engine::Ui& ui_;
    const Interface& interface_;
    const Policy policy_;
    const std::function<bool()> is_game_master_;  // may change at any time
    MenuEntries entries_;
    engine::Owned<Sheet> sheet_;  // as it was last opened
    std::vector<engine::Button*> buttons_;
    bool for_master_ = false;  // as it was opened
};

}  // namespace game
