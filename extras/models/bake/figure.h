#pragma once
// What figures are built of: one skeleton for all, bodies on its bones, and clips written as stances.
#include "extras/space/gltf.h"

namespace models {

struct Figure {
    engine::model::Model model;
    engine::model::Surface surface;  // all bodies, with colours for each

    Figure();  // the bones of a person 1.8 m tall, who looks south
    int bone(std::string_view name) const;
    engine::Vec3 place(int bone) const;

    // A body on a bone, placed from it. Facets, not curves: each triangle has a normal of its own.
    void put(std::string_view bone, const engine::model::Surface& body, engine::Vec3 at, engine::Color color,
             double lean = 0);
    engine::model::Model done(std::string material) &&;
};

// How bones are turned, in degrees: around x an arm swings back, a spine leans forward, a knee bends.
using Stance = std::map<std::string, engine::Vec3>;
Stance with(Stance stance, const Stance& changes);

struct Key {
    double time;
    Stance stance;
    engine::Vec3 hips;  // from where they stand
};
engine::Json clip(const std::vector<Key>& keys, bool loop = false);
// All clips, the rest pose, and how they follow each other. Clips with one action key cut, others fade.
engine::Json motion(engine::Json clips, const std::map<std::string, std::string>& action_keys);

}  // namespace models
