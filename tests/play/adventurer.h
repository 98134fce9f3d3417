#pragma once
// Somebody who plays by everyone's rules, with the keys of the real game: walks up to slimes and strikes, leaves the
// ground that they are about to strike once that is seen, drinks when it gets tight, and takes what lies there. Where
// things are it reads from the world instead of the picture.
#include "engine/base/random.h"
#include "local_world/rules/ground.h"
#include "local_world/server.h"
#include "tests/play/hands.h"
#include "tests/support/king_watcher.h"

namespace test {

class Adventurer {
public:
    // `account`: in the order in which they came.
    Adventurer(Hands& hands, local_world::Server& server, const engine::Clock& clock, std::int64_t account);

    void fight();                                           // for one frame
    void fight_king();                                      // the same, wherever he is
    void walk_to(engine::Vec2 place, double metres = 0.3);  // the same, on the way there
    bool is_at(engine::Vec2 place, double metres = 1) const { return (place - sight_.self).length() < metres; }
    void rest() { steer({}); }
    void look_from(int quarter) { quarter_ = quarter; }  // where the view has turned: keys go by it

    Hands& hands() const { return hands_; }
    std::int64_t account() const { return account_; }
    engine::Vec2 place() const { return sight_.self; }
    bool stands() const { return sight_.health > 0; }
    int falls() const { return falls_; }
    const engine::Json& run() const { return sight_.run; }  // of the expedition

private:
    struct Sight {
        engine::Vec2 self;
        double health = 0, most_health = 1;
        std::optional<engine::Vec2> nearest;  // of the slimes
        std::optional<engine::Vec2> find;     // the nearest that lies there for the taking
        std::optional<local_world::Patch> danger;
        engine::Json run, king;
        std::int64_t now = 0;
    };
    void look();  // some ten times a second, as people do
    void look_for_finds(const local_world::Server::Workings& workings, const std::string& actor);
    void steer(engine::Vec2 way);
    void go(engine::Vec2 way);  // around what is in the way
    bool has_potions();
    void drink_if_hurt();
    void strike();

    Hands& hands_;
    local_world::Server& server_;
    const engine::Clock& clock_;
    const std::int64_t account_;
    engine::Random random_;
    KingWatcher watcher_{middling, static_cast<std::uint64_t>(account_)};
    Sight sight_;
    std::map<std::string, double> sought_;  // finds, and since when: what doesn't come into a full bag is left
    engine::Vec2 stuck_at_, detour_;
    double looked_at_ = 0, warned_at_ = 0, struck_at_ = 0, drank_at_ = 0, moved_at_ = 0;  // seconds
    bool warned_ = false, notices_ = false, dashed_ = false;
    int falls_ = 0, quarter_ = 0;
    std::array<bool, 4> held_{};
};

}  // namespace test
