#pragma once
// Players move themselves, and the world believes what is possible: no faster than anyone can be, through no wall, in
// the air only after a jump, and nowhere while they lie on the ground. All poses of one beat become known together, 20
// times a second.
#include "local_world/rules/ways.h"
#include "local_world/world.h"

namespace local_world {

class Movement {
public:
    struct Data {
        std::vector<std::string> animations;
        float gravity = 0, jump_speed = 0;  // metres and seconds

        static engine::Result<Data> load(const engine::Package& package);
    };

    Movement(World& world, const Ways& ways, const Data& data);

    void jump(const std::string& actor);
    void hear(const std::string& actor, std::int64_t account);               // its player does something
    void hold(std::int64_t account, std::int64_t from, std::int64_t until);  // it can't walk
    void let_go(std::int64_t account) { legs_[account].held_until = 0; }
    void get_off(std::int64_t account, std::int64_t known_at) { legs_[account].slows_at = known_at; }
    bool is_airborne(const std::string& actor) const;
    bool is_away(const std::string& actor) const;  // in a race or training, or their game rests
    // On the floor there, or beside whoever stands there already.
    Point free_place(const std::string& actor, Point wish) const;

private:
    struct Walker {
        std::uint32_t last_frame = 0;
        bool shown = false;  // by its game
        std::int64_t heard_at = 0;
        std::int64_t corrected_at = 0;
        std::optional<PlayerRow> next;  // what the coming beat will tell

        std::uint32_t revision = 0;  // of the motion that the rest is about
        bool may_rise = false;       // has jumped, and not yet left the ground
        bool goes_up = false;        // by the last two places that were told
        float stood_at = 0;          // height of the last floor below the feet
        std::int64_t left_at = 0;    // when they left it; 0: they stand
        float rises = 0;             // metres a second, as they left it
    };

    // Of an account: a new connection is as tired of walking as the last one.
    struct Legs {
        float reach = 0;            // metres that time has allowed and steps have not yet used
        float silence = 0;          // seconds of them that may be left: as long as its line was silent a moment ago
        float pace = 0;             // metres a second, at most
        std::int64_t slows_at = 0;  // until then it rides on: its player hasn't heard yet that it got off
        std::int64_t heard_at = 0;  // when all of it was last reckoned
        std::int64_t held_from = 0, held_until = 0;
    };

    Result<void> move(Visitor& visitor, const Bytes& payload);
    void beat();
    void allow(Legs& legs, const std::string& actor) const;  // what time has given since the player was last heard
    bool can_have_come(Legs& legs, const PlayerRow& from, const Point& to) const;
    bool stands(const Point& place) const;
    // Down with whoever can't be as high as they say. last: where they were before; null: they say nothing new.
    void settle(Walker& walker, PlayerRow& row, const Point* last) const;

    World& world_;
    const Ways& ways_;
    const Data& data_;
    std::map<std::string, Walker> walkers_;  // by actor
    std::map<std::int64_t, Legs> legs_;      // by account, of those who have just used them
    engine::Connections connections_;
};

}  // namespace local_world
