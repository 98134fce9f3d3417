#pragma once
// The line to one match: sends what the driver does, hears how the race goes, and comes back by itself after a loss.
#include "engine/app/services.h"
#include "game/net/world_connection.h"
#include "game/racing/prediction.h"
#include "game/racing/race_state.h"

namespace game {

class RaceMatch {
public:
    RaceMatch(engine::Services& services, const WorldConnection& account, const Course& course, int course_revision);

    void enter(std::string id);  // once
    void leave();                // for good
    void update();               // once a frame

    void set_controls(const CarControls& controls);
    const CarControls& controls() const { return controls_; }       // in force
    void recover();                                                 // back onto the road
    void set_listening(bool listening) { listening_ = listening; }  // no inputs while the player looks elsewhere

    struct Seen {
        engine::Vec2 place;
        double yaw = 0;
    };
    std::optional<Car> own_car() const { return prediction_.sample(now_ms()); }
    Seen seen(const Racer& racer) const;  // others are shown a moment ago, between two places that are known

    const std::optional<RaceState>& state() const { return state_; }  // nothing until it has begun
    const std::string& id() const { return id_; }
    bool course_valid() const { return course_valid_; }
    const std::string& status() const { return status_; }  // what the player reads
    void say(std::string status) { status_ = std::move(status); }
    double clock() const;  // the service's, in milliseconds
    bool playing() const { return state_ && state_->phase == RaceState::Phase::playing; }
    bool drives() const { return playing() && !state_->self().finished; }

private:
    struct Past {
        double at;
        Seen seen;
    };

    double now_ms() const { return services_.clock.seconds() * 1000; }
    void open();
    void lost();
    void hear(const engine::Json& message);
    void accept(RaceState state);
    bool send(const engine::Json& message);
    void send_input();

    engine::Services& services_;
    const WorldConnection& account_;
    const int course_revision_;
    RacePrediction prediction_;

    std::string id_, status_;
    std::unique_ptr<engine::WebSocket> socket_;
    bool open_ = false, ready_sent_ = false, course_valid_ = true, listening_ = true;
    int attempts_ = 0;                              // since the last success
    std::optional<double> retry_at_, window_ends_;  // the second: of the time to come back in
    double ping_at_ = 0, input_at_ = 0;
    std::int64_t sequence_ = 0;
    CarControls controls_;
    bool steered_ = false;  // the last input sent wasn't neutral

    std::optional<RaceState> state_;
    double received_at_ = 0;
    std::map<std::string, std::vector<Past>> pasts_;  // by racer, oldest first
};

}  // namespace game
