/*
 * Builds a figure of simple solids hung on named bones, a coat in two parts, and the looping clips
 * that move them. A solid follows the single bone it is put on, while drape lays a grid of
 * vertices whose weights are shared among several bones, so the cloth can bend where a solid only
 * turns. Solids, cloth weights and stances meet only through the bone names, so a renamed bone has
 * to change in each of them.
 */
#include "extras/models/bake/wearer.h"

namespace models {

using engine::Color;
using engine::Vec3;
using engine::model::Surface;

namespace {

constexpr Color skin = Color::rgb(0xf3c7a0), hair = Color::rgb(0x7a4a34), shirt = Color::rgb(0xf4ead2),
                trousers = Color::rgb(0x4a5a78), boots = Color::rgb(0x6b4632), eyes = Color::rgb(0x2a3350),
                cloth = Color::rgb(0x4f9a6c), hem = Color::rgb(0xe9d08a);

struct Share {
    std::string_view bone;
    double weight;
};

// A sheet of cloth around a body: `shape` gives its place and who carries it, by turns around and share of its height.
template <class Shape>
void drape(Figure& made, int columns, int rows, const Shape& shape) {
    Surface& surface = made.surface;
    // The sheet is appended to whatever the surface already holds, so its indices are shifted by
    // `first`; without that the second sleeve would be stitched to the vertices of the first. A
    // row has one vertex more than it has columns, because both of its edges need their own.
    const auto first = std::uint32_t(surface.positions.size()), width = std::uint32_t(columns + 1);
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            std::vector<Share> carried;
            const double across = double(column) / columns, down = double(row) / rows;
            surface.positions.push_back(shape(across, down, &carried));
            // The normal is taken from the slope of the shape itself, between samples a hundredth
            // to either side. A shape therefore has to accept shares from -0.01 to 1.01, and a
            // null pointer where no weights are wanted.
            const Vec3 beside = shape(across + 0.01, down, nullptr) - shape(across - 0.01, down, nullptr),
                       below = shape(across, down + 0.01, nullptr) - shape(across, down - 0.01, nullptr);
            surface.normals.push_back(engine::model::normalized(engine::cross(below, beside)));
            // The colour goes by vertex row: of the 19 rows of the coat's body the last two are
            // hem (17 / 18 is 0.944), of the 11 rows of a sleeve only the last.
            surface.colors.push_back(down > 0.93 ? hem : cloth);
            // A vertex has room for four bones, so a shape may name four at most. Places left over
            // keep weight 0 and count for nothing.
            std::array<int, 4> bones{};
            std::array<float, 4> weights{};
            for (std::size_t i = 0; i < carried.size(); ++i)
                bones[i] = made.bone(carried[i].bone), weights[i] = float(carried[i].weight);
            surface.bones.push_back(bones);
            surface.weights.push_back(weights);
        }
    for (std::uint32_t row = 0; row < std::uint32_t(rows); ++row)
        for (std::uint32_t column = 0; column < std::uint32_t(columns); ++column) {
            // Two triangles fill each cell and share the diagonal from corner + 1 to corner +
            // width. With a width of 29, the first cell gives 0, 1, 29 and 1, 30, 29.
            const std::uint32_t corner = first + row * width + column;
            for (const std::uint32_t index :
                 {corner, corner + 1, corner + width, corner + 1, corner + width + 1, corner + width})
                surface.triangles.push_back(index);
        }
}

}  // namespace

engine::model::Model wearer() {
    using engine::model::ball;
    using engine::model::box;
    using engine::model::cylinder;
    Figure made;
    made.put("hips", cylinder(0.16, 0.17, 0.2, 10, nullptr), {0, 0, 0}, trousers);
    made.put("spine", cylinder(0.17, 0.155, 0.2, 10, nullptr), {0, 0.06, 0}, shirt);
    made.put("chest", cylinder(0.13, 0.19, 0.28, 10, nullptr), {0, 0.14, 0}, shirt);
    made.put("head", cylinder(0.06, 0.07, 0.12, 8, nullptr), {0, -0.02, 0}, skin);
    made.put("head", ball({0.2, 0.205, 0.195}, 18, nullptr), {0, 0.19, 0}, skin);
    made.put("head", ball({0.225, 0.19, 0.22}, 14, nullptr), {0, 0.265, -0.04}, hair);
    made.put("head", ball({0.12, 0.2, 0.1}, 8, nullptr), {0, 0.13, -0.15}, hair, 0.2);
    made.put("head", ball({0.19, 0.06, 0.07}, 10, nullptr), {0, 0.3, 0.145}, hair, 0.5);
    // Side 1 is the left one, and offsets along x are multiplied by the side, so one set of
    // numbers serves both halves. The coat counts positive x as left too when it chooses a thigh.
    for (const double side : {1.0, -1.0}) {
        const std::string tail = side > 0 ? "_l" : "_r";
        made.put("head", box({0.035, 0.07, 0.02}, nullptr), {side * 0.08, 0.17, 0.182}, eyes);
        made.put("arm" + tail, cylinder(0.06, 0.055, 0.28, 8, nullptr), {-side * 0.03, -0.12, 0}, shirt);
        made.put("forearm" + tail, cylinder(0.055, 0.045, 0.26, 8, nullptr), {0, -0.13, 0}, shirt);
        made.put("hand" + tail, ball({0.055, 0.07, 0.06}, 8, nullptr), {0, -0.05, 0}, skin);
        made.put("thigh" + tail, cylinder(0.095, 0.08, 0.42, 8, nullptr), {0, -0.19, 0}, trousers);
        made.put("shin" + tail, cylinder(0.08, 0.075, 0.22, 8, nullptr), {0, -0.1, 0}, trousers);
        made.put("shin" + tail, cylinder(0.095, 0.08, 0.22, 8, nullptr), {0, -0.3, 0}, boots);
        made.put("foot" + tail, box({0.14, 0.09, 0.26}, nullptr), {0, -0.035, 0.045}, boots);
    }
    return std::move(made).done("wearer");
}

