/*
 * Turns the bits of a Vorbis stream into spectra, by descriptions read beforehand. Code books come
 * first: the floor and the residue name them by index, check those indexes as they are read, and
 * need the same list again to decode. A packet's floor becomes heights at a few points, while its
 * residue is summed from the books' rows of numbers. The floor's line is multiplied into what the
 * spectrum already holds, so the residue has to be there before it.
 */
#include "engine/sound/vorbis_parts.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace engine {

// ---------------------------------------------------------------- code books

namespace {

constexpr std::size_t longest_code = 32;

// From the bottom: 21 bits of mantissa, ten of exponent, and the sign on top. The mantissa counts
// as a whole number, so 3 with an exponent of 787 is 3 * 2^-1 = 1.5.
float unpacked(std::uint32_t packed) {
    const auto mantissa = static_cast<float>(packed & 0x1fffff);
    return std::ldexp(packed >> 31 ? -mantissa : mantissa, static_cast<int>(packed >> 21 & 0x3ff) - 788);
}

// How many numbers each dimension can choose from, where the entries are all combinations of them.
std::size_t choice_of(std::size_t entries, std::size_t dimensions) {
    // The largest choice whose power still fits: 81 entries of 4 dimensions give 3, as 3^4 is 81
    // and 4^4 is more. The product stops once it is past the entries, so it can't overflow.
    // Without dimensions the search would not end; read() has refused such a book by then.
    for (std::size_t choice = 1;; ++choice) {
        std::size_t all = 1;
        for (std::size_t i = 0; i < dimensions && all <= entries; ++i) all *= choice + 1;
        if (all > entries) return choice;
    }
}

}  // namespace

bool CodeBook::read(Bits& bits, std::size_t& room) {
    constexpr std::uint32_t mark = 0x564342;
    if (bits.take(24) != mark) return false;
    dimensions_ = bits.take(16);
    const std::size_t entries = bits.take(24), size = entries * dimensions_;
    // Checked before anything is allocated, as the vectors grow with both counts. The room is the
    // caller's, so books read with the same one share its limit.
    if (size == 0 || size > room) return false;
    room -= size;
    return read_codes(bits, entries) && read_numbers(bits, entries);
}

bool CodeBook::read_codes(Bits& bits, std::size_t entries) {
    std::vector<std::uint8_t> lengths(entries);  // 0: it never comes
    const auto read_length = [&] { return static_cast<std::uint8_t>(bits.take(5) + 1); };
    if (bits.take(1) == 1) {  // from the shortest to the longest
        std::uint8_t length = read_length();
        for (auto entry = lengths.begin(); entry != lengths.end(); ++length) {
            const auto left = static_cast<std::size_t>(lengths.end() - entry);
            const std::size_t count = bits.take(std::bit_width(left));
            // A count of 0 is fine and just moves on to the next length. As the length grows at
            // each turn, even endless zeros stop here at 33.
            if (count > left || length > longest_code) return false;
            entry = std::fill_n(entry, count, length);
        }
    } else {
        const bool gaps = bits.take(1) == 1;
        for (std::uint8_t& length : lengths)
            if (!gaps || bits.take(1) == 1) length = read_length();
    }
    return !bits.over() && assign_codes(lengths);
}

