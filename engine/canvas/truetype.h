#pragma once
// Reads TrueType files. They are untrusted: every read is checked, a lying file gives empty or odd glyphs at worst,
// in bounded time.
#include <vector>

#include "engine/base/bytes.h"
#include "engine/base/geometry.h"
#include "engine/base/result.h"

namespace engine {

// Big-endian numbers; what lies outside reads as 0.
class FontTable {
public:
    FontTable() = default;
    explicit FontTable(ByteView bytes) : bytes_(bytes) {}
    std::size_t size() const { return bytes_.size(); }
    int u8(std::size_t at) const { return at < bytes_.size() ? bytes_[at] : 0; }
    int u16(std::size_t at) const { return u8(at) << 8 | u8(at + 1); }
    int i16(std::size_t at) const { return static_cast<std::int16_t>(u16(at)); }
    std::uint32_t u32(std::size_t at) const { return std::uint32_t(u16(at)) << 16 | std::uint32_t(u16(at + 2)); }
    FontTable part(std::size_t from, std::size_t length) const;

private:
    ByteView bytes_;
};

class TrueType {
public:
    static Result<TrueType> read(Bytes file);
    TrueType(TrueType&&) = default;  // tables point into the file's bytes, which stay where they are
    TrueType& operator=(TrueType&&) = default;

    int units_per_em() const { return units_per_em_; }
    int smallest_size() const { return smallest_size_; }  // pixels an em that the maker thinks legible
    int ascent() const { return ascent_; }                // font units, as all below
    int descent() const { return descent_; }              // below the baseline, positive
    int line_gap() const { return line_gap_; }
    int glyph_count() const { return glyph_count_; }

    int glyph_of(char32_t character) const;  // 0: none
    int advance(int glyph) const;
    int kern(int left, int right) const;  // what the pair is moved apart, mostly negative

    struct Point {
        double x, y;  // y up
        bool on_curve;
    };
    using Outline = std::vector<std::vector<Point>>;  // closed contours with quadratic curves
    Outline outline(int glyph) const;

private:
    struct Budget;
    TrueType() = default;
    void add_outline(int glyph, int depth, Budget& budget, Outline& out) const;
    void add_simple(const FontTable& glyph, int contours, Budget& budget, Outline& out) const;
    void add_parts(const FontTable& glyph, int depth, Budget& budget, Outline& out) const;

    Bytes file_;
    FontTable outlines_, places_, advances_, characters_, kern_pairs_;
    int units_per_em_ = 0, smallest_size_ = 0, ascent_ = 0, descent_ = 0, line_gap_ = 0;
    int glyph_count_ = 0, advance_count_ = 0;
    bool long_places_ = false, wide_characters_ = false;
};

}  // namespace engine
