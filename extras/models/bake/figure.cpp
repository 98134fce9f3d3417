/*
 * Builds jointed figures from rigid bodies and writes their movement as JSON. A Figure starts with
 * its bones; put() then adds the triangles of each body, in the figure's own space, to one shared
 * surface, and done() makes a model of both. All bodies have to be in before done(), which empties
 * the figure. clip() turns keys into tracks for the bones, and motion() joins clips with the rest
 * pose of a fresh Figure.
 */
#include "extras/models/bake/figure.h"

#include <set>

namespace models {

using engine::Color;
using engine::Json;
using engine::Vec3;
using engine::model::Basis;
using engine::model::Quaternion;
using engine::model::Surface;

Figure::Figure() {
    // The parent is looked up among the bones added so far, so parents come first; a child of an
    // unknown name would become a root.
    const auto add = [this](std::string name, std::string_view parent, Vec3 position) {
        model.bones.push_back({std::move(name), parent.empty() ? -1 : bone(parent), {.position = position}});
    };
    add("hips", "", {0, 0.94, 0});
    add("spine", "hips", {0, 0.12, 0});
    add("chest", "spine", {0, 0.16, 0});
    add("head", "chest", {0, 0.34, 0});
    // Positions count from the parent. A hand ends up at 0.94 + 0.12 + 0.16 + 0.22 - 0.28 - 0.26 =
    // 0.9 above the ground, a foot at 0.94 - 0.06 - 0.4 - 0.4 = 0.08.
    for (const double side : {1.0, -1.0}) {
        const std::string tail = side > 0 ? "_l" : "_r";
        add("arm" + tail, "chest", {side * 0.31, 0.22, 0});
        add("forearm" + tail, "arm" + tail, {0, -0.28, 0});
        add("hand" + tail, "forearm" + tail, {0, -0.26, 0});
        add("thigh" + tail, "hips", {side * 0.12, -0.06, 0});
        add("shin" + tail, "thigh" + tail, {0, -0.4, 0});
        add("foot" + tail, "shin" + tail, {0, -0.4, 0});
    }
}

int Figure::bone(std::string_view name) const {
    for (std::size_t i = 0; i < model.bones.size(); ++i)
        if (model.bones[i].name == name) return int(i);
    return -1;
}

Vec3 Figure::place(int bone) const {
    Vec3 at;
    // Adding up positions is enough only because no bone is turned at rest.
    for (int up = bone; up >= 0; up = model.bones[std::size_t(up)].parent)
        at += model.bones[std::size_t(up)].pose.position;
    return at;
}

void Figure::put(std::string_view name, const Surface& body, Vec3 at, Color color, double lean) {
    const int index = bone(name);
    // The lean is in radians, unlike the degrees of a stance.
    const Surface placed = moved(body, {Basis(Quaternion::around({1, 0, 0}, lean)), place(index) + at});
    for (std::size_t i = 0; i < placed.triangles.size(); i += 3) {
        const Vec3 a = placed.positions[placed.triangles[i]], b = placed.positions[placed.triangles[i + 1]],
                   c = placed.positions[placed.triangles[i + 2]];
        const Vec3 normal = engine::model::normalized(engine::cross(c - a, b - a));
        if (normal == Vec3()) continue;  // at a pole
        for (const Vec3& corner : {a, b, c}) {
            // The index is taken before the corner is added. Corners aren't shared between
            // triangles, since each carries the normal of its own facet.
            surface.triangles.push_back(std::uint32_t(surface.positions.size()));
            surface.positions.push_back(corner);
            surface.normals.push_back(normal);
            surface.colors.push_back(color);
            // The whole weight lies on one bone, so a body moves rigidly and never bends at a
            // joint.
            surface.bones.push_back({index, 0, 0, 0});
            surface.weights.push_back({1, 0, 0, 0});
        }
    }
}

engine::model::Model Figure::done(std::string material) && {
    auto look = std::make_shared<engine::model::StandardMaterial>();
    look->name = std::move(material);
    surface.material = look;
    model.surfaces.push_back(std::move(surface));
    // A bind takes a point from the figure's space into its bone's. With no turns at rest that is
    // just the bone's place, subtracted.
    for (int bone = 0; bone < int(model.bones.size()); ++bone)
        model.skin.binds.push_back({bone, {{}, place(bone) * -1}});
    return std::move(model);
}

Stance with(Stance stance, const Stance& changes) {
    // A change replaces all three angles of its bone and adds nothing to them, so angles that
    // should stay have to be repeated.
    for (const auto& [bone, turn] : changes) stance[bone] = turn;
    return stance;
}

Json clip(const std::vector<Key>& keys, bool loop) {
    Json times = Json::array(), places = Json::array(), tracks = Json::array();
    std::set<std::string> bones;
    for (const Key& key : keys) {
        times.push_back(key.time);
        // The track sets the position of the hips outright, so their height at rest is added here
        // and must match the constructor's: -0.07 becomes 0.87.
        for (const double part : {key.hips.x, 0.94 + key.hips.y, key.hips.z}) places.push_back(part);
        for (const auto& [bone, turn] : key.stance) bones.insert(bone);
    }
    tracks.push_back({{"name", "hips.position"}, {"times", times}, {"values", places}});
    for (const std::string& bone : bones) {
        Json values = Json::array();
        for (const Key& key : keys) {
            const auto found = key.stance.find(bone);
            // Every track needs a value for each time. A bone that this key doesn't name goes back
            // to its rest pose; it doesn't keep the turn of the key before.
            const Vec3 turn = (found == key.stance.end() ? Vec3() : found->second) * (engine::pi / 180);
            const Quaternion q = to_quaternion(Basis(Quaternion::around({0, 1, 0}, turn.y)) *
                                               Basis(Quaternion::around({1, 0, 0}, turn.x)) *
                                               Basis(Quaternion::around({0, 0, 1}, turn.z)));
            for (const double part : {q.x, q.y, q.z, q.w}) values.push_back(std::round(part * 1e5) / 1e5);
        }
        tracks.push_back({{"name", bone + ".quaternion"}, {"times", times}, {"values", values}});
    }
    // The last key gives the length, so there must be at least one key, and they must be in order
    // of time.
    return {{"duration", keys.back().time}, {"loop", loop}, {"tracks", tracks}};
}

Json motion(Json clips, const std::map<std::string, std::string>& action_keys) {
    Json rest = Json::object(), policy = Json::object();
    for (const auto& bone : Figure().model.bones) {
        const Vec3 at = bone.pose.position;
        rest[bone.name] = {{"position", {at.x, at.y, at.z}}, {"quaternion", {0, 0, 0, 1}}, {"scale", {1, 1, 1}}};
    }
    for (const auto& [name, unused] : clips.items()) {
        // A clip not listed gets its own name as action key: combat_jab stays combat_jab.
        const auto key = action_keys.find(name);
        policy[name] = {{"actionKey", key == action_keys.end() ? name : key->second},
                        {"combat", name.starts_with("combat_") && name != "combat_guard"},
                        {"clampWhenFinished", true}};
    }
    // The clips may be moved only now, after the loop above has read their names.
    return {{"clips", std::move(clips)}, {"rest", rest}, {"blendPolicy", policy}};
}

}  // namespace models
