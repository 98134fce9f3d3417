#pragma once
// The five places of the gallery. A picture chooses its moment and its light, takes what it needs from here, and adds
// who is there.
#include "art/gallery/stage.h"
#include "art/gallery/windows.h"

namespace art::gallery {

// ---------------------------------------------------------------- the kitchen
Canvas kitchen_wall(const Stage& stage, const Windows& windows);  // with a curtain on each side of a window
Canvas planks(const Stage& stage);
void garden(Stage& stage, std::initializer_list<double> columns);  // before the windows
void long_table(Stage& stage, Vec3 middle);                        // its top lies at table_top
inline constexpr double table_top = 25;
void shelf(Stage& stage, const Frame& at);
void cupboards(Stage& stage, const Frame& left_end, int doors);  // their top lies at counter_top
inline constexpr double counter_top = 37.5;
void drifting_petals(Canvas& sky, int frame);

// ---------------------------------------------------------------- the classroom
Canvas school_wall(const Stage& stage, const Windows& windows);
Canvas tiles(const Stage& stage, Ramp ramp = cloth);
void blackboard(Canvas& wall, int x, int y);  // 104 × 84, its slate 94 × 73 from (5, 5)
void chalk_slime(Canvas& wall, int middle, int foot, int width, int height, Paint chalk);
void chalk_lines(Canvas& wall, int x, int y, int width);  // that nobody can read
void window_sill(Stage& stage);
void cherry_trees(Stage& stage);           // before the windows
void desk(Stage& stage, const Frame& at);  // one sits behind it, and looks over it along z
void open_book(Stage& stage, const Frame& desk_at, Ramp cover, double turn);
void teachers_desk(Stage& stage, Vec3 at);  // close to the viewer: a globe, books, an apple

// ---------------------------------------------------------------- the fair
inline constexpr Light lantern_light{1, 0.62, 0.25};
// A string of paper lanterns. Every lantern is a lamp; whatever its paper, most of its light is warm.
void garland(Stage& stage, Vec3 from, Vec3 to, double sag, int count, std::initializer_list<Ramp> papers);
void big_wheel(Stage& stage, Vec3 at, double radius);
void tent(Stage& stage, Vec3 at);   // striped, lit from inside
void booth(Stage& stage, Vec3 at);  // the awning is high enough for the seller's head
void balloons(Thing& holder, Vec3 hand, Vec3 middle, int count, int first);
Canvas paving(int height);
void low_clouds(Canvas& sky, Paint body, Paint edge);
void blossoming_tree(Stage& stage, Vec3 at);

// ---------------------------------------------------------------- the vault over the glow
inline constexpr double lake_level = -112, bridge_z = 246;
struct Arches {
    std::function<void(Canvas&)> beyond;  // paints what one sees through them
    int shift = 0;                        // to the right
    int glow = 0;                         // tones that the lake is brighter
};
void vault(Stage& stage, const Arches& arches);
void bridge(Stage& stage);
Vec3 on_bridge(double x, double z, double above = 0);
// A wall out of the lake, with blocks on its edge.
void quay(Stage& stage, double left, double right, double y, double z, double half_depth);
void embers(Stage& stage);  // over the developed picture

// ---------------------------------------------------------------- the king's hall
void hall(Stage& stage);  // walls and columns, without a floor
void lotus(Stage& stage, Vec3 at, bool blooms);
void treasure_chest(Stage& stage, Vec3 at);  // open, full
void small_crown(Sculpt& sculpt, const Frame& top);

}  // namespace art::gallery
