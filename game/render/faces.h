#pragma once
// Flat pictures that stand or lie anywhere in a place, in true perspective: walls, floors, signs, fronts of houses.
//     const FaceView camera(now.screen);
//     camera.draw(painter, Face::picture(texture, source, {-3, 3.3, 0}, {3, 0, 0}, {0, -3.3, 0}));
// What nobody sees costs next to nothing: faces from behind or beyond the screen. Those that stand still are best drawn
// through a StillPicture.
#include <optional>
#include <span>
#include <vector>

#include "engine/canvas/painter.h"
#include "game/view/screen_mapping.h"

namespace game {

struct Face {
    struct Corner {
        engine::Vec3 at;  // metres in the place, y above its floor
        engine::Vec2 uv;  // in the texture, 0 to 1
    };
    static constexpr std::size_t most_corners = 12;

    engine::TextureRef texture;
    std::vector<Corner> corners;           // convex, clockwise for those who see its front; from behind it isn't there
    std::optional<int> order = {};         // of drawing; none: by where it stands, like figures
    std::optional<engine::Vec2> cut = {};  // middle of a wall that isn't drawn where it would hide the focus
    bool upright = false;                  // its vertical edges stay so on the screen: for what is seen from outside

    // `source` in pixels; right and down from the upper left corner.
    static Face picture(engine::TextureRef texture, const engine::Rect& source, engine::Vec3 corner, engine::Vec3 right,
                        engine::Vec3 down);
    void cut_above(double height);  // what is left may have no corners
    void cut_below(double height);
};

Face::Corner between(const Face::Corner& a, const Face::Corner& b, double part);

engine::Vec3 turned(engine::Vec3 at, double angle);  // about the upright axis

// The camera of one frame.
class FaceView {
public:
    explicit FaceView(const ScreenMapping& screen);
    // The order that it was drawn in; nothing: nobody sees it.
    std::optional<int> draw(const engine::Painter& painter, const Face& face) const;
    // What lies on the ground only for now: from both sides, in the painter's own order.
    void draw_flat(engine::Painter painter, const engine::TextureRef& texture,
                   std::span<const Face::Corner> corners) const;

    // Of what stands on an upright face: its foot on the screen, and the size of a pixel of the art.
    struct Spot {
        engine::Vec2 foot;
        double scale = 0;  // 0: behind the camera
    };
    Spot spot(engine::Vec3 at) const;

private:
    struct Outline {  // on the screen; without corners where nobody sees it
        std::array<engine::Vertex, Face::most_corners + 1> corners;
        std::size_t count = 0;
        engine::Rect bounds;
    };
    engine::Vec3 seen_from_here(engine::Vec3 at) const;  // right of the focus, up, and towards the viewer
    engine::Vec2 pixel(engine::Vec3 seen, double depth) const;
    Outline outline(std::span<const Face::Corner> corners, bool upright) const;
    engine::Vec2 stand(const Face& face) const;
    int order(const Face& face) const;

    const ScreenMapping& screen_;
    engine::Vec2 anchor_;
    double cosine_, sine_, down_, along_, focal_, lens_;
};

}  // namespace game
