#pragma once
// Players who invite one another form a party. It outlives lost connections, and ends when no player of it has been
// here for a minute: who races or trains is. People of the world's own join at once, whoever asks.
#include "local_world/rate_limit.h"
#include "local_world/rules/fighters.h"
#include "local_world/rules/presence.h"

namespace local_world {

class Parties {
public:
    static constexpr std::size_t largest = 3;

    Parties(World& world, Fighters& fighters, Presence& presence, const game::Places& places);

    using Action = std::function<Result<void>(Visitor& visitor, const std::string& target)>;
    void on_action(std::string name, Action action) { actions_[std::move(name)] = std::move(action); }

    // The actors of somebody's party who are here, that one included; none without a party.
    std::vector<std::string> companions_of(const std::string& actor) const;

    engine::Signal<const std::string&> parted;  // an actor who has no party any more

private:
    struct Member {
        std::int64_t account = 0;
        std::string name;
        std::int64_t joined_at = 0;                   // of who was invited
        double health = 0, max_health = 0, mana = 0;  // as last seen
    };
    struct Party {
        std::vector<Member> members;
        std::int64_t ends_at = 0;  // as no player of it is here; 0: somebody is

        Member* find(std::int64_t account) {
            const auto found = std::ranges::find(members, account, &Member::account);
            return found == members.end() ? nullptr : &*found;
        }
    };
    struct Invitation {
        std::string id;
        std::int64_t from = 0, to = 0;
        std::string name;  // of the player who invites
        std::int64_t expires_at = 0;
    };

    Result<void> invite(Visitor& visitor, const std::string& actor);
    bool is_bored(const Member& member, const Fighter& fighter) const;
    Result<void> accept(Visitor& visitor, const std::string& id);
    Result<void> leave(std::int64_t account);
    void join(std::int64_t host, std::string host_name, std::int64_t guest, std::string guest_name);
    void go_on_without(Party& party);  // somebody who has left it, or the world
    void forget_old_invitations();
    void end_deserted();
    void tell_how_they_fare();

    Party* party_of(std::int64_t account);
    const Party* party_of(std::int64_t account) const { return const_cast<Parties*>(this)->party_of(account); }
    void tell(std::int64_t account);  // what its own rows say
    void tell(const Party& party);
    void part(std::int64_t account);

    World& world_;
    Fighters& fighters_;
    const Presence& presence_;
    const game::Places& places_;
    std::map<std::string, Action> actions_;
    std::vector<std::unique_ptr<Party>> parties_;
    std::vector<Invitation> invitations_;
    std::uint64_t next_invitation_ = 1;
    RateLimit<std::int64_t> pace_{6, 10'000};  // of those who invite, by account
    std::set<std::int64_t> fared_;             // accounts about which members haven't heard the latest
    std::int64_t tells_at_ = 0;
    engine::Connections connections_;
};

}  // namespace local_world
