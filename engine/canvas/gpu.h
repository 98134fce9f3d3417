#pragma once
// The canvas's own side of resources: names of things on the graphics card. A resource may go at any time, even
// without a graphics context, so its names are put aside and freed with the next frame.
#include <GLES3/gl3.h>

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace engine {

struct GpuContext {
    using Free = void (*)(GLuint name);
    std::vector<std::pair<Free, GLuint>> unused;
    bool lost = false;  // and every name with it

    void free_unused();
};

class GpuName {
public:
    GpuName() = default;
    GpuName(std::shared_ptr<GpuContext> context, GLuint name, GpuContext::Free free)
        : context_(std::move(context)), name_(name), free_(free) {}
    GpuName(GpuName&& other) noexcept { swap(other); }
    GpuName& operator=(GpuName&& other) noexcept {
        swap(other);
        return *this;
    }
    ~GpuName() {
        if (name_ && !context_->lost) context_->unused.emplace_back(free_, name_);
    }
    operator GLuint() const { return name_; }

    static GpuName texture(const std::shared_ptr<GpuContext>& context);
    static GpuName buffer(const std::shared_ptr<GpuContext>& context);
    static GpuName framebuffer(const std::shared_ptr<GpuContext>& context);
    static GpuName vertex_array(const std::shared_ptr<GpuContext>& context);
    static GpuName sampler(const std::shared_ptr<GpuContext>& context);

private:
    void swap(GpuName& other) {
        std::swap(context_, other.context_);
        std::swap(name_, other.name_);
        std::swap(free_, other.free_);
    }

    std::shared_ptr<GpuContext> context_;
    GLuint name_ = 0;
    GpuContext::Free free_ = nullptr;
};

struct GpuObject {
    explicit GpuObject(std::shared_ptr<GpuContext> made_in) : context(std::move(made_in)) {}
    virtual ~GpuObject() = default;
    std::shared_ptr<GpuContext> context;
};

struct GpuTexture final : GpuObject {
    using GpuObject::GpuObject;
    GpuName texture, framebuffer;  // the latter for a target
    std::uint64_t revision = 0;
    int width = 0, height = 0, channels = 0;
};

struct GpuMesh final : GpuObject {
    using GpuObject::GpuObject;
    GpuName vertex_array, vertices, indices;
};

// A compiled shader with the places of its inputs.
struct GpuProgram final : GpuObject {
    struct Input {
        std::string name;
        GLint place = -1;
        GLenum type = 0;
        int count = 1;         // of an array
        int texture_unit = 0;  // of a texture
    };
    using GpuObject::GpuObject;
    GpuName program;  // 0: it doesn't compile, and draws nothing
    GLint place = -1, source_size = -1;
    std::array<float, 12> sent_place{};
    std::vector<Input> inputs;
};

}  // namespace engine
