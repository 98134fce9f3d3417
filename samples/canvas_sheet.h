#pragma once
// What the canvas can do, on one sheet.
#include "engine/ui/button.h"

namespace samples {

engine::Icon sample_icon();  // a star of a few pixels

class CanvasSheet final : public engine::Control {
public:
    CanvasSheet();

private:
    void draw(const engine::Painter& painter) const override;
    std::shared_ptr<engine::Material> waves_;
    std::shared_ptr<engine::Target> stamp_;
    engine::MeshRef wheel_;
};

}  // namespace samples
