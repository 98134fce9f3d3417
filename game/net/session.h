#pragma once
// What the parts of the connection share: which session, which sign-in, whose cookie.
#include <string>

#include "engine/base/epoch.h"
#include "engine/base/json.h"

namespace game {

struct Session {
    engine::Epoch generation;     // rises with every connect attempt, disconnect and suspension of the world
    engine::Epoch session_epoch;  // rises whenever somebody else may be signed in
    std::string cookie;           // name=value, as it is sent; empty without a session and always in a browser
};

// How the line to the world is, for the player to read.
struct WorldStatus {
    std::string text;
    bool usual = false;  // connecting or connected: no news
};

// What a request to the game's services came to.
struct ApiResult {
    engine::Json data;  // the reply's object; a reply that is none as {"value": it}
    bool failed = false;
    std::string error;   // what the player reads
    int status = 0;      // of a refusal; 0 when no answer came or it made no sense
    bool stale = false;  // it was given up, as what it was asked for is over

    static ApiResult failure(std::string error, int status = 0) { return {{}, true, std::move(error), status}; }
    static ApiResult cancelled() { return {{}, true, "Request cancelled", 0, true}; }
    explicit operator bool() const { return !failed; }
    bool may_pass() const { return failed && !stale && (status == 0 || status == 429 || status >= 500); }
};

}  // namespace game
