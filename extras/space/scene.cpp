/*
 * Keeps the tree: a parent owns its children, children point back, and places, scenes and bones
 * are found by walking up those links.
 */
#include "extras/space/scene.h"

#include "engine/base/check.h"

namespace engine::model {

void Node::adopt(std::unique_ptr<Node> child) {
    Node& node = *child;
    node.parent_ = this;
    children_.push_back(std::move(child));
    if (Scene* scene = this->scene())
        node.each([scene](Node& each) {
            // Nodes inside a nested scene have that one as their nearest, so they are not
            // announced here.
            if (each.scene() == scene) scene->added.emit(each);
        });
}

std::unique_ptr<Node> Node::take(Node& child) {
    const auto at =
        std::find_if(children_.begin(), children_.end(), [&](const auto& held) { return held.get() == &child; });
    check(at != children_.end(), "a node is taken from its parent");
    // Moved out before the erase, which would otherwise destroy the node.
    std::unique_ptr<Node> taken = std::move(*at);
    children_.erase(at);
    taken->parent_ = nullptr;
    return taken;
}

Scene* Node::scene() {
    for (Node* node = this; node; node = node->parent_)
        if (auto* scene = dynamic_cast<Scene*>(node)) return scene;
    return nullptr;
}

Space Node::global() const { return parent_ ? parent_->global() * space : space; }

int Skeleton::find(std::string_view bone) const {
    for (std::size_t i = 0; i < bones.size(); ++i)
        if (bones[i].name == bone) return int(i);
    return -1;
}

Space Skeleton::bone_space(int bone) const {
    const Bone& held = bones[std::size_t(bone)];
    // Ends at a bone whose parent is negative, so parents must not form a circle.
    return held.parent < 0 ? held.pose.space() : bone_space(held.parent) * held.pose.space();
}

const MaterialRef& BodyNode::material(std::size_t surface, const Materials& worn) const {
    if (worn.over_all) return worn.over_all;
    if (surface < worn.over_surfaces.size() && worn.over_surfaces[surface]) return worn.over_surfaces[surface];
    // Reached only without an override; here the surface must exist in the geometry.
    return geometry->surfaces()[surface].material;
}

// Both points are in the parent's space, so set the origin first.
void CameraNode::look_at(Vec3 target) { space.basis = Basis::looking(target - space.origin); }

}  // namespace engine::model
