// Turns the things on the stage into sprites, each pixel with the light that falls on it.
#include "art/gallery/stage.h"

namespace art::gallery {
namespace {

constexpr int parts_a_layer = 64, layers_a_thing = 64;  // for numbers that tell all parts on the stage apart
constexpr std::uint8_t leaves_part = 250;
constexpr double leaf_spacing = 4.2;
constexpr Light unlit{-1, 0, 0};

Vec3 divided(Vec3 a, Vec3 b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }

struct Extent {
    Vec3 low{1e9, 1e9, 1e9}, high{-1e9, -1e9, -1e9};
    void cover(Vec3 p, Vec3 r) {
        low = {std::min(low.x, p.x - r.x), std::min(low.y, p.y - r.y), std::min(low.z, p.z - r.z)};
        high = {std::max(high.x, p.x + r.x), std::max(high.y, p.y + r.y), std::max(high.z, p.z + r.z)};
    }
};

struct Leaf {
    double x = 0, y = 0, radius = 0, nearness = -1e9;
    Paint paint = clear;
    Light tint;
};

}  // namespace

// Finds a thing's solids in the world and the size of its sprite.
void Stage::settle(Actor& a, int number) const {
    Extent in_world, seen;
    const auto cover = [&](Vec3 middle, double r) {
        in_world.cover(middle, {r, r, r});
        seen.cover(view_.seen(middle), {r, r, r});
    };
    const Thing& thing = a.thing;
    for (std::size_t layer = 0; layer < thing.layers.size(); layer++)
        for (std::size_t part = 0; part < thing.layers[layer].parts.size(); part++)
            for (Solid s : thing.layers[layer].parts[part].solids) {
                if (s.op == Op::join) cover(thing.axes * s.middle, s.reach);
                s.frame = {thing.at + thing.axes * s.frame.at, thing.axes * s.frame.axes};
                s.middle = thing.at + thing.axes * s.middle;
                const int id =
                    (number * layers_a_thing + static_cast<int>(layer)) * parts_a_layer + static_cast<int>(part);
                a.solids.push_back({s, id});
            }
    for (const Cloud& c : thing.clouds) cover(c.at, std::max({c.size.x, c.size.y, c.size.z}) + 6);
    a.middle = (in_world.low + in_world.high) * 0.5 + thing.at;
    a.radius = (in_world.high - in_world.low).length() * 0.5;
    const int left = whole(-seen.low.x) + 4, above = whole(seen.high.y) + 4;
    a.sprite = Sprite(left + whole(seen.high.x) + 4, above + whole(-seen.low.y) + 4, left, above);
    a.tints = Grid<Light>(a.sprite.width, a.sprite.height, unlit);
}

// One ray a pixel: a layer's own solids give the shape, the stage gives the light.
void Stage::render_solids(const Actor& a, int layer, Shot& into) const {
    const Vec3 home = screen(a.thing.at), sight = view_.unseen({0, 0, -1});
    Neighbours mine, near;
    for (const Placed& s : a.solids)
        if (s.part / parts_a_layer % layers_a_thing == layer) mine.push_back(&s);
    for (int y = 0; y < into.sprite.height; y++)
        for (int x = 0; x < into.sprite.width; x++) {
            const double column = home.x + x - into.sprite.foot_x + 0.5, row = home.y + y - into.sprite.foot_y + 0.5;
            if (column < 0 || row < 0 || !holds(static_cast<int>(column), static_cast<int>(row))) continue;
            double start = -1e9, end = 1e9;
            near.clear();
            for (const Placed* s : mine) {
                const Vec3 c = screen(s->solid.middle);
                const double dx = c.x - column, dy = c.y - row, r = s->solid.reach + s->solid.blend + 1;
                if (dx * dx + dy * dy > r * r) continue;
                near.push_back(s);
                if (s->solid.op == Op::join) start = std::max(start, c.z + r), end = std::min(end, c.z - r);
            }
            if (start < end) continue;
            Vec3 p = world(column, row, start);
            double d = 1, gone = 0;
            for (int i = 0; i < 160 && gone < start - end && (d = distance(near, p)) > 0.04; i++) {
                const double step = std::max(d * 0.85, 0.05);
                p = p + sight * step;
                gone += step;
            }
            const Placed* hit = nullptr;
            if (d > 0.04 || (distance(near, p, &hit), !hit)) continue;

            const int number = hit->part % parts_a_layer;
            const Part& part = a.thing.layers[static_cast<std::size_t>(layer)].parts[static_cast<std::size_t>(number)];
            Vec3 n = normal(near, p);
            if (part.puffy > 0) n = unit(mix(n, unit(p - a.thing.at - part.middle), part.puffy));
            const Material m = material(near, p, *hit);
            // The sun of all sprites models shapes, in the shade, too.
            const double form = dot(view_.seen(n), view_.to_sun) - crease_shade * crease(near, p, n) - part.shade;
            const bool small = hit->solid.reach < 45;
            const Lit lit = m.finish == Finish::glow ? Lit{0, {1, 1, 1}} : light(p, n, small ? hit->solid.middle : p);
            const int tone = m.low + tone_of(m, form, view_.seen(n), view_.to_sun) + lit.lift;
            into.sprite.at(x, y) = {paint(m.ramp, tone), static_cast<std::uint8_t>(layer * 32 + number),
                                    static_cast<std::int16_t>((screen(p).z - home.z) * 16)};
            into.tints.at(x, y) = lit.tint;
        }
}

// Foliage takes one ray a leaf: a disc some seven pixels wide with one tone, one depth and one light.
void Stage::render_clouds(const Actor& a, Shot& into) const {
    const Vec3 home = screen(a.thing.at), sight = view_.unseen({0, 0, -1}), to_sun = view_.unseen(view_.to_sun);
    Extent crown;
    for (const Cloud& c : a.thing.clouds) crown.cover(c.at, c.size);
    Grid<Leaf> leaves(static_cast<int>(into.sprite.width / leaf_spacing) + 2,
                      static_cast<int>(into.sprite.height / leaf_spacing) + 2);
    for (int j = 0; j < leaves.height; j++)
        for (int i = 0; i < leaves.width; i++) {
            Leaf& leaf = leaves.at(i, j);
            leaf.x = (i + 0.15 + 0.7 * chance(i, j, 1)) * leaf_spacing;
            leaf.y = (j + 0.15 + 0.7 * chance(i, j, 2)) * leaf_spacing;
            leaf.radius = leaf_spacing * (0.72 + 0.25 * chance(i, j, 3));
            const Vec3 from =
                world(home.x + leaf.x - into.sprite.foot_x, home.y + leaf.y - into.sprite.foot_y, home.z + 400) -
                a.thing.at;
            const Cloud* best = nullptr;
            double far = 1e9, in, out;
            for (const Cloud& c : a.thing.clouds)
                if (c.crosses(from, sight, in, out) && in < far) far = in, best = &c;
            if (!best) continue;
            const Vec3 p = from + sight * far, n = unit(divided(divided(p - best->at, best->size), best->size));
            const Vec3 in_crown = divided(p - (crown.low + crown.high) * 0.5, (crown.high - crown.low) * 0.5);
            double form = 0.33 + 0.34 * dot(n, to_sun) + 0.22 * dot(in_crown, to_sun) + 0.14 * chance(i, j, 4);
            for (const Cloud& c : a.thing.clouds)
                if (c.crosses(p + n * 2.4, to_sun, in, out) && in > -4) {
                    form -= 0.2;
                    break;
                }
            const int tone = (form < 0.26 ? 1 : form < 0.5 ? 2 : form < 0.76 ? 3 : 4) + best->material.low;
            leaf.nearness = screen(p + a.thing.at).z - home.z;
            leaf.paint = paint(best->material.ramp, tone);
            leaf.tint = light(p + a.thing.at + n * 3, n, p + a.thing.at).tint;
        }
    for (int y = 0; y < into.sprite.height; y++)
        for (int x = 0; x < into.sprite.width; x++) {
            const Leaf* top = nullptr;
            const int ci = static_cast<int>(x / leaf_spacing), cj = static_cast<int>(y / leaf_spacing);
            for (int j = std::max(0, cj - 2); j <= std::min(leaves.height - 1, cj + 2); j++)
                for (int i = std::max(0, ci - 2); i <= std::min(leaves.width - 1, ci + 2); i++) {
                    const Leaf& leaf = leaves.at(i, j);
                    const double dx = x + 0.5 - leaf.x, dy = y + 0.5 - leaf.y;
                    const bool covers = leaf.paint != clear && dx * dx + dy * dy < leaf.radius * leaf.radius;
                    if (covers && (!top || leaf.nearness > top->nearness)) top = &leaf;
                }
            if (!top || top->nearness * 16 <= into.sprite.at(x, y).depth) continue;
            into.sprite.at(x, y) = {top->paint, leaves_part, static_cast<std::int16_t>(top->nearness * 16)};
            into.tints.at(x, y) = top->tint;
        }
}

// Layers merge by depth, then comes the ink.
void Stage::bake(Actor& a) const {
    for (std::size_t layer = 0; layer < a.thing.layers.size(); layer++) {
        Shot shot{Sprite(a.sprite.width, a.sprite.height, a.sprite.foot_x, a.sprite.foot_y),
                  Grid<Light>(a.sprite.width, a.sprite.height, unlit)};
        render_solids(a, static_cast<int>(layer), shot);
        if (layer == 0 && !a.thing.clouds.empty()) render_clouds(a, shot);
        calm(shot.sprite);
        if (layer == 0 && a.thing.stamp) a.thing.stamp(shot.sprite);
        for (std::size_t i = 0; i < shot.sprite.cells.size(); i++)
            if (shot.sprite.cells[i].depth > a.sprite.cells[i].depth) {
                a.sprite.cells[i] = shot.sprite.cells[i];
                a.tints.cells[i] = shot.tints.cells[i];
            }
    }
    a.sprite = inked(a.sprite);
    const Grid<Light> before = a.tints;  // ink and filled holes take the light beside them
    for (int y = 0; y < a.sprite.height; y++)
        for (int x = 0; x < a.sprite.width; x++) {
            Light& tint = a.tints.at(x, y);
            for (auto [i, j] : {std::pair{x, y + 1}, {x + 1, y}, {x - 1, y}, {x, y - 1}})
                if (tint.r < 0 && before.holds(i, j)) tint = before.at(i, j);
            tint = at_least(tint, a.thing.least);
        }
}

}  // namespace art::gallery
