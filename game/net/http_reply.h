#pragma once
// The inside of HttpApi that its two source files share.
#include "engine/base/wipe.h"
#include "game/net/http_api.h"

namespace game {

struct HttpApi::Reply : engine::HttpReply {
    Reply() = default;
    Reply(const Reply&) = delete;
    ~Reply() {
        engine::wipe(body);
        for (std::string& header : headers) engine::wipe(header);
    }

    bool accepted() const { return status >= 200 && status <= 299; }
    // Why there is no reply to look at.
    ApiResult missing() const {
        return ApiResult::failure(outcome == Outcome::refused ? "Unable to start request" : "Connection unavailable");
    }
    engine::Json json() const {  // null if it is none
        auto parsed = engine::parse_json(body);
        return parsed ? std::move(*parsed) : engine::Json();
    }
};

struct HttpApi::Context {
    engine::Guard<1> world, account;
    int auth_token;
};

struct HttpApi::Wording {
    const char *no_cookie, *no_object, *refused;
};

inline std::string error_of(const engine::Json& body, std::string_view otherwise) {
    const engine::Json* error = engine::find(body, "error");
    if (!error) return std::string(otherwise);
    return error->is_string() ? error->get<std::string>() : engine::write_json(*error);
}

}  // namespace game
