#pragma once
// Things are listed by kind, beside what builds them; and these are the materials most of them share.
#include "art/rooms/pieces.h"

namespace art::rooms {

using place::Model;

std::vector<Thing> plants();
std::vector<Thing> hangings();
std::vector<Thing> furniture();
std::vector<Thing> machines();

Thing outdoor(const char* name);  // what also stands on the meadow

inline constexpr Material wood{earth, 1, Finish::satin}, dark_wood{earth, 0}, iron{night, 0}, slate{night, 2},
    steel{stone, 1, Finish::satin}, white{cloth, 2}, brass{gold, 1, Finish::satin}, teal{neon, 1, Finish::satin},
    rose{sakura, 1}, red{ember, 1}, paper{gold, 2, Finish::glow}, neon_light{neon, 1, Finish::glow}, clay{earth, 2},
    soil{earth, 0}, purple{violet, 1};

}  // namespace art::rooms
