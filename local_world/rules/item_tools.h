#pragma once
// Game masters look things up and give them to players. A grant has a number of its own, under which it happens once,
// however often it is asked for: also after a restart.
#include "local_world/requests.h"
#include "local_world/rules/bag.h"
#include "local_world/world.h"

namespace local_world {

class ItemTools {
public:
    struct Article {
        std::string kind, name, category, type, description;
        std::string restriction;  // why it can't be given; empty: it can
    };
    struct Data {
        std::vector<Article> articles;

        static engine::Result<Data> load(const engine::Package& package);
    };

    ItemTools(const World& world, Store& store, Requests& requests, Bag& bag, const Data& data);

    // What somebody was given lately, for their game to tell: more than once, as an answer may get lost.
    engine::Json gifts_to(std::int64_t account);

private:
    struct Gift {
        Grant grant;
        std::int64_t told_at = 0;  // for the first time; 0: not yet
    };
    ApiReply answer(const Account& account, const engine::Json& body);
    ApiReply catalog(const Account& account);
    ApiReply players(const engine::Json& body);
    ApiReply grant(const engine::Json& body);

    const World& world_;
    Store& store_;
    Bag& bag_;
    const Data& data_;
    std::deque<Gift> gifts_;  // the oldest first
};

}  // namespace local_world
