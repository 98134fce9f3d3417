// What can be found where, how soon players have it, and what they wear after an hour: for whoever sets the numbers in
// data/local-world/. Nobody fights here, so two thousand lives take a moment.
#include <fmt/format.h>
#include <fmt/ranges.h>

#include "bench/data.h"
#include "local_world/newcomers.h"
#include "local_world/rules/loot.h"
#include "local_world/rules/sluice.h"

namespace {

using namespace local_world;
using bench::package;
using bench::sound;

// Both the medians and the share of equal looks come from this many simulated players.
constexpr int lives = 2000;
constexpr int hour = 120;  // victories on the meadow, and one in the sluice, as long as it takes

// What the simulation reads, loaded once for all lives. finds refers into loot, so loot has to be
// declared before it, and a copy of the struct would still refer to the first one's loot.
struct Documents {
    Newcomers newcomers = sound(Newcomers::load(package()));
    const Loot::Data loot = sound(Loot::Data::load(package()));
    const Finds& finds = loot.finds;
    const Tiers tiers = sound(Tiers::load(package()));
    const Slimes::Data slimes = sound(Slimes::Data::load(package()));
    const Sluice::Data sluice = sound(Sluice::Data::load(package()));
    const Bag::Data bag = sound(Bag::Data::load(package()));
    const Wearables catalog = sound(Wearables::load(package()));

    const std::string& name(const std::string& kind) const { return bag.names.at(kind); }
};

// One simulated player: what they own and how many victories they have. Lives draw from one shared
// random source, so another draw anywhere shifts the results of all that follow.
class Life {
public:
    Life(Documents& rules, engine::Random& random)
        : rules_(rules), random_(random), owned_(rules.newcomers.items(random)) {}

    void beat(const std::string& slime) {
        const Spoils& spoils = rules_.slimes.kinds.at(slime).spoils;
        // Counted up before the look, so a gift under 1 belongs to the first victory. Gift and
        // gear are independent: one victory can bring two finds.
        if (const auto gift = rules_.loot.gifts.find(++victories_); gift != rules_.loot.gifts.end())
            if (!gift->second.trove.empty()) find(gift->second.trove);
        // With gear at 0.25, about one victory in four brings something.
        if (random_.unit() < spoils.gear) find(spoils.trove);
    }
    void beat_somebody_of_the_meadow() {
        // Drawn by home and not by kind: a kind with 3 of 12 homes turns up in a quarter of the
        // fights.
        const auto& homes = rules_.slimes.homes;
        beat(homes[static_cast<std::size_t>(random_.integer(0, std::ssize(homes) - 1))].kind);
    }
    void clear_the_sluice() {
        // Every slime goes through beat(), so a tour of the sluice also moves the player on
        // towards the gifts for victories.
        for (const auto& pack : rules_.sluice.packs)
            for (const Sluice::Wave& wave : pack)
                for (const std::string& slime : wave) beat(slime);
        beat(rules_.sluice.boss);
    }
    void find(const std::string& trove) {
        const auto found = rules_.finds.draw(trove, owned_, random_);
        // A draw that gives nothing leaves finds as it was. What a newcomer starts with isn't
        // counted there either.
        if (!found) return;
        owned_.push_back(*found);
        ++finds;
    }
    // The best of each slot, and the newest of what is as good.
    std::map<std::string, std::string> outfit() const {
        // These point into owned_, which stays unchanged while this method runs.
        std::map<std::string, const Item*> worn;
        const auto rank = [this](const Item& item) { return rules_.tiers.rank(rules_.tiers.of(item)); };
        for (const Item& item : owned_) {
            const Wearables::Kind* kind = rules_.catalog.find(item.kind);
            if (!kind || kind->slot == "mount") continue;
            // A slot seen for the first time starts as null, and writing through the reference
            // fills the map.
            const Item*& best = worn[kind->slot];
            // Items lie in the order they were found, so >= lets the later of two equals win: of
            // the ranks 1, 2, 2, 1 the third is worn.
            if (!best || rank(item) >= rank(*best)) best = &item;
        }
        std::map<std::string, std::string> outfit;
        // The tier is dropped here, so the same kind in two tiers counts as the same look.
        for (const auto& [slot, item] : worn) outfit[slot] = item->kind;
        return outfit;
    }

