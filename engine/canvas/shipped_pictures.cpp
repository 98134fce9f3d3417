#include "engine/canvas/shipped_pictures.h"

namespace engine {

Result<Image> read_picture(const Package& package, const std::string& path, int channels) {
    const auto file = package.read(path);
    if (!file) return Error{file.error()};
    auto image = decode_image(*file, channels);
    if (!image) return Error{path + ": " + image.error()};
    return image;
}

Result<TextureRef> read_texture(const Package& package, const std::string& path) {
    auto image = read_picture(package, path);
    if (!image) return Error{image.error()};
    return TextureRef(std::make_shared<Texture>(*std::move(image)));
}

}  // namespace engine
