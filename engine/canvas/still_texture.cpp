/*
 * Gives still textures their contents: a palette image that can be exchanged, or a PNG file that
 * is decoded anew at each spreading.
 */
#include "engine/canvas/still_texture.h"

#include "engine/canvas/png_size.h"

namespace engine {

void PaletteTexture::replace(PaletteImage image) {
    // The base gets the size alone, but still raises the revision and marks the whole area as
    // changed.
    Texture::replace(size_only(image.width(), image.height()));
    image_ = std::move(image);
}

Result<TextureRef> PackedTexture::read(const Package& package, const std::string& path) {
    auto file = package.read(path);
    if (!file) return Error{file.error()};
    const auto size = PngSize::read(*file);
    if (!size) return Error{path + ": not a PNG picture"};
    return TextureRef(new PackedTexture(size->width, size->height, *std::move(file)));
}

Image PackedTexture::spread() const {
    auto image = decode_image(file_);
    return image ? *std::move(image) : Image(1, 1);  // nothing to see
}

}  // namespace engine
