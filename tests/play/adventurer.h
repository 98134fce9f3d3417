#pragma once
// Somebody who plays by everyone's rules, with the keys of the real game: walks up to slimes and strikes, leaves the
// ground that they are about to strike once that is seen, and drinks when it gets tight. Where things are it reads from
// the world instead of the picture.
#include "engine/base/random.h"
#include "local_world/rules/ground.h"
#include "local_world/server.h"
#include "tests/play/hands.h"

namespace test {

class Adventurer {
public:
    // `account`: in the order in which they came.
    Adventurer(Hands& hands, local_world::Server& server, std::int64_t account);

    void fight();                                           // for one frame
    void walk_to(engine::Vec2 place, double metres = 0.3);  // the same, on the way there
    bool is_at(engine::Vec2 place, double metres = 1) const { return (place - sight_.self).length() < metres; }
    void rest() { steer({}); }
    void look_from(int quarter) { quarter_ = quarter; }  // where the view has turned: keys go by it

    Hands& hands() const { return hands_; }
    std::int64_t account() const { return account_; }
    engine::Vec2 place() const { return sight_.self; }
    int falls() const { return falls_; }
    const engine::Json& run() const { return sight_.run; }  // of the expedition

private:
    struct Sight {
        engine::Vec2 self;
        double health = 0, most_health = 1;
        std::optional<engine::Vec2> nearest;  // of the slimes
        std::optional<local_world::Patch> danger;
        engine::Json run;
    };
    void look();  // some ten times a second, as people do
    void steer(engine::Vec2 way);
    void go(engine::Vec2 way);  // around what is in the way
    bool has_potions();

    Hands& hands_;
    local_world::Server& server_;
    const std::int64_t account_;
    engine::Random random_;
    Sight sight_;
    engine::Vec2 stuck_at_, detour_;
    double looked_at_ = 0, warned_at_ = 0, struck_at_ = 0, drank_at_ = 0, moved_at_ = 0;  // seconds
    bool warned_ = false, notices_ = false, dashed_ = false;
    int falls_ = 0, quarter_ = 0;
    std::array<bool, 4> held_{};
    engine::SystemClock clock_;
};

}  // namespace test
