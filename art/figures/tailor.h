#pragma once
// Hangs solids on a skeleton: what clothes, hair and armour have in common. Clothes are a pixel thicker than the body
// under them, armour a pixel thicker than clothes.
#include <initializer_list>

#include "art/core/solids.h"
#include "art/figures/skeleton.h"

namespace art {

class Tailor {
public:
    Tailor(const Skeleton& skeleton, const View& view) : b(skeleton), view_(view) {}

    const Skeleton& b;
    Sculpt work;

    Sculpt& part(double shade = 0) { return work.part(shade); }
    // Limbs behind the trunk lie in its shade: this makes a walk readable.
    Sculpt& part_at(Vec3 limb);

    // Wide chest, narrow waist, hips.
    Sculpt& shirt(Material m, double wide = 1);
    // A tube over a limb of two bones: to 1 ends at the elbow or knee, 2 at the wrist or ankle.
    void sleeves(Material m, double to, double r1, double r2);
    void trousers(Material m, double to, double r1, double r2);
    void boots(Material m, double high, Material cuff, double wide = 4.2);
    // Hangs from the waist and follows the thighs, so that no knee pushes through.
    Sculpt& skirt(Material m, double length, double wide);

    // Compass and height on the skull, far radii from its middle.
    Vec3 on_head(double compass, double height, double far = 1) const;
    // Hair that lies on the skull and is open in front. Notches (compass, height, width) cut the fringe into strands.
    void hair_cap(Material m, double thick, double line, double ear, std::initializer_list<Vec3> notches);
    void side_locks(Material m, double compass, double height, double r1, double r2);

    // The crescent of light behind a blade, widest at the blade. It sells the blow.
    void trail(Ramp ramp, double from, double to);

private:
    void tube(Sculpt& out, Vec3 a, Vec3 middle, Vec3 end, double to, double r1, double r2, Material m);

    const View& view_;
};

}  // namespace art
