/*
 * Keeps textures, meshes and materials in plain memory. Changing a texture's pixels raises its
 * revision and records which rectangle has changed since the last upload, while a material finds
 * its inputs by name in a short list.
 */
#include "engine/canvas/resources.h"

#include <cstring>

#include "engine/base/check.h"
#include "engine/canvas/gpu.h"

namespace engine {

// GpuObject is only declared in the header, and a unique_ptr can destroy its object only where the
// type is complete.
Resource::Resource() = default;
Resource::~Resource() = default;

void Texture::replace(Image image) {
    image_ = std::move(image);
    changed_ = whole();
    ++revision_;
}

void Texture::paint(int x, int y, const Image& part) {
    check(part.channels == image_.channels, "a part has the channels of its texture");
    // Subtracting x from the image's width cannot overflow, as adding it to the part's width
    // could.
    check(x >= 0 && y >= 0 && part.width <= image_.width - x && part.height <= image_.height - y,
          "a part lies inside its texture");
    if (part.width == 0 || part.height == 0) return;
    for (int row = 0; row < part.height; ++row)
        std::memcpy(image_.at(x, y + row), part.at(0, row), std::size_t(part.width) * part.channels);
    Rect box{double(x), double(y), double(part.width), double(part.height)};
    // The box grows to span both areas: columns 0 to 10 and then 20 to 30 give 0 to 30.
    if (!changed_.empty()) {
        double right = std::max(box.right(), changed_.right()), bottom = std::max(box.bottom(), changed_.bottom());
        box.x = std::min(box.x, changed_.x), box.y = std::min(box.y, changed_.y);
        box.width = right - box.x, box.height = bottom - box.y;
    }
    changed_ = box;
    ++revision_;
}

Mesh::Mesh(std::vector<MeshVertex> vertices, std::vector<std::uint32_t> indices)
    : vertices_(std::move(vertices)), indices_(std::move(indices)) {
    for (std::uint32_t index : indices_) check(index < vertices_.size(), "a mesh's indices name its vertices");
}

void Material::set(std::string_view name, ShaderValue value) {
    for (auto& [known, held] : values_)
        if (known == name) {
            held = std::move(value);
            return;
        }
    values_.emplace_back(name, std::move(value));
}

// The pointer leads into the list, so a later `set` may invalidate it.
const ShaderValue* Material::get(std::string_view name) const {
    for (const auto& [known, held] : values_)
        if (known == name) return &held;
    return nullptr;
}

}  // namespace engine
