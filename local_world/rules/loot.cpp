#include "local_world/rules/loot.h"

#include "local_world/report.h"

namespace local_world {
namespace {

constexpr std::int64_t lands_after_msec = 600, dropped_lands_after_msec = 1500;
constexpr std::int64_t reserved_msec = 20'000, lies_msec = 90'000;
constexpr float party_within = 20;  // metres of the fallen enemy
constexpr float laid_ahead = 1.8f;  // whoever puts something down doesn't walk over it at once
constexpr float in_reach = 3.5f;    // a game asks within three; it may have walked on meanwhile

}  // namespace

engine::Result<Loot::Data> Loot::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data{.finds = documents.load<Finds>()};
    documents.read("local-world/fights.json", [&](const engine::JsonReader& read) {
        for (const engine::JsonReader& gift : read["gifts"].items())
            data.gifts[gift["victory"].integer()] =
                gift.has("finds") ? Gift{.trove = gift["finds"].text()}
                                  : Gift{.kind = gift["kind"].text(), .rarity = gift["rarity"].text()};
        for (const auto& [victory, gift] : data.gifts)
            if (!gift.trove.empty() && !data.finds.troves().contains(gift.trove))
                read["gifts"].refuse("has finds of " + gift.trove + ", which there are none of");
    });
    return documents.done(std::move(data));
}

Loot::Loot(const Realm& realm, const Data& data, engine::Random random)
    : world_(realm.world),
      fighters_(realm.fighters),
      parties_(realm.parties),
      bag_(realm.bag),
      ways_(realm.places),
      data_(data),
      random_(random),
      next_id_(static_cast<std::uint64_t>(world_.now())) {
    world_.on_call("pickup_ground_loot_v1",
                   [this](Visitor& visitor, std::string id) -> Result<void> { return pick_up(visitor, id); });
    connections_.push_back(realm.mobs.fell.connect([this](Mob& mob) { share(mob); }));
    connections_.push_back(world_.joined.connect([this](Visitor& visitor) { give_back(visitor); }));
    connections_.push_back(world_.beating.connect([this] {
        std::vector<std::string> gone;
        world_.tables.ground_loot.each([&](const LootRow& row) {
            if (row.expires_at <= world_.now()) gone.push_back(row.id);
        });
        for (const std::string& id : gone) world_.tables.ground_loot.erase(id);
    }));
}

void Loot::share(const Mob& mob) {
    std::set<std::string> entitled;
    for (const Mob::Attacker& attacker : mob.attackers) {
        entitled.insert(attacker.actor);
        for (const std::string& companion : parties_.companions_of(attacker.actor)) entitled.insert(companion);
    }
    for (const std::string& actor : entitled) {
        Fighter* fighter = fighters_.find(actor);
        if (!fighter || !fighter->is_player() ||
            distance_between(fighters_.place_of(*fighter), mob.place) > party_within)
            continue;
        ++fighter->victories;
        fighters_.reward(*fighter, mob.spoils.experience);
        roll(*fighter, mob);
        earned.emit(*fighter, mob);
    }
}

void Loot::roll(Fighter& fighter, const Mob& mob) {
    const Spoils& spoils = mob.spoils;
    const auto gift = data_.gifts.find(fighter.victories);
    bool gifted = gift != data_.gifts.end();
    if (gifted) {
        const Gift& given = gift->second;
        const std::optional<Item> found =
            given.trove.empty() ? Item{.kind = given.kind, .rarity = given.rarity} : find(fighter, given.trove);
        if (found) drop(fighter, mob.place, found->kind, found->rarity);
    }
    for (const auto& [kind, chance] : spoils.potions)  // a gift takes the place of the first
        if (!std::exchange(gifted, false) && random_.unit() < chance) drop(fighter, mob.place, kind, "");
    if (random_.unit() >= spoils.gear) return;
    if (const auto found = find(fighter, spoils.trove)) drop(fighter, mob.place, found->kind, found->rarity);
}

