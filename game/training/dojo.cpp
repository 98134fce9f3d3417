/*
 * Draws the room around one point of the canvas, foot(). The wall picture hangs on that point and
 * stays, while point() and the boards also take in x_, so they slide as the view moves. lay_out()
 * has to come first, as sizes are taken from space_ and free_. draw() paints over the whole
 * canvas, so it comes before the figures, which stand at places from point(). Places are rounded
 * to whole pixels of the art.
 */
#include "game/training/dojo.h"

#include <cmath>

#include "engine/canvas/shipped_pictures.h"

namespace game {

using engine::Color;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr char art_file[] = "ports/sprite-training-v1/room-v1.json";

constexpr Vec2 meter{96, 48};         // along the room, and toward the viewer
constexpr double foot_row = 282;      // of the art: where the one in the middle stands
constexpr double slant = 84.0 / 242;  // by which the boards lean toward the viewer
constexpr double gilded = 0.16;       // seconds that a blow shows on the wood
constexpr Color dark = Color::rgb(0x0b1325);

// Rounds to even numbers: 101 becomes 102, and 100.9 becomes 100.
Vec2 on_art(Vec2 point) { return {2 * std::round(point.x / 2), 2 * std::round(point.y / 2)}; }

Dojo::Stand read_stand(const engine::JsonReader& json) {
    return {json["rect"].rect(), json["pivotPixels"].vec2(), json.has("seconds") ? json["seconds"].number() : 0};
}

void draw_stand(engine::Painter& painter, const engine::TextureRef& things, const Dojo::Stand& stand, Vec2 foot,
                bool flipped = false) {
    // Turned about, the foot is counted from the other side: at 10 of a width of 40 it becomes 30.
    const double left = flipped ? stand.source.width - stand.foot.x : stand.foot.x;
    painter.region(things, stand.source,
                   {foot.x - 2 * left, foot.y - 2 * stand.foot.y, 2 * stand.source.width, 2 * stand.source.height}, {},
                   flipped);
}

}  // namespace

engine::Result<Dojo::Art> Dojo::Art::load(const engine::Package& package) {
    engine::Documents documents(package);
    Art art = documents.read(art_file, [&](const engine::JsonReader& json) {
        const auto texture = [&](const char* key) -> engine::TextureRef {
            const auto read = engine::read_texture(package, json[key].text());
            // A picture that can't be read is refused under its own key and left null, so that the
            // reading goes on to the rest.
            if (!read) json[key].refuse("can't be read");
            return read ? *read : nullptr;
        };
        Art read{.room = texture("room"),
                 .boards = texture("boards"),
                 .things = texture("things"),
                 .floor_row = json["floorRow"].number(),
                 .mat = read_stand(json["mat"]),
                 .dummy = read_stand(json["dummy"]["still"])};
        for (const engine::JsonReader& frame : json["dummy"]["blow"].items()) read.blow.push_back(read_stand(frame));
        return read;
    });
    return documents.done(std::move(art));
}

// Upright screens show the fight above what the thumbs use.
Vec2 Dojo::foot() const {
    // Otherwise the room keeps to the lower edge: a canvas 720 high puts the foot at 564, one of
    // 800 at 644. What is covered may lift it: a free height of 600 allows 510 at most.
    const double row = space_.upright() ? space_.size.y * 0.48 : space_.size.y - 720 + 2 * foot_row;
    return on_art({free_.x / 2, std::min(row, free_.y * 0.85)});
}

Vec2 Dojo::point(double x, double depth) const { return on_art(foot() + Vec2{(x - x_) * meter.x, depth * meter.y}); }

void Dojo::draw(engine::Painter& painter, Vec2 mat) const {
    const double top = foot().y - 2 * foot_row, floor = top + 2 * art_.floor_row;
    painter.rect({0, 0, space_.size.x, floor}, dark);
    draw_boards(painter, floor);
    draw_stand(painter, art_.things, art_.mat, mat);
    const double width = 2 * art_.room->width(), height = 2 * art_.room->height();
    // Comes after the boards and the mat, so the wall lies over them where they meet.
    painter.picture(art_.room, {foot().x - width / 2, top, width, height});
    painter.text(theme_.fonts().text, 16, "MIREVANE  /  PUMP TAMRIK DOJO", {foot().x - 576, floor - 32},
                 Color::rgb(0x72baab));
}

