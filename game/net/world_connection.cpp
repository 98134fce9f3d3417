#include "game/net/world_connection.h"

#include <fmt/format.h>

#include "engine/base/at_exit.h"
#include "engine/base/digest.h"
#include "engine/base/output.h"

namespace game {

using engine::Guard;
using engine::Json;
using engine::Task;

namespace {

constexpr const char* too_slow = "World connection timed out";
constexpr std::int64_t heartbeat_every_ms = 10'000;
constexpr std::size_t most_unsent_bytes = 4096;  // more waiting: movement frames would only come late

// Empty for anything but a secure address.
std::string world_socket_url(const Json& config) {
    std::string url = engine::text_or(config, "uri");
    if (!url.starts_with("https://")) return "";
    url.replace(0, 8, "wss://");
    if (url.ends_with('/')) url.pop_back();
    return url + "/v1/database/" + engine::percent_encode(engine::text_or(config, "database")) +
           "/subscribe?compression=None";
}

}  // namespace

engine::Result<ConnectionData> ConnectionData::load(const engine::Package& package) {
    engine::Documents documents(package);
    return documents.done(
        ConnectionData{documents.load<Protocol>(), documents.load<TrafficPolicy>(), documents.load<RecoveryPolicy>()});
}

void ConnectionData::leave_out(std::string_view feature) {
    if (feature == "trips") checks_trips = false;
    if (feature == "recovery") recovery.delays_seconds.clear();
    if (feature == "chat") {
        protocol.reducers.erase("send_general_chat_v1");
        std::erase(protocol.query_sets.front().tables, "general_chat_v1");
    }
    std::erase_if(protocol.query_sets, [&](const QuerySet& set) { return set.feature == feature; });
}

WorldConnection::WorldConnection(engine::Scheduler& scheduler, engine::Random& random, engine::Http& http,
                                 engine::WebSockets& web_sockets, ConnectionData data, ServiceOptions services)
    : scheduler_(scheduler),
      random_(random),
      data_(std::move(data)),
      http_(scheduler, http, std::move(services)),
      socket_(web_sockets, data_.protocol),
      tables_(data_.protocol.tables),
      entry_gate_(scheduler),
      renewal_(now()),
      recovery_(data_.recovery),
      movement_encoder_(data_.protocol.animations),
      movement_gate_(data_.traffic) {
    Account& account = http_.account;
    passed_on_.push_back(
        account.account_changed.connect([this](const auto& profile) { account_changed.emit(profile); }));
    passed_on_.push_back(
        account.inventory_received.connect([this](const auto& reply) { inventory_received.emit(reply); }));
}

void WorldConnection::enter_scene(bool defer_world_entry) { entry_gate_.enter_scene(defer_world_entry); }

void WorldConnection::leave_scene() {
    entry_gate_.leave_scene();
    recovery_.wants_world = recovery_.recovery_pending = false;
    retry_at_.reset();
}

void WorldConnection::update() {
    if (suspended_) return;
    if (retry_at_ && scheduler_.clock().seconds() >= *retry_at_) {
        retry_at_.reset();
        retry_world();
    }
    if (!active_ || !socket_started_) return;
    if (socket_.closed())
        return socket_.taken_over() ? disconnect_world("Already here. Close the other window")
                                    : disconnect_world("Disconnected · tap Connect to retry", Ending::closed);
    if (!world_ready_ && now() > deadline_) return disconnect_world(too_slow, Ending::too_slow);

    const Guard here = this_generation();
    drain();
    if (!here.holds()) return;
    if (socket_.overdue(now())) return disconnect_world("World response timed out · reconnect", Ending::unanswered);
    if (!world_ready_) return;
    if (renewal_.due(now())) tasks_.start(renew());
    if (now() > heartbeat_at_) {
        heartbeat_at_ = now() + heartbeat_every_ms;
        call_reducer("heartbeat");
    }
    if (!here.holds()) return;
    if (!admission_complete_ && now() > deadline_) return disconnect_world(too_slow, Ending::too_slow);
    if (now() - last_presence_ >= recovery_.policy().foreground_presence_ms) {
        last_presence_ = now();
        session_activity();
    }
}

void WorldConnection::notice(engine::HostNotice notice) {
    using engine::HostNotice;
    if (notice == HostNotice::paused) {
        suspended_ = true;
        if (recovery_.wants_world) disconnect_world("Paused · reconnect to resume", Ending::paused);
        return;
    }
    if (notice == HostNotice::resumed) suspended_ = false;
    const bool back = notice == HostNotice::resumed || notice == HostNotice::focused;
    if (back && !suspended_ && recovery_.wants_world && recovery_.recovery_pending) tasks_.start(retry_after_frame());
}

Task<ApiResult> WorldConnection::api(std::string path, Json body, std::string method, int auth_token) {
    const bool signs_out = path == "/api/sign-out";
    if (signing_out_ && !signs_out) co_return ApiResult::cancelled();
    const bool ordinary = !signs_out && path != "/api/session" && auth_token == 0;
    if (!co_await entry_gate_.await_turn(ordinary)) co_return ApiResult::cancelled();

    const Guard sent = this_generation();  // noted here, so that waiting for its turn doesn't make a request late
    const Guard entry(entry_gate_.entry_epoch());
    const bool bootstrap = path == "/api/session" && active_ && !socket_started_;
    if (bootstrap) entry_gate_.begin_bootstrap();
    const engine::AtExit answered([&] {
        if (bootstrap && entry.holds()) entry_gate_.end_bootstrap();
    });
    ApiResult result = co_await http_.request(path, std::move(body), std::move(method), auth_token);
    if (signs_out && (result || result.status == 401 || !http_.browser_keeps_cookie())) recovery_.signed_out();
    if (!result) {  // a path that was refused for its line breaks must not write lines of its own
        ++diagnostics_.errors;
        engine::print_line(
            fmt::format("ENTRY_API_ERROR {} status={}", path.substr(0, path.find_first_of("\r\n")), result.status));
    }
    if (!sent.holds()) co_return ApiResult::cancelled();
    if (path == "/api/session") ++diagnostics_.session_calls;
    co_return recovery_.classify(path, std::move(result));
}

Task<engine::Result<std::string>> WorldConnection::prepare_auth_cookie(int token) {
    return http_.auth_flow.prepare_cookie(token);
}

Task<engine::Result<void>> WorldConnection::accept_wallet_headers(std::vector<std::string> headers, int token) {
    return http_.auth_flow.accept_headers(std::move(headers), token);
}

Task<ApiResult> WorldConnection::sign_out() {
    if (signing_out_) co_return ApiResult::failure("Signing out…");
    signing_out_ = true;
    const engine::AtExit over([this] { signing_out_ = false; });
    http_.auth_flow.cancel();
    http_.session.session_epoch.advance();
    stop_world("Signing out…");
    ApiResult result = co_await api("/api/sign-out", Json::object());
    if (result.status != 401) co_return result;
    Json already = Json::object();
    already["ok"] = true;
    already["alreadySignedOut"] = true;
    co_return ApiResult{.data = std::move(already)};
}

Task<> WorldConnection::until_ready() {
    while (!world_ready_) co_await scheduler_.next_frame();
}

void WorldConnection::connect_world() {
    if (signing_out_) return;
    recovery_.wants_world = true;  // also when it is there already, after a side scene
    if (!active_ && !entry_gate_.connect_pending()) tasks_.start(connect());
}

Task<> WorldConnection::connect() {
    retry_at_.reset();
    recovery_.begin_connect();
    if (!co_await entry_gate_.begin_connect()) co_return;
    ++diagnostics_.starts;

    active_ = true;
    socket_started_ = world_ready_ = admission_complete_ = false;
    tables_.clear();
    identity_.clear();
    move_seq_ = 0;
    http_.session.generation.advance();
    const Guard here = this_generation();
    status_changed.emit(coming_back());

    const ApiResult session = co_await api("/api/session");
    if (!here.holds()) co_return;
    if (!session) co_return disconnect_world(session);
    const ApiResult config = co_await api("/api/multiplayer-config");
    if (!here.holds()) co_return;
    if (!config) co_return disconnect_world(config);

    const std::string url = world_socket_url(config.data);
    if (url.empty()) co_return disconnect_world("Secure world endpoint required");
    if (const auto opened = socket_.open(url); !opened) co_return disconnect_world(opened.error(), Ending::unopened);
    socket_started_ = true;
    deadline_ = now() + recovery_.policy().admission_timeout_ms;
    tasks_.start(load_rig());  // the rest follows from what the world says
}

WorldStatus WorldConnection::coming_back() const {
    return interrupted_ ? WorldStatus{"Reconnecting…"} : WorldStatus{"Connecting to shared world…", true};
}

void WorldConnection::disconnect_world(const ApiResult& failed) {
    disconnect_world(failed.error, failed.may_pass() ? Ending::failed_request : Ending::decided);
}

void WorldConnection::fail_to_send(const std::string& why) {
    disconnect_world(why, socket_.cut() ? Ending::unsent : Ending::decided);
}

void WorldConnection::disconnect_world(std::string reason, Ending ending) {
    const bool retry = recovery_.wants_world && !signing_out_ && entry_gate_.in_scene() && pending_trip_.empty() &&
                       recovery_.retryable(reason, ending);
    const Account::Identity identity = http_.account.identity();
    recovery_.recovery_pending = retry;
    const bool planned = std::exchange(reenters_, false);
    interrupted_ = retry && !planned;
    if (!retry) recovery_.wants_world = false;
    if (!recovery_.terminal_failure.empty()) reason = recovery_.terminal_failure;
    end_session(retry ? coming_back()
                      : WorldStatus{std::move(reason)});  // who listens sees already whether it comes back
    if (retry) {
        http_.account.put_back(identity);
        queue_retry();
    }
    recovery_changed.emit();
}

void WorldConnection::stop_world(const std::string& reason) {
    recovery_.give_up();
    reenters_ = interrupted_ = false;
    end_session({reason});
    recovery_changed.emit();
}

void WorldConnection::reenter_world(const std::string& why) {
    if (!world_ready_) return;
    reenters_ = true;
    socket_.socket()->close(1000, why);
}

void WorldConnection::end_session(const WorldStatus& status) {
    retry_at_.reset();
    supported_.fill(false);
    entry_gate_.reset();
    city_paused_for_mode_ = false;
    renewal_.stop();
    http_.account.disconnected();
    movement_gate_.reset();
    seen_position_.reset();
    movement_confirmed_ = false;
    drop_socket();
    status_changed.emit(status);
}

void WorldConnection::drop_socket() {
    http_.session.generation.advance();
    active_ = socket_started_ = world_ready_ = false;
    join_request_ = -1;
    socket_.close();
}

void WorldConnection::queue_retry() {
    const bool wanted = recovery_.wants_world && recovery_.recovery_pending;
    if (!wanted || suspended_ || signing_out_ || !entry_gate_.in_scene()) return;
    retry_at_ = scheduler_.clock().seconds() + (interrupted_ ? recovery_.next_delay(random_) : 0);
}

void WorldConnection::retry_world() {
    if (recovery_.wants_world && !suspended_) connect_world();
}

Task<> WorldConnection::retry_after_frame() {
    co_await scheduler_.next_frame();
    retry_world();
}

void WorldConnection::suspend_city_for_mode() {
    if (city_paused_for_mode_) return;
    city_paused_for_mode_ = true;
    renewal_.stop();
    drop_socket();
    movement_gate_.reset();
    status_changed.emit({"Connected · shared match", true});
}

void WorldConnection::resume_city_after_mode() {
    city_paused_for_mode_ = false;
    connect_world();
}

int WorldConnection::call_reducer(std::string_view name, WireFields arguments) {
    const bool joins = name == "join_world";
    if (!world_ready_ && !joins) return -1;  // it would end the attempt to get there
    if (joins) name = "join_android_room_v1";
    if (const auto ready = socket_.prepare_call(name, arguments); !ready) {
        command_error.emit({"", ready.error()});
        return -1;
    }
    const auto sent = socket_.send_call(now());
    if (sent) return *sent;
    fail_to_send(sent.error());
    return -1;
}

bool WorldConnection::can_send_movement() const { return world_ready_ && socket_.unsent_bytes() <= most_unsent_bytes; }

void WorldConnection::movement_pose(const MovementPose& pose) {
    if (!can_send_movement()) return;
    if (movement_gate_.accept(pose, now()))
        send_movement(pose);
    else
        ++diagnostics_.movement_suppressed;
}

void WorldConnection::force_movement_pose(const MovementPose& pose) {
    if (can_send_movement()) send_movement(pose);
}

void WorldConnection::send_movement(const MovementPose& pose) {
    const auto frame = movement_encoder_.encode(pose, ++move_seq_, static_cast<std::uint32_t>(now() - started_));
    if (!frame) return;  // a clip that the world doesn't know
    call_reducer("move_intent", {{"payload", engine::ByteView(*frame)}});
    ++diagnostics_.movement_sent;
}

Json WorldConnection::session_continuity_metadata() const {
    return {{"schema", "brackenfold.session-continuity-native.v1"},
            {"status", renewal_.status()},
            {"inFlight", renewal_.renewing()},
            {"renewEveryMs", SessionRenewal::SESSION_RENEW_EVERY_MS},
            {"retryMs", SessionRenewal::SESSION_RETRY_MS},
            {"requestTimeoutMs", 12'000},
            {"activityWindowMs", SessionRenewal::SESSION_ACTIVITY_WINDOW_MS},
            {"resume", "automatic-scene-owned"},
            {"recovering", recovery_.recovery_pending},
            {"attempt", recovery_.retry_attempt}};
}

}  // namespace game
