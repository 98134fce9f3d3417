/*
 * Gives game masters their menu entries and passes the scene's phases on to the tools behind them.
 * The landscape studio exists from the start; the other tools are built together when a menu entry
 * first needs one, so the phases look at tools_ before they touch them.
 */
#include "game/masters/master_tools.h"

namespace game {

engine::Result<MasterTools::Parts> MasterTools::Parts::load(const engine::Package& package) {
    engine::Documents documents(package);
    return documents.done(
        Parts{.maps = documents.load<MapReader::Policy>(), .animations = documents.load<AnimationBrowser::Policy>()});
}

// Members start in the header's order: gate_ before studio_, which takes it, and both references
// out of world before world is moved away. make_tools_ keeps references to services, interface,
// connection and thumbnails, which must outlive its use, and this, so the object must stay where
// it is.
MasterTools::MasterTools(const Foreground& front, WorldConnection& connection, LandscapeStudio::World world,
                         const Thumbnails& thumbnails, EquipmentLab::Wear wear, Parts parts)
    : gate_(connection),
      landscape_(world.landscape),
      own_(world.live.own()),
      studio_(front.services, front.interface, gate_, std::move(world)),
      make_tools_([this, &services = front.services, &interface = front.interface, &connection, &thumbnails,
                   wear = std::move(wear), parts = std::move(parts)] {
          return std::unique_ptr<Tools>(
              new Tools{.playlists{services, interface, connection, gate_},
                        .maps{services.ui, interface, connection, gate_, parts.maps},
                        .animations{services.ui, interface, gate_, own_.avatar(), parts.animations},
                        .items{services, interface, connection, gate_, thumbnails},
                        .lab{services.ui, interface, own_.avatar().resolver(), &connection, wear, true},
                        .closed = gate_.closed.connect([this] { tools_->lab.close(); })});
      }) {}

MasterTools::Tools& MasterTools::tools() {
    if (!tools_) tools_ = make_tools_();
    return *tools_;
}

void MasterTools::fill(MenuEntries& entries) {
    const auto add = [&](int id, std::function<void()> open) {
        // The gate is asked when an entry is used, not when the menu is filled: an entry left over
        // from before the role was lost does nothing.
        entries.add(id, [this, open = std::move(open)] {
            if (gate_.open()) open();
        });
    };
    add(991, [this] { tools().items.open(); });
    add(3, [this] { tools().lab.open(own_.avatar().loadout()); });
    add(10, [this] { tools().animations.open(facing_); });
    add(11, [this] { landscape_.lighting().set_night(!landscape_.lighting().night()); });
    add(14, [this] { tools().maps.open(); });
    add(26, [this] { tools().playlists.open(); });
}

void MasterTools::lay_out(const HudSpace& space) { studio_.lay_out(space); }

void MasterTools::update(const Moment& now) {
    if (tools_) {
        tools_->playlists.update(now.dt);
        tools_->maps.update(now.dt);
        tools_->animations.update(now.dt);
    }
    studio_.update(now);
    facing_ = now.view().facing(own_.direction());
}

const Sheet* MasterTools::panel() const {
    // The studio goes first if both are open. dresses() is true only once tools_ is made, so the
    // lab can be reached through it here.
    if (editing()) return &studio_.panel();
    return dresses() ? &tools_->lab.panel() : nullptr;
}

void MasterTools::pose(Avatar& own) const {
    // Looks at tools_ rather than calling tools(), so that posing the character never builds the
    // tools.
    if (!tools_) return;
    if (const std::optional<Pose> pose = tools_->animations.player().pose()) own.present(*pose);
}

void MasterTools::draw(engine::Painter painter, const Moment& now) { studio_.draw(painter, now); }

}  // namespace game
