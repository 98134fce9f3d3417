#include "art/core/view.h"

namespace art {

View View::read(const engine::Json& file) {
    View v;
    v.pitch = file.at("pitchDegrees").get<double>();
    v.pixels_per_metre = file.at("pixelsPerMeter").get<double>();
    v.distance = file.at("cameraDistanceMeters").get<double>();
    v.sin_pitch = sine(v.pitch);
    v.cos_pitch = cosine(v.pitch);
    const engine::Json& sun = file.at("sun");
    v.to_sun = v.seen(unit({sun.at(0).get<double>(), sun.at(1).get<double>(), sun.at(2).get<double>()}));
    return v;
}

}  // namespace art
