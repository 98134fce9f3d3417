#pragma once
// What the people of the meadow ask for, how far one has come, and what they give for it.
#include "local_world/requests.h"
#include "local_world/rules/loot.h"
#include "local_world/rules/realm.h"

namespace local_world {

class Quests {
public:
    struct Quest {
        std::string id, giver;
        std::string counts;  // the pictures of the enemies that count, or "sluice"
        Point place;         // of the giver
        int target = 0, experience = 0;
        bool counts_before = false;  // also what was done before anybody asked
        std::vector<std::pair<std::string, int>> items;
    };
    struct Data {
        float talks_within = 0;  // metres
        std::vector<Quest> quests;

        static engine::Result<Data> load(const engine::Package& package);
    };

    Quests(const Realm& realm, Store& store, Requests& requests, Loot& loot, const Data& data);

    void count(const Fighter& fighter, std::string_view what);  // one more, where a quest asks for it

private:
    ApiReply answer(const Account& account, const engine::Json& body);
    Result<void> accept(const Account& account, const Quest& quest);
    ApiReply complete(const Account& account, const Quest& quest, Fighter& fighter);
    ApiReply list(const Account& account);

    Store& store_;
    Fighters& fighters_;
    Bag& bag_;
    World& world_;
    const Data& data_;
    engine::Connections connections_;
};

}  // namespace local_world
