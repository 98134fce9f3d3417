#pragma once
// One baked layer of a figure, a body, a coat or a weapon: which cell of which page shows it at which moment.
#include <array>
#include <string>
#include <vector>

#include "game/avatar/page_spec.h"
#include "game/view/facing.h"

namespace game {

using PagePair = std::array<PageSpec, 2>;  // colour, depth

// Standing, walking and jumping is needed at once; the pages of fights, and of what one does in peace, may come later.
enum class PagePart : std::uint8_t { steps, deeds, rests };

struct SpriteFrame {
    double seconds = 0;                       // since the clip's start
    engine::Vec2 pivot;                       // the foot point on the canvas
    int trim_x = 0, trim_y = 0;               // the cell's corner on the canvas
    int x = 0, y = 0, width = 0, height = 0;  // the cell on the pages
    PagePart part = PagePart::steps;
};

struct SpriteClip {
    double duration = 0;
    bool loop = false;
    std::string source;  // the animation it was baked from
    std::vector<SpriteFrame> frames;

    std::size_t frame_at(double seconds) const;  // a clip that doesn't loop stays at its end
};

// Clothes of many colours share their pages: one ramp of the palette stands for another, some tones lighter.
struct Dye {
    std::uint8_t from = 0, to = 0;
    int lighter = 0;
};

struct SpritePackage {
    std::string pose_key;  // packages with the same key move together
    int canvas_width = 0, canvas_height = 0;
    std::string recipe, recipe_sha256;
    std::string view_sha256;                                  // of the view it was baked for
    bool hides_body = false;                                  // a mask: what lies behind it isn't drawn
    std::vector<std::string> animations;                      // in the document's order
    std::array<std::vector<SpriteClip>, facing_count> clips;  // of each animation
    std::array<std::array<PagePair, 3>, facing_count> pages;  // by part; without paths where there are none
    std::vector<Dye> dyes;                                    // of what is read from them

    const SpriteClip* clip(Facing facing, std::string_view animation) const;
    const PagePair& page(Facing facing, PagePart part) const {
        return pages[static_cast<std::size_t>(facing)][static_cast<std::size_t>(part)];
    }

    static engine::Result<SpritePackage> read(const engine::Json& json, const std::string& name);
    // An item's package leaves out what it shares with the body it was fitted to.
    static engine::Result<SpritePackage> read_item(const engine::Json& json, const SpritePackage& body);
};

// The same poses at the same times: the layers can be worn together.
bool compatible(const SpritePackage& a, const SpritePackage& b);

}  // namespace game
