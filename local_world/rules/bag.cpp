#include "local_world/rules/bag.h"

#include "local_world/report.h"
#include "local_world/secrets.h"

namespace local_world {

engine::Result<Bag::Data> Bag::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data;
    data.tiers = documents.load<Tiers>();
    data.potions = documents.load<game::Potions>();
    documents.read("ports/synchronization-v1/shared-inventory-v1/catalog-v1.json", [&](const engine::JsonReader& read) {
        for (const engine::JsonReader& kind : read["kinds"].members()) data.names[kind.key()] = kind["name"].text();
    });
    documents.read("local-world/fights.json", [&](const engine::JsonReader& read) {
        const engine::JsonReader items = read["items"];
        data.places = static_cast<std::size_t>(items["places"].integer());
        for (const engine::JsonReader& name : items["names"].members()) data.names[name.key()] = name.text();
    });
    return documents.done(std::move(data));
}

Bag::Bag(World& world, Store& store, const Wearables& catalog, Fighters& fighters, const Data& data)
    : world_(world), store_(store), catalog_(catalog), fighters_(fighters), data_(data) {}

Result<void> Bag::add(std::int64_t account, const std::string& kind, const std::string& rarity, std::int64_t count) {
    Result<std::vector<Item>> items = store_.items(account);
    if (!items) return Error{items.error()};
    const bool stacks = !catalog_.find(kind);  // what can't be worn
    const auto same = std::ranges::find(*items, kind, &Item::kind);
    if (stacks && same != items->end()) {
        same->quantity += count;
        same->created_at = world_.now();
        return store_.put_item(account, *same);
    }
    const std::int64_t cards = stacks ? 1 : count;
    if (items->size() + static_cast<std::size_t>(cards) > data_.places) return Error{full};
    return store_.together([&]() -> Result<void> {
        Result<void> put;
        for (std::int64_t card = 0; put && card < cards; ++card)
            put = store_.put_item(account, {random_uuid(), kind, false, count / cards, world_.now(), rarity});
        return put;
    });
}

Result<void> Bag::take(std::int64_t account, const Item& item, bool used_up) {
    Item left = item;
    --left.quantity;
    if (used_up && left.bound > 0) --left.bound;
    return store_.put_item(account, left);
}

Result<void> Bag::drink(Fighter& fighter, const Item& item) {
    const game::Potion* potion = data_.potions.find(item.kind);
    if (!potion) return Error{"This can't be used. Choose another card."};
    const double health = potion->health, mana = potion->mana;
    if (!fighter.alive()) return Error{"Wait until you're back on your feet."};
    if (!(health > 0 && fighter.health < fighter.max_health) && !(mana > 0 && fighter.mana < fighters_.most_mana()))
        return Error{"You're fine. Keep it for later."};
    if (const Result<void> taken = take(fighter.account, item, true); !taken) {
        report(taken.error());
        return Error{"It won't open. Try again in a minute."};
    }
    fighters_.heal(fighter, health * fighter.max_health, mana, fighter.actor);
    return {};
}

std::string Bag::name(const std::string& kind) const {
    const auto found = data_.names.find(kind);
    return found == data_.names.end() ? kind : found->second;
}

}  // namespace local_world
