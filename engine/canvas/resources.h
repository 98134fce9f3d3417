#pragma once
// What drawing refers to: textures, meshes, shaders, materials, off-screen targets. All of them are plain memory
// and can be made without any graphics; the canvas uploads a thing when it is first drawn and again after a lost
// context. They are shared; a draw list holds what it draws.
#include <array>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/canvas/image.h"

namespace engine {

struct GpuObject;  // the canvas's own side of a resource

class Resource {
public:
    Resource();
    Resource(const Resource&) = delete;
    Resource& operator=(const Resource&) = delete;
    virtual ~Resource();

private:
    friend class Canvas;
    mutable std::unique_ptr<GpuObject> gpu_;
};

class Texture : public Resource {
public:
    explicit Texture(Image image) : image_(std::move(image)) {}
    int width() const { return image_.width; }
    int height() const { return image_.height; }
    const Image& image() const { return image_; }

    void replace(Image image);                    // for atlases that change while the game runs
    void paint(int x, int y, const Image& part);  // inside the image
    std::uint64_t revision() const { return revision_; }
    virtual bool is_target() const { return false; }
    virtual bool is_depth() const { return false; }

protected:
    static Image size_only(int width, int height) {
        Image image;  // its pixels are elsewhere
        image.width = width, image.height = height;
        return image;
    }

private:
    friend class Canvas;
    Rect whole() const { return {0, 0, double(image_.width), double(image_.height)}; }

    Image image_;
    std::uint64_t revision_ = 1;
    mutable Rect changed_ = whole();  // since the last upload
};
using TextureRef = std::shared_ptr<const Texture>;

class DepthPicture final : public Texture {
public:
    using Texture::Texture;
    bool is_depth() const override { return true; }
};

// Something to draw into. Its picture is drawn before the screen's, each frame in which it is painted, and used
// like a texture afterwards; a frame without new paint keeps the old picture, until the graphics context is lost.
// Shaders read its colours multiplied by their alpha.
class Target : public Texture {
public:
    enum class Depth { none, kept };  // kept: shaders can let what is near hide what is far (ShaderRules)
    Target(int width, int height, Depth depth = Depth::none)
        : Texture(size_only(width, height)),
          depth_(depth == Depth::kept ? std::make_shared<DepthPicture>(size_only(width, height)) : nullptr) {}
    bool is_target() const override { return true; }
    // Red tells how far each pixel is, from 0 at the near plane to 1. Not for drawing into the target itself.
    const TextureRef& depth() const { return depth_; }

private:
    TextureRef depth_;
};

struct Vertex {
    float x = 0, y = 0, u = 0, v = 0;
    std::uint32_t color = 0xffffffff;  // 0xaabbggrr, as the graphics card reads it
    float depth = 1;                   // from the eye, above 0: where it differs, a picture recedes in perspective
    friend bool operator==(const Vertex&, const Vertex&) = default;
};

// Triangles that rarely change: uploaded once, drawn by handle. `extra` are free inputs of its shader.
struct MeshVertex {
    std::array<float, 4> position{}, extra{};
    float u = 0, v = 0;
    std::uint32_t color = 0xffffffff;
};
class Mesh : public Resource {
public:
    Mesh(std::vector<MeshVertex> vertices, std::vector<std::uint32_t> indices);
    const std::vector<MeshVertex>& vertices() const { return vertices_; }
    const std::vector<std::uint32_t>& indices() const { return indices_; }

private:
    std::vector<MeshVertex> vertices_;
    std::vector<std::uint32_t> indices_;
};
using MeshRef = std::shared_ptr<const Mesh>;

// How triangles meet what is drawn already. Depth counts in targets that keep it.
struct ShaderRules {
    enum class Mix : std::uint8_t { over, add, subtract, multiply };
    enum class Hide : std::uint8_t { nothing, backs, fronts };  // fronts go around clockwise as one sees them
    Mix mix = Mix::over;
    Hide hide = Hide::nothing;
    bool heeds_depth = false, keeps_depth = false;
    friend bool operator==(const ShaderRules&, const ShaderRules&) = default;
};

// GLSL ES 3.00 without its version line. A stage left empty is the canvas's own.
//   vertex:    void vertex(inout vec2 position)  -- logical pixels; of a mesh its own, before the painter moves it,
//                                                   with all of `mesh_position` and `mesh_extra` at hand. It may say
//                                                   how far away that is: `canvas_away` > 0 for the perspective,
//                                                   `canvas_z` from -1 (near) to 1 for targets that keep depth
//   fragment:  vec4 fragment(vec2 uv, vec4 color) -- `source` is the drawn texture, `source_size` its pixels
class Shader : public Resource {
public:
    Shader(std::string name, std::string vertex, std::string fragment, ShaderRules rules = {})
        : name_(std::move(name)), vertex_(std::move(vertex)), fragment_(std::move(fragment)), rules_(rules) {}
    const std::string& name() const { return name_; }  // for messages
    const std::string& vertex() const { return vertex_; }
    const std::string& fragment() const { return fragment_; }
    const ShaderRules& rules() const { return rules_; }

private:
    std::string name_, vertex_, fragment_;
    ShaderRules rules_;
};
using ShaderRef = std::shared_ptr<const Shader>;

// A shader with its inputs. One that the shader lacks is ignored.
using Vec4f = std::array<float, 4>;
using ShaderValue = std::variant<int, float, std::array<float, 2>, std::array<float, 3>, Vec4f, std::vector<float>,
                                 std::vector<std::array<float, 2>>, std::vector<Vec4f>, TextureRef>;
class Material {
public:
    explicit Material(ShaderRef shader) : shader_(std::move(shader)) {}
    void set(std::string_view name, ShaderValue value);  // at most 8 textures besides `source`
    const ShaderValue* get(std::string_view name) const;
    const ShaderRef& shader() const { return shader_; }
    bool moves_vertices() const { return !shader_->vertex().empty(); }

private:
    ShaderRef shader_;
    std::vector<std::pair<std::string, ShaderValue>> values_;
};

}  // namespace engine
