#pragma once
// Who is here: in the world, or beside it in a race or in training. From there a game has no line to the world, but it
// goes on asking which music is played where it is. That is how the world knows what its player does meanwhile. Whoever
// waits for a race has that line still: the character stands about, and nobody looks after it.
#include "local_world/world.h"

namespace local_world {

class Presence {
public:
    explicit Presence(World& world);

    void hear(std::int64_t account, std::string_view map);  // whose music its game asks for
    bool is_here(std::int64_t account) const {              // the world's own people always are
        return account < 0 || world_.visitor_of(account) || beside_.contains(account);
    }
    std::string_view pastime(std::int64_t account) const;  // "Racing", "Training"; empty: in the world, or not here

    engine::Signal<std::int64_t> changed;  // an account whose player does something else now

private:
    struct Stay {
        std::string_view pastime;  // empty: on the way there, or gone
        std::int64_t ends_at = 0;  // unless its game is heard again
    };

    World& world_;
    std::map<std::int64_t, Stay> beside_;  // by account
    engine::Connections connections_;
};

}  // namespace local_world
