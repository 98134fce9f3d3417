#pragma once
// Small growth that nobody placed: tufts of grass, always at the same spots, and the petals that trees drop.
#include <vector>

#include "engine/canvas/painter.h"
#include "engine/canvas/palette_image.h"
#include "game/render/props.h"

namespace game {

// Where no grass grows although the ground is plain.
struct GrassRules {
    engine::Rect area;                      // metres on the map
    std::vector<engine::Rect> kept_free{};  // likewise: houses, with what would grow through their walls, and doorsteps
    engine::PaletteImage ways{};            // where feet have worn it, over the whole area; not 0: bare

    bool bare(engine::Vec2 place) const;

    static engine::Result<GrassRules> load(const engine::Package& package, const Place& outdoors);
};

class Tufts {
public:
    Tufts(std::shared_ptr<const Scenery> scenery, std::shared_ptr<const GrassRules> rules)
        : scenery_(std::move(scenery)), rules_(std::move(rules)) {}

    // Before figures and things, so that it lies under what is as near.
    void draw(const engine::Painter& painter, const ScreenMapping& screen, const MapDocument& map,
              const std::vector<Prop>& props, engine::Color light, double seconds);
    void forget() { chunk_.reset(); }                                    // where it grew, since the land has changed
    const std::vector<engine::Vec2>& places() const { return places_; }  // nearest first

private:
    void grow(const MapDocument& map, const std::vector<Prop>& props);
    bool permitted(engine::Vec2 place, const MapDocument& map) const;

    std::shared_ptr<const Scenery> scenery_;
    std::shared_ptr<const GrassRules> rules_;
    std::optional<std::pair<int, int>> chunk_;  // that the places were found for
    std::vector<engine::Vec2> places_;
};

class Petals {
public:
    explicit Petals(std::shared_ptr<const Scenery> scenery) : scenery_(std::move(scenery)) {}

    void draw(const engine::Painter& painter, const ScreenMapping& screen, const std::vector<Prop>& props,
              engine::Color light, double seconds) const;

private:
    std::shared_ptr<const Scenery> scenery_;
};

}  // namespace game
