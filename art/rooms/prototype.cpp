/*
 * Makes the pieces of a floor into prototypes. Ground, walls and blocks become faces in metres,
 * each tied to a frame whose picture covers the faces as the tilted view shows them; faces must
 * exist before their frame is fitted or the piece measured. Things get no faces: they are drawn
 * from each quarter turn, brought to one size with their feet on the same spot, and widened where
 * a lamp needs room for its halo.
 */
#include "art/rooms/prototype.h"

#include "art/robots/robots.h"

namespace art::rooms {
namespace {

constexpr Vec3 up{0, 1, 0}, front{0, 0, 1}, right{1, 0, 0};
// Of the 30 degrees from which all is seen; the sine is the 0.5 in show().
constexpr double cos_pitch = 0.8660254037844386;

// A rectangle from its upper left corner, seen from where `along` leads to the right.
Face face(Vec3 corner, Vec3 along, Vec3 down, int frame) {
    // The cross product taken in this order points toward the viewer: down -y and along +x give
    // +z.
    return {{corner, corner + along, corner + along + down, corner + down}, unit(cross(down, along)), frame};
}

// The same in parts of at most a metre along its upper edge, so that whoever is behind it stays there.
void add_parts(Prototype& piece, Vec3 corner, Vec3 along, Vec3 down, int frame) {
    // An edge of 2.4 m makes three parts of 0.8. The small allowance keeps an edge of exactly one
    // metre, a little too long by rounding, from being cut in two.
    const int parts = static_cast<int>(std::ceil(along.length() - 0.001));
    for (int i = 0; i < parts; i++)
        piece.faces.push_back(
            face(corner + along * (static_cast<double>(i) / parts), along * (1.0 / parts), down, frame));
}

// One picture fills all that the faces of its frame take up in the view.
void show(Prototype& piece, int frame, Picture picture) {
    // Starts inside out, so the first point sets all four bounds. The frame needs at least one
    // face.
    double x0 = 1e9, x1 = -1e9, y0 = 1e9, y1 = -1e9;
    const Axes turned = yaw(90 * frame);
    for (const Face& f : piece.faces) {
        if (f.frame != frame) continue;
        for (const Vec3 point : f.points) {
            const Vec3 p = turned * point;
            // Goes down the view: a metre of floor toward the viewer takes up 0.5, a metre of
            // height 0.866 upward.
            const double y = p.z * 0.5 - p.y * cos_pitch;
            x0 = std::min(x0, p.x), x1 = std::max(x1, p.x), y0 = std::min(y0, y), y1 = std::max(y1, y);
        }
    }
    piece.frames[static_cast<std::size_t>(frame)] = {std::move(picture), (x0 + x1) / 2, (y0 + y1) / 2, x1 - x0,
                                                     y1 - y0};
}

void measure(Prototype& piece) {
    piece.low = piece.high = piece.faces[0].points[0];
    for (const Face& f : piece.faces)
        for (const Vec3 p : f.points) {
            piece.low = {std::min(piece.low.x, p.x), std::min(piece.low.y, p.y), std::min(piece.low.z, p.z)};
            piece.high = {std::max(piece.high.x, p.x), std::max(piece.high.y, p.y), std::max(piece.high.z, p.z)};
        }
}

Picture painted(void (*paint)(Board&), double width, double height) {
    Board board(width, height);
    paint(board);
    return board.art;
}

}  // namespace

// Of the area only width and depth count; the piece itself begins at the origin.
Prototype ground_piece(const std::string& id, const Area& area, Picture picture) {
    Prototype piece{id, {}, {}, {face({}, right * area.width, front * area.depth, 0)}, {}};
    show(piece, 0, std::move(picture));
    measure(piece);
    return piece;
}

// By night this may be asked only of tiles that have a painter for it; there is no falling back on
// the day's, as walls do.
Prototype tile_piece(const Tile& tile, bool by_night) {
    return ground_piece(tile.name + std::string(by_night ? "-by-night" : ""), {0, 0, tile.width, tile.depth},
                        painted(by_night ? tile.paint_by_night : tile.paint, tile.width, tile.depth));
}

Prototype wall_piece(const Plan::Wall& wall, bool by_night) {
    Prototype piece;
    Picture picture(whole(wall.length() * Board::texels), whole(wall_height * Board::texels));
    double at = 0;
    for (const Panel* const panel : wall.panels) {  // a face each, so that what is near hides what is far
        piece.id += (piece.id.empty() ? "" : "+") + std::string(panel ? panel->name : "gap");
        if (panel) {
            const auto paint = by_night && panel->paint_by_night ? panel->paint_by_night : panel->paint;
            stamp(picture, painted(paint, panel_width, wall_height), whole(at * Board::texels), 0);
            const Face& seen =
                piece.faces.emplace_back(face({at, wall_height, 0}, right * panel_width, up * -wall_height, 0));
            // Swapping left and right corners keeps the points clockwise as seen from behind,
            // while the picture stays where it is and so appears mirrored.
            if (panel->thin) {
                Face back = seen;
                std::swap(back.points[0], back.points[1]), std::swap(back.points[2], back.points[3]);
                back.normal = front * -1;
                piece.faces.push_back(std::move(back));
            }
        }
        at += panel_width;
    }
    if (by_night) piece.id += "-by-night";
    // Set by hand rather than by show(), which would fit the picture to the faces alone: a gap at
    // either end has no face, but its empty 3 m are part of the picture.
    piece.frames[0] = {std::move(picture), at / 2, -wall_height * cos_pitch / 2, at, wall_height * cos_pitch};
    measure(piece);
    return piece;
}

std::array<Prototype, 2> block_pieces(const Block& block) {
    const double x = block.size.x / 2, y = block.size.y, z = block.size.z / 2;
    const Vec3 wide = right * block.size.x, deep = front * block.size.z, down = up * -y;
    // Frames 0 to 3 of the sides are front, left, back and right. The back is painted like the
    // front, and both flanks share one picture, as wide as the block is deep.
    Prototype sides{block.name, {}, {}, {}, {}}, top{std::string(block.name) + "-top", {}, {}, {}, {}};
    add_parts(sides, {-x, y, z}, wide, down, 0), add_parts(sides, {-x, y, -z}, deep, down, 1);
    add_parts(sides, {x, y, -z}, wide * -1, down, 2), add_parts(sides, {x, y, z}, deep * -1, down, 3);
    add_parts(top, {-x, y, -z}, wide, deep, 0);
    for (int frame = 0; frame < 4; frame++)
        show(sides, frame, frame % 2 ? painted(block.side, block.size.z, y) : painted(block.front, block.size.x, y));
    show(top, 0, painted(block.top, block.size.x, block.size.z));
    measure(sides), measure(top);
    return {sides, top};
}

namespace {

// What a lamp does to the air around it.
void glow(Picture& picture, double x, double y, double radius) {
    // The smaller round goes over the larger, so the light grows toward the lamp. Pixels with an
    // alpha of 250 or more, the thing itself, keep their colour.
    for (const double r : {radius, radius * 0.66})
        for (int j = 0; j < picture.height; j++)
            for (int i = 0; i < picture.width; i++) {
                const double u = (i + 0.5 - x) / r, v = (j + 0.5 - y) / r;
                Colour& c = picture.at(i, j);
                if (u * u + v * v < 1 && c >> 24 < 250) c = veil(gold, 3, c ? 17 : 9);
            }
}

// Equally large, foot on foot.
void align(std::vector<place::Stand>& all) {
    // Takes the most that any picture has on each side of its foot. Feet at 10 of 30 and at 14 of
    // 24 pixels give 14 + 20, so both become 34 wide.
    int left = 0, beyond = 0, above = 0, below = 0;
    for (const place::Stand& d : all) {
        left = std::max(left, d.foot_x), beyond = std::max(beyond, d.art.width - d.foot_x);
        above = std::max(above, d.foot_y), below = std::max(below, d.art.height - d.foot_y);
    }
    for (place::Stand& d : all) {
        Picture art(left + beyond, above + below);
        stamp(art, d.art, left - d.foot_x, above - d.foot_y);
        d = {art, left, above};
    }
}

std::vector<place::Stand> draw(const Thing& thing, int turn, const View& view) {
    std::vector<place::Stand> out;
    // A robot has its two poses as pictures, whatever number the thing names, and its build is
    // never called.
    if (thing.robot >= 0) {
        for (const robots::Hop pose : {robots::Hop::rest, robots::Hop::down})
            out.push_back(robots::draw(thing.robot, pose, 2 * turn, view));
    } else {
        const place::Thing model{thing.name, "", thing.build, {}, thing.pictures, thing.seconds};
        for (const place::Baked& b : place::bake(model, turn, view))
            out.push_back({b.colours, b.sprite.foot_x, b.sprite.foot_y});
    }
    align(out);
    return out;
}

}  // namespace

Prototype thing_piece(const Thing& thing, const View& view) {
    constexpr double least = 0.3;  // of what has no body
    const Vec3 half{std::max(thing.size.x / 2, least), 0, std::max(thing.size.z / 2, least)};
    Prototype piece{thing.name, half * -1, half + up * std::max(thing.size.y, least), {}, {}, thing.seconds};
    const double metre = view.pixels_per_metre, halo = thing.halo * metre;
    const int rim = whole(halo);
    for (int turn = 0; turn < 4; turn++) {
        Shot& shot = piece.frames[static_cast<std::size_t>(turn)];
        // Turn 0 must have been drawn by now, since the others copy it. From behind, a front-only
        // thing gets a single empty pixel.
        if (thing.sides != Thing::all && turn > 0) {
            shot = piece.frames[0];
            if (thing.sides == Thing::front && turn == 2) shot.picture = Picture(1, 1);
            continue;
        }
        for (const place::Stand& drawn : draw(thing, turn, view)) {
            Picture picture(drawn.art.width + 2 * rim, drawn.art.height + 2 * rim);
            stamp(picture, drawn.art, rim, rim);
            // The rim added on all sides moves the foot by as much; without this the thing would
            // stand beside its place.
            const double foot_x = drawn.foot_x + rim, foot_y = drawn.foot_y + rim;
            if (halo > 0) glow(picture, foot_x, foot_y - thing.halo_at * metre * view.cos_pitch, halo);
            // The first picture settles place and size for the whole movement; the rest rely on
            // being equally large.
            if (shot.picture.cells.empty())
                shot = {picture,
                        (picture.width / 2.0 - foot_x) / metre,
                        (picture.height / 2.0 - foot_y) / metre,
                        picture.width / metre,
                        picture.height / metre,
                        metre,
                        {}};
            else
                shot.next.push_back(picture);
        }
    }
    return piece;
}

}  // namespace art::rooms
