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

struct Colour {
    std::string kind;  // as the item catalog calls it
    std::vector<Dye> dyes;
};

struct Wearable {
    std::string cut;
    int rank;  // where two things lie equally near, the higher rank is outside; 0 to 15
    void (*sew)(Tailor&);
    std::vector<Colour> colours;  // the kinds of items made from it
};

const Wearable& body();
// Worn as independent pieces; their armour bits stand in the item catalog.
const std::vector<Wearable>& pieces();
// Drawn by the layers "weapon", "back" and "mount" of a family.
const Wearable& gear(const std::string& cut);

// What the lists above are made of, by file.
void sew_body(Tailor&);
void sew_verdant_coat(Tailor&);
void sew_verdant_top(Tailor&);
void sew_verdant_trousers(Tailor&);
void sew_verdant_boots(Tailor&);
void sew_tamrik(Tailor&);

}  // namespace art
