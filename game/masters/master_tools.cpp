#include "game/masters/master_tools.h"

namespace game {

MasterTools::MasterTools(engine::Services& services, const Interface& interface, WorldConnection& connection,
                         Landscape& landscape)
    : gate_(connection), landscape_(landscape), playlists_(services, interface, connection, gate_) {}

void MasterTools::fill(MenuEntries& entries) {
    const auto add = [&](int id, std::function<void()> open) {
        entries.add(id, [this, open = std::move(open)] {
            if (gate_.open()) open();
        });
    };
    add(26, [this] { playlists_.open(); });
    add(11, [this] { landscape_.lighting().set_night(!landscape_.lighting().night()); });
}

void MasterTools::lay_out(const HudSpace&) {}

void MasterTools::update(const Moment& now) { playlists_.update(now.dt); }

void MasterTools::draw(engine::Painter, const Moment&) {}

}  // namespace game
