#pragma once
// What the player reads at the entrance of the sluice: what waits below, who comes along, and the way in.
#include "game/items/item_parts.h"
#include "game/social/party_rows.h"

namespace game {

class ExpeditionDialog {
public:
    ExpeditionDialog(engine::Ui& ui, const Interface& interface, WorldLink world, const Company& company,
                     const ItemParts& items)
        : ui_(ui), interface_(interface), world_(world), company_(company), items_(items) {}

    // `under_way`: the player's expedition is waiting for them.
    void open(bool under_way, std::function<void()> enter);
    void update(const Moment& now, bool under_way);

private:
    void show_loot(engine::Control& part);
    void refresh(bool under_way);
    std::string left_out(engine::Vec3 position) const;  // who of the party wouldn't come along, and why

    engine::Ui& ui_;
    const Interface& interface_;
    const WorldLink world_;
    const Company& company_;
    const ItemParts& items_;

    engine::Owned<Sheet> sheet_;
    std::optional<PartyRows> rows_;
    engine::Label *party_ = nullptr, *left_out_ = nullptr;
    engine::Button* enter_ = nullptr;
    std::pair<std::uint64_t, bool> shown_;  // the company's revision, and whether one is under way
};

}  // namespace game