// Each entry gets the lowest code of its length that is free. Never are two free of the same length: where one is
// split, the other half stays.
bool CodeBook::assign_codes(const std::vector<std::uint8_t>& lengths) {
    std::array<std::optional<std::uint32_t>, longest_code + 1> free;  // by length; a code's first bit is the highest
    free[0] = 0;
    forks_ = {{}};
    std::int32_t used = 0;
    for (std::size_t entry = 0; entry < lengths.size(); ++entry) {
        const std::size_t length = lengths[entry];
        if (length == 0) continue;
        // A free code of this length is taken, or else the nearest shorter one is split. With
        // lengths 2 and 1, the first entry splits the root, becomes 00 and leaves 1 and 01; the
        // second gets 1. If nothing is found, the lengths ask for more codes than there are.
        std::size_t from = length;
        while (from > 0 && !free[from]) --from;
        if (!free[from]) return false;
        std::uint32_t code = *std::exchange(free[from], std::nullopt);
        while (++from <= length) free[from] = code | std::uint32_t{1} << (longest_code - from);

        // The code is laid into the tree from its highest bit down, adding forks where the way is
        // missing. A 0 can mean a missing way, since nothing leads back to the root.
        std::int32_t fork = 0;
        for (std::size_t bit = 1; bit < length; ++bit, code <<= 1) {
            const auto next = static_cast<std::int32_t>(forks_.size());
            std::int32_t& to = forks_[static_cast<std::size_t>(fork)][code >> 31];
            fork = to == 0 ? to = next : to;
            // The fork is added after the last use of `to`, which a growing vector would leave
            // dangling.
            if (fork == next) forks_.push_back({});
        }
        // Entry 0 becomes -1 and entry 5 becomes -6, so that they can't be taken for forks.
        used = -1 - static_cast<std::int32_t>(entry);
        forks_[static_cast<std::size_t>(fork)][code >> 31] = used;
    }
    if (forks_[0] == std::array{used, 0}) forks_[0][1] = used;  // the only one comes whatever its bit is

    // Each index is a value of the next nine bits, the lowest coming first. The walk ends at an
    // entry, at a dead end or after nine bits, and keeps how many it used. A code of two bits thus
    // fills 128 places, whatever follows it.
    for (std::size_t next = 0; next < quick_.size(); ++next) {
        Step& step = quick_[next];
        do step = {forks_[static_cast<std::size_t>(step.to)][next >> step.bits & 1], step.bits + 1};
        while (step.to > 0 && std::size_t{1} << step.bits < quick_.size());
    }
    return used < 0;
}

bool CodeBook::read_numbers(Bits& bits, std::size_t entries) {
    enum Kind { none, combined, listed };
    const std::uint32_t kind = bits.take(4);
    if (kind == none) return true;
    const float lowest = unpacked(bits.take(32)), step = unpacked(bits.take(32));
    const int width = static_cast<int>(bits.take(4)) + 1;
    const bool adds_up = bits.take(1) == 1;
    const std::size_t choice = kind == combined ? choice_of(entries, dimensions_) : entries * dimensions_;
    std::vector<float> steps;
    while (steps.size() < choice) steps.push_back(static_cast<float>(bits.take(width)));
    numbers_.reserve(entries * dimensions_);
    for (std::size_t entry = 0; entry < entries; ++entry) {
        float last = 0;
        // Combined, the entry is read as digits in base `choice`, the lowest for the first
        // dimension: with a choice of 3, entry 5 takes steps 2 and 1. In a list the place just
        // counts on.
        std::size_t place = kind == combined ? entry : entry * dimensions_;
        for (std::size_t i = 0; i < dimensions_; ++i) {
            numbers_.push_back(steps[place % choice] * step + lowest + last);
            if (adds_up) last = numbers_.back();
            place = kind == combined ? place / choice : place + 1;
        }
    }
    return kind <= listed;
}

int CodeBook::entry(Bits& bits) const {
    const Step& step = quick_[bits.peek() % quick_.size()];
    bits.skip(static_cast<std::size_t>(step.bits));
    std::int32_t to = step.to;
    while (to > 0) to = forks_[static_cast<std::size_t>(to)][bits.take(1)];
    // The end is checked after the bits are taken, so a code cut short isn't mistaken for an
    // entry. A dead end gives -1 too.
    return to < 0 && !bits.over() ? -1 - to : -1;
}

const float* CodeBook::numbers(Bits& bits) const {
    const int chosen = entry(bits);
    return chosen < 0 || numbers_.empty() ? nullptr : &numbers_[static_cast<std::size_t>(chosen) * dimensions_];
}

