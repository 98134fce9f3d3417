#pragma once
// A texture that keeps its PNG file instead of its pixels, and is decoded when the graphics card needs it: for large
// pictures that never change.
#include "engine/canvas/resources.h"
#include "engine/files/files.h"

namespace engine {

class PackedTexture final : public Texture {
public:
    static Result<TextureRef> read(const Package& package, const std::string& path);  // only the file's head
    Image unpacked() const;

private:
    PackedTexture(Image size, Bytes file) : Texture(std::move(size)), file_(std::move(file)) {}
    const Bytes file_;
};

}  // namespace engine
