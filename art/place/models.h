#pragma once
// Everything that stands on the meadow, as solids and leaves.
#include <string>
#include <vector>

#include "art/place/foliage.h"

namespace art::place {

// A model is built in metres around the point it stands on, turned as a whole; its solids are kept in pixels.
class Model {
public:
    explicit Model(double quarter_turns, const View& view, double moment = 0);

    const double moment;  // of its movement, from 0 up to 1, for what turns or flows

    // What follows isn't turned with the rest: it lies toward the viewer from every side.
    Model& toward_viewer() { return root_.axes = {}, *this; }
    // A new part: solids of one part melt together or are cut as one.
    Model& part();
    Model& box(Vec3 at, Vec3 half, Material m, double round = 0.015, double tilt = 0);  // tilt: the front goes down
    Model& ball(Vec3 at, Vec3 radii, Material m);
    Model& limb(Vec3 from, Vec3 to, double r1, double r2, Material m, double blend = 0);
    // A round bar with flat ends, r1 wide at its start and r2 at its end.
    Model& drum(Vec3 from, Vec3 to, double r1, double r2, Material m);
    // A plank from one end to the other: half its width lies along `side`, half its thickness across.
    Model& board(Vec3 from, Vec3 to, Vec3 side, double half_width, double half_thick, Material m);
    // A ring of round wood or iron about an axis through `at`.
    Model& ring(Vec3 at, Vec3 axis, double radius, double thick, int pieces, Material m);
    // A part of its own: a four-sided roof over half widths, its eaves at `at`.
    Model& roof(Vec3 at, double half_x, double half_z, double height, Material m);
    // A part of its own, cut by random planes: each facet gets one clean tone.
    Model& boulder(Vec3 at, double radius, int seed, Material m);
    // Lines painted on the last part: thin boxes, one above the other.
    Model& seams(Vec3 at, Vec3 half, int count, Material m);
    // Paints where a limb of this radius would lie; the last part only.
    Model& streak(Vec3 from, Vec3 to, double radius, Material m);
    Model& puff(Ramp ramp, Vec3 at, Vec3 size);

    // What the next solids of this part do: melt into it, cut it, or only recolour what they touch.
    Model& join() { return solids.join(), *this; }
    Model& cut() { return solids.cut(), *this; }
    Model& tint() { return solids.paint(), *this; }

    Sculpt solids;
    Foliage foliage;

private:
    Frame root_;
    double scale_;
};

// What a body runs against and can stand on: half extents on the ground and height, in metres. Height 0: nothing.
struct Body {
    double half_x = 0, half_z = 0, height = 0;
};

struct Thing {
    std::string id, label;
    void (*build)(Model&);
    Body body;
    int pictures = 1;       // of its movement, which begins again after the last
    double seconds = 0;     // that each is shown
    std::string word = {};  // on its board, in letters of light
};

// With an arrow to the right (1) or to the left (-1), and room for a word beside it.
void signpost(Model& m, int way);
inline constexpr double board_height = 1.08, board_front = 0.06, beside_arrow = -0.17;  // metres; the last times `way`

const std::vector<Thing>& props();      // those of the world atlas
const std::vector<Thing>& landmarks();  // those that tell places apart, in the same atlas
const std::vector<Thing>& trees();      // the four kinds of sakura
const Thing& thing(const std::string& id);

// Renders, calms and inks it, trimmed to what is there.
Sprite bake(const Model& model, const View& view);
// All pictures of its movement, equally large.
struct Baked {
    Sprite sprite;
    Picture colours;
};
std::vector<Baked> bake(const Thing& thing, int quarter_turns, const View& view);
// Its colours; what shines by itself carries Mark::glow.
Picture coloured(const Sprite& sprite, const Sculpt& solids);

}  // namespace art::place
