/*
 * Fills a scrolling grid with one button for each asset of the chosen layer, and marks the chosen
 * one. Both show and lay_out lead to lay_tiles, which throws the old buttons away and makes new
 * ones, so pointers to them don't last. The choice is kept as a name and outlives them.
 */
#include "game/masters/asset_palette.h"

#include <algorithm>

#include "game/ui/button_margins.h"

namespace game {

using engine::Button;

namespace {

// The first two are sizes in the texture, and the third enlarges them: 16 becomes 32 on the
// button, 12 becomes 24.
constexpr double thing = 16, tile = 12, pixel = 2;  // the smallest form of a ground tile is as clear as any
constexpr double gap = 4, desktop_height = 38, finger_width = 120;

// A picture, and beside it a name that may need two lines.
void name_tile(Button& button, std::string name, const DesignTheme& theme) {
    // The words begin to the right of the picture, which is at most 32 wide.
    constexpr double words_at = 40;
    auto& words = button.add<engine::Label>(name);
    words.set_wrap(true);
    words.restyle().font = theme.fonts().small;
    words.fill({words_at, 2, 0, 2});
    // The button's own text is empty, so its name has to be given apart.
    button.set_accessible_name(std::move(name));
    button.set_text_align(engine::Align::start);
}

}  // namespace

AssetPalette::AssetPalette(const Interface& interface, const Landscape& landscape, engine::TextureRef things)
    : interface_(interface),
      landscape_(landscape),
      things_(std::move(things)),
      grid_(content().add<engine::Grid>(2, engine::Vec2{gap, gap})) {}

std::optional<engine::Icon> AssetPalette::picture(std::string_view asset) const {
    const MapCatalog& catalog = landscape_.catalog();
    if (const auto found = std::ranges::find(catalog.ground, asset); found != catalog.ground.end()) {
        const Scenery& scenery = landscape_.scenery();
        // The smallest form lies at the same spot within its level, at a quarter of the distance:
        // 96 from the start of the first level becomes 24 from the start of the third.
        const engine::Vec2 full = scenery.tiles[static_cast<std::size_t>(found - catalog.ground.begin())],
                           corner = scenery.tile_levels[2] + (full - scenery.tile_levels[0]) / 4;
        return engine::Icon{scenery.texture, {corner.x, corner.y, tile, tile}, engine::Vec2{tile, tile} * pixel};
    }
    const auto found = std::ranges::find(catalog.decoration, asset);
    if (!things_ || found == catalog.decoration.end()) return {};
    const auto place = static_cast<double>(found - catalog.decoration.begin());
    return engine::Icon{things_, {place * thing, 0, thing, thing}, engine::Vec2{thing, thing} * pixel};
}

// An asset without a label goes by its id. The view points into the catalog or to the argument, so
// it lasts only as long as they do.
std::string_view AssetPalette::label(std::string_view asset) const {
    const auto found = landscape_.catalog().labels.find(asset);
    return found == landscape_.catalog().labels.end() ? asset : found->second;
}

void AssetPalette::show(Brush::Layer layer) {
    // The same layer again keeps the tiles and how far they are scrolled.
    if (layer_ == layer) return;
    layer_ = layer;
    lay_tiles();
    scroll_to({});
}

void AssetPalette::lay_out(bool strip) {
    strip_ = strip;
    set_strip(strip);
    // Two columns ask for the height of three rows with their gaps, on a desktop 3 * (38 + 4) =
    // 126.
    set_minimum_size({0, strip ? 0 : 3 * (tile_height() + gap)});
    if (layer_) lay_tiles();
}

double AssetPalette::tile_height() const {
    return interface_.theme.mobile() ? interface_.theme.target_height() : desktop_height;
}

// In the catalog's order, which goes down the columns of a strip.
void AssetPalette::lay_tiles() {
    const MapCatalog& catalog = landscape_.catalog();
    const std::vector<std::string>& assets = layer() == Brush::Layer::ground ? catalog.ground : catalog.decoration;
    // Half of the assets, rounded up: 7 make 4 columns.
    const std::size_t columns = strip_ ? (assets.size() + 1) / 2 : 2;
    grid_.clear();
    tiles_.clear();
    grid_.set_columns(static_cast<int>(columns));
    for (std::size_t i = 0; i < assets.size(); ++i) {
        // The grid fills row by row, so the upper row takes the even places and the lower one the
        // odd: of 7 assets, 0 2 4 6 and then 1 3 5.
        const std::string& asset = assets[!strip_ ? i : i < columns ? 2 * i : 2 * (i - columns) + 1];
        // The button keeps its own copy of the id. A press calls on_pick, which must be set by
        // then.
        auto& button = grid_.add<Button>("", [this, asset] {
            choose(asset);
            on_pick(asset);
        });
        button.set_icon(picture(asset));
        button.set_focusable(false);
        button.expand({1, 0});
        name_tile(button, std::string(label(asset)), interface_.theme);
        set_margins(button, {5, 3, 4, 3});
        button.restyle().least_height = tile_height();
        button.set_minimum_size({strip_ ? interface_.theme.points(finger_width) : 0, 0});
        tiles_.emplace_back(asset, &button);
    }
    // The new buttons don't know the choice yet.
    choose(chosen_);
}

void AssetPalette::choose(std::string_view asset) {
    chosen_ = asset;
    for (const auto& [id, button] : tiles_) button->set_on(id == asset);
}

}  // namespace game
