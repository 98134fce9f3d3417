#pragma once
// Sends a draw list to the graphics card through OpenGL ES 3.0 (WebGL 2 in the browser). The host makes the
// context current before any call.
#include <memory>

#include "engine/canvas/painter.h"

namespace engine {

struct FrameCost {
    int draw_calls = 0, triangles = 0, uploaded_bytes = 0;
};

class Canvas {
public:
    Canvas();
    ~Canvas();

    // Logical size maps to the whole window of `physical` pixels. With less detail fewer are drawn, and enlarged.
    void draw(const DrawList& list, Vec2 logical, int physical_width, int physical_height, Color background,
              double detail = 1);
    Image read_back(int physical_width, int physical_height) const;  // the picture just drawn
    void context_lost();  // a new context is current: everything uploads again
    const FrameCost& last_cost() const;

private:
    struct Gl;
    std::unique_ptr<Gl> gl_;
};

}  // namespace engine
