#pragma once
// Where the player chooses the camera's distance.
#include "game/settings/camera_distance.h"
#include "game/settings/choice_dialog.h"

namespace game {

class CameraDialog {
public:
    CameraDialog(engine::Ui& ui, const Interface& interface, CameraDistance& distance);
    void open() { dialog_.open(distance_.selected()); }

private:
    CameraDistance& distance_;
    ChoiceDialog dialog_;
};

}  // namespace game
