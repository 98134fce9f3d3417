/*
 * Writes a line and its newline in one call and flushes before the listeners of printed() hear of
 * it.
 */
#include "engine/base/output.h"

#include <cstdio>
#include <string>

namespace engine {

void print_line(std::string_view line) {
    const std::string whole = std::string(line) + '\n';
    std::fwrite(whole.data(), 1, whole.size(), stdout);
    std::fflush(stdout);
    printed().emit(line);
}

Signal<std::string_view>& printed() {
    // Built at first use, so static initialisers elsewhere can already connect.
    static Signal<std::string_view> signal;
    return signal;
}

}  // namespace engine
