#pragma once
// Lines that everyone reads, or one's party.
#include "local_world/rate_limit.h"
#include "local_world/rules/parties.h"

namespace local_world {

class Chat {
public:
    Chat(World& world, Store& store, Parties& parties);

    void say(std::string_view name, std::string_view text);  // to everyone, within a transaction

private:
    Result<std::string> accept(const Visitor& visitor, const std::string& text);
    using PartyLines = std::vector<PartyChatRow::Key>;
    PartyLines party_lines(const std::string& reader) const;  // the oldest first
    void forget_party(const std::string& reader);             // what was said in it

    bool is_too_fast(std::int64_t account);

    World& world_;
    Store& store_;
    const Parties& parties_;
    std::uint64_t next_id_ = 1;  // a game that stays while the world restarts sees only higher ones as new
    RateLimit<std::int64_t> pace_{6, 10'000};  // by account
    RateLimit<int> strangers_{30, 10'000};     // one for all of them
    engine::Connections connections_;
};

}  // namespace local_world