// ---------------------------------------------------------------- the floor

namespace {

// The highest height times its step is 255, 254, 255 or 252, which stays within the 256 places of
// `loudness`.
constexpr std::array ranges = {256, 128, 86, 64};  // of heights by their step: all of them end near 256

const std::array<float, 256> loudness = [] {  // up to 1
    constexpr double step_db = 140.0 / 256;
    std::array<float, 256> levels{};
    for (std::size_t i = 0; i < levels.size(); ++i)
        levels[i] = static_cast<float>(std::pow(10, (static_cast<double>(i) - 255) * step_db / 20));
    return levels;
}();

int height_between(int x, int left, int left_height, int right, int right_height) {
    const int climb = right_height - left_height, part = std::abs(climb) * (x - left) / (right - left);
    return climb < 0 ? left_height - part : left_height + part;
}

// In the very steps of the encoder, which aren't those of a rounded line.
void apply_line(std::span<float> spectrum, int x, int height, int end, int end_height) {
    // Each x moves by `base`, and `rest` gathers in `error` until it makes one more. From 10 to 3
    // over a width of 4 these are -1 and 3, which gives 10, 9, 7 and 5. The end itself is left to
    // the next line.
    const int climb = end_height - height, width = end - x;
    const int base = climb / width, rest = std::abs(climb) - std::abs(base) * width;
    // Cut after the slope is worked out, so a line that runs past the spectrum keeps its
    // direction.
    end = std::min(end, static_cast<int>(spectrum.size()));
    for (int error = 0; x < end; ++x) {
        spectrum[static_cast<std::size_t>(x)] *= loudness[static_cast<std::size_t>(height)];
        height += base;
        error += rest;
        if (error < width) continue;
        error -= width;
        height += climb < 0 ? -1 : 1;
    }
}

}  // namespace

bool Floor::read(Bits& bits, const std::vector<CodeBook>& books) {
    constexpr std::uint32_t lines = 1;  // the other kind is older than any song
    if (bits.take(16) != lines) return false;
    groups_.resize(bits.take(5));
    for (std::size_t& kind : groups_) {
        kind = bits.take(4);
        kinds_.resize(std::max(kinds_.size(), kind + 1));
    }
    for (Kind& kind : kinds_) {
        kind.points = static_cast<int>(bits.take(3)) + 1;
        kind.choice_bits = static_cast<int>(bits.take(2));
        if (kind.choice_bits > 0) kind.choices = bits.take(8);
        if (kind.choices >= books.size()) return false;
        for (std::size_t i = 0; i < std::size_t{1} << kind.choice_bits; ++i) {
            kind.books[i] = static_cast<int>(bits.take(8)) - 1;
            if (kind.books[i] >= std::ssize(books)) return false;
        }
    }
    step_ = static_cast<int>(bits.take(2)) + 1;
    const int width = static_cast<int>(bits.take(4));
    points_ = {{0}, {1 << width}};
    for (const std::size_t kind : groups_)
        for (int i = 0; i < kinds_[kind].points; ++i) points_.push_back({static_cast<int>(bits.take(width))});
    if (points_.size() > most_points) return false;

    // Neighbours are sought only among earlier points, as decode() settles the heights in the
    // stream's order. With x at 0, 128, 64 and 32, the last one lies between points 0 and 2.
    for (std::size_t i = 0; i < points_.size(); ++i) {
        Point& point = points_[i];
        for (std::size_t other = 0; other < i; ++other) {
            const int x = points_[other].x;
            // A line between two points at the same x would divide by zero.
            if (x == point.x) return false;
            if (x < point.x && x > points_[point.left].x) point.left = other;
            if (x > point.x && x < points_[point.right].x) point.right = other;
        }
        from_left_.push_back(i);
    }
    std::sort(from_left_.begin(), from_left_.end(),
              [this](std::size_t a, std::size_t b) { return points_[a].x < points_[b].x; });
    return true;
}

