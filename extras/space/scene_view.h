#pragma once
// Draws a scene as a camera sees it: into a picture of its own with depth, then that picture with a painter.
#include "engine/canvas/painter.h"
#include "extras/space/scene.h"
#include "extras/space/shader_text.h"

namespace engine::model {

class SceneView {
public:
    // Pixels of the picture; fewer than it is drawn at look like pixel art.
    SceneView(Scene& scene, CameraNode& camera, int width, int height);

    void draw(Painter painter, const Rect& area);
    // Where a place is seen within the area; none behind the camera.
    std::optional<Vec2> project(Vec3 place, const Rect& area) const;
    const std::shared_ptr<const Target>& picture() const { return target_; }
    // Draws the picture with a shader of the canvas, which may read its depth as `depth`.
    void finish_with(std::shared_ptr<Material> material) { finish_ = std::move(material); }

private:
    struct Surroundings;
    Surroundings surroundings(const std::vector<Node*>& seen) const;
    struct Prepared {
        std::shared_ptr<const std::string> text;  // the shader that it was made of
        std::shared_ptr<Material> material;
        const ShaderText* parsed = nullptr;
        bool used = false;  // in this picture
    };
    void add(Painter& painter, const Surroundings& around, const void* owner, std::size_t surface,
             const MaterialRef& look, const MeshRef& mesh, const Space& space, const std::vector<Vec4f>& bones);
    Prepared& prepared(const void* owner, std::size_t surface, const std::shared_ptr<const std::string>& text,
                       int bones);

    Scene& scene_;
    CameraNode& camera_;
    std::shared_ptr<const Target> target_;
    std::shared_ptr<Material> finish_;
    std::map<std::uint32_t, std::shared_ptr<const std::string>> standard_;  // by drawn_as()
    std::map<std::pair<const void*, std::size_t>, Prepared> prepared_;      // by node and surface
    std::map<std::pair<std::string, int>, std::pair<ShaderText, ShaderRef>> shaders_;
};

}  // namespace engine::model
