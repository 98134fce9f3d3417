#pragma once
// The party sluice in the game: the way in and out, what its place looks like and where it is solid, and how far the
// expedition is. The world decides all that happens in it; the character is inside while its row is.
#include <limits>

#include "game/city/passage.h"
#include "game/hud/progress_banner.h"
#include "game/hud/victory_band.h"
#include "game/places/places.h"
#include "game/sluice/expedition_dialog.h"
#include "game/sluice/sluice_view.h"
#include "game/ui/foreground.h"

namespace game {

class Sluice {
public:
    struct Parts {
        Places& places;  // where its gates are shut
        Clipper clipper;
        const ItemParts& items;
    };
    Sluice(const Foreground& front, WorldLink world, Landscape& landscape, const Company& company, Passage& passage,
           Parts parts);

    void read(const Tables& tables, const Place& place);  // after the character went there
    void update(const Moment& now, bool fighting);
    void draw(const engine::Painter& painter, const Moment& now, const Mobs& mobs);
    void lay_out(const HudSpace& space);
    std::span<const MapMarker> markers() const { return markers_; }  // in the place
    // One is there, and its pictures are on their way.
    bool reads(const Place& here) const { return here.is(SluicePlan::id) && view_.reads(); }
    engine::Signal<const Victory&> won;
    engine::Signal<const std::string&> announced;  // news that the player mustn't miss

private:
    bool way_open(const Moment& now) const;
    void furnish(const Place& place);
    void take_way();
    void show_progress();
    const Expedition& expedition() const;  // an empty one while there is none

    const WorldLink world_;
    Places& places_;
    Passage& passage_;
    Prompt& prompt_;
    const SluicePlan& plan_;
    SluiceView view_;
    ProgressBanner banner_;
    ExpeditionDialog dialog_;

    std::optional<Expedition> expedition_;  // as last heard
    std::optional<std::uint64_t> revision_;
    struct Furnished {
        std::string place;  // empty: outside
        std::size_t stage = 0;
        friend bool operator==(const Furnished&, const Furnished&) = default;
    } furnished_;  // whose gates and things stand in the way
    std::size_t stage_ = 0;
    engine::UserFiles& files_;
    std::string told_run_;  // the last whose end was told, also before the game was started anew
    std::vector<MapMarker> markers_;
    bool inside_ = false;
    double rested_ = std::numeric_limits<double>::infinity();  // seconds since the last fight
    engine::Tasks tasks_;
};

}  // namespace game
