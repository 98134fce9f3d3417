#pragma once
// What games ask over HTTP, and the rules that answer. Who asks is known from the session, never from what is said.
#include <algorithm>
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
    bool signed_in = false;            // with that session, which the browser is known by from now on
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

    // Paths of game masters that go on behind their last "/": the answer gets the rest, and the body as it came.
    using Receiver = std::function<ApiReply(const Account& account, std::string_view rest, std::string_view body)>;
    struct Below {
        std::string path;
        std::size_t largest_body;
        Receiver answer;
    };
    void for_masters_below(std::string path, std::size_t largest_body, Receiver answer) {
        below_.push_back({std::move(path), largest_body, std::move(answer)});
    }
    const Below* find_below(std::string_view path) const {  // also on other threads, once the world runs
        const auto found =
            std::ranges::find_if(below_, [path](const Below& each) { return path.starts_with(each.path); });
        return found == below_.end() ? nullptr : &*found;
    }

    using Methods = std::map<std::string, Answer>;
    const Methods* find(const std::string& path) const {
        const auto found = answers_.find(path);
        return found == answers_.end() ? nullptr : &found->second;
    }

private:
    std::map<std::string, Methods> answers_;
    std::vector<Below> below_;
};

}  // namespace local_world
