/*
 * Reads one response header line and decides whether it sets the session cookie, clears it or is
 * malformed. Lines that are another header or another cookie give a default result. The attributes
 * are collected first and then checked as a whole, so their order doesn't matter. The value itself
 * is checked last, with the same function that callers can use on a cookie they already hold.
 */
#include "game/net/session_cookie.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "engine/base/utf8.h"

namespace game {

using engine::lower_case;
using engine::trimmed;

namespace {

// By the cookie standard, a __Host- name demands Secure, no Domain and the path "/".
constexpr std::string_view prefix = "__Host-mirevane_session=";
constexpr std::size_t longest_value = 4096;
constexpr std::int64_t MAX_AGE = 2'592'000;  // 30 days

// from_chars takes a minus but no plus, so the plus is removed first; "+-5" must be refused before
// that or it would read as -5. "3600s" fails as not all of it is read.
bool read_age(std::string_view text, std::int64_t& age) {
    if (text.size() > 10 || text.starts_with("+-")) return false;
    if (text.starts_with('+')) text.remove_prefix(1);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), age);
    return error == std::errc() && end == text.data() + text.size();
}

}  // namespace

// Takes name and value together. Spaces, semicolons and line breaks are outside the set, so the
// text stays one pair in a header.
bool valid_session_cookie(std::string_view candidate) {
    if (!candidate.starts_with(prefix)) return false;
    candidate.remove_prefix(prefix.size());
    return !candidate.empty() && candidate.size() <= longest_value &&
           std::all_of(candidate.begin(), candidate.end(), [](char letter) {
               return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
                      (letter >= '0' && letter <= '9') ||
                      std::string_view("%._~-").find(letter) != std::string_view::npos;
           });
}

SessionCookieLine SessionCookieLine::parse(std::string_view header, std::int64_t now) {
    constexpr std::string_view name = "set-cookie:";
    if (lower_case(header.substr(0, name.size())) != name) return {};
    header = trimmed(header.substr(name.size()));
    std::size_t end = header.find(';');
    const std::string_view pair = trimmed(header.substr(0, end));
    if (!pair.starts_with(prefix)) return {};

    SessionCookieLine invalid{Kind::invalid, "", 0};
    std::map<std::string, std::string_view> attributes;
    while (end != header.npos) {  // a semicolon at the end begins an attribute too, an empty one
        header.remove_prefix(end + 1);
        end = header.find(';');
        const std::string_view attribute = header.substr(0, end);
        // Without an equals sign the whole text is the name and the value is empty, as for Secure.
        const std::size_t equals = std::min(attribute.find('='), attribute.size());
        const std::string_view value = attribute.substr(std::min(equals + 1, attribute.size()));
        // Names are compared in lower case, so "Secure; secure" is invalid.
        if (!attributes.emplace(lower_case(trimmed(attribute.substr(0, equals))), trimmed(value)).second)
            return invalid;
    }
    // A missing attribute doesn't differ: Path and SameSite may be left out, but not contradict.
    const auto differs = [&](const char* attribute, std::string_view wanted) {
        const auto found = attributes.find(attribute);
        return found != attributes.end() && lower_case(found->second) != wanted;
    };
    if (attributes.contains("domain") || !attributes.contains("secure") || !attributes.contains("httponly") ||
        differs("path", "/") || differs("samesite", "strict"))
        return invalid;

    std::int64_t expires_at = 0;
    if (const auto given = attributes.find("max-age"); given != attributes.end()) {
        std::int64_t age = 0;
        if (!read_age(given->second, age) || age > MAX_AGE) return invalid;
        // Comes before the value check, so a clearing line may have an empty value.
        if (age <= 0) return {Kind::clear, "", 0};
        // Both are in seconds: 1000 and an age of 3600 give 4600. Without Max-Age it stays 0.
        expires_at = now + age;
    }
    if (!valid_session_cookie(pair)) return invalid;
    return {Kind::cookie, std::string(pair), expires_at};
}

}  // namespace game
