#pragma once
// The signed-in account as the game sees it. Replies from several places describe it; what one leaves out keeps the
// value seen before, as long as the same person is signed in.
#include <memory>
#include <optional>
#include <string>

#include "engine/base/json.h"
#include "engine/base/signal.h"
#include "game/net/inventory.h"

namespace game {

struct SessionProfile {
    std::string role;                // empty: nobody is known
    std::optional<bool> registered;  // else a guest
    std::string save_mode;           // "browser" or "account", empty while not known
    std::string id;                  // of the account, empty while not known
    bool empty() const { return role.empty(); }
    // Also a game master whom only this browser knows.
    bool guest() const { return (role == "guest" || save_mode == "browser") && !registered.value_or(false); }
    friend bool operator==(const SessionProfile&, const SessionProfile&) = default;
};

class AccountProjection {
public:
    // False: the profile is malformed and changed nothing.
    bool apply(const engine::Json& profile, std::string_view path, std::uint64_t session_epoch);
    void clear();
    const SessionProfile& profile() const { return profile_; }

private:
    std::optional<std::uint64_t> epoch_;
    SessionProfile profile_;
};

class Account {
public:
    struct Identity {
        SessionProfile session_profile;
        std::string account_role = "guest";
        std::string character_choice;                // of a game master's wardrobe
        std::shared_ptr<const Inventory> inventory;  // null: not known
    };

    const Identity& identity() const { return identity_; }

    // Takes what a successful reply says about the account.
    void route(const std::string& path, const engine::Json& reply, std::uint64_t session_epoch);
    void registered(const engine::Json& account);  // signed in by a registration
    void forget(bool notify);
    void disconnected();                                                   // a guest again, without a signal
    void put_back(Identity identity) { identity_ = std::move(identity); }  // while the world is reconnected

    engine::Signal<const SessionProfile&> account_changed;
    engine::Signal<const std::shared_ptr<const Inventory>&> inventory_received;

private:
    void apply(const engine::Json& profile, const std::string& path, std::uint64_t session_epoch);

    AccountProjection projection_;
    Identity identity_;
};

}  // namespace game
