#pragma once
// Reading what browsers and games ask.
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>
#include <string>
#include <string_view>

namespace local_world {

using HttpRequest = boost::beast::http::request<boost::beast::http::string_body>;

inline std::string_view view(boost::beast::string_view text) { return {text.data(), text.size()}; }

inline std::string_view path_of(const HttpRequest& request) {
    const std::string_view target = view(request.target());
    return target.substr(0, target.find('?'));
}

// Calls visit for each piece of a list, without the blanks around it, until one returns true.
template <class Visit>
bool any_piece(std::string_view list, char separator, Visit visit) {
    while (!list.empty()) {
        const std::size_t end = std::min(list.find(separator), list.size());
        std::string_view piece = list.substr(0, end);
        while (!piece.empty() && piece.front() == ' ') piece.remove_prefix(1);
        while (!piece.empty() && piece.back() == ' ') piece.remove_suffix(1);
        if (visit(piece)) return true;
        list.remove_prefix(std::min(end + 1, list.size()));
    }
    return false;
}

// Empty where there is none.
inline std::string cookie_of(const HttpRequest& request, std::string_view name) {
    std::string value;
    any_piece(view(request[boost::beast::http::field::cookie]), ';', [&](std::string_view cookie) {
        if (!cookie.starts_with(name) || cookie.substr(name.size()).substr(0, 1) != "=") return false;
        value = cookie.substr(name.size() + 1);
        return true;
    });
    return value;
}

}  // namespace local_world
