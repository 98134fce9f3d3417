#pragma once
// The pictures of the land: ground tiles, things, trees, tufts and petals, checked against their pins and laid side by
// side in one texture, so that a whole meadow is drawn in a few calls.
#include <array>
#include <string>
#include <vector>

#include "engine/base/slices.h"
#include "engine/canvas/palette_image.h"
#include "engine/canvas/resources.h"
#include "engine/files/files.h"
#include "game/render/ground_mask.h"
#include "game/render/lighting.h"
#include "game/render/map_document.h"

namespace game {

struct SceneryFrame {
    engine::Rect source;  // in the texture; empty: no such frame
    engine::Vec2 pivot;   // the foot, from its corner
    engine::Rect glow;    // the pixels that shine by themselves, once more; mostly empty
    engine::Vec2 glow_at;

    std::vector<SceneryFrame> next;  // of what moves: they follow one another, each for so many seconds
    double seconds = 0;
    const SceneryFrame& at(double time) const;
};

// A kind of thing or tree, by quarter turns.
struct SceneryKind {
    std::string id;
    bool tree = false;   // petals fall from it
    bool fades = false;  // where it hides the own character
    bool flat = false;   // one walks over it
    std::array<SceneryFrame, 4> frames;
    std::array<GroundMask, 4> shadows;           // by the sun
    std::array<engine::PaletteImage, 4> depths;  // of the frames' pixels; none of trees

    GroundMask shadow(std::size_t turn, const ThrownLight& light) const;
};

struct Scenery {
    static engine::Task<engine::Result<Scenery>> load(const engine::Package& package, engine::Slices& slices,
                                                      const LightingScene& light);
    // Of a place of its own: what that atlas holds, without trees, tufts and petals.
    static engine::Task<engine::Result<Scenery>> load_place(const engine::Package& package, engine::Slices& slices,
                                                            const LightingScene& light, std::string atlas);

    MapCatalog catalog;
    engine::TextureRef texture;
    std::vector<engine::Vec2> tiles;          // corners of the full size, in the catalog's order
    std::array<engine::Vec2, 3> tile_levels;  // where the block of tiles lies at full, half and quarter size
    std::vector<SceneryKind> kinds;           // in the catalog's order
    engine::Vec2 tufts;                       // the corner of their sheet
    std::optional<engine::Vec2> petals;       // none lie on the ground of a place of its own

    const SceneryKind* kind(std::string_view id) const;
};

}  // namespace game
