#pragma once
// The way in for friends: a door on the network, and the link that leads there. Its word is made once for each world,
// and its port stays the same where it is free: a link that was sent yesterday works today.
#include "local_world/door.h"
#include "local_world/friends_settings.h"

namespace local_world {

class Friends {
public:
    Friends(std::filesystem::path folder, FriendsSettings settings);

    // To be called again and again. Gives a new door where this machine has another address, or the certificate ages;
    // the last one is closed then, and whoever came in by it stays. Null while all is well.
    std::shared_ptr<Door> look(boost::asio::io_context& io, std::int64_t now);
    void close();

private:
    engine::Result<std::shared_ptr<Door>> open(boost::asio::io_context& io, std::int64_t now);
    void tell(const engine::Result<std::string>& link);

    const std::filesystem::path folder_;
    const FriendsSettings settings_;
    std::string word_;
    std::uint16_t port_ = 0;
    std::string address_;  // of the door
    std::shared_ptr<Door> door_;
    std::int64_t opened_at_ = 0;  // ms
    std::string told_;
};

}  // namespace local_world
