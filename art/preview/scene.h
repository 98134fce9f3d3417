#pragma once
// The game's camera and light for the preview: the same formulas, read from the same files.
#include <string>
#include <vector>

#include "art/core/bakery.h"
#include "art/core/picture.h"
#include "art/core/view.h"

namespace art::preview {

struct Rgb {
    double r = 0, g = 0, b = 0;

    friend Rgb operator+(Rgb a, Rgb b) { return {a.r + b.r, a.g + b.g, a.b + b.b}; }
    friend Rgb operator*(Rgb a, Rgb b) { return {a.r * b.r, a.g * b.g, a.b * b.b}; }
    friend Rgb operator*(Rgb a, double f) { return {a.r * f, a.g * f, a.b * f}; }
};
Rgb rgb(std::uint32_t hex);
std::uint32_t hex(Rgb c);
Rgb mix(Rgb a, Rgb b, double t);

// A point on the screen, and how large what stands there is drawn; 0: too near to be drawn.
struct Spot {
    double x = 0, y = 0, scale = 0;
};

class Camera {
public:
    Camera(Tray& tray, double x, double z, int quarter);

    Vec3 local(double x, double z) const;  // x to the right, z toward the viewer
    Spot project(double x, double height, double z) const;
    Vec3 ground(double screen_x, double screen_y) const;  // the point seen there
    double distance(double x, double z) const { return focal - view.cos_pitch * local(x, z).z; }
    int order(double x, double z) const { return 1500 + static_cast<int>(local(x, z).z * 32); }

    View view;
    double focal, near, fog_start, fog_end;
    std::uint32_t fog[2];  // by day, by night
    double focus_x, focus_z, anchor_x = 640, anchor_y = 576, horizon;
    int quarter;

private:
    double c_, s_;
};

struct Lamp {
    Vec3 at;
    Rgb colour;
    double range;
};

class Light {
public:
    Light(Tray& tray, bool night);

    Rgb ground(double x, double z) const;  // what the colours of the ground are multiplied with
    Rgb pool(Vec3 p) const;                // and what is added to that around a lamp at night

    bool night;
    Vec3 ray;  // the way of the sunlight
    double shade;
    std::vector<Lamp> lamps;

private:
    Rgb base_;
};

}  // namespace art::preview
