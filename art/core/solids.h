#pragma once
// Everything is modelled from simple solids. A Sculpt is a list of parts: the solids of one part melt into each other,
// and where one part hides another there may be ink. One unit is whatever the renderer takes for a pixel.
#include <vector>

#include "art/core/numbers.h"
#include "art/core/palette.h"

namespace art {

// How a surface takes the light: how much it needs for its second, third and fourth tone.
enum class Finish : std::uint8_t { matte, soft, satin, silk, metal, jelly, glow };

// A material paints with the tones low, low + 1, low + 2 of its ramp, and low + 3 where it shines.
struct Material {
    Ramp ramp = stone;
    std::uint8_t low = 0;
    Finish finish = Finish::matte;
};

enum class Shape : std::uint8_t { ball, limb, box, cone };
enum class Op : std::uint8_t { join, cut, paint };  // paint gives the surface inside the solid another material

struct Solid {
    Shape shape;
    Op op;
    Material material;
    Frame frame;
    Vec3 size;
    double r1, r2;
    double blend;  // how softly it joins what the part already has
    Vec3 middle;   // no point of it lies farther from here than reach
    double reach;

    double distance(Vec3 p) const;
};

// Solids of several parts that stand together. Where many are asked at once, they lie sorted by part.
struct Placed {
    Solid solid;
    int part;
};
using Neighbours = std::vector<const Placed*>;

// How far p is from their surface; hit becomes the solid it belongs to.
double distance(const Neighbours& near, Vec3 p, const Placed** hit = nullptr);
Vec3 normal(const Neighbours& near, Vec3 p);
Material material(const Neighbours& near, Vec3 p, const Placed& hit);
// How closed in the surface at p is, from 0 to 1.
double crease(const Neighbours& near, Vec3 p, Vec3 normal);

struct Part {
    std::vector<Solid> solids;
    double shade = 0;  // darkens the whole part, as behind a body
    // Bends the normals toward those of a ball around middle, which calms hair and leaves.
    double puffy = 0;
    Vec3 middle;
};

struct Sculpt {
    std::vector<Part> parts;

    Sculpt& part(double shade = 0);
    Sculpt& puffy(Vec3 middle, double how);
    // What the next solids of this part do.
    Sculpt& join() { return set(Op::join); }
    Sculpt& cut() { return set(Op::cut); }
    Sculpt& paint() { return set(Op::paint); }

    Sculpt& ball(const Frame& f, Vec3 at, Vec3 radii, Material m, double blend = 1);
    Sculpt& box(const Frame& f, Vec3 at, Vec3 half, double round, Material m, double blend = 0);
    // From a ball of radius r1 to one of radius r2.
    Sculpt& limb(Vec3 from, Vec3 to, double r1, double r2, Material m, double blend = 1);
    // Stands on at, r1 wide below and r2 above; flat squeezes it from front to back.
    Sculpt& cone(const Frame& f, Vec3 at, double height, double r1, double r2, double flat, double round, Material m,
                 double blend = 0);

private:
    Sculpt& set(Op op) {
        op_ = op;
        return *this;
    }
    Sculpt& add(Solid solid);

    Op op_ = Op::join;
};

}  // namespace art
