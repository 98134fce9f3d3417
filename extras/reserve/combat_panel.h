#pragma once
// A panel of its own for fights, as earlier builds had one: the target, what is left, and a button for each verb.
#include "engine/ui/button.h"
#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/combat/combat_clock.h"

namespace reserve {

// Whom one can choose to fight: one after the other by their keys, round and round.
struct Target {
    std::string key, name;
    engine::Vec3 position;
    double health = 0;

    // Null: nobody is within reach.
    static const Target* after(std::string_view focus, const std::vector<Target>& all, engine::Vec3 from);
};

// What a combat event means to the player, as short as a cry; empty: nothing.
std::string cry_of(const engine::Json& event, std::string_view self);

class CombatPanel final : public engine::Panel {
public:
    // Of a verb, or "focus" for the next target.
    explicit CombatPanel(std::function<void(const char* verb)> press);

    void show(const game::CombatState& own, double now, double burst_energy, std::string_view target);
    void say(std::string status);  // for a moment

private:
    bool tick(double seconds) override;
    void tell();

    engine::Label *target_, *status_;
    std::array<engine::ProgressBar*, 4> bars_{};
    std::string phase_, said_;
    double says_for_ = 0;  // seconds
};

}  // namespace reserve
