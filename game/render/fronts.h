#pragma once
// The houses of the place from outside: upright pictures, of which those that face the camera are drawn, and the bushes
// on their ledges, which look the same from all sides.
#include <vector>

#include "engine/base/slices.h"
#include "engine/canvas/painter.h"
#include "engine/canvas/still_texture.h"
#include "game/render/faces.h"
#include "game/render/lighting.h"
#include "game/render/scenery.h"
#include "game/render/still_picture.h"

namespace game {

class Fronts {
public:
    // The company tower and the club.
    static engine::Task<engine::Result<Fronts>> load(const engine::Package& package, engine::Slices& slices,
                                                     std::shared_ptr<const Scenery> scenery, const Place& outdoors);

    void draw(const engine::Painter& painter, const ScreenMapping& screen, const Lighting& lighting);
    void draw_open_door(const engine::Painter& painter, const ScreenMapping& screen, engine::Vec2 middle,
                        engine::Vec2 size, double opened) const;

private:
    struct Ledge {
        double from = 0, to = 0, height = 0;  // metres from the left end and the ground
    };
    struct Side {
        std::string file;
        engine::Vec3 corner, right, down;  // the upper left one, and from there
        std::vector<Ledge> ledges;         // with bushes, from left to right
        bool lies = false;                 // on the ground before a house
        bool shines = false;               // is light itself, and there only by night
    };
    struct Bush {
        engine::Vec3 at;
        const SceneryKind* kind;
    };
    struct Front {
        Face face;
        std::vector<Bush> bushes;  // from left to right
    };
    struct Wall {
        std::string file;
        engine::PaletteImage painted;
        std::shared_ptr<engine::PaletteTexture> lit;
        engine::Vec2 before;  // where its light is measured
        bool shines;
        std::optional<bool> lit_for_night;
    };
    static std::vector<Side> tower(engine::Documents& documents, const Place& outdoors);
    static std::vector<Side> club(engine::Documents& documents);
    std::vector<Bush> plant(const Side& side) const;
    static void light(Wall& wall, const Lighting& lighting);
    void draw_bushes(const engine::Painter& painter, const FaceView& camera, const ScreenMapping& screen,
                     const std::vector<Bush>& bushes, const Lighting& lighting) const;

    std::shared_ptr<const Scenery> scenery_;
    std::vector<Wall> walls_;
    std::vector<Front> fronts_;
    StillPicture picture_;
    double evening_ = 0;  // that it was drawn in
};

}  // namespace game
