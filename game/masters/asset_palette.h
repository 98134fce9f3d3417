#pragma once
// All that a brush can lay or place, each with its picture, to choose one from. Fingers push it sideways.
#include "engine/ui/scroll_area.h"
#include "game/masters/map_draft.h"
#include "game/render/landscape.h"
#include "game/ui/interface.h"

namespace game {

class AssetPalette : public engine::ScrollArea {
public:
    AssetPalette(const Interface& interface, const Landscape& landscape, engine::TextureRef things);
    std::function<void(const std::string& asset)> on_pick;

    void show(Brush::Layer layer);  // of ground or things
    Brush::Layer layer() const { return layer_.value_or(Brush::Layer::ground); }
    void lay_out(bool strip);  // two rows that are pushed sideways, in place of two columns
    void choose(std::string_view asset);
    std::optional<engine::Icon> picture(std::string_view asset) const;
    std::string_view label(std::string_view asset) const;

private:
    void lay_tiles();
    double tile_height() const;

    const Interface& interface_;
    const Landscape& landscape_;
    const engine::TextureRef things_;  // small pictures side by side, in the catalog's order
    engine::Grid& grid_;
    std::optional<Brush::Layer> layer_;
    std::string chosen_;
    bool strip_ = false;
    std::vector<std::pair<std::string, engine::Button*>> tiles_;
};

}  // namespace game
