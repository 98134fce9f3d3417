#pragma once
// Plays one clip of a person at a time, by what the person does. Steps are as quick as it is fast, so that no foot
// slides.
#include "extras/models/motion.h"

namespace models {

class PersonClips {
public:
    // Both have to outlive it. `scale`: how large the model stands.
    PersonClips(engine::model::Skeleton& skeleton, const Motion& motion, double scale = 1)
        : skeleton_(skeleton), motion_(motion), scale_(scale) {}

    // "idle", "walk", "jog", "jump_start", "jump_loop", "jump_land", "punch_jab", "punch_cross"; any other: "idle"
    void animate(const std::string& deed, double dt, double speed);

private:
    double rate(const std::string& deed, double speed) const;

    engine::model::Skeleton& skeleton_;
    const Motion& motion_;
    const double scale_;
    std::string deed_;
    double time_ = 0;
};

}  // namespace models