engine::model::Model coat_body() {
    Figure made;
    drape(made, 28, 18, [](double across, double down, std::vector<Share>* carried) {
        constexpr double gap = 0.05;  // it is open in front
        // The angle runs from 108 to 432 degrees, which leaves 36 degrees open around positive z,
        // the side on which the eyes are set.
        const double angle = engine::pi / 2 + 2 * engine::pi * (gap + across * (1 - 2 * gap));
        const double y = engine::lerp(1.5, 0.36, down);
        // `shoulders` is a bump around height 1.36; `flare` is 0 down to 1.02 and grows to 0.66 at
        // the hem. There the half width comes to 0.165 + 0.26 * 0.66, about 0.34, before the
        // folds.
        const double shoulders = std::exp(-std::pow((y - 1.36) / 0.13, 2)), flare = std::max(0.0, 1.02 - y);
        // Nine waves to a full turn, as deep as the flare allows: none above 1.02, up to 4.6
        // percent of the radius at the hem.
        const double fold = 1 + 0.07 * flare * std::sin(angle * 9);
        const double wide = (0.165 + 0.13 * shoulders + 0.26 * flare) * fold,
                     deep = (0.165 + 0.035 * shoulders + 0.24 * flare) * fold;
        if (carried) {
            // The four weights add up to 1 at any height, since `leg` and `left` only divide what
            // `upper` leaves over. The thighs get nothing above 0.92 and no more than half further
            // down, so the hips hold the skirt together. At the back of the hem, where the cosine
            // is 0, the hips have 0.5 and each thigh 0.25.
            const double leg = std::clamp((0.92 - y) / 0.5, 0.0, 1.0) * 0.5,
                         left = std::clamp(0.5 + std::cos(angle) * 1.4, 0.0, 1.0),
                         upper = std::clamp((y - 0.98) / 0.22, 0.0, 1.0);
            *carried = {{"chest", upper},
                        {"hips", (1 - upper) * (1 - leg)},
                        {"thigh_l", (1 - upper) * leg * left},
                        {"thigh_r", (1 - upper) * leg * (1 - left)}};
        }
        return Vec3(std::cos(angle) * wide, y, std::sin(angle) * deep);
    });
    return std::move(made).done("coat");
}

engine::model::Model coat_sleeves() {
    Figure made;
    for (const double side : {1.0, -1.0}) {
        const std::string tail = side > 0 ? "_l" : "_r", arm = "arm" + tail, forearm = "forearm" + tail;
        // The sheet is built around the place of the arm's bone, so the sleeve moves along when
        // the frame is changed.
        const Vec3 shoulder = made.place(made.bone(arm));
        drape(made, 12, 10, [&](double across, double down, std::vector<Share>* carried) {
            const double angle = 2 * engine::pi * across, y = engine::lerp(0.1, -0.5, down);
            // A quarter of an ellipse closes the sleeve over the shoulder, from 0 at the top to
            // its full 0.098 at a share of 0.2. The clamp is needed because drape also samples at
            // -0.01, where the root would be taken of a negative number.
            const double top = std::sqrt(std::clamp(1 - std::pow(1 - down / 0.2, 2), 0.0, 1.0));
            // Below the shoulder it narrows evenly, and the last term widens it again towards the
            // cuff, which ends at about 0.068. A negative base under the power of 1.6 would give
            // NaN, hence the max.
            const double radius = (down < 0.2 ? 0.098 * top : 0.098 - 0.1 * (down - 0.2)) +
                                  0.1 * std::pow(std::max(0.0, down - 0.35), 1.6);
            // The elbow: the arm alone carries the cloth down to -0.2, the forearm alone from
            // -0.34, and halfway, at -0.27, each has 0.5.
            const double lower = std::clamp((-0.2 - y) / 0.14, 0.0, 1.0);
            if (carried) *carried = {{arm, 1 - lower}, {forearm, lower}};
            return shoulder + Vec3(std::cos(angle) * radius, y, std::sin(angle) * radius);
        });
    }
    return std::move(made).done("coat");
}

