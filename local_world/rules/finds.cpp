#include "local_world/rules/finds.h"

#include <algorithm>

namespace local_world {
namespace {

// One of the names, each as often as its share of all says.
std::string pick(const std::map<std::string, double>& shares, engine::Random& random) {
    double left = random.unit();
    for (const auto& [name, share] : shares)
        if ((left -= share) < 0) return name;
    return shares.begin()->first;
}

}  // namespace

engine::Result<Finds> Finds::load(const engine::Package& package) {
    engine::Documents documents(package);
    Finds finds;
    finds.tiers_ = documents.load<Tiers>();
    const auto catalog = documents.load<Wearables>();
    documents.read("local-world/fights.json", [&](const engine::JsonReader& read) {
        for (const engine::JsonReader& each : read["finds"].members()) {
            Trove& trove = finds.troves_[each.key()];
            for (const engine::JsonReader& tier : each["tiers"].members()) trove.tiers[tier.key()] = tier.number();
            trove.kinds = each["kinds"].texts();
            if (trove.tiers.empty()) each["tiers"].refuse("is empty");
            for (const std::string& kind : trove.kinds)
                if (!catalog.find(kind)) each["kinds"].refuse("has " + kind + ", which nobody can wear");
        }
    });
    return documents.done(std::move(finds));
}

std::optional<Item> Finds::draw(const std::string& trove, const std::vector<Item>& owned,
                                engine::Random& random) const {
    const Trove& from = troves_.at(trove);
    for (std::size_t tier = tiers_.rank(pick(from.tiers, random)); tier < tiers_.count(); ++tier) {
        std::vector<Item> fresh;
        for (const std::string& kind : from.kinds) {
            const std::string rarity = tiers_.matter(kind) ? tiers_.at(tier) : tiers_.usual(kind);
            const bool known = std::ranges::any_of(owned, [&](const Item& item) {
                return item.kind == kind && tiers_.rank(tiers_.of(item)) >= tiers_.rank(rarity);
            });
            if (!known) fresh.push_back({.kind = kind, .rarity = rarity});
        }
        if (!fresh.empty())
            return fresh[static_cast<std::size_t>(random.integer(0, static_cast<std::int64_t>(fresh.size()) - 1))];
    }
    return {};
}

}  // namespace local_world
