#pragma once
// What stands in a scene: a tree of nodes, each placed in its parent. A scene within another is seen by itself only.
//     Scene scene;
//     auto& barrel = scene.add<MeshNode>("barrel", std::make_shared<Geometry>(…));
//     barrel.space.origin = {2, 0, 0};
#include "engine/base/signal.h"
#include "extras/space/geometry.h"

namespace engine::model {

class Scene;

class Node {
public:
    explicit Node(std::string called = {}) : name(std::move(called)) {}
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;
    virtual ~Node() = default;

    template <class T, class... Arguments>
    T& add(Arguments&&... arguments) {
        auto made = std::make_unique<T>(std::forward<Arguments>(arguments)...);
        T& node = *made;
        adopt(std::move(made));
        return node;
    }
    std::unique_ptr<Node> take(Node& child);  // out of the tree
    void adopt(std::unique_ptr<Node> child);

    Node* parent() const { return parent_; }
    const std::vector<std::unique_ptr<Node>>& children() const { return children_; }
    Scene* scene();  // the nearest one above, or none
    Space global() const;

    // This node and all below, parents first.
    template <class Visit>
    void each(const Visit& visit) {
        visit(*this);
        for (const auto& child : children_) child->each(visit);
    }

    std::string name;
    Space space;
    bool visible = true;  // with all below
    Json marks = Json::object();
    std::weak_ptr<const void> alive() const { return alive_; }  // for a Handle

private:
    const std::shared_ptr<const char> alive_ = std::make_shared<const char>();
    Node* parent_ = nullptr;
    std::vector<std::unique_ptr<Node>> children_;
};

class Scene final : public Node {
public:
    using Node::Node;
    Signal<Node&> added;                         // to this scene, once it is in the tree
    std::map<std::string, ShaderValue> globals;  // what all shaders of the scene may read
};

class Skeleton final : public Node {
public:
    struct Bone {
        std::string name;
        int parent = -1;  // one before it
        Pose pose;        // in its parent
    };
    using Node::Node;
    int find(std::string_view bone) const;  // -1: none
    Space bone_space(int bone) const;       // in the skeleton

    std::vector<Bone> bones;
};

// Something with surfaces. A material over all counts first, then that over the surface, then the geometry's own.
class BodyNode : public Node {
public:
    struct Materials {
        MaterialRef over_all;
        std::vector<MaterialRef> over_surfaces;  // shorter: none for the rest
    };
    explicit BodyNode(std::string called, GeometryRef shape = nullptr)
        : Node(std::move(called)), geometry(std::move(shape)) {}
    const MaterialRef& material(std::size_t surface) const { return material(surface, materials); }
    const MaterialRef& material(std::size_t surface, const Materials& worn) const;

    GeometryRef geometry;
    Materials materials;
    std::optional<Materials> own;  // while a style shows others in their place
};

class MeshNode final : public BodyNode {
public:
    using BodyNode::BodyNode;
    std::optional<Skin> skin;
    Skeleton* skeleton = nullptr;  // with a skin
};

// The same body, of one surface, in many places.
class CrowdNode final : public BodyNode {
public:
    using BodyNode::BodyNode;
    std::vector<Space> places;
};

// Shines from its origin, or as a sun along its -z.
class LightNode final : public Node {
public:
    using Node::Node;
    bool sun = false;
    double cone = 0, cone_softness = 0;  // radians from the middle to the edge; 0: to all sides
    Color color;
    double energy = 1, range = 8;  // metres
};

// What surrounds all: the last one in a scene counts.
class AirNode final : public Node {
public:
    using Node::Node;
    Color background = Color::rgb(0x1b2440);
    Color ambient = Color::rgb(0x8890a8), fog = Color::rgb(0x9fb4d0);
    double ambient_energy = 0.6, exposure = 1;
    Vec2 fog_range{0, 0};  // metres where it begins and covers all; none when equal
};

class CameraNode final : public Node {
public:
    using Node::Node;
    void look_at(Vec3 target);  // in its parent
    double field = 0.8;         // radians from the upper edge to the lower
    double near = 0.1, far = 300;
};

}  // namespace engine::model
