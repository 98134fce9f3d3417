#pragma once
// The rules for the one cookie that carries the sign-in.
#include <cstdint>
#include <string>
#include <string_view>

namespace game {

bool valid_session_cookie(std::string_view candidate);  // name=value

// What one header line of a reply says about it.
struct SessionCookieLine {
    enum class Kind { other, invalid, clear, cookie };
    Kind kind = Kind::other;
    std::string cookie;           // name=value
    std::int64_t expires_at = 0;  // Unix seconds; 0: it ends with the program

    static SessionCookieLine parse(std::string_view header, std::int64_t now);
};

}  // namespace game
