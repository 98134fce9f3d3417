/*
 * Packs pictures as PNG and plain bytes as gzip, all in memory through zlib. The colours are
 * counted first: few enough go through a sorted index, otherwise the rows are filtered as true
 * colour, and both ways end in the same chunk writer. The digest goes round all packing and hashes
 * the colours alone.
 */
#include "art/core/files.h"

#include <zlib.h>

#include <map>

#include "engine/base/check.h"
#include "engine/base/digest.h"

namespace art {
namespace {

// These are zlib's windowBits: 15 is a 32 KB window, and 16 more asks for a gzip header and
// trailer.
enum class Wrapping { zlib = 15, gzip = 15 + 16 };

std::string deflated(std::string_view bytes, Wrapping wrapping, int strategy) {
    // Zeroed, so that zlib uses its own allocator.
    z_stream z{};
    // Level 9 takes twice as long to save half a percent.
    engine::check(deflateInit2(&z, 8, Z_DEFLATED, static_cast<int>(wrapping), 9, strategy) == Z_OK, "zlib starts");
    // The bound is asked after the set-up, because it depends on those settings. With that much
    // room a single Z_FINISH call can reach the end of the stream.
    std::string out(deflateBound(&z, bytes.size()), '\0');
    z.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    z.avail_in = static_cast<uInt>(bytes.size());
    z.next_out = reinterpret_cast<Bytef*>(out.data());
    z.avail_out = static_cast<uInt>(out.size());
    engine::check(deflate(&z, Z_FINISH) == Z_STREAM_END, "zlib packs in one go");
    out.resize(z.total_out);
    deflateEnd(&z);
    return out;
}

// PNG wants the high byte first: 258 becomes 0, 0, 1, 2.
std::string big_endian(std::uint32_t v) {
    return {static_cast<char>(v >> 24), static_cast<char>(v >> 16), static_cast<char>(v >> 8), static_cast<char>(v)};
}

// The length counts the body only, while the checksum covers kind and body. An empty IEND thus
// takes 12 bytes.
void chunk(std::string& out, std::string_view kind, std::string_view body) {
    const std::string content = std::string(kind) + std::string(body);
    const auto sum = crc32(0, reinterpret_cast<const Bytef*>(content.data()), static_cast<uInt>(content.size()));
    out += big_endian(static_cast<std::uint32_t>(body.size())) + content + big_endian(static_cast<std::uint32_t>(sum));
}

enum ColourType : char { truecolour = 2, indexed = 3, truecolour_alpha = 6 };

std::string file(const Picture& p, int bits, ColourType type, std::string_view palette, std::string_view alpha,
                 std::string_view rows) {
    std::string out = "\x89PNG\r\n\x1a\n";
    // The last three zeros are deflate, the standard set of filters, and no interlacing.
    chunk(out, "IHDR",
          big_endian(static_cast<std::uint32_t>(p.width)) + big_endian(static_cast<std::uint32_t>(p.height)) +
              std::string{static_cast<char>(bits), type, 0, 0, 0});
    // The order is fixed by PNG: palette, then its alpha, then the pixels.
    if (!palette.empty()) chunk(out, "PLTE", palette);
    if (!alpha.empty()) chunk(out, "tRNS", alpha);
    chunk(out, "IDAT", deflated(rows, Wrapping::zlib, type == indexed ? Z_DEFAULT_STRATEGY : Z_FILTERED));
    chunk(out, "IEND", "");
    return out;
}

std::string indexed_png(const Picture& p, const std::map<std::uint32_t, int>& index) {
    const int bits = index.size() <= 2 ? 1 : 8;  // whole bytes pack better than 2 or 4 bits
    std::string palette, alpha, rows;
    // The map runs in order of key, the same order in which png() numbered the entries, so
    // position in the palette equals index.
    for (const auto& [colour, i] : index) {
        for (int shift : {16, 8, 0}) palette += static_cast<char>(colour >> shift);
        // tRNS may be shorter than the palette, and entries beyond its end count as opaque. That
        // works because alpha is the top byte of the key, which sorts 255 last.
        if (colour >> 24 != 255) alpha += static_cast<char>(colour >> 24);  // in order, so the clear ones come first
    }
    for (int y = 0; y < p.height; y++) {
        rows += '\0';  // flat areas pack best without a filter
        for (int x = 0; x < p.width; x += 8 / bits) {
            int byte = 0;
            // The leftmost pixel lands in the highest bit, and places beyond the width are filled
            // with 0. With 1 bit, a row of 1, 0, 1 becomes 10100000, or 160.
            for (int k = 0; k < 8 / bits; k++) byte = byte << bits | (x + k < p.width ? index.at(p.at(x + k, y)) : 0);
            rows += static_cast<char>(byte);
        }
    }
    return file(p, bits, indexed, palette, alpha, rows);
}

// The filter with the smallest sum of differences, row by row.
std::string filtered_rows(const std::string& raw, int height, int row_bytes, int pixel_bytes) {
    std::string out;
    for (int y = 0; y < height; y++) {
        std::string best;
        long best_sum = -1;
        for (char filter = 0; filter < 5; filter++) {
            std::string row(1, filter);
            long sum = 0;
            for (int i = 0; i < row_bytes; i++) {
                // The raw byte dx to the left and dy rows up; what lies before the row or above
                // the picture counts as 0, as PNG demands.
                auto byte = [&](int dx, int dy) {
                    return i < dx || y < dy ? 0
                                            : static_cast<unsigned char>(
                                                  raw[static_cast<std::size_t>((y - dy) * row_bytes + i - dx)]);
                };
                const int a = byte(pixel_bytes, 0), b = byte(0, 1), c = byte(pixel_bytes, 1), p = a + b - c;
                const int pa = std::abs(p - a), pb = std::abs(p - b), pc = std::abs(p - c);
                // In PNG's order: none, left, above, average, Paeth. For a = 10, b = 20, c = 12, p
                // is 18 and the distances are 8, 2 and 6, so Paeth guesses b. Ties must go to a,
                // then b, or readers would restore other bytes.
                const int guess[5] = {0, a, b, (a + b) / 2, pa <= pb && pa <= pc ? a : pb <= pc ? b : c};
                // Differences wrap at 256: byte 2 against guess 250 gives −248, stored as 8 and
                // counted as 8.
                const auto rest = static_cast<signed char>(byte(0, 0) - guess[static_cast<int>(filter)]);
                row += static_cast<char>(rest);
                sum += std::abs(rest);
            }
            // On a tie the lower filter number stays.
            if (best_sum < 0 || sum < best_sum) best_sum = sum, best = row;
        }
        out += best;
    }
    return out;
}

std::string true_png(const Picture& p) {
    // One pixel that is not opaque gives all of them a fourth byte.
    const bool alpha = std::any_of(p.cells.begin(), p.cells.end(), [](std::uint32_t c) { return c >> 24 != 255; });
    std::string raw;
    for (const std::uint32_t c : p.cells) {
        for (int shift : {16, 8, 0}) raw += static_cast<char>(c >> shift);
        if (alpha) raw += static_cast<char>(c >> 24);
    }
    const int bytes = alpha ? 4 : 3;
    return file(p, 8, alpha ? truecolour_alpha : truecolour, "", "",
                filtered_rows(raw, p.height, p.width * bytes, bytes));
}

}  // namespace

std::string png(const Picture& picture) {
    std::map<std::uint32_t, int> index;  // in order of value: what is clear comes first
    for (const std::uint32_t c : picture.cells) {
        // A colour already known changes nothing; the 257th different one ends the count. The
        // numbers can only be given afterwards, once the order is complete.
        index.emplace(c, 0);
        if (index.size() > 256) return true_png(picture);
    }
    int next = 0;
    for (auto& entry : index) entry.second = next++;
    return indexed_png(picture, index);
}

std::string gzip(std::string_view bytes) { return deflated(bytes, Wrapping::gzip, Z_DEFAULT_STRATEGY); }

std::string pixels_digest(const Picture& picture) {
    std::string bytes;
    bytes.reserve(picture.cells.size() * 4);
    for (const std::uint32_t c : picture.cells)
        for (const int shift : {16, 8, 0, 24}) bytes += static_cast<char>(c >> shift);
    return engine::sha256_hex(bytes);
}

}  // namespace art
