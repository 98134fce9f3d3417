/*
 * Accepts a link only if it begins with one of three schemes, in any letter case, has something
 * after it, and holds no space or control character.
 */
#include "engine/host/safe_link.h"

#include <algorithm>

#include "engine/base/utf8.h"

namespace engine {

bool is_safe_link(std::string_view url) {
    const auto begins_with = [&](std::string_view scheme) {
        return url.size() > scheme.size() && lower_case(url.substr(0, scheme.size())) == scheme;
    };
    const bool plain = std::all_of(url.begin(), url.end(), [](unsigned char c) { return c > ' ' && c != 127; });
    return plain && (begins_with("https://") || begins_with("http://") || begins_with("mailto:"));
}

}  // namespace engine
