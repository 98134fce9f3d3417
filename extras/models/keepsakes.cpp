/*
 * Builds small props as nodes of coloured boxes from fixed tables of size, place and colour. The
 * caller's kind picks the tables, and one helper turns each row into a mesh node under the new
 * prop. A laptop needs a second node between the prop and its screen boxes, because they are
 * tilted together.
 */
#include "extras/models/keepsakes.h"

#include <span>

namespace models {

using engine::Vec3;
using engine::model::Node;

namespace {

struct Box {
    Vec3 size, at;  // metres
    std::uint32_t color;
};
constexpr Box phone[] = {
    {{0.62, 1.04, 0.12}, {0, 0.27, 0}, 0x32574d},       {{0.56, 0.96, 0.13}, {0, 0.27, 0.025}, 0x79e5b1},
    {{0.45, 0.75, 0.025}, {0, 0.31, 0.104}, 0x192d38},  {{0.16, 0.035, 0.026}, {0, 0.67, 0.107}, 0x38263b},
    {{0.07, 0.07, 0.027}, {0, -0.13, 0.107}, 0xf39aba}, {{0.23, 0.25, 0.028}, {0, 0.34, 0.12}, 0x79e5b1},
    {{0.14, 0.1, 0.028}, {0, 0.18, 0.12}, 0x79e5b1},    {{0.1, 0.12, 0.03}, {-0.25, -0.15, 0.11}, 0xeeb2ca},
    {{0.1, 0.12, 0.03}, {0.25, -0.15, 0.11}, 0xeeb2ca}, {{0.1, 0.12, 0.03}, {-0.25, 0.68, 0.11}, 0xeeb2ca},
    {{0.1, 0.12, 0.03}, {0.25, 0.68, 0.11}, 0xeeb2ca}};
constexpr Box keyboard[] = {{{0.64, 0.045, 0.43}, {0, 0.03, 0.16}, 0x94e6bf},
                            {{0.5, 0.012, 0.22}, {0, 0.06, 0.13}, 0x343446},
                            {{0.46, 0.012, 0.015}, {0, 0.07, 0.06}, 0xa9babb},
                            {{0.46, 0.012, 0.015}, {0, 0.07, 0.12}, 0xa9babb},
                            {{0.46, 0.012, 0.015}, {0, 0.07, 0.18}, 0xa9babb}};
constexpr Box screen[] = {{{0.64, 0.43, 0.05}, {0, 0.24, -0.04}, 0x78c9a6},
                          {{0.54, 0.33, 0.014}, {0, 0.24, -0.004}, 0x182c38},
                          {{0.075, 0.22, 0.018}, {0, 0.24, 0.01}, 0xa6ffd2},
                          {{0.22, 0.075, 0.018}, {0, 0.24, 0.01}, 0xa6ffd2},
                          {{0.04, 0.04, 0.02}, {0.22, 0.36, 0.01}, 0xed9abb}};
constexpr double screen_leans = -0.18;  // radians
constexpr Box blade[] = {{{0.09, 0.21, 0.09}, {0, -0.06, 0}, 0x332a43},
                         {{0.13, 0.47, 0.13}, {0, 0.27, 0}, 0x7be7b4},
                         {{0.14, 0.16, 0.14}, {0, 0.3, 0}, 0xe4f5e8},
                         {{0.15, 0.045, 0.15}, {0, 0.05, 0}, 0xeeb2ca},
                         {{0.15, 0.045, 0.15}, {0, 0.52, 0}, 0xeeb2ca}};

// Each box gets a material and a geometry of its own, so recolouring one later leaves its
// neighbours alone. The place is relative to the node passed in, which is how a turn of that node
// carries its boxes along.
void add(Node& into, std::span<const Box> boxes) {
    for (const Box& box : boxes) {
        auto matte = std::make_shared<engine::model::StandardMaterial>();
        matte->albedo = engine::Color::rgb(box.color);
        matte->roughness = 0.85;
        auto shape = std::make_shared<engine::model::Geometry>(std::vector{engine::model::box(box.size, matte)});
        into.add<engine::model::MeshNode>("box", std::move(shape)).space.origin = box.at;
    }
}

}  // namespace

Node& add_keepsake(Node& into, const std::string& kind) {
    Node& made = into.add<Node>(kind);
    if (kind == "laptop") {
        add(made, keyboard);
        // The tilt belongs to this node alone: the boxes of the screen keep upright coordinates in
        // their table, and the keyboard beside it stays flat. -0.18 radians is about 10.3 degrees.
        Node& lid = made.add<Node>("screen");
        lid.space.basis = engine::model::Basis(engine::model::Quaternion::around({1, 0, 0}, screen_leans));
        add(lid, screen);
    } else {
        // Any kind other than "laptop" and "fone", the empty one included, gets the blade. The
        // phone is made a span explicitly because the two arrays differ in length, 11 and 5, and
        // so share no type for the conditional.
        add(made, kind == "fone" ? std::span<const Box>(phone) : blade);
    }
    return made;
}

}  // namespace models
