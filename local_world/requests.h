#pragma once
// What games ask over HTTP, and the rules that answer. Who asks is known from the session, never from what is said.
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/base/json.h"
#include "local_world/store.h"

namespace local_world {

struct ApiReply {
    int status = 200;
    engine::Json body = engine::Json::object();
    std::optional<std::string> token;  // a new session; empty: none any more
};

ApiReply refusal(int status, std::string_view text);
ApiReply masters_only();                    // the refusal for everybody else
ApiReply broken(std::string_view problem);  // which is for the log, not for the player

class Requests {
public:
    using Answer = std::function<ApiReply(const Account& account, const engine::Json& body)>;

    void on(std::string path, Answer answer, std::string method = "POST") {
        answers_[std::move(path)][std::move(method)] = std::move(answer);
    }
    // What only game masters may ask: the role is checked at each call.
    void for_masters(std::string path, Answer answer, std::string method = "POST");

    using Methods = std::map<std::string, Answer>;
    const Methods* find(const std::string& path) const {
        const auto found = answers_.find(path);
        return found == answers_.end() ? nullptr : &found->second;
    }

private:
    std::map<std::string, Methods> answers_;
};

}  // namespace local_world
