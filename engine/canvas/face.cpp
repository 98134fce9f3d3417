#include "engine/canvas/face.h"

#include "engine/canvas/coverage.h"

namespace engine {
namespace {

constexpr int page_size = 512;
constexpr int largest_glyph = 256;  // pixels in either direction
constexpr int largest_size = 512;

}  // namespace

Face::Face(TrueType file) : file_(std::move(file)) {
    if (is_pixel_font()) grid_ = file_.smallest_size();
    for (const auto& contour : file_.outline(file_.glyph_of('x')))
        for (const auto& point : contour) x_height_ = std::max(x_height_, point.y);
}

// All corners of the outlines lie on the grid, and all edges along it.
bool Face::is_pixel_font() const {
    if (file_.smallest_size() <= 0 || file_.units_per_em() % file_.smallest_size() != 0) return false;
    int cell = file_.units_per_em() / file_.smallest_size(), seen = 0;
    for (int glyph = 0; glyph < file_.glyph_count() && seen < 64; ++glyph) {
        TrueType::Outline outline = file_.outline(glyph);
        seen += !outline.empty();
        for (const auto& contour : outline)
            for (std::size_t i = 0; i < contour.size(); ++i) {
                const auto &a = contour[i], &b = contour[(i + 1) % contour.size()];
                if (!a.on_curve || (a.x != b.x && a.y != b.y) || std::fmod(a.x, cell) != 0 || std::fmod(a.y, cell) != 0)
                    return false;
            }
    }
    return seen > 0;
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
    double across = double(size) / file_.units_per_em(), down = across;
    // Small letters end on a whole pixel, or their upper edges would be grey.
    if (!grid_ && x_height_ > 0) down = std::max(1.0, std::round(x_height_ * across)) / x_height_;
    Coverage covered = cover(file_.outline(index), across, down, largest_glyph);
    if (grid_)
        for (std::uint8_t& pixel : covered.pixels) pixel = pixel < 128 ? 0 : 255;
    Glyph glyph;
    glyph.left = covered.left, glyph.top = covered.top, glyph.width = covered.width, glyph.height = covered.height;
    if (!covered.pixels.empty()) keep_picture(glyph, covered.pixels);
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
