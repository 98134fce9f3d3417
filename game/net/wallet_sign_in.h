#pragma once
// Signs in with a wallet app, where the device has the plugin for it (Android): one attempt at a time, followed once a
// frame. It ends with the header that carries the new session, which WorldConnection::accept_wallet_headers takes.
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/signal.h"
#include "engine/base/task.h"

namespace game {

class WalletPlugin {
public:
    virtual ~WalletPlugin() = default;
    virtual int wallet_login_start(const std::string& cookie) = 0;  // an operation's id; 0 or less: refused
    virtual bool wallet_operation_ready(int operation) = 0;
    virtual std::string wallet_metadata() = 0;                  // JSON: status
    virtual std::string wallet_take_result(int operation) = 0;  // JSON: ok, status, headers
    virtual void wallet_cancel(int operation) = 0;
};

class WalletSignIn {
public:
    static constexpr std::int64_t FLOW_TIMEOUT_MS = 300'000;

    struct Outcome {
        bool ok = false;
        std::string status;
        std::vector<std::string> headers;  // the one that carries the session
        int flow_id = 0;
    };

    WalletSignIn(engine::Scheduler& scheduler, WalletPlugin* plugin, std::string origin)
        : scheduler_(scheduler), bridge_(plugin), origin_(std::move(origin)) {}

    engine::Task<Outcome> login(std::string current_cookie);
    void cancel();
    void dispose();  // refuses every further attempt

    const std::string& status() const { return status_; }
    std::string description() const;  // of the status, for the player
    bool busy() const { return busy_; }
    engine::Json metadata() const;

    engine::Signal<const std::string&> status_changed;  // the new description

private:
    void set_status(std::string status);
    Outcome failed(const std::string& status);
    Outcome examine(engine::Json& result, int flow);

    engine::Scheduler& scheduler_;
    WalletPlugin* bridge_;
    std::string origin_;
    int revision_ = 0;  // an attempt that finds another one was given up
    int active_operation_ = 0;
    bool busy_ = false, disposed_ = false;
    std::string status_ = "ready";
};

}  // namespace game
