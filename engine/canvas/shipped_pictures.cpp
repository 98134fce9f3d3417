/*
 * Reads pictures out of a package through one shared template, to which each reader passes its
 * decoder. The result is an image, a palette image, or a texture of whichever kind suits what the
 * decoder returned.
 */
#include "engine/canvas/shipped_pictures.h"

namespace engine {
namespace {

template <class Picture>
Result<Picture> read(const Package& package, const std::string& path, int channels,
                     Result<Picture> (*decode)(ByteView, int)) {
    const auto file = package.read(path);
    if (!file) return Error{file.error()};
    auto picture = decode(*file, channels);
    // The decoder sees only bytes, so the path is added here; an error of the package is handed on
    // as it is.
    if (!picture) return Error{path + ": " + picture.error()};
    return picture;
}

}  // namespace

Result<Image> read_picture(const Package& package, const std::string& path, int channels) {
    return read(package, path, channels, decode_image);
}

Result<PaletteImage> read_palette_picture(const Package& package, const std::string& path, int channels) {
    return read(package, path, channels, PaletteImage::decode);
}

Result<TextureRef> read_texture(const Package& package, const std::string& path) {
    auto picture = read(package, path, 4, decode_small);
    if (!picture) return Error{picture.error()};
    // A picture that came back with a palette stays in that form and is spread out later.
    if (auto* few = std::get_if<PaletteImage>(&*picture))
        return TextureRef(std::make_shared<PaletteTexture>(std::move(*few)));
    return TextureRef(std::make_shared<Texture>(std::get<Image>(*std::move(picture))));
}

}  // namespace engine
