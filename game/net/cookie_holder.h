#pragma once
// Holds the session cookie and keeps a copy in the device's encrypted store, where there is one, so that a sign-in
// survives a restart.
#include "engine/base/json.h"
#include "engine/base/task.h"
#include "game/net/session_cookie.h"

namespace game {

// The device's store (Android). An operation runs inside it and is asked for once a frame.
class SecureSessionPlugin {
public:
    virtual ~SecureSessionPlugin() = default;
    virtual int session_restore() = 0;  // an operation's id, negative when refused; the same for the next two
    virtual int session_save(const std::string& cookie, std::int64_t expires_at) = 0;
    virtual int session_clear() = 0;
    virtual bool session_operation_ready(int operation) = 0;
    virtual std::string session_take_result(int operation) = 0;  // JSON: ok, status, cookie, expiresAt
    virtual void session_discard_result(int operation) = 0;
};

class CookieHolder {
public:
    struct Held {
        std::string value;            // name=value
        std::int64_t expires_at = 0;  // Unix seconds, 0: not known
        bool loaded = false;          // the store was asked, or the value came from elsewhere
    };

    CookieHolder(engine::Scheduler& scheduler, SecureSessionPlugin* plugin);

    const Held& held() const { return held_; }
    int revision() const { return revision_; }  // rises whenever the value is replaced
    std::int64_t now() const { return scheduler_.clock().unix_msec() / 1000; }

    engine::Task<std::string> prepare(std::string current_cookie);  // the cookie to send
    engine::Task<std::string> accept_headers(std::vector<std::string> headers, std::string current_cookie);
    engine::Task<> clear();

    void put_back(Held earlier);  // an abandoned sign-in leaves nothing behind…
    engine::Task<> reconcile();   // …also not in the store

    std::string description() const;
    engine::Json metadata() const;

private:
    struct Answer {
        bool ok = false;
        std::string status, cookie;
        std::int64_t expires_at = 0;
    };
    engine::Task<Answer> finish(int operation);
    engine::Task<> save();    // what is held now
    engine::Task<> forget();  // the stored copy
    void take(std::string value, std::int64_t expires_at);

    engine::Scheduler& scheduler_;
    SecureSessionPlugin* plugin_;
    Held held_;
    int revision_ = 0;
    bool restoring_ = false;
    std::string storage_status_;
};

}  // namespace game
