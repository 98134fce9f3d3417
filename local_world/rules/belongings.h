#pragma once
// What a game asks about its character's things: see them, wear them, use them, ride them, part with them. Every answer
// but the quick ones is the whole inventory.
#include "local_world/requests.h"
#include "local_world/rules/characters.h"
#include "local_world/rules/item_tools.h"
#include "local_world/rules/loot.h"
#include "local_world/rules/realm.h"

namespace local_world {

class Belongings {
public:
    Belongings(const Realm& realm, Store& store, Requests& requests, const Wearables& catalog, Characters& characters,
               Loot& loot, ItemTools& tools);

private:
    using Items = std::vector<Item>;

    ApiReply inventory(const Account& account, const engine::Json& body);
    ApiReply wear(const Account& account, Items& items, Item& item, bool on);
    ApiReply ride(const Account& account, const Items& items);
    ApiReply consume(const Account& account, const Item& item, bool quick);
    ApiReply part_with(const Account& account, const engine::Json& body);
    ApiReply everything(const Account& account);

    std::string slot(const Item& item) const;     // empty for what can't be worn
    std::string mount(const Items& items) const;  // the kind that is ready to be ridden

    World& world_;
    Store& store_;
    const Wearables& catalog_;
    Characters& characters_;
    Fighters& fighters_;
    Bag& bag_;
    Loot& loot_;
    ItemTools& tools_;
};

}  // namespace local_world
