#pragma once
// Poses a figure at chosen times of a clip, with its clothes as if the clip had run at sixty steps a second until then:
// the same picture each time, for whoever draws frames of it.
#include "extras/models/clip_mixer.h"
#include "extras/models/garment_sway.h"

namespace models {

class GarmentBake {
public:
    explicit GarmentBake(const GarmentSway::Data& data) : sway_(data) {}

    // Of what is worn, the garments that are to be seen.
    engine::Result<void> configure(engine::model::Node& model, engine::model::Skeleton& skeleton,
                                   std::vector<GarmentSway::Worn> worn, std::string_view model_sha256, double units);
    // Lets the clothes settle into the clip before its time 0.
    engine::Result<void> prepare(ClipMixer& playback, std::string clip, double length, bool loop, double root_speed);
    engine::Result<void> sample(double seconds);  // never back in time
    engine::Result<void> refresh();               // the garments' own materials again, and where legs and hands are

    std::function<void(double)> pose_callback;  // after each pose, with the time that doesn't wrap
    int steps() const { return steps_; }        // since the last prepare
    std::int64_t tick() const { return tick_; }
    const GarmentSway& sway() const { return sway_; }
    engine::Json snapshot() const;  // how far it is, and how each garment hangs

private:
    void pose(double seconds);
    engine::Result<void> step();

    GarmentSway sway_;
    engine::Handle<engine::model::Node> model_;
    ClipMixer* playback_ = nullptr;
    std::string clip_;
    double duration_ = 0, speed_ = 0, requested_ = 0;
    bool looping_ = false;
    std::int64_t tick_ = 0;
    int steps_ = 0;
};

}  // namespace models
