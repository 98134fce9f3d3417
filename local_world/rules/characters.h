#pragma once
// Characters come into the world with a ticket, dressed as their inventory says, and are found again where they left.
#include "local_world/rules/bag.h"
#include "local_world/rules/realm.h"
#include "local_world/tickets.h"

namespace local_world {

class Characters {
public:
    Characters(const Realm& realm, Store& store, Tickets& tickets, const Wearables& catalog, const Movement& movement);

    void dress(std::int64_t account);  // again, after its inventory changed
    void save();                       // where everyone is; also done every few seconds

private:
    Result<void> join(Visitor& visitor, const std::string& ticket);
    void leave(Visitor& visitor);
    Result<void> put_on(const std::string& actor, std::int64_t account);
    void save_places();
    void save(const std::vector<const Visitor*>& visitors);

    World& world_;
    Store& store_;
    Tickets& tickets_;
    const Wearables& catalog_;
    const Movement& movement_;
    Fighters& fighters_;
    const Bag& bag_;
    std::map<std::int64_t, Visitor*> here_;  // by account
    int beats_since_save_ = 0;
    engine::Connections connections_;
};

}  // namespace local_world
