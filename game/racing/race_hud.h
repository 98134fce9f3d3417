#pragma once
// What lies on the glass during a race: how it goes, the clock, the map, and pedals for fingers and mouse.
#include "engine/ui/label.h"
#include "game/racing/race_match.h"
#include "game/ui/glass_button.h"
#include "game/ui/hud_layer.h"
#include "game/ui/interface.h"

namespace game {

class RaceHud {
public:
    RaceHud(engine::Ui& ui, const Interface& interface, const Course& course, std::function<void()> recover,
            std::function<void()> leave);

    void show(bool shown) { layer_.canvas().set_visible(shown); }
    void lay_out(const HudSpace& space);
    void update(const RaceMatch& match, const Car& own);
    void draw(engine::Painter painter, const RaceMatch& match, const Car& own) const;  // the map and the motor
    CarControls pedals() const;                                                        // what fingers hold

    void set_leaving(bool leaving);

private:
    enum Pedal { steer_left, steer_right, throttle, brake, drift, pedal_count };
    engine::Vec2 on_map(engine::Vec2 place) const;
    void draw_map(engine::Painter& painter, const RaceMatch& match, const Car& own) const;
    void draw_results(engine::Painter& painter, const RaceState& state) const;

    const Interface& interface_;
    const Course& course_;
    HudLayer layer_;
    engine::Label &status_, &score_, &timer_;
    std::array<GlassButton*, pedal_count> pedals_{};
    GlassButton &recover_, &leave_;
    HudSpace space_;
    engine::Rect map_;
    std::vector<engine::Vec2> track_;  // on it
    bool leaving_ = false;
};

}  // namespace game
