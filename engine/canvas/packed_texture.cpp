/*
 * Reads only the width and height from a picture file and keeps the file as it is; unpacked
 * decodes it anew at each call.
 */
#include "engine/canvas/packed_texture.h"

namespace engine {
namespace {

constexpr std::size_t size_at = 16;  // width, then height, in a PNG file
constexpr int largest_side = 16384;

int big_endian(ByteView file, std::size_t at) {
    // The first byte is widened so that its shift cannot overflow int. Values from 2^31 up turn
    // negative and fail the range test in read.
    return int(std::uint32_t{file[at]} << 24 | file[at + 1] << 16 | file[at + 2] << 8 | file[at + 3]);
}

}  // namespace

Result<TextureRef> PackedTexture::read(const Package& package, const std::string& path) {
    auto file = package.read(path);
    if (!file) return Error{file.error()};
    Image size;
    if (file->size() >= size_at + 8)
        size.width = big_endian(*file, size_at), size.height = big_endian(*file, size_at + 4);
    // A file too short for both numbers leaves them at 0, which is out of range too.
    if (std::clamp(size.width, 1, largest_side) != size.width ||
        std::clamp(size.height, 1, largest_side) != size.height)
        return Error{path + ": not a PNG picture"};
    return TextureRef(new PackedTexture(std::move(size), *std::move(file)));
}

Image PackedTexture::unpacked() const {
    auto image = decode_image(file_);
    return image ? *std::move(image) : Image(1, 1);  // nothing to see
}

}  // namespace engine
