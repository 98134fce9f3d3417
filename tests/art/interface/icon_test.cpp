#include <gtest/gtest.h>

#include "art/interface/icons.h"

namespace art {
namespace {

// Buttons get their icon from their label by these names, and some are asked for directly.
constexpr std::string_view asked_for[] = {
    "camera",   "character", "close",     "confirm", "controls", "destroy", "download",  "drop",     "equip",
    "graphics", "help",      "inventory", "map",     "mount",    "next",    "playlists", "previous", "pulse",
    "radio",    "reconnect", "refresh",   "search",  "settings", "skills",  "sound",     "strike",   "unequip",
    "upload",   "use",       "chat",      "jump",    "target",   "menu",    "add"};

TEST(Icons, EveryRoleIsDrawnForEachSizeWithoutTouchingTheEdge) {
    for (const std::string_view role : asked_for)
        for (const int size : icon_sizes) {
            const Picture drawn = icon(role, size);
            int ink = 0, cut = 0;
            for (int y = 0; y < size; y++)
                for (int x = 0; x < size; x++) {
                    const bool solid = drawn.at(x, y) >> 24;
                    ink += solid;
                    // The outline lies in the outermost pixels at most; brighter paint there was cut off.
                    const bool border = x == 0 || y == 0 || x == size - 1 || y == size - 1;
                    cut += border && solid && (drawn.at(x, y) & 0xff00) > 0x9000;
                }
            EXPECT_GT(ink, size * size / 10) << role << " " << size;
            EXPECT_EQ(cut, 0) << role << " " << size;
        }
}

}  // namespace
}  // namespace art
