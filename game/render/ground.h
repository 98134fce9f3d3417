#pragma once
// The lit ground: one mesh of square metres that a shader places where the camera sees them, with their tiles, shadows,
// lamplight and fog. The mesh is made again only when lights change, and where tiles are laid when these do. Its shader
// costs more than the rest of the picture, so it runs once for each pixel of the art, and the result is enlarged.
#include <span>

#include "engine/canvas/painter.h"
#include "game/render/ground_cover.h"
#include "game/render/scenery.h"
#include "game/view/screen_mapping.h"

namespace game {

// The tile of each square metre of an area, row by row, by its place in the catalog's list. Around it lies the first.
struct GroundTiles {
    engine::Rect area;  // whole metres
    std::span<const std::uint16_t> kinds;
};

class Ground {
public:
    // `mist`: what it fades into, in place of the camera's colours.
    Ground(std::shared_ptr<const Scenery> scenery, GroundCover cover, std::optional<engine::Color> mist = {});

    GroundCover& cover() { return cover_; }

    // `shadows`: those of figures, over the whole viewport.
    void draw(const engine::Painter& painter, const ScreenMapping& screen, const GroundTiles& tiles,
              const Lighting& lighting, const engine::TextureRef& shadows, double shadow_strength);

    int mesh_builds() const { return mesh_builds_; }

private:
    void build(const GroundTiles& tiles, const Lighting& lighting);
    template <class Contains>
    engine::MeshRef weave(const Contains& contains, const GroundTiles& tiles, const Lighting& lighting);

    std::shared_ptr<const Scenery> scenery_;
    GroundCover cover_;
    std::optional<engine::Color> mist_;
    std::shared_ptr<engine::Material> material_, enlarged_;  // the second takes the picture as it is: it has no holes
    engine::MeshRef laid_, around_;                          // the tiles, and what lies around them
    std::shared_ptr<engine::Target> picture_;                // a pixel of it is one of the art
    std::vector<std::uint16_t> built_tiles_;
    std::optional<std::pair<bool, int>> built_light_;  // night, and the revision of the lamps
    int mesh_builds_ = 0;
};

}  // namespace game
