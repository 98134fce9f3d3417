#pragma once
// Somebody who fights the King beside the player, over a connection of their own and by everyone's rules.
#include <boost/asio/steady_timer.hpp>

#include "engine/base/clock.h"
#include "local_world/player/player.h"
#include "tests/support/king_watcher.h"

namespace test {

class Opponent {
public:
    Opponent(boost::asio::io_context& io, local_world::WorldAddress address, Person person, std::string role,
             std::uint64_t seed);

    local_world::Player::Task<> arrive();  // into the world; before that it has no account
    local_world::Player::Task<> fight();   // until stop() or the end of the connection
    void stop() { stopped_ = true; }

    local_world::Player player;
    int falls = 0, potions = 0;

private:
    local_world::Player::Task<> listen();
    local_world::Player::Task<> act(const KingWatcher::Wish& wish, local_world::Point self);
    local_world::Player::Task<> drink();
    local_world::Player::Task<> use(std::string verb, float yaw);

    boost::asio::steady_timer timer_;
    engine::SystemClock clock_;
    KingWatcher watcher_;
    std::string role_;
    std::int64_t strikes_at_ = 0, drinks_at_ = 0, uses_at_ = 0;
    bool stopped_ = false, down_ = false, charged_ = false;
};

}  // namespace test
