#pragma once
// What the packets of Ogg Vorbis are made of. Each part reads its own description, which stands once at the file's
// start, and then its share of every packet. A description that doesn't hold together is refused, and whatever a packet
// says stays within what was described.
#include <array>
#include <optional>
#include <span>
#include <vector>

#include "engine/sound/bits.h"

namespace engine {

// Entries by codes, of which the frequent ones are short. An entry may stand for a row of numbers.
class CodeBook {
public:
    bool read(Bits& bits, std::size_t& room);  // for so many numbers; this book's are taken off

    int entry(Bits& bits) const;             // -1: the packet is over, or makes no sense
    const float* numbers(Bits& bits) const;  // of the next entry, as many as there are dimensions; null: as above
    std::size_t dimensions() const { return dimensions_; }

private:
    struct Step {
        std::int32_t to = 0;  // a fork; below 0: an entry, from -1 down; 0: nowhere
        int bits = 0;
    };
    bool read_codes(Bits& bits, std::size_t entries);
    bool assign_codes(const std::vector<std::uint8_t>& lengths);
    bool read_numbers(Bits& bits, std::size_t entries);

    std::size_t dimensions_ = 0;
    std::vector<std::array<std::int32_t, 2>> forks_;  // where a 0 and a 1 lead, from the first on
    std::array<Step, 512> quick_{};                   // where the next bits lead, all at once
    std::vector<float> numbers_;
};

// The floor: how loud a spectrum is, as a line through a few points.
class Floor {
public:
    static constexpr std::size_t most_points = 65;
    using Heights = std::array<int, most_points>;  // below 0: the line doesn't turn there

    bool read(Bits& bits, const std::vector<CodeBook>& books);
    std::optional<Heights> decode(Bits& bits, const std::vector<CodeBook>& books) const;  // none: silence
    void apply(const Heights& heights, std::span<float> spectrum) const;

private:
    struct Kind {  // of some points in a row
        int points = 0;
        int choice_bits = 0;  // for each point, of which book its height is; `choices` tells them together
        std::size_t choices = 0;
        std::array<int, 8> books{};  // -1: the height is 0
    };
    struct Point {
        int x = 0;
        std::size_t left = 0, right = 1;  // the nearest among those before it
    };
    std::vector<Kind> kinds_;
    std::vector<std::size_t> groups_;  // the kind of each
    std::vector<Point> points_;
    std::vector<std::size_t> from_left_;
    int step_ = 1;  // of the heights
};

// The residue: the spectrum itself, once its floor is taken off, in passes of which each is finer than the last.
class Residue {
public:
    bool read(Bits& bits, const std::vector<CodeBook>& books);
    void make_room(std::size_t most);  // numbers in all spectra together, so that decoding asks for no memory

    bool interleaved() const { return kind_ == 2; }  // then all channels come, or none
    void decode(Bits& bits, const std::vector<CodeBook>& books, std::span<const std::span<float>> spectra);

private:
    static constexpr std::size_t passes = 8;

    void decode_rows(Bits& bits, const std::vector<CodeBook>& books, std::span<const std::span<float>> spectra);
    bool add(Bits& bits, const CodeBook& book, std::span<float> row) const;

    std::uint32_t kind_ = 0;
    std::size_t from_ = 0, to_ = 0, row_size_ = 1;
    std::vector<std::array<int, passes>> classes_;   // of rows: their books; -1: none in this pass
    std::size_t sorting_ = 0;                        // the book that tells the classes of some rows at once
    std::array<std::vector<std::uint8_t>, 2> rows_;  // their classes, by channel
    std::vector<float> mixed_;                       // the interleaved spectra
};

}  // namespace engine
