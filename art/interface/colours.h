#pragma once
// The colours that frames, controls and words of the interface are made of, for pictures (0xaarrggbb).
#include "art/core/picture.h"

namespace art::look {

inline constexpr std::uint32_t solid(Ramp ramp, int tone) { return 0xff000000u | palette[ramp][tone]; }

inline constexpr std::uint32_t paper = solid(night, 1), raised = solid(night, 2), edge = solid(night, 0),
                               line = solid(night, 3), ink = solid(cloth, 4), soft = solid(cloth, 2),
                               accent = solid(neon, 3), action = solid(neon, 2), pressed = solid(neon, 1),
                               ribbon = solid(sakura, 2);

}  // namespace art::look
