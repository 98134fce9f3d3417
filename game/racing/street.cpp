#include "game/racing/street.h"

namespace game {

using engine::Color;
using engine::Vec2;

namespace {

constexpr double verge = 8, kerb = 6.5, road = 6;
constexpr double turning = 0.4;  // bends with arrows on the road

Color rgb(std::uint32_t hex) { return Color::rgb(hex); }

}  // namespace

double chance(int a, int b, int c) {
    std::uint32_t h = static_cast<std::uint32_t>(a) * 0x9E3779B1u ^ static_cast<std::uint32_t>(b) * 0x85EBCA77u ^
                      static_cast<std::uint32_t>(c) * 0xC2B2AE3Du;
    h = (h ^ (h >> 15)) * 0x2C1B3C6Du;
    h = (h ^ (h >> 12)) * 0x297A2D39u;
    return ((h ^ (h >> 15)) >> 8) / 16777216.0;
}

const StreetColors& StreetColors::at(Hour hour) {
    static const StreetColors dusk{
        .sky = {rgb(0x33346f), rgb(0x5d4a8a), rgb(0x9a5f96), rgb(0xd67f90), rgb(0xf7a98b), rgb(0xffd3a0)},
        .people = {1, 0.95f, 0.95f},
        .water = rgb(0x51508c),
        .glint = rgb(0xffd3a0),
        .lawn = {rgb(0x4f7a60), rgb(0x486f5c)},
        .paving = {rgb(0x77708f), rgb(0x6c6686)},
        .verge = {rgb(0x5d8766), rgb(0x527a61)},
        .kerb = {rgb(0xe9fbe0), rgb(0xa585c8)},
        .road = {rgb(0x4a4c66), rgb(0x50526b)},
        .dash = rgb(0xe6dccf),
        .edge = rgb(0xc7ccd8),
        .pool = rgb(0xffe9d8)};
    static const StreetColors night{
        .sky = {rgb(0x0b1130), rgb(0x111934), rgb(0x1f2a58), rgb(0x33346f), rgb(0x4f4184), rgb(0x75518f)},
        .people = {0.92f, 0.90f, 1},
        .water = rgb(0x101c3e),
        .glint = rgb(0x6be3d4),
        .lawn = {rgb(0x2e5b52), rgb(0x2a5350)},
        .paving = {rgb(0x3a4164), rgb(0x343a5c)},
        .verge = {rgb(0x426b58), rgb(0x38624f)},
        .kerb = {rgb(0xbff7d9), rgb(0x977bbe)},
        .road = {rgb(0x283e4b), rgb(0x2b414d)},
        .dash = rgb(0xbad1c3),
        .edge = rgb(0x5f739f),
        .pool = rgb(0xffe9d8)};
    return hour == Hour::dusk ? dusk : night;
}

Street::Street(const Course& course, const RaceScenery& scenery) : course_(course), scenery_(scenery) {
    for (int i = 0; i < course.count(); ++i) {
        const Vec2 sum = course.right_of(i - 1) + course.right_of(i);
        sides_.push_back(sum / std::max(0.5, dot(sum, course.right_of(i))));
    }
    for (int i = 0; i < course.count(); ++i) land_.push_back(land_beside(i));
}

char Street::bank(int node, double side) const {
    const RaceScenery::Bank& both = scenery_.banks[std::size_t(node)];
    return side > 0 ? both.right : both.left;
}

double Street::land_beside(int node) const {
    constexpr double farthest = 110, step = 4, overlap = 10;  // metres
    const Vec2 away = course_.right_of(node) * (bank(node, 1) == 'q' ? -1 : 1);
    double land = scenery_.quay;
    for (; land < farthest; land += step) {
        const Vec2 there = course_.node(node) + away * land;
        if (std::ranges::any_of(course_.nodes, [&](Vec2 other) { return (other - there).length() < land - overlap; }))
            break;
    }
    return land;
}

bool Street::faces(int node, Vec2 viewer) const {
    const double aside = dot(viewer - course_.node(node), course_.right_of(node));
    return bank(node, aside) != 'q';
}

double Street::bend(int node) const {
    const Vec2 soon = course_.node(node + 6) - course_.node(node + 5);
    return dot(soon, course_.right_of(node)) / soon.length();
}

// ---- The ground

void Street::strip(ChasePen& pen, int node, double from, double to, Color color) const {
    const Vec2 a = course_.node(node), b = course_.node(node + 1);
    const Vec2 ra = sides_[std::size_t(node)], rb = sides_[std::size_t((node + 1) % course_.count())];
    pen.fill({pen.corner(a + ra * from), pen.corner(b + rb * from), pen.corner(b + rb * to), pen.corner(a + ra * to)},
             color);
}

void Street::draw_ground(ChasePen& pen, int node, const StreetColors& colors) const {
    const std::size_t odd = std::size_t(node & 1);
    for (const double side : {-1.0, 1.0}) {
        const char here = bank(node, side);
        strip(pen, node, 0, side * (here == 'q' ? scenery_.quay : land_[std::size_t(node)]),
              here == 'c' ? colors.paving[odd] : colors.lawn[odd]);
        if (here == 'q') strip(pen, node, side * (scenery_.quay - 0.7), side * scenery_.quay, colors.edge);
        if (here == 'c')
            for (const double seam : {10.5, 13.5, 16.5, 19.5})
                strip(pen, node, side * seam, side * (seam + 0.15), colors.edge.faded(0.3f));
        for (int k = 0; k < 9; ++k) {  // petals
            const Vec2 way = course_.node(node + 1) - course_.node(node), right = course_.right_of(node);
            const Vec2 at = course_.node(node) + way * chance(node, k, 72 + (side > 0)) +
                            right * (side * (8.2 + 8 * chance(node, k, 70 + (side > 0))));
            if (pen.camera.seen(at).depth > 45) continue;  // less than a pixel
            const Vec2 r = right * 0.09, f = Vec2{-r.y, r.x} * 1.4;
            pen.fill({pen.corner(at - r - f), pen.corner(at + r - f), pen.corner(at + r + f), pen.corner(at - r + f)},
                     tone(art::sakura, k % 3 ? 3 : 4, 0.7f));
        }
    }
}

void Street::draw_road(ChasePen& pen, int node, const StreetColors& colors) const {
    const std::size_t odd = std::size_t(node & 1);
    strip(pen, node, -verge, verge, colors.verge[odd]);
    strip(pen, node, -road, road, colors.road[odd]);
    for (int k = 0; k < 3; ++k) {  // worn streaks: they make speed
        const double aside = (chance(node, k, 51) - 0.5) * 11;
        strip(pen, node, aside, aside + 0.16, colors.dash.faded(0.14f));
    }
}

void Street::draw_marks(ChasePen& pen, int node, const StreetColors& colors) const {
    const bool pair = (node & 3) >= 2;
    for (const double side : {-1.0, 1.0}) strip(pen, node, side * road, side * kerb, colors.kerb[pair]);
    if (std::abs(bend(node)) > turning) {  // arrows of light where the road is about to turn
        const Vec2 at = course_.node(node), right = course_.right_of(node), ahead{-right.y, right.x};
        std::array<ChasePen::Corner, 6> arrow;
        constexpr Vec2 shape[] = {{-1.5, 0}, {0, 1.7}, {1.5, 0}, {1.5, -1.1}, {0, 0.6}, {-1.5, -1.1}};
        for (std::size_t i = 0; i < arrow.size(); ++i)
            arrow[i] = pen.corner(at + right * shape[i].x + ahead * shape[i].y);
        pen.fill(arrow, tone(node & 1 ? art::neon : art::sakura, 3, 0.5f));
    } else if (!pair) {
        strip(pen, node, -0.13, 0.13, colors.dash);
    }
    for (int k = 0; node == course_.start && k < 12; ++k)
        strip(pen, node, k - 6, k - 5, k & 1 ? rgb(0xdef3dc) : tone(art::night, 1));
    if (node % 8 != 2) return;
    for (const double side : {-1.0, 1.0})  // where the lamps shine
        for (const double radius : {5.5, 3.2}) {
            std::array<ChasePen::Corner, 20> ring;
            for (std::size_t k = 0; k < ring.size(); ++k) {
                const double angle = double(k) * engine::pi / 10;
                ring[k] = pen.corner(course_.node(node) + course_.right_of(node) * (side * kerb) +
                                     Vec2{std::sin(angle), std::cos(angle)} * radius);
            }
            pen.fill(ring, colors.pool.faded(0.09f));
        }
}

// ---- What stands upright

void Street::draw_house(ChasePen& pen, const RaceScenery::House& house, Hour hour) const {
    const engine::TextureRef& page = scenery_.walls[std::size_t(hour)];
    pen.board(page, scenery_.sides[house.kind], house.away, house.corner, 0, house.height);
    pen.board(page, scenery_.fronts[house.kind], house.corner, house.along, 0, house.height);
    if (!house.sign) return;
    constexpr double wide = 2.25, high = 11.75, above = 6;  // metres
    const Vec2 away = house.away - house.corner, to_road = away * (-wide / away.length());
    const std::size_t kind = house.kind % scenery_.signs.size();
    pen.board(page, scenery_.signs[kind], house.corner, house.corner + to_road, above, above + high);
}

void Street::draw_gate(ChasePen& pen, Hour hour) const {
    constexpr double half = 8.5, high = 10;  // metres
    const Vec2 at = course_.node(course_.start);
    Vec2 right = course_.right_of(course_.start) * half;
    if (pen.camera.seen(at + right).aside < pen.camera.seen(at - right).aside) right = right * -1;  // from behind
    pen.board(scenery_.walls[std::size_t(hour)], scenery_.gate, at - right, at + right, 0, high);
}

}  // namespace game
