#pragma once
// A square under the thumb: what it does, the key that does the same, and how much of it is ready. What isn't ready is
// dim and fills from below.
#include "game/ui/glass_button.h"

namespace game {

class SkillCell final : public GlassButton {
public:
    using GlassButton::GlassButton;

    void show(std::optional<engine::Icon> icon, std::string_view key);
    void set_ready(double share);      // 0 to 1
    void set_charge(double share);     // of what hits fill; less than 0: nothing does
    void set_seconds(double seconds);  // in place of the key; 0: none
    void set_beckons(bool beckons, bool lit) { change(rim_, beckons ? 1 + lit : 0); }  // with a golden rim
    void set_choosable(bool choosable) { change(choosable_, choosable); }              // a skill may be put there

protected:
    void draw(const engine::Painter& painter) const override;

private:
    template <class T>
    void change(T& value, T now) {
        if (value == now) return;
        value = std::move(now);
        redraw();
    }
    std::optional<engine::Icon> icon_;
    std::string key_;
    int ready_ = steps, charge_ = -1, tenths_ = 0;
    int rim_ = 0;  // 1: between two blinks, 2: lit
    bool choosable_ = false;
    static constexpr int steps = 48;
};

}  // namespace game
