/*
 * Reads fonts and keeps their glyphs as pictures on shared texture pages. `Face::read` chooses
 * between a face made of pictures and one made of outlines, which is checked before the library
 * parses it. `step` turns a wished size into one to rasterise at and a whole factor; `drawn` then
 * looks the glyph up by number and size, and at the first request rasterises it and has
 * `keep_picture` place it on a page. When the pages run out, the whole cache starts again.
 */
#include "engine/canvas/face.h"

#define STB_TRUETYPE_IMPLEMENTATION
#include <stb/stb_truetype.h>

#include "engine/canvas/picture_face.h"

namespace engine {
namespace {

constexpr int page_size = 512;
constexpr int most_pages = 8;       // more than a screen shows at once, of any script
// With its empty pixel such a glyph takes 257, so it always fits on a fresh page.
constexpr int largest_glyph = 256;  // pixels in either direction
constexpr int largest_size = 512;

// The highest byte comes first. Bytes beyond the end count as zero, so any position can be asked
// for.
std::uint32_t u32(ByteView bytes, std::size_t at) {
    std::uint32_t value = 0;
    for (std::size_t i = at; i < at + 4; ++i) value = value << 8 | (i < bytes.size() ? bytes[i] : 0u);
    return value;
}

// The library trusts a file wholly. This one is as its maker wrote it when each part has its check sum.
bool is_sound(ByteView file) {
    // Twelve bytes of header, then 16 for each part: name, check sum, place and size.
    if (file.size() < 12) return false;
    const std::size_t parts = u32(file, 4) >> 16;
    for (std::size_t entry = 12; entry < 12 + parts * 16; entry += 16) {
        const std::size_t from = u32(file, entry + 8), size = u32(file, entry + 12);
        // `from` is compared first, so the subtraction cannot wrap round.
        if (entry + 16 > file.size() || from > file.size() || size > file.size() - from) return false;
        std::uint32_t sum = 0;
        // The view ends with the part, so a last word that is cut short is filled with zeros and
        // not with bytes of the next part: 6 bytes count as two words.
        for (std::size_t at = 0; at < size; at += 4) sum += u32(file.first(from + size), from + at);
        if (text_view(file.subspan(entry, 4)) == "head") sum -= u32(file, from + 8);  // the whole file's, added last
        if (sum != u32(file, entry + 4)) return false;
    }
    return true;
}

class OutlineFace final : public Face {
public:
    static Result<std::unique_ptr<Face>> read(Bytes truetype);
    // Gives 0 for a character that the font lacks.
    int glyph_of(char32_t character) const override { return stbtt_FindGlyphIndex(&file_, int(character)); }

private:
    explicit OutlineFace(Bytes truetype) : bytes_(std::move(truetype)) {}
    bool is_pixel_font(int size) const;
    int units_across(int glyph) const override;
    int units_between(int left, int right) const override { return stbtt_GetGlyphKernAdvance(&file_, left, right); }
    Image rasterise(int glyph, int size, Glyph& place) const override;

