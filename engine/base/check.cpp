#include "engine/base/check.h"

#include <cstdio>
#include <cstdlib>

namespace engine {

void broken_promise(std::string_view promise, const char* file, int line) {
    std::fprintf(stderr, "%s:%d: broken promise: %.*s\n", file, line, static_cast<int>(promise.size()), promise.data());
    std::abort();
}

}  // namespace engine