engine::Json wearer_motion() {
    const Stance stand = {
        {"arm_l", {4, 0, 12}}, {"arm_r", {4, 0, -12}}, {"forearm_l", {-14, 0, 0}}, {"forearm_r", {-14, 0, 0}}};
    const Stance breath =
        with(stand, {{"chest", {-3, 0, 0}}, {"head", {3, 0, 0}}, {"arm_l", {2, 0, 14}}, {"arm_r", {2, 0, -14}}});
    // One step with the left foot ahead; the other is its mirror.
    const auto mirrored = [](const Stance& stance) {
        Stance made;
        for (const auto& [bone, turn] : stance) {
            std::string other = bone;
            // Both tests look at `bone` and not at `other`, or a name just changed to the right
            // would be changed back.
            if (bone.ends_with("_l")) other.back() = 'r';
            if (bone.ends_with("_r")) other.back() = 'l';
            // A mirror across x keeps the turn around x and reverses the other two: arm_l {54, 0,
            // 12} becomes arm_r {54, 0, -12}.
            made[other] = {turn.x, -turn.y, -turn.z};
        }
        return made;
    };
    const Stance reach = {{"spine", {4, 0, 0}},       {"chest", {0, -8, 0}},    {"arm_l", {26, 0, 10}},
                          {"forearm_l", {-18, 0, 0}}, {"arm_r", {-28, 0, -10}}, {"forearm_r", {-30, 0, 0}},
                          {"thigh_l", {-28, 0, 0}},   {"shin_l", {6, 0, 0}},    {"foot_l", {-12, 0, 0}},
                          {"thigh_r", {24, 0, 0}},    {"shin_r", {16, 0, 0}},   {"foot_r", {24, 0, 0}}};
    // A negative turn brings a thigh forward. Here the left leg stands almost straight while the
    // right one, its shin bent by 46, swings past it.
    const Stance pass = {{"spine", {4, 0, 0}},   {"arm_l", {0, 0, 11}},      {"forearm_l", {-22, 0, 0}},
                         {"arm_r", {0, 0, -11}}, {"forearm_r", {-22, 0, 0}}, {"thigh_l", {0, 0, 0}},
                         {"shin_l", {4, 0, 0}},  {"thigh_r", {-12, 0, 0}},   {"shin_r", {46, 0, 0}},
                         {"foot_r", {10, 0, 0}}};
    const Stance leap = {{"spine", {14, 0, 0}},      {"chest", {4, -16, 0}},     {"head", {-14, 8, 0}},
                         {"arm_l", {54, 0, 12}},     {"forearm_l", {-82, 0, 0}}, {"arm_r", {-52, 0, -12}},
                         {"forearm_r", {-88, 0, 0}}, {"thigh_l", {-56, 0, 0}},   {"shin_l", {44, 0, 0}},
                         {"thigh_r", {36, 0, 0}},    {"shin_r", {46, 0, 0}},     {"foot_r", {26, 0, 0}}};
    const Stance land = {{"spine", {14, 0, 0}},      {"head", {-12, 0, 0}},  {"arm_l", {0, 0, 14}},
                         {"forearm_l", {-86, 0, 0}}, {"arm_r", {0, 0, -14}}, {"forearm_r", {-86, 0, 0}},
                         {"thigh_l", {-16, 0, 0}},   {"shin_l", {30, 0, 0}}, {"thigh_r", {-24, 0, 0}},
                         {"shin_r", {94, 0, 0}}};
    // Each loop ends on the stance it began with, so that it closes without a jump. Walk and run
    // play their two stances and then the mirrored ones, which makes two steps. The offset sinks
    // where the legs are spread in the walk and where the foot lands in the run.
    return motion({{"idle", clip({{0, stand, {}}, {1.2, breath, {0, -0.008, 0}}, {2.4, stand, {}}}, true)},
                   {"walk", clip({{0, reach, {0, -0.035, 0}},
                                  {0.25, pass, {0, 0, 0}},
                                  {0.5, mirrored(reach), {0, -0.035, 0}},
                                  {0.75, mirrored(pass), {0, 0, 0}},
                                  {1, reach, {0, -0.035, 0}}},
                                 true)},
                   {"run", clip({{0, leap, {0, 0.03, 0}},
                                 {0.16, land, {0, -0.07, 0}},
                                 {0.32, mirrored(leap), {0, 0.03, 0}},
                                 {0.48, mirrored(land), {0, -0.07, 0}},
                                 {0.64, leap, {0, 0.03, 0}}},
                                true)}},
                  {});
}

}  // namespace models
