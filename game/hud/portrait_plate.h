#pragma once
// The player's own plate in the upper left corner: the character with its health, mana, stamina, level and experience,
// and beside it a word about what is wrong.
#include <limits>

#include "engine/ui/label.h"
#include "game/hud/portrait_card.h"
#include "game/hud/victory_band.h"
#include "game/live/live_controller.h"
#include "game/ui/hud_layer.h"
#include "game/ui/interface.h"

namespace game {

class PortraitPlate {
public:
    PortraitPlate(engine::Services& services, const Interface& interface, const PortraitPolicy& policy,
                  std::shared_ptr<Wardrobe> wardrobe, WorldLink world, const LiveController& live);

    void update(const Moment& now);
    void announce(std::string news);  // for a few seconds; what is wrong waits
    void lay_out(const HudSpace& space, const engine::Rect& map);
    engine::Signal<const Victory&> won;                          // a new level
    double since_new_level() const { return since_new_level_; }  // seconds; 0 until nothing lies over the world

private:
    void refresh(bool occupied);
    std::string notice() const;

    const PortraitPolicy& policy_;
    const WorldLink world_;
    const LiveController& live_;
    HudLayer layer_;
    PortraitCard& card_;
    StaminaBar& stamina_;
    engine::Label& notice_;

    Vitals shown_;
    std::optional<std::int64_t> level_;  // as last heard
    std::string status_;
    std::string news_;
    double news_left_ = 0;  // seconds, as these; infinite: never
    double since_refresh_ = std::numeric_limits<double>::infinity(), since_new_level_ = since_refresh_;
    engine::Connection heard_;
};

}  // namespace game
