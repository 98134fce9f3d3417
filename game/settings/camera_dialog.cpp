#include "game/settings/camera_dialog.h"

namespace game {
namespace {

std::vector<std::string> labels(const CameraDistance& distance) {
    std::vector<std::string> found;
    for (const CameraDistance::Preset& preset : distance.presets()) found.push_back(preset.label);
    return found;
}

}  // namespace

CameraDialog::CameraDialog(engine::Ui& ui, const Interface& interface, CameraDistance& distance)
    : distance_(distance),
      dialog_(ui, interface,
              {.title = "Camera distance",
               .icon = "camera",
               .question = "Choose how much of the starting area you see.",
               .choices = labels(distance),
               .note = "Your character stays centered. Saved on this device."},
              [this](int preset) { distance_.choose(preset); }) {}

}  // namespace game
