#pragma once
// The glyphs of one font file, rasterised when first drawn and kept in textures. Lengths are whole pixels of the
// screen where nothing else is said.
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
    static Result<std::unique_ptr<Face>> read(Bytes file);  // TrueType, or what picture_face.h tells of
    virtual ~Face() = default;

    // The size at which glyphs are rasterised, and how many screen pixels each of their pixels covers.
    struct Step {
        int size, zoom;
    };
    Step step(double wished_pixels) const;
    int ascent(Step step) const { return length(metrics_.ascent, step); }
    int descent(Step step) const { return length(metrics_.descent, step); }
    int line_gap(Step step) const { return length(metrics_.line_gap, step); }

    virtual int glyph_of(char32_t character) const = 0;  // 0: none
    int advance(int glyph, Step step) const { return length(units_across(glyph), step); }
    int kern(int left, int right, Step step) const { return length(units_between(left, right), step); }
    const Glyph& drawn(int glyph, int size);

protected:
    struct Metrics {
        int units_per_em = 0, ascent = 0, descent = 0, line_gap = 0;
        int grid = 0;  // of a pixel font: the size at which each of its pixels is one of the screen
    };
    Metrics metrics_;

private:
    virtual int units_across(int glyph) const = 0;
    virtual int units_between(int /*left*/, int /*right*/) const { return 0; }
    // Its picture, white where it takes the colour of the text; `place` learns where that lies.
    virtual Image rasterise(int glyph, int size, Glyph& place) const = 0;

    int length(int units, Step step) const {
        return int(std::lround(double(units) * step.size / metrics_.units_per_em)) * step.zoom;
    }
    void keep_picture(Glyph& glyph, const Image& picture);

    std::unordered_map<std::uint64_t, Glyph> glyphs_;  // by number and size

    std::shared_ptr<Texture> page_;  // the newest; it fills in rows from the top
    int pages_ = 0, row_x_ = 0, row_y_ = 0, row_height_ = 0;
};

}  // namespace engine
