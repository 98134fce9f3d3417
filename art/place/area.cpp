#include "art/place/area.h"

#include <string_view>

#include "art/core/numbers.h"
#include "art/place/ground.h"

namespace art::place {
namespace {

// One letter a square metre, seen as the player first sees it: from the near end, toward the tower.
constexpr std::string_view plan[map_depth] = {
    "..t...b..L....L......s..",  //
    "...............g........",  //
    ".........g...i......b..t",  //
    "......s...............s.",  //
    ".m.fff.L........L....m..",  //
    "......c.........P.......",  //
    "........................",  //
    "................S.....g.",  //
    ".....T..................",  //
    "..g.....................",  //
    "o......l........l.......",  //
    "..r...........o.......b.",  //
    "..................r.....",  //
    "....b...............s...",  //
    "........L......L........",  //
    ".m....g...........g...m.",
};

const char* asset_of(char letter) {
    switch (letter) {
        case 'T':
            return "sakura-large";
        case 'm':
            return "sakura-medium";
        case 't':
        case 's':
            return "sakura-small";
        case 'b':
            return "sakura-bush";
        case 'g':
            return "bush";
        case 'L':
            return "lantern";
        case 'l':
            return "lantern-low";
        case 'c':
            return "bench-cat";
        case 'B':
            return "bench";
        case 'P':
            return "planter";
        case 'S':
            return "stall";
        case 'i':
            return "sign";
        case 'f':
            return "fence";
        case 'r':
            return "rock";
        case 'o':
            return "stones";
    }
    return nullptr;
}

// The way to the door stays open, and so do the clearings where slimes gather and the ground of the club.
bool kept_free(int x, int z) {
    const bool avenue = x >= 7 && x <= 16 && z < 16;
    const bool club = x >= -18 && x < -4 && z >= 10 && z < 26;
    const bool clearing =
        (x - 30) * (x - 30) + (z - 16) * (z - 16) < 81 || (x - 12) * (x - 12) + (z - 25) * (z - 25) < 49;
    return avenue || club || clearing || z < wall_z + 2;
}

}  // namespace

std::vector<Placement> designed() {
    std::vector<Placement> out;
    for (int z = 0; z < map_depth; z++)
        for (int x = 0; x < map_width; x++)
            if (const char* asset = asset_of(plan[z][static_cast<std::size_t>(x)])) {
                const bool tree = std::string_view(asset).starts_with("sakura-");  // turned, it throws another shadow
                out.push_back({asset, x, z, tree ? (x + z) % 4 : 0});
            }
    return out;
}

std::vector<Placement> scattered() {
    std::vector<Placement> out;
    for (int z = -1; z > wall_z; z--) {  // the avenue to the door
        if (z % 2) out.push_back({"stepping-stones", 11 + (z / 2 & 1), z, 0});
        if (z % 5 == -2)
            for (const int x : {9, 14}) out.push_back({"lantern", x, z, 0});
        if (z % 5 == -4)
            for (const int x : {8, 15}) out.push_back({z % 10 == -4 ? "sakura-bush" : "bush", x, z, 0});
    }
    // One thing at most in each square of four metres, so nothing grows into each other.
    for (int gz = 0; gz < meadow_side / 4; gz++)
        for (int gx = 0; gx < meadow_side / 4; gx++) {
            const int x = meadow_left + gx * 4 + static_cast<int>(3 * chance(gx, gz, 51));
            const int z = meadow_far + gz * 4 + static_cast<int>(3 * chance(gx, gz, 52));
            const bool inside = x > -2 && x < map_width + 1 && z > -2 && z < map_depth + 1;
            if (inside || kept_free(x, z)) continue;
            const double luck = chance(gx, gz, 53), grove = noise(x * 0.09, z * 0.09, 54);
            const char* asset = nullptr;
            if (luck < grove * 0.95) {
                constexpr const char* grown[] = {"sakura-large", "sakura-medium", "sakura-small", "sakura-medium"};
                asset = grown[static_cast<int>(4 * chance(gx, gz, 55))];
            } else if (luck > 0.72) {
                constexpr const char* low[] = {"bush", "sakura-bush", "rock", "stones"};
                asset = low[static_cast<int>(4 * chance(gx, gz, 56))];
            }
            if (asset) out.push_back({asset, x, z, static_cast<int>(4 * chance(gx, gz, 57))});
        }
    return out;
}

}  // namespace art::place