std::optional<Floor::Heights> Floor::decode(Bits& bits, const std::vector<CodeBook>& books) const {
    if (bits.take(1) == 0) return {};
    const int range = ranges[static_cast<std::size_t>(step_ - 1)];
    Heights heights{};
    // The two ends come as plain numbers. For a range of 86, seven bits could say 127, so they are
    // cut to 85.
    std::size_t next = 0;
    while (next < 2) heights[next++] = std::min(static_cast<int>(bits.take(std::bit_width(range - 1u))), range - 1);
    for (const std::size_t group : groups_) {
        const Kind& kind = kinds_[group];
        // One entry chooses for the whole group, the lowest bits for the first point: with two
        // bits each, 27 gives 3, then 2, then 1.
        int choices = kind.choice_bits > 0 ? books[kind.choices].entry(bits) : 0;
        if (choices < 0) return {};
        for (int i = 0; i < kind.points; ++i, choices >>= kind.choice_bits) {
            const int book = kind.books[static_cast<std::size_t>(choices & ((1 << kind.choice_bits) - 1))];
            const int height = book < 0 ? 0 : books[static_cast<std::size_t>(book)].entry(bits);
            if (height < 0) return {};
            heights[next++] = height;
        }
    }
    if (bits.over()) return {};

    // What came for a point is how far it lies from the line between its neighbours: below and above in turns, as long
    // as there is room on both sides.
    std::array<bool, most_points> turns{};
    // Both neighbours come earlier in the list, so their heights are final by now.
    for (std::size_t i = 2; i < points_.size(); ++i) {
        const auto& [x, left, right] = points_[i];
        const int expected = height_between(x, points_[left].x, heights[left], points_[right].x, heights[right]);
        const int told = heights[i], below = expected, above = range - expected;
        if (told > 0) turns[left] = turns[right] = turns[i] = true;
        // With a range of 128 and 10 expected, 5 means 7 and 6 means 13. From 20 on there is no
        // room left below, and 20 is the height itself. Near the top it is mirrored: with 120
        // expected, 16 gives 111.
        if (told >= 2 * std::min(below, above))
            heights[i] = above > below ? told : range - 1 - told;
        else
            heights[i] = told % 2 == 1 ? expected - (told + 1) / 2 : expected + told / 2;
        heights[i] = std::clamp(heights[i], 0, range - 1);
    }
    // Marked only now, because later points still needed these heights for their own lines. The
    // two ends stay whatever came.
    for (std::size_t i = 2; i < points_.size(); ++i)
        if (!turns[i]) heights[i] = -1;
    return heights;
}

void Floor::apply(const Heights& heights, std::span<float> spectrum) const {
    int x = 0, height = heights[0] * step_;
    for (const std::size_t i : from_left_) {
        if (i == 0 || heights[i] < 0) continue;
        apply_line(spectrum, x, height, points_[i].x, heights[i] * step_);
        x = points_[i].x, height = heights[i] * step_;
    }
    if (const int end = static_cast<int>(spectrum.size()); x < end) apply_line(spectrum, x, height, end, height);
}

// ---------------------------------------------------------------- the residue

bool Residue::read(Bits& bits, const std::vector<CodeBook>& books) {
    kind_ = bits.take(16);
    from_ = bits.take(24), to_ = bits.take(24), row_size_ = bits.take(24) + 1;
    classes_.resize(bits.take(6) + 1);
    sorting_ = bits.take(8);
    if (kind_ > 2 || sorting_ >= books.size()) return false;
    std::vector<std::uint32_t> used;  // a bit for each pass
    // Three bits for the first passes, and five more if a flag says so: 5 and then 1 make 13,
    // which is passes 0, 2 and 3. These masks stand before the first book, hence two loops.
    while (used.size() < classes_.size()) {
        used.push_back(bits.take(3));
        if (bits.take(1) == 1) used.back() |= bits.take(5) << 3;
    }
    for (std::size_t i = 0; i < classes_.size(); ++i)
        for (std::size_t pass = 0; pass < passes; ++pass) {
            int& book = classes_[i][pass];
            book = used[i] >> pass & 1 ? static_cast<int>(bits.take(8)) : -1;
            if (book >= std::ssize(books)) return false;
        }
    return true;
}

