// What the connection asks the services around the entry into the world and while it lasts.
#include "engine/base/wipe.h"
#include "game/net/world_connection.h"

namespace game {

using engine::Guard;
using engine::Json;
using engine::Task;

namespace {

constexpr std::string_view model_id = "brackenfold-base-v21";
constexpr std::string_view model_sha256 = "727ff4392406962854b373d77c2982400b6d6079438bc5dca526de934688d219";

Json with(const char* key, const std::string& value) {
    Json body = Json::object();
    body[key] = value;
    return body;
}

// A minigame match that the player has not come back from; null if there is none.
const Json* trip_of(const Json& reply) {
    const Json* trip = engine::find(reply, "trip");
    const std::string phase = trip && trip->is_object() ? engine::text_or(*trip, "phase") : "";
    return phase == "away" || phase == "complete" ? trip : nullptr;
}

}  // namespace

Task<> WorldConnection::load_rig() {
    const ApiResult reply = co_await api("/api/model-rig", {}, "GET");
    const Json* rig = engine::find(reply.data, "rig");
    if (!reply || !rig || engine::text_or(*rig, "modelId") != model_id ||
        engine::text_or(*rig, "modelSha256") != model_sha256)
        co_return;
    const Json* edits = engine::find(*rig, "edits");
    canonical_rig_ = edits ? *edits : Json::array();
}

Task<> WorldConnection::admit() {
    const Guard here = this_generation();
    if (!co_await check_trip()) co_return;  // first, as whoever is in a match gets no ticket
    ApiResult reply = co_await api("/api/world-ticket", with("identityKey", identity_));
    if (!here.holds()) co_return;
    if (!reply) co_return disconnect_world(reply);
    const Json* ticket = engine::find(reply.data, "ticket");
    const std::string* text = ticket ? engine::as_text(*ticket) : nullptr;
    if (!text) co_return disconnect_world("Admission failed: That took too long. Try again");
    join_request_ = call_reducer("join_world", {{"ticket", std::string_view(*text)}});
    engine::wipe(reply.data);
    if (here.holds()) tasks_.start(refresh_account());
}

// False: the way into the world is blocked, or the attempt is over.
Task<bool> WorldConnection::check_trip() {
    if (!data_.checks_trips) co_return true;
    const Guard here = this_generation();
    entry_step.emit(78, "Checking your journey…");
    const ApiResult status = co_await api("/api/minigames/status", Json::object());
    if (!here.holds()) co_return false;
    if (!status) {
        disconnect_world(status);
        co_return false;
    }
    pending_trip_.clear();
    if (const Json* trip = trip_of(status.data)) {
        const std::string match = engine::text_or(*trip, "matchId");
        const Json* expires_at = engine::find(*trip, "expiresAt");
        const bool over =
            engine::text_or(*trip, "phase") == "complete" ||
            (expires_at && engine::number_or(*trip, "expiresAt", 0) <= engine::number_or(status.data, "serverTime", 0));
        if (!over) {
            pending_trip_ = match;
            disconnect_world("You have an active minigame. Return to the city to continue here.");
            co_return false;
        }
        entry_step.emit(81, "Returning from your previous adventure…");
        const ApiResult back = co_await api("/api/minigames/return", with("matchId", match));
        if (!here.holds()) co_return false;
        if (!back || trip_of(back.data)) {
            back ? disconnect_world("Your previous adventure is still closing. Please retry.") : disconnect_world(back);
            co_return false;
        }
    }
    entry_step.emit(86, "Joining the world…");
    co_return true;
}

void WorldConnection::return_to_city() {
    if (!returning_ && !pending_trip_.empty()) tasks_.start(close_trip());
}

Task<> WorldConnection::close_trip() {
    returning_ = true;
    const Guard here = this_generation();
    const ApiResult back = co_await api("/api/minigames/return", with("matchId", pending_trip_));
    returning_ = false;
    if (!here.holds()) co_return;
    if (!back) co_return disconnect_world(back);
    pending_trip_.clear();
    disconnect_world("Returning to city…");
    connect_world();
}

Task<> WorldConnection::refresh_account() {
    const Guard here = this_generation();
    const ApiResult account = co_await api("/api/account", Json::object());
    if (here.holds() && account && account_role() == "game_master")
        co_await api("/api/wardrobe", with("action", "load"));
}

Task<> WorldConnection::renew() {
    if (!renewal_.begin(now())) co_return;
    const Guard here(generation(), renewal_.flight());
    const ApiResult result = co_await api("/api/session/renew", with("identityKey", identity_));
    if (!here.holds()) co_return;
    renewal_.finish(result, now());
    if (renewal_.expired()) disconnect_world("Session expired · sign in again");
}

}  // namespace game
