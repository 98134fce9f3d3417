#pragma once
// The glyphs of one font file, rasterised when first drawn and kept in textures. Lengths are whole pixels of the
// screen where nothing else is said.
#include <unordered_map>

#include "engine/canvas/resources.h"
#include "engine/canvas/truetype.h"

namespace engine {

// In pixels of the size at which it is rasterised.
struct Glyph {
    int left = 0, top = 0, width = 0, height = 0;  // from the pen on the baseline, y down
    std::shared_ptr<Texture> page;                 // null: nothing to see
    int page_x = 0, page_y = 0;
};

class Face {
public:
    explicit Face(TrueType file);

    // The size at which glyphs are rasterised, and how many screen pixels each of their pixels covers.
    struct Step {
        int size, zoom;
    };
    Step step(double wished_pixels) const;
    int ascent(Step step) const { return length(file_.ascent(), step.size) * step.zoom; }
    int descent(Step step) const { return length(file_.descent(), step.size) * step.zoom; }
    int line_gap(Step step) const { return length(file_.line_gap(), step.size) * step.zoom; }

    int glyph_of(char32_t character) const { return file_.glyph_of(character); }
    int advance(int glyph, Step step) const { return length(file_.advance(glyph), step.size) * step.zoom; }
    int kern(int left, int right, Step step) const { return length(file_.kern(left, right), step.size) * step.zoom; }
    const Glyph& drawn(int glyph, int size);

private:
    int length(int units, int size) const { return int(std::lround(double(units) * size / file_.units_per_em())); }
    bool is_pixel_font() const;
    Glyph rasterise(int glyph, int size);
    void keep_picture(Glyph& glyph, const Bytes& coverage);

    TrueType file_;
    int grid_ = 0;  // of a pixel font: the size at which each of its pixels is one of the screen
    double x_height_ = 0;
    std::unordered_map<std::uint64_t, Glyph> glyphs_;  // by number and size

    std::shared_ptr<Texture> page_;  // the newest; it fills in rows from the top
    int row_x_ = 0, row_y_ = 0, row_height_ = 0;
};

}  // namespace engine
