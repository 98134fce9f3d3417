#include "game/masters/master_tools.h"

namespace game {

engine::Result<MasterTools::Parts> MasterTools::Parts::load(const engine::Package& package) {
    engine::Documents documents(package);
    return documents.done(
        Parts{.maps = documents.load<MapReader::Policy>(), .animations = documents.load<AnimationBrowser::Policy>()});
}

MasterTools::MasterTools(engine::Services& services, const Interface& interface, WorldConnection& connection,
                         LandscapeStudio::World world, const Thumbnails& thumbnails, const LoadoutResolver& resolver,
                         EquipmentLab::Wear wear, Parts parts)
    : gate_(connection),
      landscape_(world.landscape),
      own_(world.live.own()),
      playlists_(services, interface, connection, gate_),
      maps_(services.ui, interface, connection, gate_, std::move(parts.maps)),
      animations_(services.ui, interface, gate_, own_.avatar(), std::move(parts.animations)),
      items_(services, interface, connection, gate_, thumbnails),
      lab_(services.ui, interface, resolver, &connection, std::move(wear), true),
      studio_(services, interface, gate_, std::move(world)),
      closed_(gate_.closed.connect([this] { lab_.close(); })) {}

void MasterTools::fill(MenuEntries& entries) {
    const auto add = [&](int id, std::function<void()> open) {
        entries.add(id, [this, open = std::move(open)] {
            if (gate_.open()) open();
        });
    };
    add(991, [this] { items_.open(); });
    add(3, [this] { lab_.open(own_.avatar().loadout()); });
    add(10, [this] { animations_.open(facing_); });
    add(11, [this] { landscape_.lighting().set_night(!landscape_.lighting().night()); });
    add(14, [this] { maps_.open(); });
    add(26, [this] { playlists_.open(); });
}

void MasterTools::lay_out(const HudSpace& space) { studio_.lay_out(space); }

void MasterTools::update(const Moment& now) {
    playlists_.update(now.dt);
    maps_.update(now.dt);
    animations_.update(now.dt);
    studio_.update(now);
    facing_ = now.view().facing(own_.direction());
}

void MasterTools::pose(Avatar& own) const {
    if (const std::optional<Pose> pose = animations_.player().pose()) own.present(*pose);
}

void MasterTools::draw(engine::Painter painter, const Moment& now) { studio_.draw(painter, now); }

}  // namespace game
