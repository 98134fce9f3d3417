#pragma once
// How close the player likes the world's camera, kept on this device.
#include "engine/files/files.h"

namespace game {

class CameraDistance {
public:
    struct Preset {
        std::string id, label;
        double zoom = 1;
    };
    struct Definition {
        std::vector<Preset> presets;
        std::string initial;         // where the player chose none
        double least = 1, most = 1;  // of the zoom
        std::string storage;

        static engine::Result<Definition> load(const engine::Package& package);
    };
    CameraDistance(Definition definition, engine::UserFiles& files);

    const std::vector<Preset>& presets() const { return definition_.presets; }
    int selected() const { return selected_; }  // -1: none
    void choose(int preset);                    // holds for this run even if it can't be saved
    double zoom() const;

private:
    int find(std::string_view id) const;

    const Definition definition_;
    engine::UserFiles& files_;
    int selected_;
};

}  // namespace game
