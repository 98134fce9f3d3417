/*
 * Turns replies of the service into the identity that the rest of the game reads, and announces
 * each change by a signal. route chooses by path which part of a reply matters; account profiles
 * go on through the projection, which checks them and merges them with what the same session epoch
 * has already told. The merged profile is copied into the identity before the signal goes out, so
 * listeners find both in agreement.
 */
#include "game/net/account.h"

namespace game {

using engine::Json;

namespace {

// Gives an empty object instead of null, so a caller can look up a further member without a check.
// The reference may point into value and lives no longer than it.
const Json& member_object(const Json& value, std::string_view key) {
    static const Json nothing = Json::object();
    const Json* member = engine::find(value, key);
    return member && member->is_object() ? *member : nothing;
}

}  // namespace

bool AccountProjection::apply(const Json& profile, std::string_view path, std::uint64_t session_epoch) {
    const std::string role = engine::text_or(profile, "role");
    const Json* registered = engine::find(profile, "registered");
    const Json* save_mode = engine::find(profile, "saveMode");
    // Both checks come before the first change, so a refused profile leaves even the epoch as it
    // was.
    if (role.empty() || (registered && !registered->is_boolean())) return false;
    if (save_mode && *save_mode != "browser" && *save_mode != "account") return false;

    // After clear() the epoch is empty and differs from any number, so the next profile also
    // starts from nothing.
    if (epoch_ != session_epoch) {
        clear();
        epoch_ = session_epoch;
    }
    const std::string id = engine::text_or(profile, "id");
    if (path == "/api/session" && !id.empty()) {
        // Another id drops the role, registration and save mode of the person before. A first id
        // is merely added to what is known.
        if (!profile_.id.empty() && profile_.id != id) profile_ = {};
        profile_.id = id;
    }
    profile_.role = role;
    if (registered) profile_.registered = registered->get<bool>();
    if (save_mode) profile_.save_mode = save_mode->get<std::string>();
    return true;
}

void AccountProjection::clear() {
    epoch_.reset();
    profile_ = {};
}

void Account::route(const std::string& path, const Json& reply, std::uint64_t session_epoch) {
    if (path == "/api/session" || path == "/api/account") {
        apply(reply, path, session_epoch);
    } else if (path == "/api/session/renew") {
        apply(member_object(reply, "account"), path, session_epoch);
    } else if (path == "/api/wardrobe") {
        const Json* settings = engine::find(reply, "settings");
        // Settings of the wrong type keep the earlier choice, while a reply without settings
        // replaces it.
        if (settings && !settings->is_object()) return;
        identity_.character_choice = engine::text_or(member_object(reply, "settings"), "character");
        account_changed.emit(identity_.session_profile);
    } else if (path == "/api/inventory") {
        const auto inventory = Inventory::read(reply);
        if (!inventory) return;  // it answers something else: what was used, for example
        identity_.inventory = inventory;
        inventory_received.emit(identity_.inventory);
    }
}

void Account::apply(const Json& profile, const std::string& path, std::uint64_t session_epoch) {
    if (!projection_.apply(profile, path, session_epoch)) return;
    identity_.session_profile = projection_.profile();
    identity_.account_role = identity_.session_profile.role;
    account_changed.emit(identity_.session_profile);
}

void Account::registered(const Json& account) {
    identity_.account_role = engine::text_or(account, "role", "guest");
    // Set past the projection and without an id. The sign-in has advanced the session epoch by
    // then, so the projection drops its older profile at the next reply.
    identity_.session_profile = {identity_.account_role, true, engine::text_or(account, "saveMode", "browser")};
    account_changed.emit(identity_.session_profile);
}

void Account::forget(bool notify) {
    projection_.clear();
    // The character choice and the inventory stay; only disconnected() drops those too.
    identity_.session_profile = {};
    identity_.account_role = "guest";
    if (notify) account_changed.emit(identity_.session_profile);
}

void Account::disconnected() {
    forget(false);
    identity_.character_choice.clear();
    identity_.inventory.reset();
}

}  // namespace game
