#pragma once
// The one object through which the game talks to its services for a whole run: the account over HTTP, the shared world
// over a socket. Scenes hand it on; it comes back by itself after a network failure or a pause.
// Whatever goes wrong ends in disconnect_world with a reason, which the player reads.
#include "engine/base/signal.h"
#include "engine/host/host.h"
#include "game/net/entry_gate.h"
#include "game/net/http_api.h"
#include "game/net/movement.h"
#include "game/net/recovery.h"
#include "game/net/refusal.h"
#include "game/net/session_renewal.h"
#include "game/net/tables.h"
#include "game/net/world_socket.h"

namespace game {

struct ConnectionData {
    Protocol protocol;
    TrafficPolicy traffic;
    RecoveryPolicy recovery;
    bool checks_trips = true;

    static engine::Result<ConnectionData> load(const engine::Package& package);
    // Earlier builds of the game know less of the world: chat, trips, sluice, recovery, king or party.
    void leave_out(std::string_view feature);
};

class WorldConnection {
public:
    WorldConnection(engine::Scheduler& scheduler, engine::Random& random, engine::Http& http,
                    engine::WebSockets& web_sockets, ConnectionData data, ServiceOptions services);

    // The scene that has the connection calls these. Leaving also ends the wish to be in the world.
    void enter_scene(bool defer_world_entry = false);  // deferred: network work waits for the scene's first frames
    void leave_scene();
    void update();  // once a frame, also while nothing is connected
    void notice(engine::HostNotice notice);

    // HTTP. auth_token is that of a sign-in attempt.
    engine::Task<ApiResult> api(std::string path, engine::Json body = {}, std::string method = "POST",
                                int auth_token = 0);
    int begin_auth_flow() { return http_.auth_flow.begin(); }
    bool auth_flow_current(int token) const { return http_.auth_flow.current(token); }
    void cancel_auth_flow(int token = 0) { http_.auth_flow.cancel(token); }
    engine::Task<engine::Result<std::string>> prepare_auth_cookie(int token);
    engine::Task<engine::Result<void>> accept_wallet_headers(std::vector<std::string> headers, int token);
    engine::Task<ApiResult> sign_out();

    // The world.
    void connect_world();
    // Comes back if such an ending may pass.
    void disconnect_world(std::string reason = "Disconnected", Ending ending = Ending::decided);
    void stop_world(const std::string& reason = "Disconnected");  // doesn't
    void reenter_world(const std::string& why);                   // for what others learn only when one enters
    void return_to_city();                                        // from a minigame trip that blocks the way
    void suspend_city_for_mode();                                 // for a shared match
    void resume_city_after_mode();
    int call_reducer(std::string_view name, WireFields arguments = {});  // a request id; -1: it didn't go out
    void movement_pose(const MovementPose& pose);                        // as often as you like: a gate decides
    void force_movement_pose(const MovementPose& pose);
    void reset_movement_gate() { movement_gate_.reset(); }
    void session_activity() { renewal_.activity(now()); }
    engine::Task<> until_ready();  // the world is there

    engine::Signal<const WorldStatus&> status_changed;
    engine::Signal<const Tables&> snapshot;  // after every applied update
    engine::Signal<const std::string&> admitted;
    engine::Signal<const Refusal&> command_error;
    engine::Signal<const std::string&, bool> command_completed;  // the reducer, whether it succeeded
    engine::Signal<const std::string&, bool> reducer_completed;  // true only if it changed something
    engine::Signal<> recovery_changed;
    engine::Signal<int, const std::string&> entry_step;     // progress of the way in, in percent
    engine::Signal<const SessionProfile&> account_changed;  // an empty one: signed out
    engine::Signal<const std::shared_ptr<const Inventory>&> inventory_received;

