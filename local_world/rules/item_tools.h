#pragma once
// Game masters look things up and give them to players. A grant has a number of its own, under which it happens once,
// however often it is asked for: also after a restart.
#include "local_world/requests.h"
#include "local_world/rules/bag.h"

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

    ItemTools(Store& store, Requests& requests, Bag& bag, const Data& data);

private:
    ApiReply answer(const Account& account, const engine::Json& body);
    ApiReply catalog(const Account& account);
    ApiReply players(const engine::Json& body);
    ApiReply grant(const engine::Json& body);

    Store& store_;
    Bag& bag_;
    const Data& data_;
};

}  // namespace local_world
