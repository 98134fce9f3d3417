/*
 * Turns pages of colour and depth into one small inked picture of a figure. decode() translates
 * colours into paints of the palette and dyes them; compose() then lays the frames on a common
 * sheet by depth, draws the lines and translates the paints back into colours. Because dyes come
 * before ink, outlines follow the dyed colour. Depth travels with each pixel to the end, as it
 * decides what is in front, where lines run and what the picture hands on.
 */
#include "game/avatar/figure_picture.h"

#include <algorithm>
#include <limits>
#include <unordered_map>

#include "art/core/palette.h"  // the ramps are all that the game shares with the bakers

namespace game {

using engine::Image;

namespace {

using art::Paint;

// A clear pixel is as far away as can be, so that whatever is nearer than the maximum covers it.
struct Pixel {
    Paint paint = art::clear;
    std::uint16_t depth = std::numeric_limits<std::uint16_t>::max();
    bool solid() const { return paint != art::clear; }
};

// A sheet of pixels with a clear rim, wide enough for ink.
struct Sheet {
    int left, top, width, height;  // on the canvas
    std::vector<Pixel> pixels;

    Pixel& at(int x, int y) { return pixels[static_cast<std::size_t>(y * width + x)]; }
    const Pixel& at(int x, int y) const { return pixels[static_cast<std::size_t>(y * width + x)]; }
};

// The first dye that matches decides, and later ones don't dye its result again. A target beyond
// the last ramp becomes the last.
Paint dyed(Paint paint, const std::vector<Dye>& dyes) {
    for (const Dye& dye : dyes)
        if (art::ramp_of(paint) == dye.from)
            return art::paint(static_cast<art::Ramp>(std::min<int>(dye.to, art::ramp_count - 1)),
                              art::tone_of(paint) + dye.lighter);
    return paint;
}

// Here i counts bytes, not pixels. The bytes 0x12, 0x34, 0x56 give 0x123456, the form that
// art::hex_of() is compared in.
std::uint32_t color_at(const Image& image, std::size_t i) {
    return std::uint32_t{image.pixels[i]} << 16 | std::uint32_t{image.pixels[i + 1]} << 8 | image.pixels[i + 2];
}

// Needs at least one layer, for the limits start inside out. Masks count as well, so that lay()
// finds room for each frame.
Sheet sheet_around(std::span<const WornLayer> layers) {
    int left = std::numeric_limits<int>::max(), top = left, right = -left, bottom = -left;
    for (const WornLayer& layer : layers) {
        left = std::min(left, layer.frame->trim_x);
        top = std::min(top, layer.frame->trim_y);
        right = std::max(right, layer.frame->trim_x + layer.frame->width);
        bottom = std::max(bottom, layer.frame->trim_y + layer.frame->height);
    }
    // One pixel for the outline and one beyond it, because inked() reads all four neighbours and
    // skips the outermost ring. A frame from 10 to 30 gets a sheet from 8 to 32, with its ink at 9
    // and 30.
    constexpr int rim = 2;
    const int width = right - left + 2 * rim, height = bottom - top + 2 * rim;
    return {left - rim, top - rim, width, height, std::vector<Pixel>(static_cast<std::size_t>(width * height))};
}

void lay(Sheet& sheet, const WornLayer& layer) {
    const SpriteFrame& frame = *layer.frame;
    const LayerPage& page = *layer.page;
    // A frame that reaches past its page's right or lower end is cut there rather than read from
    // the next row or beyond the data.
    for (int y = 0; y < std::min(frame.height, page.height - frame.y); ++y)
        for (int x = 0; x < std::min(frame.width, page.width - frame.x); ++x) {
            const auto i = static_cast<std::size_t>((frame.y + y) * page.width + frame.x + x);
            Pixel& under = sheet.at(frame.trim_x + x - sheet.left, frame.trim_y + y - sheet.top);
            // At equal depth the layer that was laid first stays.
            if (page.paint[i] == art::clear || page.depth[i] >= under.depth) continue;
            // A mask wipes what lies behind it back to clear and farthest, so that clothes laid
            // later show there at any depth.
            under = layer.role == WornLayer::Role::mask ? Pixel{} : Pixel{page.paint[i], page.depth[i]};
        }
}

// Lines follow from colour and depth alone, as the bakers draw them on their sheets.
Sheet inked(const Sheet& in, int ink_step) {
    // Reads from one sheet and writes to another, or a fresh line would count as a neighbour and
    // spawn more lines.
    Sheet out = in;
    for (int y = 1; y < in.height - 1; ++y)
        for (int x = 1; x < in.width - 1; ++x) {
            const Pixel& pixel = in.at(x, y);
            // The order matters: below and right come first, which the test for the sunny side
            // relies on, and they win when depths are equal.
            const Pixel* const around[] = {&in.at(x, y + 1), &in.at(x + 1, y), &in.at(x - 1, y), &in.at(x, y - 1)};
            int over = -1;
            for (int i = 0; i < 4; ++i) {
                // A clear pixel beside a solid one becomes outline; a solid one becomes a line
                // where a neighbour is much nearer. With a step of 60, depths 5000 and 4900 give a
                // line, 5000 and 4950 don't.
                const bool line = around[i]->solid() && (!pixel.solid() || pixel.depth - around[i]->depth > ink_step);
                if (line && (over < 0 || around[i]->depth < around[over]->depth)) over = i;
            }
            if (over < 0) continue;
            const art::Ramp ramp = art::ramp_of(around[over]->paint);
            const bool lower_right = over < 2;  // of the line lies the figure: the sunny side
            const Paint outline = art::paint(ramp, lower_right && ramp != art::cloth);
            const art::Ramp own = art::ramp_of(pixel.paint);
            // Inside the figure the farther part keeps its own ramp and only drops in tone, by
            // less on skin.
            const Paint shaded = art::paint(own, art::tone_of(pixel.paint) - (own == art::skin ? 1 : 2));
            // The line takes the depth of the nearer part, to which it belongs.
            out.at(x, y) = {pixel.solid() ? shaded : outline, around[over]->depth};
        }
    const Sheet lined = out;  // pinholes, between an arm and the waist say, close
    for (int y = 1; y < in.height - 1; ++y)
        for (int x = 1; x < in.width - 1; ++x) {
            if (lined.at(x, y).solid()) continue;
            const Pixel* const around[] = {&lined.at(x, y + 1), &lined.at(x + 1, y), &lined.at(x - 1, y),
                                           &lined.at(x, y - 1)};
            // Three solid neighbours of four make a pinhole. The count is taken on the copy, so
            // filled holes don't help to fill others, and the search below is sure to find one.
            if (std::count_if(std::begin(around), std::end(around), [](const Pixel* p) { return p->solid(); }) < 3)
                continue;
            out.at(x, y) =
                **std::find_if(std::begin(around), std::end(around), [](const Pixel* p) { return p->solid(); });
        }
    return out;
}

}  // namespace

engine::Result<LayerPage> LayerPage::decode(const Image& color, const Image& depth, const std::vector<Dye>& dyes) {
    // The palette backwards, from colour to paint, built at the first call and shared by all later
    // ones.
    static const std::unordered_map<std::uint32_t, Paint> paints = [] {
        std::unordered_map<std::uint32_t, Paint> known;
        for (int i = 0; i < art::ramp_count * art::tones; ++i)
            known[art::hex_of(static_cast<Paint>(i))] = static_cast<Paint>(i);
        return known;
    }();
    if (color.width != depth.width || color.height != depth.height || color.channels != 4 || depth.channels != 2)
        return engine::Error{"a colour page and its depth page differ in size"};
    const auto count = static_cast<std::size_t>(color.width) * static_cast<std::size_t>(color.height);
    LayerPage page{color.width, color.height, std::vector<Paint>(count, art::clear), std::vector<std::uint16_t>(count)};
    // The remembered pair has to match from the start: the colour of paint 0 goes with paint 0 as
    // dyed, or a page that begins with it would miss its dye.
    std::uint32_t last_color = art::hex_of(0);  // neighbours are mostly alike
    Paint last_paint = dyed(0, dyes);
    for (std::size_t i = 0; i < count; ++i) {
        // The high byte comes first: 0x12, 0x34 is 0x1234, or 4660. Transparent pixels have their
        // depth read too, but lay() skips them because their paint stays clear.
        page.depth[i] = static_cast<std::uint16_t>(depth.pixels[i * 2] << 8 | depth.pixels[i * 2 + 1]);
        if (color.pixels[i * 4 + 3] == 0) continue;
        if (const std::uint32_t hex = color_at(color, i * 4); hex != last_color) {
            const auto paint = paints.find(hex);
            if (paint == paints.end()) return engine::Error{"a colour page uses a colour outside the palette"};
            last_color = hex, last_paint = dyed(paint->second, dyes);
        }
        page.paint[i] = last_paint;
    }
    return page;
}

FigurePicture compose(std::span<const WornLayer> layers, int ink_step) {
    Sheet sheet = sheet_around(layers);
    // Masks come between, so that they cut into bodies but not into what is worn.
    for (const auto role : {WornLayer::Role::body, WornLayer::Role::mask, WornLayer::Role::worn})
        for (const WornLayer& layer : layers)
            if (layer.role == role) lay(sheet, layer);
    sheet = inked(sheet, ink_step);

    FigurePicture picture;
    Image image(sheet.width, sheet.height);
    picture.depth.reserve(sheet.pixels.size());
    for (std::size_t i = 0; i < sheet.pixels.size(); ++i) {
        const Pixel& pixel = sheet.pixels[i];
        // Clear pixels get an entry as well, the maximum, so that the index of a pixel in the
        // texture also finds its depth.
        picture.depth.push_back(pixel.depth);
        if (!pixel.solid()) continue;
        const std::uint32_t hex = art::hex_of(pixel.paint);
        image.pixels[i * 4] = static_cast<std::uint8_t>(hex >> 16);
        image.pixels[i * 4 + 1] = static_cast<std::uint8_t>(hex >> 8);
        image.pixels[i * 4 + 2] = static_cast<std::uint8_t>(hex);
        image.pixels[i * 4 + 3] = 255;
    }
    picture.texture = std::make_shared<engine::Texture>(std::move(image));
    // From the canvas to the picture: a pivot of (32, 60) on a sheet that begins at (8, 4) becomes
    // (24, 56). The first layer speaks for all, so the frames have to share one canvas and foot
    // point.
    picture.pivot = layers.front().frame->pivot - engine::Vec2(sheet.left, sheet.top);
    return picture;
}

}  // namespace game
