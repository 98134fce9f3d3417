#pragma once
// A victory, told in the letters of the death band, but in gold: a title, a line below it, and what came into the bag
// as cards, for as long as that takes to read. It waits for whatever lies over the world and, for a while, for whoever
// threatens the player; the next one waits for it. A new level that comes with another victory stands on its band.
#include <deque>

#include "game/items/item_parts.h"
#include "game/ui/design_theme.h"
#include "game/ui/hud_layer.h"
#include "game/view/moment.h"

namespace game {

struct Victory {
    std::string title, line;
    bool brings = true;      // what comes into the bag about then belongs to it; a new level brings nothing
    double after = 0;        // seconds: first one sees the beaten fall
    std::string level = {};  // that came with it
};

class VictoryBand {
public:
    VictoryBand(engine::Ui& ui, const DesignTheme& theme, const ItemParts& items);

    void tell(const Victory& victory);
    void take(const Inventory& inventory);
    bool brings() const { return !waiting_.empty() && waiting_.front().brings; }  // one shows what comes into the bag
    void update(const Moment& now, bool threatened);
    void lay_out(const HudSpace& space);

private:
    class Poster;
    struct Gain {
        OwnedItem item;
        std::int64_t count = 0;
        double age = 0;  // seconds
    };
    void begin();
    void show_cards();
    void arrange();
    double card_points() const;

    const DesignTheme& theme_;
    const ItemParts& items_;
    const GearCards cards_;
    HudLayer layer_;
    Poster& poster_;
    engine::Row& row_;
    HudSpace space_;

    std::deque<Victory> waiting_;                                            // the first is on the screen
    std::optional<double> since_;                                            // it is, seconds
    double threatened_for_ = 0;                                              // seconds, while it waits
    std::optional<std::map<std::string, std::int64_t, std::less<>>> owned_;  // by id, as last heard
    std::vector<Gain> gains_;
};

}  // namespace game
