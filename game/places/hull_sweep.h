#pragma once
// Moves a body through boxes that may move themselves: in short steps, sliding along walls by the nearest way out,
// and out of a box it stands in by rings of growing radius.
#include <functional>
#include <span>
#include <vector>

#include "engine/files/files.h"
#include "game/places/hull.h"

namespace game {

// One circle of the body, offset from the moving point.
struct Probe {
    double x = 0, z = 0, radius = 0.4;
};

struct SweepRules {
    double skin = 0;         // metres by which touching is no collision
    double body_height = 0;  // above the moving point
    double sweep_step = 0;   // longest single step, metres
    int max_steps = 0;       // a longer way is refused
    double recovery_radius = 0, recovery_step = 0;
    int recovery_samples = 0;  // points a ring

    static engine::Result<SweepRules> load(const engine::Package& package);
};

class HullSweep {
public:
    using Hulls = std::vector<const Hull*>;
    using Probes = std::span<const Probe>;
    using Allowed = std::function<bool(engine::Vec3)>;  // the area's own limits

    // room: only a near hull makes it look at the way at all. path: every step is tested against the area, blocked
    // ones slide along an axis, and only who is in a box to begin with jumps out of it.
    enum class Mode { room, path };

    explicit HullSweep(const SweepRules& rules = {}) : rules_(rules) {}

    // The farthest point on the way that can be reached; `from` when there is none.
    engine::Vec3 sweep(engine::Vec3 from, engine::Vec3 to, const Hulls& hulls, Probes probes, const Allowed& allowed,
                       Mode mode = Mode::room) const;

    bool penetrates(const Hull& hull, engine::Vec3 point, double radius) const;
    bool overlaps(engine::Vec3 point, const Hulls& hulls, Probes probes) const;

private:
    // The point itself if it is free, else the nearest free one within reach; nothing if all ways out are blocked.
    std::optional<engine::Vec3> clear_point(engine::Vec3 point, const Hulls& hulls, Probes probes,
                                            const Allowed& allowed, bool recover, double reach) const;
    bool is_beside(const Hull& hull, engine::Vec3 point) const;  // neither above nor below it
    void add_exits(const Hull& hull, engine::Vec3 point, const Probe& probe, double reach) const;
    const Hulls& at(double part) const;  // the near hulls after that part of the step

    SweepRules rules_;
    // Kept for their memory: a sweep runs several times a frame.
    mutable Hulls near_, moved_near_;
    mutable std::vector<Hull> moved_;
    mutable std::vector<engine::Vec3> exits_;  // nearest first
};

}  // namespace game