    const std::string& origin() const { return http_.origin(); }
    const std::string& cookie() const { return http_.session.cookie; }
    const engine::Epoch& generation() const { return http_.session.generation; }
    const engine::Epoch& session_epoch() const { return http_.session.session_epoch; }
    const SessionProfile& session_profile() const { return http_.account.identity().session_profile; }
    const std::string& account_role() const { return http_.account.identity().account_role; }
    const std::string& character_choice() const { return http_.account.identity().character_choice; }
    const std::shared_ptr<const Inventory>& inventory() const { return http_.account.identity().inventory; }
    std::string session_storage_description() const { return http_.secure_session.description(); }
    engine::Json session_storage_metadata() const { return http_.secure_session.metadata(); }
    engine::Json session_continuity_metadata() const;

    const Protocol& schema() const { return data_.protocol; }
    const Tables& tables() const { return tables_; }
    const std::string& actor_id() const { return actor_id_; }
    bool request_in_flight(int request) const { return socket_.in_flight(request); }
    bool active() const { return active_; }
    bool world_ready() const { return world_ready_; }
    bool character_ready() const;
    bool sluice_supported() const { return supported_[2]; }
    bool king_supported() const { return supported_[3]; }
    bool party_supported() const { return supported_[4]; }
    const std::string& pending_trip() const { return pending_trip_; }
    bool recovery_pending() const { return recovery_.recovery_pending; }
    bool interrupted() const { return interrupted_; }  // against the player's will, until the world is back
    const std::string& terminal_failure() const { return recovery_.terminal_failure; }
    const std::string& session_renew_status() const { return renewal_.status(); }
    const engine::Json& canonical_rig() const { return canonical_rig_; }

    // For whoever watches: how often it happened since the start.
    struct Diagnostics {
        int starts = 0, ready = 0, errors = 0;  // attempts to connect, worlds reached, requests that failed
        int session_calls = 0, recovered_count = 0;
        int movement_sent = 0, movement_suppressed = 0;  // poses; the gate keeps back what is no news
    };
    const Diagnostics& diagnostics() const { return diagnostics_; }

private:
    std::int64_t now() const { return scheduler_.clock().ticks_msec(); }
    engine::Guard<1> this_generation() const { return engine::Guard(http_.session.generation); }

    engine::Task<> connect();
    void disconnect_world(const ApiResult& failed);
    void fail_to_send(const std::string& why);
    WorldStatus coming_back() const;
    void end_session(const WorldStatus& status);  // the order of a disconnect
    void drop_socket();
    void queue_retry();
    void retry_world();
    engine::Task<> retry_after_frame();

    engine::Task<> load_rig();
    engine::Task<> admit();
    engine::Task<bool> check_trip();
    engine::Task<> close_trip();
    engine::Task<> refresh_account();
    engine::Task<> renew();

    void drain();
    void handle(const WireValue& message);
    void reducer_result(const WireValue& result);
    void subscribe_world();
    void subscription_applied(const WireValue& answer);
    void main_set_applied();
    void apply(const WireValue& transaction_update);
    void confirm_movement();
    void check_admission();
    void send_movement(const MovementPose& pose);
    bool can_send_movement() const;

    engine::Scheduler& scheduler_;
    engine::Random& random_;
    const ConnectionData data_;
    HttpApi http_;
    WorldSocket socket_;
    Tables tables_;
    EntryGate entry_gate_;
    SessionRenewal renewal_;
    Recovery recovery_;
    MovementEncoder movement_encoder_;
    TrafficGate movement_gate_;

    bool active_ = false, socket_started_ = false, world_ready_ = false, admission_complete_ = false;
    bool suspended_ = false;  // the system has paused the program
    bool signing_out_ = false, returning_ = false, city_paused_for_mode_ = false;
    std::string actor_id_, identity_, pending_trip_;
    engine::Json canonical_rig_ = engine::Json::array();
    std::array<bool, 5> supported_{};  // by query set
    int join_request_ = -1;
    std::int64_t started_ = 0, deadline_ = 0, heartbeat_at_ = 0, last_presence_ = 0;
    bool reenters_ = false, interrupted_ = false;
    std::optional<double> retry_at_;
    std::uint32_t move_seq_ = 0;
    Diagnostics diagnostics_;
    std::optional<engine::Vec3> seen_position_;
    bool movement_confirmed_ = false;

    engine::Connections passed_on_;
    engine::Tasks tasks_;
};

}  // namespace game