std::optional<Item> Loot::find(const Fighter& fighter, const std::string& trove) {
    Result<std::vector<Item>> owned = bag_.items(fighter.account);
    if (!owned) {
        report(owned.error());
        return {};
    }
    world_.tables.ground_loot.each([&](const LootRow& row) {  // what is as good as in the bag
        if (row.reserved_for == fighter.actor) owned->push_back({.kind = row.kind, .rarity = row.rarity});
    });
    return data_.finds.draw(trove, *owned, random_);
}

// Anybody's, as soon as it has landed.
LootRow Loot::lying(std::string_view origin, const std::string& kind, const std::string& rarity, const Point& place,
                    std::int64_t lands_after) {
    const std::int64_t now = world_.now();
    return {.id = fmt::format("{}:{}", origin, next_id_++),
            .kind = kind,
            .rarity = bag_.tiers().of({.kind = kind, .rarity = rarity}),
            .name = bag_.name(kind),
            .place = place,
            .created_at = now,
            .available_at = now + lands_after,
            .protected_until = now + lands_after,
            .expires_at = now + lies_msec};
}

void Loot::drop(const Fighter& fighter, const Point& place, const std::string& kind, const std::string& rarity) {
    const Point spot = ahead(place, static_cast<float>(random_.between(-3.14, 3.14)), 0.7f);
    LootRow row = lying("drop", kind, rarity, spot, lands_after_msec);
    row.protected_until = row.created_at + reserved_msec;
    row.reserved_for = fighter.actor;
    row.account = fighter.account;
    world_.tables.ground_loot.put(std::move(row));
}

// Some way off, where one can walk to.
Point Loot::spot_beside(const Point& here) {
    constexpr int ways = 8;
    const auto first = static_cast<float>(random_.between(-3.14, 3.14));
    for (int way = 0; way < ways; ++way)
        if (const Point spot = ahead(here, first + static_cast<float>(way) * 360 * degree / ways, laid_ahead);
            ways_.leads(here, spot, laid_ahead))
            return spot;
    return here;
}

// Whose line was cut finds what was theirs.
void Loot::give_back(const Visitor& visitor) {
    std::vector<LootRow> theirs;
    world_.tables.ground_loot.each([&](const LootRow& row) {
        if (row.account == visitor.account) theirs.push_back(row);
    });
    for (LootRow& row : theirs) {
        row.reserved_for = visitor.actor;
        world_.tables.ground_loot.put(std::move(row));
    }
}

void Loot::put_down(const Fighter& fighter, const Item& item) {
    LootRow row =
        lying("pdrop", item.kind, item.rarity, spot_beside(fighters_.place_of(fighter)), dropped_lands_after_msec);
    world_.transact([&] { world_.tables.ground_loot.put(std::move(row)); });
}

void Loot::give(const Fighter& fighter, const std::string& kind, const std::string& rarity, int count) {
    const Result<void> added = bag_.add(fighter.account, kind, rarity, count);
    if (added) return;
    if (added.error() != Bag::full) report(added.error());
    for (; count > 0; --count) drop(fighter, fighters_.place_of(fighter), kind, rarity);
}

Result<void> Loot::pick_up(Visitor& visitor, const std::string& id) {
    const LootRow* row = world_.tables.ground_loot.find(id);
    const std::int64_t now = world_.now();
    if (const Fighter* fighter = fighters_.find(visitor.actor); fighter && !fighter->alive())
        return Error{"Wait until you're back on your feet"};
    if (!row || row->expires_at <= now) return Error{"Somebody was faster. Try the next"};
    if (distance_between(world_.tables.players.find(visitor.actor)->place, row->place) > in_reach)
        return Error{"Come closer"};
    if (now < row->available_at || (now < row->protected_until && row->reserved_for != visitor.actor))
        return Error{"Not yours yet. Wait a little"};
    if (const auto added = bag_.add(visitor.account, row->kind, row->rarity); !added) {
        if (added.error() == Bag::full) return added;
        report(added.error());
        return Error{"It can't be kept now. Try again in a minute"};
    }
    world_.tables.ground_loot.erase(id);
    return {};
}

}  // namespace local_world
