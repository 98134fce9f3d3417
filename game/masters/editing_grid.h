#pragma once
// Lines on the ground for whoever edits the map: its cells, what the brush covers, what one undo takes back, and where
// the view turns. They lie on ground and shadows, below all that stands. A pixel belongs to a line where its
// neighbour's cell is another one, so lines are as thin far away as they are near.
#include "engine/canvas/painter.h"
#include "game/render/map_document.h"
#include "game/ui/design_theme.h"
#include "game/view/screen_mapping.h"

namespace game {

class EditingGrid {
public:
    explicit EditingGrid(const Palette& colors);

    // `before`: the map as one undo leaves it, if there is one.
    void show(const MapDocument& map, const MapDocument* before);
    void set_brush(const engine::Rect& cells) { brush_ = cells; }  // empty: it is nowhere

    // Without lines only where the view turns is marked, which everybody sees.
    void draw(engine::Painter painter, const ScreenMapping& screen, bool lines) const;

private:
    engine::Rect brush_;
    bool has_corners_ = false;
    std::shared_ptr<engine::Texture> cells_;
    std::shared_ptr<engine::Material> material_;
};

}  // namespace game
