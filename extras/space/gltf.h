#pragma once
// Reads and writes models as binary glTF: one mesh with its surfaces, materials of plain colours, and the skeleton that
// moves it.
#include "engine/base/bytes.h"
#include "engine/base/result.h"
#include "extras/space/scene.h"

namespace engine::model {

struct Model {
    std::vector<Surface> surfaces;
    std::vector<Skeleton::Bone> bones;
    Skin skin;
};

Bytes write_glb(const Model& model);
Result<Model> read_glb(ByteView file);

// A node that holds the mesh and, with bones, its skeleton.
std::unique_ptr<Node> to_node(Model model, std::string name);

}  // namespace engine::model
