#pragma once
// Everything a figure can be drawn with: its body, and what it wears and carries. One function sews one thing, whatever
// the pose.
#include <string>
#include <vector>

#include "art/figures/tailor.h"

namespace art {

// Another colour for the same cut: every tone of one ramp becomes one of another ramp, so many steps lighter.
struct Dye {
    Ramp from, to;
    int lighter = 0;
};

struct Colourway {
    std::string kind;  // as the item catalog calls it
    std::vector<Dye> dyes;
};

struct Wearable {
    std::string cut;
    int rank;  // where two things lie equally near, the higher rank is outside; 0 to 15
    void (*sew)(Tailor&);
    std::vector<Colourway> colours;  // the kinds of items made from it
    bool face = false;               // a face is stamped on its first part
};

const Wearable& body();
// Worn as independent pieces. Armour has bits in the item catalog; the rest has none.
const std::vector<Wearable>& pieces();
// Things to hold that are drawn as pieces, each only in the family that it is held in.
struct Prop {
    Wearable thing;
    std::string family;
};
const std::vector<Prop>& props();
// Pieces that came with the healers.
const std::vector<Wearable>& healing_pieces();
// Drawn by the layers "weapon", "back" and "mount" of a family.
const Wearable& gear(const std::string& cut);

// All hair is drawn in this ramp.
inline constexpr Ramp hair_ramp = earth;

}  // namespace art
