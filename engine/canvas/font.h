#pragma once
// Text with exact metrics. A pixel font is drawn at whole multiples of its own grid, so that each of its pixels
// covers the same number of screen pixels: a wished size takes the nearest whole step, and measuring tells what
// will be drawn. Sizes and widths are logical pixels; the screen's scale is set once by the host.
#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/result.h"
#include "engine/canvas/resources.h"

namespace engine {

class Face;

class Font {
public:
    static Result<std::shared_ptr<Font>> load(Bytes truetype);
    ~Font();

    void set_fallback(std::shared_ptr<const Font> font);     // for characters this one lacks
    bool has(std::string_view utf8) const;                   // all of it, by itself
    bool lacked_letters() const { return lacked_letters_; }  // some were wanted, and there was no fallback
    static void set_screen_scale(double physical_per_logical);
    static double screen_scale();
    static std::uint64_t revision();  // grows when metrics change

    double width(std::string_view utf8, double size) const;
    double ascent(double size) const;
    double line_height(double size) const;

    // Where the lines of a paragraph begin: between words, and inside those longer than a line.
    std::vector<std::size_t> line_starts(std::string_view paragraph, double size, double width) const;
    // These lines; keeps "\n".
    std::vector<std::string> wrap(std::string_view utf8, double size, double width) const;
    // The text, or as much of it as fits before "…".
    std::string shorten(std::string_view utf8, double size, double width) const;
    // Byte position nearest to x, and the way back: for carets.
    std::size_t position_at(std::string_view utf8, double size, double x) const;

private:
    friend class Painter;  // draws the glyphs
    struct Place;          // of one character in a line
    explicit Font(std::unique_ptr<Face> face);
    template <class Visit>
    void walk(std::string_view utf8, double pixels, Visit visit) const;

    std::unique_ptr<Face> face_;
    std::shared_ptr<const Font> fallback_;
    mutable bool lacked_letters_ = false;
};
using FontRef = std::shared_ptr<const Font>;

}  // namespace engine
