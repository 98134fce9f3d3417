#pragma once
// A ticket lets one connection into the world, once and soon: the API hands it out, the world takes it.
#include <string>

#include "local_world/secrets.h"
#include "local_world/short_lived.h"

namespace local_world {

class Tickets {
public:
    std::string issue(std::int64_t account, std::string identity, std::int64_t now) {
        std::string ticket = random_token();
        issued_.renew(ticket, now) = {account, std::move(identity)};
        return ticket;
    }

    // The account, or 0 for a ticket that is unknown, used, too old or made out to another connection.
    std::int64_t redeem(const std::string& ticket, const std::string& identity, std::int64_t now) {
        const Issued* found = issued_.find(ticket, now);
        if (!found || found->identity != identity) return 0;
        const std::int64_t account = found->account;
        issued_.erase(ticket);
        return account;
    }

private:
    struct Issued {
        std::int64_t account = 0;
        std::string identity;
    };
    ShortLived<std::string, Issued> issued_{30'000};
};

}  // namespace local_world