    // Must neither change nor move while the face lives, since the library reads from it at every
    // call.
    Bytes bytes_;
    stbtt_fontinfo file_{};  // points into the bytes
    int x_height_ = 0;
};

Result<std::unique_ptr<Face>> OutlineFace::read(Bytes truetype) {
    std::unique_ptr<OutlineFace> face(new OutlineFace(std::move(truetype)));
    stbtt_fontinfo& file = face->file_;
    // The bytes are already in their final place, as `file` keeps pointing at them. The check
    // comes before the library sees them. Fonts without a `glyf` table, whose outlines are of
    // another kind, are refused.
    if (!is_sound(face->bytes_) || !stbtt_InitFont(&file, face->bytes_.data(), 0) || !file.glyf)
        return Error{"not a sound TrueType font"};
    Metrics& metrics = face->metrics_;
    // A number of two bytes, so the upper half of the four read. Later divisions rely on it not
    // being zero.
    metrics.units_per_em = int(u32(face->bytes_, std::size_t(file.head) + 18) >> 16);
    if (metrics.units_per_em < 16) return Error{"the font has no sound unit"};
    stbtt_GetFontVMetrics(&file, &metrics.ascent, &metrics.descent, &metrics.line_gap);
    // The library gives what lies below the baseline as negative; here it is kept as a positive
    // depth.
    metrics.descent = -metrics.descent;
    // Only the upper edge is asked for. It stays 0 when there is no outline, and `rasterise` then
    // leaves the height alone.
    stbtt_GetCodepointBox(&file, 'x', nullptr, nullptr, nullptr, &face->x_height_);
    // The smallest size that the font itself recommends, tried as its grid.
    const int smallest = int(u32(face->bytes_, std::size_t(file.head) + 46) >> 16);
    if (face->is_pixel_font(smallest)) metrics.grid = smallest;
    return std::unique_ptr<Face>(std::move(face));
}

// At this size all corners of the outlines lie on whole pixels, and all edges along them.
bool OutlineFace::is_pixel_font(int size) const {
    // With 1024 units and size 16 a pixel is 64 units, and every corner must be a multiple of
    // that. The first 64 glyphs with an outline decide; empty ones such as a space do not count.
    if (size <= 0 || metrics_.units_per_em % size != 0) return false;
    const int cell = metrics_.units_per_em / size;
    int seen = 0;
    for (int glyph = 0; glyph < file_.numGlyphs && seen < 64; ++glyph) {
        stbtt_vertex* corners = nullptr;
        const int count = stbtt_GetGlyphShape(&file_, glyph, &corners);
        seen += count > 0;
        bool fits = true;
        for (int i = 0; i < count; ++i) {
            const stbtt_vertex& to = corners[i];
            fits &= to.x % cell == 0 && to.y % cell == 0 && to.type != STBTT_vcurve;
            // A shape begins with a move, so a line has a corner before it.
            if (to.type == STBTT_vline) fits &= to.x == corners[i - 1].x || to.y == corners[i - 1].y;
        }
        stbtt_FreeShape(&file_, corners);
        if (!fits) return false;
    }
    return seen > 0;
}

int OutlineFace::units_across(int glyph) const {
    int advance = 0;
    stbtt_GetGlyphHMetrics(&file_, glyph, &advance, nullptr);
    return advance;
}

Image OutlineFace::rasterise(int index, int size, Glyph& glyph) const {
    // With 2048 units, size 16 and an x 1062 units high, the x would be 8.3 pixels; `down` is
    // changed so that it is exactly 8. Widths keep their scale, and fonts with a grid need no
    // change.
    float across = float(size) / float(metrics_.units_per_em), down = across;
    // Small letters end on a whole pixel, or their upper edges would be grey.
    if (!metrics_.grid && x_height_ > 0)
        down = std::max(1.0f, std::round(float(x_height_) * across)) / float(x_height_);
    int right = 0, bottom = 0;
    stbtt_GetGlyphBitmapBox(&file_, index, across, down, &glyph.left, &glyph.top, &right, &bottom);
    const int width = right - glyph.left, height = bottom - glyph.top;
    // Blank or too large: an empty picture, which `drawn` remembers without giving it a place.
    if (width <= 0 || height <= 0 || std::max(width, height) > largest_glyph) return {};
    Bytes coverage(std::size_t(width) * std::size_t(height));
    stbtt_MakeGlyphBitmap(&file_, coverage.data(), width, height, width, across, down, index);
    Image picture(width, height);
    for (std::size_t i = 0; i < coverage.size(); ++i) {
        // White, with the coverage as alpha, so that the colour it is drawn with becomes the
        // colour of the text.
        std::fill_n(&picture.pixels[i * 4], 3, std::uint8_t{255});
        picture.pixels[i * 4 + 3] = coverage[i];
    }
    return picture;
}

}  // namespace

Result<std::unique_ptr<Face>> Face::read(Bytes file) {
    // Settled before the bytes are moved away below.
    const bool pictures = text_view(file).starts_with(PictureFace::magic);
    return pictures ? PictureFace::read(file) : OutlineFace::read(std::move(file));
}

// With a grid of 8, a wish of 19 gives size 8 enlarged 2 times, as only whole factors keep its
// pixels even. Without a grid, 19.6 gives size 20 and factor 1.
Face::Step Face::step(double wished_pixels) const {
    wished_pixels = std::clamp(wished_pixels, 1.0, double(largest_size));
    if (metrics_.grid) return {metrics_.grid, std::max(1, int(std::lround(wished_pixels / metrics_.grid)))};
    return {int(std::lround(wished_pixels)), 1};
}

// The reference holds at most until the cache is cleared, which a later call for a new glyph can
// do.
const Glyph& Face::drawn(int glyph, int size) {
    const std::uint64_t key = std::uint64_t(glyph) << 32 | std::uint32_t(size);
    if (const auto known = glyphs_.find(key); known != glyphs_.end()) return known->second;
    Glyph made;
    if (const Image picture = rasterise(glyph, size, made); picture.width > 0) keep_picture(made, picture);
    // Stored only now, because `keep_picture` may just have cleared the cache. Empty glyphs are
    // stored too and not rasterised again.
    return glyphs_[key] = made;
}

// Fills a page in rows from the left, each as high as its highest glyph. Only the newest page
// takes more.
void Face::keep_picture(Glyph& glyph, const Image& picture) {
    glyph.width = picture.width, glyph.height = picture.height;
    // An empty pixel around each glyph keeps neighbours out when the text is drawn stretched.
    int width = glyph.width + 1, height = glyph.height + 1;
    // At 500, a glyph 15 wide needs 16 and would end at 516, so it opens a new row.
    if (row_x_ + width > page_size) row_x_ = 0, row_y_ += row_height_, row_height_ = 0;
    if (!page_ || row_y_ + height > page_size) {
        // Happens when a ninth page is needed. Older pages live on as long as a copied glyph still
        // holds them.
        if (pages_++ == most_pages) glyphs_.clear(), pages_ = 1;  // what is still seen is rasterised again
        page_ = std::make_shared<Texture>(Image(page_size, page_size));
        row_x_ = row_y_ = row_height_ = 0;
    }
    page_->paint(row_x_, row_y_, picture);
    glyph.page = page_, glyph.page_x = row_x_, glyph.page_y = row_y_;
    row_x_ += width;
    row_height_ = std::max(row_height_, height);
}

}  // namespace engine
