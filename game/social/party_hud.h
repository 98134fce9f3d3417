#pragma once
// The party over the world, beside the player's own plate: how the others fare, and who invites the player.
#include "game/hud/portrait_policy.h"
#include "game/social/company.h"
#include "game/ui/foreground.h"
#include "game/ui/glass_button.h"
#include "game/ui/hud_layer.h"

namespace game {

class PartyHud {
public:
    PartyHud(const Foreground& front, const PortraitPolicy& policy, std::function<void()> open_dialog);

    void read(const Company& company);
    void lay_out(const HudSpace& space);

private:
    class Frame;
    void place();

    Toasts& toasts_;
    HudSpace space_;
    HudLayer layer_;
    std::array<Frame*, Company::most - 1> frames_{};
    GlassButton& invite_;     // there while somebody waits for an answer
    std::uint64_t read_ = 0;  // revision of the company
    std::string invited_by_;
};

}  // namespace game
