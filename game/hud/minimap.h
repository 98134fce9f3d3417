#pragma once
// The round map at the upper right: the land around the own character, turning with the view, and who is on it.
// It is painted pixel by pixel into a small picture, a few times a second.
#include "engine/app/services.h"
#include "game/hud/map_legend.h"
#include "game/hud/map_marks.h"
#include "game/live/peers.h"
#include "game/mobs/mobs.h"
#include "game/ui/hud_layer.h"
#include "game/ui/interface.h"

namespace game {

struct MinimapPolicy {
    engine::Vec2 size, center;  // logical pixels; the middle of the circle in it
    double right = 0, top = 0;  // from the edges of the view
    double below = 0;           // from its upper edge: there begins what stands under the map
    double scale = 1;
    double radius = 0, meters_high = 0;
    double rim_width = 0;
    std::array<engine::Color, 3> rim;  // above, at the sides, below
    std::string title, coordinates, button, tooltip, heading;
    double title_size = 0, title_baseline = 0, coordinates_baseline = 0;
    engine::Rect button_rect;
    struct LegendRow {
        std::string kind, label;
        engine::Color color;
    };
    std::vector<LegendRow> legend;
    double refresh_seconds = 0;
    std::size_t most_markers = 0, most_scenery = 0;
    engine::Color ground;
    std::map<std::string, engine::Color, std::less<>> decorations;
    std::map<std::string, engine::Color, std::less<>> houses;  // those that show
    struct Rate {                                              // of the frames
        engine::Rect area;
        double font_size = 0;
        engine::Color color;
        std::string words;
        double sample_seconds = 0;
    } rate;

    static engine::Result<MinimapPolicy> load(const engine::Package& package);
    engine::Color color_of(std::string_view kind) const;
};

class Minimap {
public:
    Minimap(engine::Services& services, const Interface& interface, const Landscape& landscape, MinimapPolicy policy);
    ~Minimap();

    struct Sights {
        engine::Vec2 heading;  // where the own character looks, on the ground
        const Peers& peers;
        const Mobs& mobs;
        std::optional<engine::Vec2> king;     // where he is in the world, if he lives
        std::span<const MapMarker> marks;     // what the place's own map doesn't know: they change
        std::span<const engine::Rect> rooms;  // that stand out, beside those of the place's own map
    };
    void update(const Moment& now, const Sights& sights);
    void lay_out(const HudSpace& space);
    const engine::Rect& area() const { return area_; }  // of the screen, logical pixels; free for others below
    bool input(const engine::InputEvent& event) { return legend_.input(event); }  // early; true: it was for the legend

private:
    class Face;
    class Rate;
    struct Chart;
    void paint_land(const Chart& chart, const Moment& now, std::span<const engine::Rect> rooms);
    engine::Color land_at(const Place& place, engine::Vec2 ground, std::span<const engine::Rect> rooms) const;
    void mark_land(const Chart& chart) const;
    void mark_figures(const Chart& chart, const Moment& now, const Sights& sights) const;
    void paint_north(const Chart& chart);

    const Landscape& landscape_;
    const MinimapPolicy policy_;
    HudLayer layer_;
    engine::Control& canvas_;
    Face& face_;
    Rate& rate_;
    MapLegend legend_;
    engine::Image picture_;
    engine::Rect area_;
    const Place* place_ = nullptr;                    // that it shows
    double since_painted_ = 1e9, since_rated_ = 1e9;  // seconds
    double frame_seconds_ = 1.0 / 60;                 // smoothed
};

}  // namespace game
