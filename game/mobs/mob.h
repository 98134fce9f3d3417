#pragma once
// One enemy as it is seen: which movement it is in, by what the world says has happened to it.
#include "game/mobs/mob_atlas.h"
#include "game/mobs/mob_row.h"

namespace game {

// How a special one shows itself, from somebody who knows more than its row.
struct MobGuise {
    std::string_view clip;  // empty: as its row tells
    double seconds = 0;     // in that clip
    engine::TextureRef hat;
    engine::Rect hat_part;   // of that texture
    engine::Vec2 hat_size;   // art pixels
    bool announced = false;  // its name and health stand elsewhere on the screen
    bool receives = false;   // shows the viewer his face, wherever he looked before
};

class Mob {
public:
    Mob(const MobRow& row, double world_ms);

    // What the latest rows say. Old news changes nothing.
    void take(const MobRow& row);
    void warn(const MobThreat* threat, double world_ms);  // null: it doesn't threaten
    void update(double dt, double world_ms, engine::Vec3 player);

    const MobRow& row() const { return row_; }
    engine::Vec3 place() const { return place_; }  // between two rows it glides
    std::string_view clip() const { return guise.clip.empty() ? clip_ : guise.clip; }
    bool comes_or_goes() const { return clip_ == "rebirth" || clip_ == "death"; }
    const MobFrame& frame(const MobClip& clip) const;                     // of that clip, at this moment
    bool flashes() const { return flash_ > 0; }                           // a moment after a wound
    bool gives_way() const;                                               // likewise, for the first part of it
    const std::optional<MobThreat>& warning() const { return warning_; }  // while it threatens
    bool lies() const;                                                    // fallen, and flat on the ground by now
    bool gone(const MobClip& shown) const { return clip_ == "death" && seconds_ >= shown.duration; }

    MobGuise guise;

private:
    void show(std::string_view clip, double seconds = 0);
    void hop(engine::Vec3 player);

    MobRow row_;
    engine::Vec3 place_;
    std::string_view clip_ = "hop";
    double seconds_ = 0;            // within the clip; of a warning: the part that is over, 0 to 1
    double flash_ = 0, pause_ = 0;  // seconds left
    std::optional<MobThreat> warning_;
    double calm_ = 0;      // seconds since it last hopped toward somebody
    bool hopped_ = false;  // with the latest rows
};

}  // namespace game
