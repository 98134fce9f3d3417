#pragma once
// Stands in for an encrypted store where the device has none: a sign-in lasts as long as the program, so that the way
// back to the start screen makes nobody a stranger.
#include "engine/base/wipe.h"
#include "game/net/cookie_holder.h"

namespace game {

class SessionMemory final : public SecureSessionPlugin {
public:
    ~SessionMemory() override { engine::wipe(cookie_); }

    int session_restore() override { return restore; }
    int session_save(const std::string& cookie, std::int64_t expires_at) override {
        engine::wipe(cookie_);
        cookie_ = cookie;
        expires_at_ = expires_at;
        return change;
    }
    int session_clear() override {
        engine::wipe(cookie_);
        return change;
    }
    bool session_operation_ready(int) override { return true; }
    std::string session_take_result(int operation) override {
        engine::Json result = {{"ok", true}, {"status", "memory-only"}};
        if (operation == restore) {
            result["cookie"] = cookie_;
            result["expiresAt"] = expires_at_;
        }
        std::string text = engine::write_json(result);
        engine::wipe(result);
        return text;
    }
    void session_discard_result(int) override {}

private:
    enum Operation { restore, change };
    std::string cookie_;
    std::int64_t expires_at_ = 0;  // Unix seconds
};

}  // namespace game
