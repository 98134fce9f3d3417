#include "engine/canvas/shipped_pictures.h"

namespace engine {
namespace {

template <class Picture>
Result<Picture> read(const Package& package, const std::string& path, int channels,
                     Result<Picture> (*decode)(ByteView, int)) {
    const auto file = package.read(path);
    if (!file) return Error{file.error()};
    auto picture = decode(*file, channels);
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
    if (auto few = read_palette_picture(package, path)) return TextureRef(std::make_shared<PaletteTexture>(*few));
    auto image = read_picture(package, path);
    if (!image) return Error{image.error()};
    return TextureRef(std::make_shared<Texture>(*std::move(image)));
}

}  // namespace engine
