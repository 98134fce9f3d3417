#pragma once
// Flat lights over the world, drawn in its art pixels: a picture of half the screen, doubled without a filter.
#include <span>

#include "engine/canvas/painter.h"
#include "game/view/moment.h"

namespace game {

class ArtLayer {
public:
    struct Manner {
        enum class Crossed : std::uint8_t { filled, as_hull, dropped };
        Crossed crossed = Crossed::filled;  // what becomes of a polygon whose sides do
        bool cuts = true;                   // at the camera; else corners behind it are drawn far below
        bool from_floor = true;             // heights count from the floor of the place; else from the world's zero
    };
    ArtLayer() = default;
    explicit ArtLayer(const Manner& manner) : manner_(manner) {}

    // What is drawn between begin() and end() shows at the painter's place in the picture.
    void begin(const engine::Painter& painter, const Moment& now, int step = 1);  // corners lie on every step-th pixel
    void end();                                                                   // copies no more than was drawn

    // Of points in the world. What the camera can't see is cut off.
    void quad(std::array<engine::Vec3, 4> corners, engine::Color color);
    void band(std::span<const engine::Vec3> pairs, engine::Color color);  // of points that lie across from each other
    void edge(std::span<const engine::Vec3> points, double width, engine::Color color, bool closed);
    bool shows(engine::Vec3 point) const;  // it lies before the camera
    double scale(engine::Vec3 point) const { return now_->view().picture_scale(now_->place.local(point)); }

    // Of art pixels.
    engine::Vec2 at(engine::Vec3 point) const;
    void box(double x, double y, double width, double height, engine::Color color);
    void line(engine::Vec2 from, engine::Vec2 to, double width, engine::Color color);

private:
    engine::Painter& ink();  // opens the picture with the first stroke: without any there is none
    void reach(engine::Vec2 point, double around = 1);
    void project(std::span<const engine::Vec3> points);  // into flat_
    double height_of(engine::Vec3 point) const;
    void fill(engine::Painter& pen, std::span<const engine::Vec2> polygon);
    double beyond_near(engine::Vec3 point) const;
    engine::Vec2 snapped(engine::Vec2 point) const;

    Manner manner_;
    std::shared_ptr<const engine::Target> target_;
    std::optional<engine::Painter> outer_, ink_;
    const Moment* now_ = nullptr;  // of the frame that is being drawn
    struct Flat {
        engine::Vec2 at;
        bool shows = false;
    };
    std::vector<Flat> flat_;
    engine::Vec2 low_, high_;  // corners of what was drawn
    double pixel_ = 2;         // of the screen, to one of the art
    int step_ = 1;
};

}  // namespace game
