#define STB_TRUETYPE_IMPLEMENTATION
#include "engine/canvas/face.h"

namespace engine {
namespace {

constexpr int page_size = 512;
constexpr int largest_glyph = 256;  // pixels in either direction
constexpr int largest_size = 512;

std::uint32_t u32(ByteView bytes, std::size_t at) {
    std::uint32_t value = 0;
    for (std::size_t i = at; i < at + 4; ++i) value = value << 8 | (i < bytes.size() ? bytes[i] : 0u);
    return value;
}

// The library trusts a file wholly. This one is as its maker wrote it when each part has its check sum.
bool is_sound(ByteView file) {
    if (file.size() < 12) return false;
    const std::size_t parts = u32(file, 4) >> 16;
    for (std::size_t entry = 12; entry < 12 + parts * 16; entry += 16) {
        const std::size_t from = u32(file, entry + 8), size = u32(file, entry + 12);
        if (entry + 16 > file.size() || from > file.size() || size > file.size() - from) return false;
        std::uint32_t sum = 0;
        for (std::size_t at = 0; at < size; at += 4) sum += u32(file.first(from + size), from + at);
        if (text_view(file.subspan(entry, 4)) == "head") sum -= u32(file, from + 8);  // the whole file's, added last
        if (sum != u32(file, entry + 4)) return false;
    }
    return true;
}

}  // namespace

Result<std::unique_ptr<Face>> Face::read(Bytes truetype) {
    std::unique_ptr<Face> face(new Face(std::move(truetype)));
    stbtt_fontinfo& file = face->file_;
    if (!is_sound(face->bytes_) || !stbtt_InitFont(&file, face->bytes_.data(), 0) || !file.glyf)
        return Error{"not a sound TrueType font"};
    face->units_per_em_ = int(u32(face->bytes_, std::size_t(file.head) + 18) >> 16);
    if (face->units_per_em_ < 16) return Error{"the font has no sound unit"};
    stbtt_GetFontVMetrics(&file, &face->ascent_, &face->descent_, &face->line_gap_);
    face->descent_ = -face->descent_;
    stbtt_GetCodepointBox(&file, 'x', nullptr, nullptr, nullptr, &face->x_height_);
    const int smallest = int(u32(face->bytes_, std::size_t(file.head) + 46) >> 16);
    if (face->is_pixel_font(smallest)) face->grid_ = smallest;
    return face;
}

// At this size all corners of the outlines lie on whole pixels, and all edges along them.
bool Face::is_pixel_font(int size) const {
    if (size <= 0 || units_per_em_ % size != 0) return false;
    const int cell = units_per_em_ / size;
    int seen = 0;
    for (int glyph = 0; glyph < file_.numGlyphs && seen < 64; ++glyph) {
        stbtt_vertex* corners = nullptr;
        const int count = stbtt_GetGlyphShape(&file_, glyph, &corners);
        seen += count > 0;
        bool fits = true;
        for (int i = 0; i < count; ++i) {
            const stbtt_vertex& to = corners[i];
            fits &= to.x % cell == 0 && to.y % cell == 0 && to.type != STBTT_vcurve;
            if (to.type == STBTT_vline) fits &= to.x == corners[i - 1].x || to.y == corners[i - 1].y;
        }
        stbtt_FreeShape(&file_, corners);
        if (!fits) return false;
    }
    return seen > 0;
}

int Face::advance(int glyph, Step step) const {
    int advance = 0;
    stbtt_GetGlyphHMetrics(&file_, glyph, &advance, nullptr);
    return length(advance, step);
}

int Face::kern(int left, int right, Step step) const {
    return length(stbtt_GetGlyphKernAdvance(&file_, left, right), step);
}

Face::Step Face::step(double wished_pixels) const {
    wished_pixels = std::clamp(wished_pixels, 1.0, double(largest_size));
    if (grid_) return {grid_, std::max(1, int(std::lround(wished_pixels / grid_)))};
    return {int(std::lround(wished_pixels)), 1};
}

const Glyph& Face::drawn(int glyph, int size) {
    auto [place, added] = glyphs_.try_emplace(std::uint64_t(glyph) << 32 | std::uint32_t(size));
    if (added) place->second = rasterise(glyph, size);
    return place->second;
}

Glyph Face::rasterise(int index, int size) {
    float across = float(size) / float(units_per_em_), down = across;
    // Small letters end on a whole pixel, or their upper edges would be grey.
    if (!grid_ && x_height_ > 0) down = std::max(1.0f, std::round(float(x_height_) * across)) / float(x_height_);
    Glyph glyph;
    int right = 0, bottom = 0;
    stbtt_GetGlyphBitmapBox(&file_, index, across, down, &glyph.left, &glyph.top, &right, &bottom);
    glyph.width = right - glyph.left, glyph.height = bottom - glyph.top;
    if (glyph.width <= 0 || glyph.height <= 0 || std::max(glyph.width, glyph.height) > largest_glyph) return {};
    Bytes coverage(std::size_t(glyph.width) * std::size_t(glyph.height));
    stbtt_MakeGlyphBitmap(&file_, coverage.data(), glyph.width, glyph.height, glyph.width, across, down, index);
    keep_picture(glyph, coverage);
    return glyph;
}

void Face::keep_picture(Glyph& glyph, const Bytes& coverage) {
    // An empty pixel around each glyph keeps neighbours out when the text is drawn stretched.
    int width = glyph.width + 1, height = glyph.height + 1;
    if (row_x_ + width > page_size) row_x_ = 0, row_y_ += row_height_, row_height_ = 0;
    if (!page_ || row_y_ + height > page_size) {
        page_ = std::make_shared<Texture>(Image(page_size, page_size));
        row_x_ = row_y_ = row_height_ = 0;
    }
    Image picture(glyph.width, glyph.height);
    for (std::size_t i = 0; i < coverage.size(); ++i) {
        std::fill_n(&picture.pixels[i * 4], 3, std::uint8_t{255});
        picture.pixels[i * 4 + 3] = coverage[i];
    }
    page_->paint(row_x_, row_y_, picture);
    glyph.page = page_, glyph.page_x = row_x_, glyph.page_y = row_y_;
    row_x_ += width;
    row_height_ = std::max(row_height_, height);
}

}  // namespace engine
