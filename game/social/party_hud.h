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

    bool read(const Company& company);  // true: they cover more or less than before
    void lay_out(const HudSpace& space, const engine::Rect& map);
    double bottom() const { return bottom_; }                           // of the map, or of those who stand under it
    const engine::Rect& beside_plate() const { return beside_plate_; }  // what the others cover there

private:
    class Frame;
    void place();
    void tell_who_left(std::vector<std::string> friends);

    Toasts& toasts_;
    HudSpace space_;
    engine::Rect map_;
    double bottom_ = 0;
    engine::Rect beside_plate_;
    HudLayer layer_;
    std::array<Frame*, Company::most - 1> frames_{};
    GlassButton& invite_;     // there while somebody waits for an answer
    std::uint64_t read_ = 0;  // revision of the company
    std::string invited_by_;
    std::vector<std::string> friends_;  // the others in the party
};

}  // namespace game
