#include "game/settings/graphics_dialog.h"

namespace game {

GraphicsDialog::GraphicsDialog(engine::Ui& ui, const Interface& interface, RenderQuality& quality)
    : quality_(quality),
      dialog_(ui, interface,
              {.title = "GRAPHICS",
               .icon = "graphics",
               .choices = {"Auto", "100%", "75%", "50%"},
               .note = "Lower resolution draws fewer pixels. The world and text become more pixelated. "
                       "Saved on this device.",
               .closer = "Done",
               .closer_for = Purpose::plain},
              [this](int choice) { quality_.choose(choice); }) {}

}  // namespace game
