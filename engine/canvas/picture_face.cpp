/*
 * Reads a packed file of letter and emoji pictures and serves them as the glyphs of a face. `read`
 * fills two arrays, `glyph_of` turns a character into a number that runs through both, and the
 * other methods tell from that number which array it belongs to.
 */
#include "engine/canvas/picture_face.h"

#include <cstring>

namespace engine {
namespace {

// Null: there is none.
template <class Picture>
const Picture* picture_of(char32_t character, const std::vector<Picture>& all) {
    // The search needs the pictures in ascending order of character, which is the order they have
    // in the file.
    const auto found = std::ranges::lower_bound(all, std::uint32_t(character), {}, &Picture::character);
    return found != all.end() && found->character == character ? &*found : nullptr;
}

}  // namespace

Result<std::unique_ptr<Face>> PictureFace::read(ByteView file) {
    const Error damaged{"the file of letters is damaged"};
    const auto content = inflate_gzip(file.subspan(text_view(file).find('\n') + 1));
    std::uint32_t counts[2];
    if (!content || content->size() < sizeof counts) return damaged;
    std::memcpy(counts, content->data(), sizeof counts);
    // Multiplied in 64 bits, so large counts cannot wrap round and pass the size check. Two
    // letters and one emoji need 8 + 2·40 + 292 = 380 bytes.
    const std::uint64_t letters = counts[0] * std::uint64_t{sizeof(LetterPicture)},
                        emoji = counts[1] * std::uint64_t{sizeof(EmojiPicture)};
    if (sizeof counts + letters + emoji != content->size()) return damaged;

    std::unique_ptr<PictureFace> face(new PictureFace);
    // The extra entry in front is the blank; its character 0 keeps the array in order.
    face->letters_.resize(counts[0] + 1);
    face->emoji_.resize(counts[1]);
    const std::uint8_t* from = content->data() + sizeof counts;
    std::copy_n(from, letters, reinterpret_cast<std::uint8_t*>(face->letters_.data() + 1));
    std::copy_n(from + letters, emoji, reinterpret_cast<std::uint8_t*>(face->emoji_.data()));
    return std::unique_ptr<Face>(std::move(face));
}

int PictureFace::glyph_of(char32_t character) const {
    // Emoji come first, so they win if a character is in both arrays. With two letters and the
    // blank, the first emoji is glyph 3.
    if (const EmojiPicture* emoji = picture_of(character, emoji_))
        return int(letters_.size()) + int(emoji - emoji_.data());
    const LetterPicture* letter = picture_of(character, letters_);
    return letter ? int(letter - letters_.data()) : 0;
}

int PictureFace::units_across(int glyph) const {
    const auto number = std::size_t(glyph);
    if (number >= letters_.size()) return EmojiPicture::edge + 1;
    // Only the low byte counts, up to 16: an advance of 264 gives 8.
    return std::min(int(letters_[number].advance % 256), LetterPicture::height);
}

Image PictureFace::rasterise(int glyph, int /*size*/, Glyph& place) const {
    const auto number = std::size_t(glyph);
    if (number < letters_.size()) {
        Image picture(LetterPicture::height, LetterPicture::height);
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x)
                if (letters_[number].rows[std::size_t(y)] << x & 0x8000)
                    std::fill_n(picture.at(x, y), 4, std::uint8_t{255});
        place.top = -LetterPicture::above;
        return picture;
    }
    Image picture(EmojiPicture::edge, EmojiPicture::edge);
    std::uint8_t* to = picture.pixels.data();
    for (const int pixel : emoji_[number - letters_.size()].pixels) {
        // Five bits are stretched to eight: 31 becomes 255, and 16 becomes 131.
        for (const int shift : {10, 5, 0}) *to++ = std::uint8_t((pixel >> shift & 31) * 255 / 31);
        *to++ = pixel >> 15 ? 255 : 0;
    }
    place.top = -EmojiPicture::above;
    return picture;
}

}  // namespace engine
