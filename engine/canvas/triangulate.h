#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/geometry.h"

namespace engine {

// Triangles (indices of points) that fill a simple polygon, concave or not, given in either direction. One that
// crosses itself is filled somehow. They hold until the next call.
const std::vector<std::uint32_t>& triangulate(std::span<const Vec2> points);

}  // namespace engine
