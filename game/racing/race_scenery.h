#pragma once
// The pictures of a race: sprites in steps of size so that no pixel is ever stretched, fronts of houses, the far shore
// as wide as one looks when turning round once; and where all of that stands.
#include <map>

#include "engine/canvas/resources.h"
#include "engine/files/files.h"

namespace game {

enum class Hour { dusk, night };

struct RaceScenery {
    struct Frame {
        engine::Rect source;
        engine::Vec2 foot;  // in it
    };
    struct Thing {  // that stands beside the road
        std::string asset;
        engine::Vec2 place;
    };
    struct House {
        engine::Vec2 corner, along, away;  // its front leads along the road, its side away from it
        double height = 0;
        std::size_t kind = 0;
        bool sign = false;
    };
    struct Bank {  // what lies on either side of a node: (q)uay, (g)arden, (c)ity
        char left = 'g', right = 'g';
    };

    std::vector<Bank> banks;                 // by node
    double quay = 0;                         // metres from the middle of the road to the water
    std::vector<std::vector<Thing>> things;  // by node
    std::vector<House> houses;

    std::array<engine::TextureRef, 2> walls, shores, sprites;  // by hour, in its light
    std::vector<engine::Rect> fronts, sides, signs;            // by kind, on the pages of walls
    engine::Rect gate;

    std::vector<double> pixels_a_meter;  // of things, falling
    std::map<std::string, std::vector<Frame>, std::less<>> frames;

    static engine::Result<RaceScenery> load(const engine::Package& package);
    // Null for what has no picture.
    const Frame* thing(std::string_view asset, double pixels_a_meter) const;
    const Frame* figure(std::string_view asset, int eighths) const;  // of its full size
};

}  // namespace game
