#pragma once
// Compiles shaders and hands them their inputs.
#include <functional>

#include "engine/canvas/gpu.h"
#include "engine/canvas/resources.h"

namespace engine {

// A shader that doesn't compile is reported once, with its name, and gives a program that draws nothing.
std::unique_ptr<GpuProgram> build_program(const std::shared_ptr<GpuContext>& context, const Shader& shader);

// The program is in use. Inputs that the material lacks become zero, textures white. `bind` puts a texture (null:
// white) on a texture unit.
void set_inputs(const GpuProgram& program, const Material& material,
                const std::function<void(int unit, const Texture*)>& bind);

}  // namespace engine
