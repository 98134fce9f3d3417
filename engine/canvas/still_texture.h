#pragma once
// Textures that keep less than their pixels, and are spread out when the graphics card needs them: for pictures that
// never change. Their `image()` tells its size alone.
#include "engine/canvas/palette_image.h"
#include "engine/canvas/resources.h"
#include "engine/files/files.h"

namespace engine {

class StillTexture : public Texture {
public:
    virtual Image spread() const = 0;

protected:
    StillTexture(int width, int height) : Texture(size_only(width, height)) {}
};

// Keeps one byte for each pixel.
class PaletteTexture final : public StillTexture {
public:
    explicit PaletteTexture(PaletteImage image)
        : StillTexture(image.width(), image.height()), image_(std::move(image)) {}
    void replace(PaletteImage image);
    Image spread() const override { return image_.spread(); }

private:
    PaletteImage image_;
};

// Keeps its PNG file, the smallest, and takes longest to spread: for large pictures that are rarely seen.
class PackedTexture final : public StillTexture {
public:
    static Result<TextureRef> read(const Package& package, const std::string& path);  // only the file's head
    Image spread() const override;

private:
    PackedTexture(int width, int height, Bytes file) : StillTexture(width, height), file_(std::move(file)) {}
    const Bytes file_;
};

}  // namespace engine
