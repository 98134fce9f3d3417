#pragma once
// A ticket lets one connection into the world, once and soon: the API hands it out, the world takes it.
#include <map>
#include <string>

#include "local_world/secrets.h"

namespace local_world {

class Tickets {
public:
    std::string issue(std::int64_t account, std::string identity, std::int64_t now) {
        std::erase_if(issued_, [now](const auto& entry) { return entry.second.expires_at <= now; });
        std::string ticket = random_token();
        issued_[ticket] = {account, std::move(identity), now + life_msec};
        return ticket;
    }

    // The account, or 0 for a ticket that is unknown, used, too old or made out to another connection.
    std::int64_t redeem(const std::string& ticket, const std::string& identity, std::int64_t now) {
        const auto found = issued_.find(ticket);
        if (found == issued_.end() || found->second.identity != identity || found->second.expires_at <= now) return 0;
        const std::int64_t account = found->second.account;
        issued_.erase(found);
        return account;
    }

private:
    static constexpr std::int64_t life_msec = 30'000;
    struct Issued {
        std::int64_t account = 0;
        std::string identity;
        std::int64_t expires_at = 0;
    };
    std::map<std::string, Issued> issued_;
};

}  // namespace local_world
