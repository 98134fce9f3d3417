#include "engine/host/safe_link.h"

#include <algorithm>
#include <cctype>

namespace engine {

bool is_safe_link(std::string_view url) {
    const auto begins_with = [&](std::string_view scheme) {
        return url.size() > scheme.size() && std::equal(scheme.begin(), scheme.end(), url.begin(), [](char a, char b) {
                   return a == std::tolower(static_cast<unsigned char>(b));
               });
    };
    const bool plain = std::all_of(url.begin(), url.end(), [](unsigned char c) { return c > ' ' && c != 127; });
    return plain && (begins_with("https://") || begins_with("http://") || begins_with("mailto:"));
}

}  // namespace engine
