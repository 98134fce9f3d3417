/*
 * Reads the tiers, the usual rarities and the remarks from two documents of the package, and tells
 * from them what an item is worth in a fight and what it has to say. The order of the tiers in the
 * document is their ranking, so a tier's index is its rank. Questions about an item go through
 * slot() first, which turns away kinds whose slot has no remarks, and then through of() for the
 * rarity.
 */
#include "local_world/rules/tiers.h"

#include <algorithm>

namespace local_world {

engine::Result<Tiers> Tiers::load(const engine::Package& package) {
    engine::Documents documents(package);
    Tiers tiers;
    tiers.catalog_ = documents.load<Wearables>();
    documents.read("ports/gear-cards-eight-v1/card-policy-v4.json", [&](const engine::JsonReader& read) {
        for (const engine::JsonReader& kind : read["defaultRarities"].members()) tiers.usual_[kind.key()] = kind.text();
    });
    documents.read("local-world/fights.json", [&](const engine::JsonReader& read) {
        const engine::JsonReader items = read["items"];
        for (const engine::JsonReader& tier : items["tiers"].members())
            tiers.tiers_.push_back(
                {tier.key(),
                 {static_cast<int>(tier["attackPower"].integer()), static_cast<int>(tier["defence"].integer())}});
        // worth() falls back on index 0 for names it doesn't know, so at least one tier has to be
        // there.
        if (tiers.tiers_.empty()) items["tiers"].refuse("is empty");
        for (const engine::JsonReader& slot : items["remarks"].members())
            for (const engine::JsonReader& tier : slot.members()) tiers.remarks_[slot.key()][tier.key()] = tier.text();
    });
    return documents.done(std::move(tiers));
}

std::size_t Tiers::rank(std::string_view rarity) const {
    const auto found = std::ranges::find(tiers_, rarity, &Tier::name);
    return found == tiers_.end() ? 0 : static_cast<std::size_t>(found - tiers_.begin());
}

std::string Tiers::usual(const std::string& kind) const {
    const auto found = usual_.find(kind);
    return found == usual_.end() ? std::string() : found->second;
}

const std::string* Tiers::slot(const std::string& kind) const {
    const Wearables::Kind* known = catalog_.find(kind);
    return known && remarks_.contains(known->slot) ? &known->slot : nullptr;
}

Tiers::Worth Tiers::worth(const Item& item) const {
    const std::string* slot = this->slot(item.kind);
    if (!slot) return {};
    const Worth& worth = tiers_[rank(of(item))].worth;
    // A tier of 10 attack power and 6 defence gives a weapon {10, 0}, and what is worn in another
    // slot {0, 6}.
    return *slot == "weapon" ? Worth{worth.attack_power, 0} : Worth{0, worth.defence};
}

std::string Tiers::remark(const Item& item) const {
    const std::string* slot = this->slot(item.kind);
    if (!slot) return {};
    const auto own = remarks_.find(item.kind);
    // at() can't throw here, since slot() only returns slots that remarks_ contains. Remarks of
    // the kind itself replace those of its slot as a whole: a tier that they leave out gets an
    // empty text.
    const auto& remarks = own == remarks_.end() ? remarks_.at(*slot) : own->second;
    const auto found = remarks.find(of(item));
    return found == remarks.end() ? std::string() : found->second;
}

}  // namespace local_world
