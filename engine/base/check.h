#pragma once
// A broken promise of our own code stops the program with its place, in release builds too.
// What files, servers and players can cause is a Result instead.
#include <string_view>

namespace engine {

[[noreturn]] void broken_promise(std::string_view promise, const char* file, int line);

inline void check(bool holds, std::string_view promise, const char* file = __builtin_FILE(),
                  int line = __builtin_LINE()) {
    if (!holds) broken_promise(promise, file, line);
}

}  // namespace engine
