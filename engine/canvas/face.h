#pragma once
// The glyphs of one font file, rasterised when first drawn and kept in textures. Lengths are whole pixels of the
// screen where nothing else is said.
#include <stb/stb_truetype.h>

#include <unordered_map>

#include "engine/canvas/resources.h"

namespace engine {

// In pixels of the size at which it is rasterised.
struct Glyph {
    int left = 0, top = 0, width = 0, height = 0;  // from the pen on the baseline, y down
    std::shared_ptr<Texture> page;                 // null: nothing to see
    int page_x = 0, page_y = 0;
};

class Face {
public:
    static Result<std::unique_ptr<Face>> read(Bytes truetype);

    // The size at which glyphs are rasterised, and how many screen pixels each of their pixels covers.
    struct Step {
        int size, zoom;
    };
    Step step(double wished_pixels) const;
    int ascent(Step step) const { return length(ascent_, step); }
    int descent(Step step) const { return length(descent_, step); }
    int line_gap(Step step) const { return length(line_gap_, step); }

    int glyph_of(char32_t character) const { return stbtt_FindGlyphIndex(&file_, int(character)); }  // 0: none
    int advance(int glyph, Step step) const;
    int kern(int left, int right, Step step) const;
    const Glyph& drawn(int glyph, int size);

private:
    explicit Face(Bytes truetype) : bytes_(std::move(truetype)) {}
    int length(int units, Step step) const {
        return int(std::lround(double(units) * step.size / units_per_em_)) * step.zoom;
    }
    bool is_pixel_font(int size) const;
    Glyph rasterise(int glyph, int size);
    void keep_picture(Glyph& glyph, const Bytes& coverage);

    Bytes bytes_;
    stbtt_fontinfo file_{};  // points into the bytes
    int units_per_em_ = 0, ascent_ = 0, descent_ = 0, line_gap_ = 0, x_height_ = 0;
    int grid_ = 0;  // of a pixel font: the size at which each of its pixels is one of the screen
    std::unordered_map<std::uint64_t, Glyph> glyphs_;  // by number and size

    std::shared_ptr<Texture> page_;  // the newest; it fills in rows from the top
    int row_x_ = 0, row_y_ = 0, row_height_ = 0;
};

}  // namespace engine
