#pragma once
// Where another character walks. Its rows come in bursts and gaps; played back by their own time stamps, a moment
// late, they make an even walk, and through a gap it goes on as it went.
#include <optional>
#include <string>
#include <vector>

#include "engine/base/geometry.h"

namespace game {

// The server's time at which others are shown.
class Playback {
public:
    void heard(double stamp, double seconds);  // a row with this stamp (milliseconds) came at that time of ours
    void advance(double seconds, double dt);
    double world_ms() const { return shown_; }
    void reset() { ahead_.reset(); }

private:
    std::optional<double> ahead_;  // milliseconds by which the stamps lead our clock, by the fastest row of late
    bool started_ = false;
    double shown_ = 0;
};

class Track {
public:
    struct Step {       // what a row says
        double at = 0;  // server milliseconds
        engine::Vec3 place;
        double rotation = 0;
        double speed = 0;  // metres a second
        std::string clip;
        double clip_time = 0;
        bool clip_paused = false;
    };

    bool empty() const { return steps_.empty(); }
    double latest() const { return latest_; }  // stamp
    void start(Step step);                     // there, at once
    void add(Step step);                       // as the way goes on; older ones change nothing
    void rest(double now);                     // until something is heard again

    // Its place then; `share` of what was foretold wrongly is mended. Time only goes forward.
    void play(double now, double share);
    engine::Vec3 place() const { return place_; }
    const Step& step() const;     // the one under way
    double clip_seconds() const;  // as the server's clips count

private:
    engine::Vec3 at(double time) const;
    engine::Vec3 beyond(double time) const;
    std::size_t under_way(double time) const;
    double when(const Step& step) const;

    std::vector<Step> steps_;  // never empty once started; oldest first
    double latest_ = 0, now_ = 0;
    engine::Vec3 place_, astray_;  // astray: by how much the drawn place is off the way
};

}  // namespace game
