#pragma once
// Lines on standard output. People, tools and play scripts wait for them, so each goes out whole and at once.
#include <string_view>

#include "engine/base/signal.h"

namespace engine {

void print_line(std::string_view line);
Signal<std::string_view>& printed();  // every line, after it went out

}  // namespace engine
