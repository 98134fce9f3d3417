#pragma once
// Plays clips on a skeleton, one after another, and lets each fade into the next. Somebody else's clock can say where
// the chosen clip stands.
#include <set>

#include "extras/models/motion.h"

namespace models {

class ClipMixer {
public:
    // Both have to outlive it. `scale`: how large the model stands, which its steps go by.
    ClipMixer(engine::model::Skeleton& skeleton, const Motion& motion, double scale = 1);

    // A frame of a figure whose clip and time come from outside.
    void frame(const std::string& clip, double dt, double seconds, bool restart);

    struct Wish {
        double speed = 0;
        bool paused = false, restart = false;
        std::optional<double> time;  // instead of the clip's own
    };
    void advance(const std::string& clip, double dt, const Wish& wish);

    // One clip alone, without fading.
    void animate(std::string clip, double dt, double speed);  // one that there isn't: "idle"
    void animate_at(const std::string& clip, double seconds);
    double clip_time() const;

    double playback_rate(const std::string& clip, double speed) const;
    double weight(const std::string& action_key) const;
    const std::set<std::string>& missing_clips() const { return missing_clips_; }

private:
    struct Layer {
        std::string action_key, clip;
        double time = 0, rate = 1, weight = 1;
        bool paused = false, enabled = true;
        struct Fade {
            double start, end, from, to;  // in seconds of the mixer
        };
        std::optional<Fade> fade;
    };
    Layer* find(const std::string& action_key);
    void select(const std::string& clip, bool restart);
    void move(Layer& layer, double dt);
    void compose();
    void pose(const Clip& clip, double seconds);

    engine::model::Skeleton& skeleton_;
    const Motion& motion_;
    const double scale_;
    std::vector<Layer> layers_;  // in the order of their first use
    double mixer_time_ = 0, time_ = 0;
    std::string selected_, last_clip_;
    std::set<std::string> missing_clips_;
};

}  // namespace models