void Residue::make_room(std::size_t most) {
    mixed_.reserve(most);
    for (auto& rows : rows_) rows.reserve(most / row_size_);
}

void Residue::decode(Bits& bits, const std::vector<CodeBook>& books, std::span<const std::span<float>> spectra) {
    if (!interleaved() || spectra.size() == 1) return decode_rows(bits, books, spectra);
    // The channels are decoded as one long spectrum and dealt out in turn: of two, number 5 goes
    // to channel 1 at place 2. This overwrites the spectra, which must be equally long, while the
    // direct way adds to what they hold.
    mixed_.assign(spectra.size() * spectra[0].size(), 0);
    const std::span<float> all = mixed_;
    decode_rows(bits, books, {&all, 1});
    for (std::size_t i = 0; i < all.size(); ++i) spectra[i % spectra.size()][i / spectra.size()] = all[i];
}

void Residue::decode_rows(Bits& bits, const std::vector<CodeBook>& books, std::span<const std::span<float>> spectra) {
    const std::size_t end = std::min(to_, spectra[0].size()), from = std::min(from_, end);
    const std::size_t count = (end - from) / row_size_, together = books[sorting_].dimensions();
    for (std::size_t i = 0; i < spectra.size(); ++i) rows_[i].resize(count);
    // The first pass also reads the classes, just before the rows they are for; later passes use
    // them again.
    for (std::size_t pass = 0; pass < passes; ++pass)
        for (std::size_t row = 0; row < count;) {
            const std::size_t next = std::min(count, row + together);
            for (std::size_t i = 0; pass == 0 && i < spectra.size(); ++i) {
                int classes = books[sorting_].entry(bits);  // each is a digit, the last one the lowest
                if (classes < 0) return;
                // With ten classes and two rows together, 37 makes the first row 3 and the second
                // 7. Digits past the last row are dropped.
                for (std::size_t digit = row + together; digit-- > row;) {
                    if (digit < count) rows_[i][digit] = static_cast<std::uint8_t>(classes % std::ssize(classes_));
                    classes /= static_cast<int>(classes_.size());
                }
            }
            for (; row < next; ++row)
                for (std::size_t i = 0; i < spectra.size(); ++i) {
                    const int book = classes_[rows_[i][row]][pass];
                    const std::span<float> numbers = spectra[i].subspan(from + row * row_size_, row_size_);
                    if (book >= 0 && !add(bits, books[static_cast<std::size_t>(book)], numbers)) return;
                }
        }
}

// The numbers of an entry stand side by side, or as far from each other as the row allows.
bool Residue::add(Bits& bits, const CodeBook& book, std::span<float> row) const {
    const std::size_t dimensions = book.dimensions();
    // In a row of 8 with 2 dimensions, kind 0 puts one entry at places 0 and 4 and the next at 1
    // and 5. Otherwise they go to 0 and 1, then 2 and 3.
    const std::size_t apart = kind_ == 0 ? row.size() / dimensions : 1;
    const std::size_t end = kind_ == 0 ? apart : row.size(), step = kind_ == 0 ? 1 : dimensions;
    for (std::size_t at = 0; at < end; at += step) {
        const float* numbers = book.numbers(bits);
        if (!numbers) return false;
        for (std::size_t place = at; place < row.size() && place < at + dimensions * apart; place += apart)
            row[place] += *numbers++;
    }
    return true;
}

}  // namespace engine
