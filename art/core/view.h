#pragma once
// The one camera and the one sun of all pictures, from ports/pixel-landscape-v1/view-v1.json. Baking is orthographic:
// in the camera's frame x is right, y up in the picture, z nearness.
#include "art/core/numbers.h"
#include "engine/base/json.h"

namespace art {

inline constexpr const char* view_file = "ports/pixel-landscape-v1/view-v1.json";

struct View {
    double pitch = 30, pixels_per_metre = 48;
    double distance = 6.45;  // metres from the camera to the point that a sprite stands on
    double sin_pitch = 0.5, cos_pitch = 0.8660254037844386;
    Vec3 to_sun;  // in the camera's frame

    static View read(const engine::Json& file);

    Vec3 seen(Vec3 p) const { return {p.x, p.y * cos_pitch - p.z * sin_pitch, p.y * sin_pitch + p.z * cos_pitch}; }
    Axes seen(const Axes& a) const { return {seen(a.x), seen(a.y), seen(a.z)}; }
    Frame seen(const Frame& f) const { return {seen(f.at), seen(f.axes)}; }
    // Back to the world.
    Vec3 unseen(Vec3 p) const { return {p.x, p.y * cos_pitch + p.z * sin_pitch, p.z * cos_pitch - p.y * sin_pitch}; }
};

}  // namespace art
