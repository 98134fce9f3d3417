#pragma once
// The player's company as the world tells it: who is in the party and how they fare, and who asks to join theirs.
#include "game/net/tables.h"

namespace game {

class Company {
public:
    struct Member {
        std::string name, pastime;  // the latter beside the world: "Racing", "Training"
        std::string place;          // where they are in the world, by its id
        bool self = false, online = false;
        double health = 0, max_health = 100, mana = 0, max_mana = 100;
        friend bool operator==(const Member&, const Member&) = default;
    };
    struct Request {
        std::string id, kind, name;  // of whom it concerns
        bool incoming = false;       // somebody else asks
        friend bool operator==(const Request&, const Request&) = default;
    };
    static constexpr std::size_t most = 3;  // in a party

    void read(const Tables& tables, std::string_view self);

    // The own one is among them; empty: no party. They stay as last heard while the connection is lost.
    const std::vector<Member>& members() const { return members_; }
    const std::vector<std::string>& party() const { return party_; }  // their names, also where `members` isn't served
    const std::vector<Request>& requests() const { return requests_; }
    std::uint64_t revision() const { return revision_; }  // rises whenever any of it has changed

private:
    std::vector<Member> members_;
    std::vector<std::string> party_;
    std::vector<Request> requests_;
    std::uint64_t revision_ = 0;
    std::optional<std::uint64_t> members_read_, social_read_;  // revisions of the tables
};

std::string short_name(std::string_view received);  // of a player, for narrow places

}  // namespace game
