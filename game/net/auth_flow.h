#pragma once
// One attempt to sign in. Its token goes with every request of the attempt; a reply to an attempt that the player
// gave up, replaced or signed out of changes nothing.
#include "engine/base/result.h"
#include "game/net/cookie_holder.h"
#include "game/net/session.h"

namespace game {

class AuthFlow {
public:
    AuthFlow(Session& session, CookieHolder& holder) : session_(session), holder_(holder) {}

    int begin();  // a token, above 0; closes any other attempt
    bool current(int token) const { return token > 0 && open_ && token == account_epoch_; }
    void cancel(int token = 0);  // 0: whichever is open

    engine::Task<engine::Result<std::string>> prepare_cookie(int token);  // possibly empty
    // Signs in with the one session cookie that these header lines must hold.
    engine::Task<engine::Result<void>> accept_headers(std::vector<std::string> headers, int token);

private:
    // A cookie that the holder has taken and the session not yet.
    struct Receipt {
        std::uint64_t session_epoch;
        int owner_revision;
        CookieHolder::Held previous;
        std::string candidate;
        bool cancelled = false;
    };
    void revert();

    Session& session_;
    CookieHolder& holder_;
    int account_epoch_ = 0;
    bool open_ = false;
    std::optional<Receipt> admission_;
};

}  // namespace game