    int finds = 0;

private:
    Documents& rules_;
    engine::Random& random_;
    std::vector<Item> owned_;
    std::int64_t victories_ = 0;
};

// How often somebody does it until half of all have found so much.
int half_have(int finds, Documents& rules, engine::Random& random, const std::function<void(Life&)>& once) {
    // Gives the median over fresh lives, each of which repeats the deed until it has enough.
    std::vector<int> times;
    for (int life = 0; life < lives; ++life) {
        Life player(rules, random);
        // Whoever still lacks finds after 10,000 times stops there, so 10000 as a result means
        // that at least about half didn't get so far.
        int& time = times.emplace_back(0);
        while (player.finds < finds && time < 10'000) ++time, once(player);
    }
    // Puts just the middle element in its place, index 1000 of 2000, without sorting the rest.
    std::ranges::nth_element(times, times.begin() + lives / 2);
    return times[lives / 2];
}

}  // namespace

int main() {
    Documents rules;
    engine::Random random(1);

    fmt::print("| From | Tiers | What there is |\n|---|---|---|\n");
    for (const auto& [name, trove] : rules.finds.troves()) {
        std::vector<std::string> tiers, things;
        // Goes by rank, so the tiers stand in their own order whatever the trove's is; those it
        // lacks are left out. A share of 0.05 prints as 5%.
        for (std::size_t rank = 0; rank < rules.tiers.count(); ++rank)
            if (const auto share = trove.tiers.find(rules.tiers.at(rank)); share != trove.tiers.end())
                tiers.push_back(fmt::format("{} {:.0f}%", share->first, 100 * share->second));
        for (const std::string& kind : trove.kinds) things.push_back(rules.name(kind));
        fmt::print("| {} | {} | {} |\n", name, fmt::join(tiers, ", "), fmt::join(things, ", "));
    }

    // The King's deed draws straight from the trove and counts no victory, so no gifts mix into
    // its row.
    const std::pair<const char*, std::function<void(Life&)>> deeds[] = {
        {"slimes of the meadow", [](Life& life) { life.beat_somebody_of_the_meadow(); }},
        {"times the sluice", [](Life& life) { life.clear_the_sluice(); }},
        {"times the King", [](Life& life) { life.find("king"); }}};
    constexpr int counts[] = {1, 2, 3, 5, 7, 10, 15};
    // The rule below the heading has eight columns, one for the deed and seven for counts; both
    // must change together.
    fmt::print("\n| Half of all players have found … things after so many | {} |\n|---|---|---|---|---|---|---|---|\n",
               fmt::join(counts, " | "));
    for (const auto& [name, once] : deeds) {
        fmt::print("| {}", name);
        for (const int count : counts) fmt::print(" | {}", half_have(count, rules, random, once));
        fmt::print(" |\n");
    }

    std::map<std::map<std::string, std::string>, int> looks;
    int finds = 0;
    for (int life = 0; life < lives; ++life) {
        Life player(rules, random);
        for (int victory = 0; victory < hour; ++victory) player.beat_somebody_of_the_meadow();
        player.clear_the_sluice();
        finds += player.finds;
        auto outfit = player.outfit();
        if (life < 4) {
            std::vector<std::string> worn;
            for (const auto& [slot, kind] : outfit) worn.push_back(rules.name(kind));
            fmt::print("\nAfter an hour player {} wears: {}\n", life + 1, fmt::join(worn, ", "));
        }
        // Done after the printing above, so the samples show the whole outfit while the comparison
        // leaves these slots out.
        for (const char* hardly_seen : {"weapon", "hair", "skin", "shirt", "hands"}) outfit.erase(hardly_seen);
        ++looks[outfit];
    }
    double same = 0;
    // The chance that two different players look alike: a look shared by 200 of 2000 adds 0.1 *
    // 199 / 1999, about one pair in a hundred. A look worn once adds nothing.
    for (const auto& [outfit, players] : looks) same += double(players) / lives * (players - 1) / (lives - 1);
    fmt::print("\nThen they have found {:.1f} things, and of a hundred pairs {:.1f} wear the same.\n",
               double(finds) / lives, 100 * same);
}
