#pragma once
// One enemy as it is seen: which movement it is in, by what the world says has happened to it.
#include "game/mobs/mob_atlas.h"
#include "game/mobs/mob_row.h"

namespace game {

class Mob {
public:
    Mob(const MobRow& row, double world_ms);

    // What the latest rows say. Old news changes nothing.
    void take(const MobRow& row);
    void warn(const MobWarning* warning, double world_ms);  // null: it doesn't threaten
    void update(double dt, double world_ms, engine::Vec3 player);

    const MobRow& row() const { return row_; }
    engine::Vec3 place() const { return place_; }  // between two rows it glides
    std::string_view clip() const { return clip_; }
    const MobFrame& frame(const MobClip& clip) const;  // of that clip, at this moment
    bool flashes() const { return flash_ > 0; }        // a moment after a wound
    bool gone() const { return clip_ == "death" && seconds_ >= vanishes_after; }

private:
    static constexpr double vanishes_after = 0.65;  // seconds
    void show(std::string_view clip, double seconds = 0);
    void hop(engine::Vec3 player);

    MobRow row_;
    engine::Vec3 place_;
    std::string_view clip_ = "hop";
    double seconds_ = 0;            // within the clip; of a warning: the part that is over, 0 to 1
    double flash_ = 0, pause_ = 0;  // seconds left
    std::optional<MobWarning> warning_;
    double calm_ = 0;      // seconds since it last hopped toward somebody
    bool hopped_ = false;  // with the latest rows
};

}  // namespace game
