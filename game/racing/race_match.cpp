/*
 * Keeps the socket to one match open and turns the states it brings into poses to draw. The
 * frame's update() drives it all: it reopens after a loss, hears what has arrived, then sends
 * ready, pings and inputs. An accepted state goes to prediction_ for the own car and adds to
 * pasts_, between whose entries seen() places a racer. Until enter() has set id_, update() does
 * nothing.
 */
#include "game/racing/race_match.h"

#include "engine/base/digest.h"

namespace game {

using engine::Json;
using engine::WebSocket;

namespace {

constexpr double comeback_ms = 60000, ping_every = 2000, input_every = 50, shown_late = 75;
constexpr std::size_t most_unsent = 16384, most_pasts = 4;
constexpr int open_elsewhere = 4001;

bool is_neutral(const CarControls& controls) { return controls == CarControls{}; }

}  // namespace

RaceMatch::RaceMatch(engine::Services& services, const WorldConnection& account, const Course& course,
                     int course_revision)
    : services_(services), account_(account), course_revision_(course_revision), prediction_(course) {}

void RaceMatch::enter(std::string id) {
    id_ = std::move(id);
    status_ = "Joining Glasswake…";
    window_ends_ = now_ms() + comeback_ms;
    open();
}

void RaceMatch::leave() {
    if (socket_) socket_->close();
    socket_.reset();
    window_ends_.reset(), retry_at_.reset();
    id_.clear();
    prediction_.reset();
}

void RaceMatch::open() {
    retry_at_.reset();
    open_ = ready_sent_ = false;
    engine::WebSocketOptions options;
    // Cutting off four letters keeps the s of https, so https becomes wss and http becomes ws.
    options.url = "ws" + account_.origin().substr(4) + "/api/minigames/match/" + engine::percent_encode(id_) +
                  "/socket";  // of http or https
    if (!services_.host.page()) options.headers.emplace_back("Origin", account_.origin());
    if (!account_.cookie().empty()) options.headers.emplace_back("Cookie", account_.cookie());
    auto socket = services_.web_sockets.open(options);
    if (!socket) return lost();
    socket_ = *std::move(socket);
}

// The time to come back in counts from the loss.
void RaceMatch::lost() {
    const int code = socket_ ? socket_->close_code() : 0;
    socket_.reset();
    set_controls({});
    // Only a line that had been open starts the minute anew, so failed attempts can't stretch it.
    if (std::exchange(open_, false)) window_ends_ = now_ms() + comeback_ms;
    if (code == open_elsewhere) {
        window_ends_.reset();
        status_ = "This match is open in another client";
    } else if (window_ends_ && now_ms() >= *window_ends_) {
        window_ends_.reset();
        status_ = "Reconnect window ended · return to the city";
    } else if (window_ends_) {
        // Waits 250, 500, 1000, 2000 and then 4000 ms for each further attempt, until one opens
        // and update() sets attempts_ back to 0.
        retry_at_ = now_ms() + std::min(5000.0, 250.0 * (1 << std::min(attempts_++, 4)));
        status_ = "Match offline · reconnecting…";
    }
}

void RaceMatch::update() {
    if (id_.empty()) return;
    if (!socket_) {
        if (retry_at_ && now_ms() >= *retry_at_) open();
        return;
    }
    // Emptied before the socket's state is looked at, so that what came just ahead of a close is
    // still heard.
    while (const std::optional<WebSocket::Message> message = socket_->receive())
        if (const auto json = engine::parse_json(engine::text_view(message->content)); json && json->is_object())
            hear(*json);
    if (socket_->state() == WebSocket::State::closed) return lost();
    if (socket_->state() != WebSocket::State::open) return;

    if (!std::exchange(open_, true)) attempts_ = 0;
    // Stays false when send() refuses, so the next frame tries again.
    if (!ready_sent_) ready_sent_ = send({{"type", "ready"}});
    if (now_ms() >= ping_at_) {
        ping_at_ = now_ms() + ping_every;
        send({{"type", "ping"}, {"sentAt", std::int64_t(now_ms())}});
    }
    if (now_ms() >= input_at_ && playing() && course_valid_ && listening_) {
        input_at_ = now_ms() + input_every;
        send_input();
    }
}

bool RaceMatch::send(const Json& message) {
    if (!open_ || !socket_ || socket_->unsent_bytes() > most_unsent) return false;
    return bool(socket_->send(engine::as_bytes(engine::write_json(message)), true));
}

void RaceMatch::send_input() {
    const Json input{{"type", "input"},          {"seq", sequence_ + 1},     {"throttle", controls_.throttle},
                     {"steer", controls_.steer}, {"brake", controls_.brake}, {"handbrake", controls_.handbrake}};
    // Only an input that went out uses up its number; after a refusal the next one takes the same
    // number.
    if (!send(input)) return;
    ++sequence_;
    steered_ = !is_neutral(controls_);
}

// Prediction takes the controls at once, without waiting for the service. Letting go doesn't wait
// for the 50 ms timer in update() either, which sends nothing while listening_ is false.
void RaceMatch::set_controls(const CarControls& controls) {
    controls_ = course_valid_ ? controls : CarControls{};
    prediction_.set_input(controls_, now_ms());
    if (is_neutral(controls_) && steered_ && playing()) send_input(), steered_ = false;  // at once, or it drives on
}

void RaceMatch::recover() {
    if (playing()) send({{"type", "recover"}});
}

void RaceMatch::hear(const Json& message) {
    const std::string type = engine::text_or(message, "type");
    if (type == "pong") {
        // With sentAt 5000 heard back at 5080 the round trip is 80 ms; without sentAt it counts as
        // 0.
        prediction_.set_round_trip(std::clamp(now_ms() - engine::number_or(message, "sentAt", now_ms()), 0.0, 1000.0));
    } else if (type == "error") {
        status_ = engine::text_or(message, "error", "Match unavailable");
    } else if (type == "state") {
        const Json* told = engine::find(message, "state");
        std::optional<RaceState> state = told ? RaceState::read(*told) : std::nullopt;
        if (state) accept(*std::move(state));
    }
}

void RaceMatch::accept(RaceState state) {
    if (state.match != id_) return;
    // Nothing sets course_valid_ to true again, so from here on the controls stay neutral and
    // update() sends no inputs.
    if (state.course_revision != course_revision_) {
        set_controls({});
        course_valid_ = false;
        status_ = "Course changed · leave and update the game";
        return;
    }
    // A repeated or overtaken state would pull the cars back in time.
    if (state_ && state.server_time <= state_->server_time) return;
    state_ = std::move(state);
    received_at_ = now_ms();
    status_ = state_->message;
    // A client that starts afresh at 0 goes on from the number in the state: after 40 its next
    // input is 41.
    sequence_ = std::max(sequence_, state_->last_input.value_or(0));
    // drives() looks at state_, which therefore has to be replaced first.
    prediction_.receive({.car = state_->self().car,
                         .server_time = double(state_->server_time),
                         .simulation_time = double(state_->simulation_time),
                         .drives = drives()},
                        received_at_);
    std::erase_if(pasts_, [this](const auto& past) {
        return std::ranges::find(state_->racers, past.first, &Racer::id) == state_->racers.end();
    });
    for (const Racer& racer : state_->racers) {
        std::vector<Past>& pasts = pasts_[racer.id];
        if (pasts.size() == most_pasts) pasts.erase(pasts.begin());
        pasts.push_back({received_at_, {racer.car.place, racer.car.yaw}});
    }
}

RaceMatch::Seen RaceMatch::seen(const Racer& racer) const {
    const auto known = pasts_.find(racer.id);
    if (known == pasts_.end() || known->second.size() < 2) return {racer.car.place, racer.car.yaw};
    const std::vector<Past>& pasts = known->second;
    const double at = now_ms() - shown_late;
    // Steps back from the newest pair until its earlier end isn't after the wanted time. With
    // pasts at 1000, 1050 and 1100 and now 1150, at is 1075, which gives the pair 1050 to 1100 and
    // a part of 0.5.
    std::size_t next = pasts.size() - 1;
    while (next > 1 && pasts[next - 1].at > at) --next;
    const Past &from = pasts[next - 1], &to = pasts[next];
    // A racer is held at the newest place, not driven on past it; the 1.0 guards the division when
    // two states arrive in the same frame.
    const double part = std::clamp((at - from.at) / std::max(1.0, to.at - from.at), 0.0, 1.0);
    return {from.seen.place + (to.seen.place - from.seen.place) * part,
            from.seen.yaw + shortest_turn(from.seen.yaw, to.seen.yaw) * part};
}

// Runs on from the last state by local time; what that state spent on its way isn't added.
double RaceMatch::clock() const { return state_ ? double(state_->server_time) + now_ms() - received_at_ : 0; }

}  // namespace game
