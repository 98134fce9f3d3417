#include "game/masters/master_tools.h"

namespace game {

MasterTools::MasterTools(WorldConnection& connection, Landscape& landscape)
    : gate_(connection), landscape_(landscape) {}

void MasterTools::fill(MenuEntries& entries) {
    const auto add = [&](int id, std::function<void()> open) {
        entries.add(id, [this, open = std::move(open)] {
            if (gate_.open()) open();
        });
    };
    add(11, [this] { landscape_.lighting().set_night(!landscape_.lighting().night()); });
}

void MasterTools::lay_out(const HudSpace&) {}

void MasterTools::update(const Moment&) {}

void MasterTools::draw(engine::Painter, const Moment&) {}

}  // namespace game