// As far as the view goes down; below its lower edge the picture goes on to the left, as its boards lean.
void Dojo::draw_boards(engine::Painter& painter, double top) const {
    const double width = 2 * art_.boards->width(), height = 2 * art_.boards->height();
    double shift = foot().x - x_ * meter.x;
    for (; top < space_.size.y; top += height, shift -= height * slant) {
        // The second fmod brings a negative shift into 0 to width too, and one width less starts
        // the row left of the edge: with a width of 400, a shift of -50 starts at -50 and one of
        // 130 at -270.
        const double from = 2 * std::round((std::fmod(std::fmod(shift, width) + width, width) - width) / 2);
        for (double x = from; x < space_.size.x; x += width) painter.picture(art_.boards, {x, top, width, height});
    }
}

void Dojo::draw_shadow(engine::Painter& painter, Vec2 foot, double radius) const {
    // The transform halves heights, which flattens the circle; the doubled y brings its middle
    // back to the foot.
    painter.transformed({1, 0, 0, 0.5, 0, 0}).circle({foot.x, foot.y * 2}, radius, Color::rgb(0x07111b, 0.6f));
}

void Dojo::draw_wood(engine::Painter painter, Vec2 foot, const Blow& blow) const {
    const Stand* frame = &art_.dummy;
    constexpr double swings = 0.32;
    // The last frame that has begun wins, so the frames have to be in the order of their seconds.
    // They are mirrored for a blow from the right; the still dummy is not.
    for (const Stand& each : art_.blow)
        if (blow.seconds >= each.seconds && blow.seconds < swings) frame = &each;
    draw_stand(painter, art_.things, *frame, foot, frame != &art_.dummy && !blow.from_left);
}

void Dojo::draw_dummy(engine::Painter& painter, Vec2 foot, const Blow& blow, double health) const {
    // Flips about the row of the foot: what stands 100 above it appears 100 below. It is drawn
    // first, so that shadow and dummy lie over it.
    draw_wood(painter.transformed({1, 0, 0, -1, 0, 2 * foot.y}).faded(mirrored), foot, blow);
    draw_shadow(painter, foot, 30);
    draw_wood(painter, foot, blow);

    if (blow.seconds < gilded)  // splinters
        for (int i = 0; i < 12; ++i) {
            // Angle and distance come from i alone, so the splinters keep their places relative to
            // the foot from frame to frame.
            const double turn = i * 0.52 + std::sin(i * 3.1), far = (14 + 15 * std::fmod(i * 0.618, 1)) * 2;
            const Vec2 at = on_art(
                foot + Vec2{std::sin(turn) * far + (blow.from_left ? -16 : 16), std::cos(turn) * far * 0.8 - 88});
            painter.rect({at.x, at.y, i % 3 ? 4. : 6., i % 2 ? 4. : 2.}, Color::rgb(i % 3 ? 0xfff0b0 : 0xf6cb5e));
        }
    const Rect bar{foot.x - 44, foot.y - 172, 88, 6};
    painter.rect(bar, Color::rgb(0x0e1c2d));
    // Here health is a share of the whole, not points: 0.51 of 88 is 44.88 and gives 44, as the
    // bar too goes by pixels of the art.
    painter.rect({bar.x, bar.y, 2 * std::round(bar.width * health / 2), bar.height}, Color::rgb(0x9ddeaf));
}

void Dojo::draw_beam(engine::Painter& painter, Vec2 from, Vec2 to) const {
    constexpr Vec2 high{0, 80};
    painter.line(from - high, to - high, Color::rgb(0xaaffd7, 0.6f), 3);
}

void Dojo::draw_pulse(engine::Painter& painter, Vec2 foot, double part) const {
    const Vec2 middle = foot - Vec2{0, 68};
    const auto ring = [&](double radius, Color color, double width) {
        painter.arc(middle, radius, 0, 2 * engine::pi, color.faded(static_cast<float>(1 - part)), width, 48);
    };
    // Halfway the rings have radii of 106 and 85 and half their strength; at 1 nothing is left of
    // them.
    ring(16 + 180 * part, Color::rgb(0x6bfac9), 5);
    ring(10 + 150 * part, Color::rgb(0xa673ff), 2);
}

}  // namespace game
