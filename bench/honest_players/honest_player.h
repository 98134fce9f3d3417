#pragma once
// The real game's inside without a screen: its connection, its prediction and its half of a fight, in the hands of
// somebody who plays as people do. Notes whatever the world takes back or refuses.
#include "game/effects/fight.h"
#include "game/live/belongings.h"
#include "game/live/whereabouts.h"

namespace bench {

struct Troubles {
    std::map<std::string, std::vector<double>> moves;  // against the player's will, in metres, by what the world said
    std::map<std::string, int> refusals;               // of what was in order as far as their game knew
    std::map<std::string, int> rules;                  // refusals that they would have read on any line; no trouble
    std::map<std::string, int> losses;                 // of the line, by what the player read

    int stalls = 0;  // frames for which this machine had no time

    void add(const Troubles& others);
};

class HonestPlayer {
public:
    struct Parts {  // for all of them
        game::ConnectionData connection;
        game::Places places;
        game::LivePolicy live;
        game::ContactSolver contact;
        game::Fight::Parts fight;
        game::Navigation view;
        std::shared_ptr<game::Wardrobe> wardrobe;

        static Parts load(const engine::Package& package);
    };
    struct Machine {
        engine::Scheduler& scheduler;
        engine::Random& random;
        engine::Http& http;
        engine::WebSockets& web_sockets;
    };
    HonestPlayer(const Machine& machine, const Parts& parts, const std::string& origin);

    void begin(double delay) { tasks_.start(play(delay)); }
    void update(double dt);  // once a frame

    const Troubles& troubles() const { return troubles_; }
    bool present() const { return connection_.character_ready(); }
    struct Deeds {
        int jumps = 0, strikes = 0, rides = 0, doors = 0, lines = 0, falls = 0;
        double metres = 0;
    };
    const Deeds& deeds() const { return deeds_; }

private:
    engine::Task<> play(double delay);
    engine::Task<> walk(engine::Vec2 goal, double near, double patience);
    engine::Task<> fight();
    engine::Task<> ride();
    engine::Task<> go_through(std::string portal, engine::Rect zone);
    engine::Task<> go_somewhere_else();
    engine::Task<bool> ask(std::string action, std::string item = {});  // the inventory
    void press(game::Action action);
    void say(std::string_view text);
    void read(const game::Tables& tables);
    void note_moves();
    engine::Vec2 ground() const { return {live_.own().position().x, live_.own().position().z}; }
    engine::Vec2 any_point(const engine::Rect& area);
    bool chance(double share) { return random_.unit() < share; }
    bool rides() const;

    engine::Scheduler& scheduler_;
    engine::Random random_;
    const game::Places places_;
    game::Navigation view_;
    game::WorldConnection connection_;
    game::WorldClock clock_;
    game::Whereabouts where_{places_};
    game::LiveController live_;
    game::Fight fight_;
    std::optional<game::Belongings> belongings_;  // once it is in the world

    engine::Vec2 axis_;
    double moved_until_ = 0;  // until then the world moves the character for a reason that the player knows
    std::size_t noted_ = 0;   // events of the motion log
    bool lost_ = false, fallen_ = false, known_ = false;
    Troubles troubles_;
    Deeds deeds_;
    engine::Connections heard_;
    engine::Tasks tasks_;
};

}  // namespace bench
