#include "engine/canvas/still_texture.h"

namespace engine {
namespace {

constexpr std::size_t size_at = 16;  // width, then height, in a PNG file
constexpr int largest_side = 16384;

int big_endian(ByteView file, std::size_t at) {
    return int(std::uint32_t{file[at]} << 24 | file[at + 1] << 16 | file[at + 2] << 8 | file[at + 3]);
}

}  // namespace

void PaletteTexture::replace(PaletteImage image) {
    Texture::replace(size_only(image.width(), image.height()));
    image_ = std::move(image);
}

Result<TextureRef> PackedTexture::read(const Package& package, const std::string& path) {
    auto file = package.read(path);
    if (!file) return Error{file.error()};
    int width = 0, height = 0;
    if (file->size() >= size_at + 8) width = big_endian(*file, size_at), height = big_endian(*file, size_at + 4);
    if (std::clamp(width, 1, largest_side) != width || std::clamp(height, 1, largest_side) != height)
        return Error{path + ": not a PNG picture"};
    return TextureRef(new PackedTexture(width, height, *std::move(file)));
}

Image PackedTexture::spread() const {
    auto image = decode_image(file_);
    return image ? *std::move(image) : Image(1, 1);  // nothing to see
}

TextureRef still_texture(Image image) {
    if (auto few = PaletteImage::of(image)) return std::make_shared<PaletteTexture>(*std::move(few));
    return std::make_shared<Texture>(std::move(image));
}

}  // namespace engine
