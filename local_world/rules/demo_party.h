#pragma once
// Three people of the world's own who camp on the square and join whoever asks. They follow, fight beside their party
// and look after it, so that nobody has to face the King alone.
#include "engine/base/random.h"
#include "local_world/outfits.h"
#include "local_world/rules/parties.h"
#include "local_world/rules/realm.h"

namespace local_world {

class DemoParty {
public:
    struct Member {
        std::string role, name;
        std::vector<std::string> worn;  // item kinds
        Point camp;
    };
    struct Data {
        std::vector<Member> members;
        int attack_power = 0;  // per cent more or less than a player's

        static engine::Result<Data> load(const engine::Package& package);
    };

    DemoParty(const Realm& realm, const Wearables& catalog, const Data& data, engine::Random random);

private:
    struct Friend {
        const Member* who = nullptr;
        Fighter* fighter = nullptr;
        std::int64_t heals_at = 0, leaves_at = 0;  // not before
        bool warned = false;
        bool breathes = false;  // until it has strength for a few blows
    };

    void beat(Friend& each);
    void look_after(Friend& each, const std::vector<Fighter*>& party);
    bool avoids_threats(Friend& each);
    const Mob* mob_of(const std::vector<Fighter*>& party, const Point& near) const;
    void walk(const Friend& each, const Point& to, float stops_at, float pace);

    World& world_;
    Mobs& mobs_;
    Fighters& fighters_;
    const Parties& parties_;
    engine::Random random_;
    std::vector<Friend> friends_;
    engine::Connections connections_;
};

}  // namespace local_world
