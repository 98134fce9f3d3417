#pragma once
// The triangles of a model, one surface for each material, and the skin that lets a skeleton move them.
#include "extras/space/material.h"
#include "extras/space/space.h"

namespace engine::model {

// Lists are as long as `positions`, or empty.
struct Surface {
    std::string name;
    std::vector<Vec3> positions, normals;
    std::vector<Color> colors;
    std::vector<Vec2> uv, free;             // free: two numbers for shaders
    std::vector<std::array<int, 4>> bones;  // of the skin; below 64
    std::vector<std::array<float, 4>> weights;
    std::vector<std::uint32_t> triangles;  // clockwise as seen from the front
    MaterialRef material;
};

class Geometry {
public:
    explicit Geometry(std::vector<Surface> surfaces);
    const std::vector<Surface>& surfaces() const { return surfaces_; }
    const MeshRef& mesh(std::size_t surface) const { return meshes_[surface]; }

private:
    std::vector<Surface> surfaces_;
    std::vector<MeshRef> meshes_;  // what the canvas draws
};
using GeometryRef = std::shared_ptr<const Geometry>;

struct Skin {
    struct Bind {
        int bone = 0;  // of the skeleton
        Space space;   // from the model as it was drawn to the bone
    };
    std::vector<Bind> binds;
};

// Bodies to build with; their surface is the material's. Lengths in metres, middles at 0.
Surface box(Vec3 size, MaterialRef material);
Surface cylinder(double top, double bottom, double height, int sides, MaterialRef material);
Surface ring(double radius, double tube, int slices, int sides, MaterialRef material);  // lies flat
Surface ball(Vec3 radii, int slices, MaterialRef material);
Surface moved(Surface surface, const Space& space);

}  // namespace engine::model
