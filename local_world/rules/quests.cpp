/*
 * Gives out quests, counts progress and pays rewards. Requests go through answer, which checks the
 * action, the quest and the distance before accept or complete runs; progress comes separately,
 * from the signal that loot was earned. The store holds all progress, and each successful request
 * ends with a fresh list read from it.
 */
#include "local_world/rules/quests.h"

#include "local_world/report.h"

namespace local_world {

using engine::Json;

namespace {

constexpr float on_the_way = 1;  // metres that one may have walked on since asking

}  // namespace

engine::Result<Quests::Data> Quests::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data;
    documents.read("ports/city-playability-v1/city-rules-v1.json", [&](const engine::JsonReader& read) {
        data.talks_within = static_cast<float>(read["interactionRadiusMeters"].number());
        for (const engine::JsonReader& npc : read["npcs"].items())
            data.quests.push_back({.id = npc["questId"].text(),
                                   .giver = npc["id"].text(),
                                   .place = Point::at({npc["x"].number(), npc["z"].number()}),
                                   .target = static_cast<int>(npc["target"].integer())});
    });
    // Must come after the rules have been read: it fills in the quests they created, and replaces
    // each place with one worked out from the original.
    documents.read("local-world/fights.json", [&](const engine::JsonReader& read) {
        for (Quest& quest : data.quests) {
            quest.place = meadow_place(read, {quest.place.x, quest.place.z});
            const engine::JsonReader reward = read["quests"][quest.id];
            quest.counts = reward["counts"].text();
            quest.counts_before = reward.has("countsBefore") && reward["countsBefore"].boolean();
            quest.experience = static_cast<int>(reward["experience"].integer());
            for (const engine::JsonReader& item : reward["items"].members())
                quest.items.emplace_back(item.key(), static_cast<int>(item.integer()));
        }
    });
    return documents.done(std::move(data));
}

Quests::Quests(const Realm& realm, Store& store, Requests& requests, Loot& loot, const Data& data)
    : store_(store), fighters_(realm.fighters), bag_(realm.bag), world_(realm.world), data_(data) {
    requests.on("/api/quests", [this](const Account& account, const Json& body) { return answer(account, body); });
    connections_.push_back(
        loot.earned.connect([this](Fighter& fighter, const Mob& mob) { count(fighter, kind_of(mob)); }));
}

// One event can advance several quests. A failure is only reported, and the remaining quests are
// still tried.
void Quests::count(const Fighter& fighter, std::string_view what) {
    for (const Quest& quest : data_.quests) {
        if (quest.counts != what) continue;
        Result<void> counted = store_.count_for_quest(fighter.account, quest.id, quest.target);
        // Leaves a row named after what was counted; accept looks for it when the quest is taken
        // up later.
        if (counted && quest.counts_before) counted = store_.accept_quest(fighter.account, quest.counts);
        if (!counted) report(counted.error());
    }
}

// What was done before is kept among the quests, under the name of what counts.
Result<void> Quests::accept(const Account& account, const Quest& quest) {
    const Result<std::vector<QuestProgress>> quests = store_.quests(account.id);
    if (!quests) return Error{quests.error()};
    // If the deed is already on record, the quest is accepted and then counted once straight away,
    // so it needn't be done again.
    const bool done =
        quest.counts_before && std::ranges::find(*quests, quest.counts, &QuestProgress::quest) != quests->end();
    return store_.together([&] {
        const Result<void> accepted = store_.accept_quest(account.id, quest.id);
        return accepted && done ? store_.count_for_quest(account.id, quest.id, quest.target) : accepted;
    });
}

ApiReply Quests::answer(const Account& account, const Json& body) {
    const std::string action = engine::text_or(body, "action");
    // The list can be read from anywhere; accepting and completing need the giver close by.
    if (action == "list") return list(account);
    if (action != "accept" && action != "complete") return refusal(400, "Unknown action");
    const auto quest = std::ranges::find(data_.quests, engine::text_or(body, "npcId"), &Quest::giver);
    if (quest == data_.quests.end()) return refusal(404, "Unknown quest");
    Fighter* fighter = fighters_.find(account.id);
    // The extra metre covers the way walked while the request travelled. An account without a
    // fighter is refused like one too far away.
    if (!fighter || distance_between(fighters_.place_of(*fighter), quest->place) > data_.talks_within + on_the_way)
        return refusal(409, "Come closer to talk.");
    if (action == "complete") return complete(account, *quest, *fighter);
    if (const auto accepted = accept(account, *quest); !accepted) return broken(accepted.error());
    return list(account);
}

ApiReply Quests::complete(const Account& account, const Quest& quest, Fighter& fighter) {
    const Result<std::vector<QuestProgress>> quests = store_.quests(account.id);
    if (!quests) return broken(quests.error());
    const auto row = std::ranges::find(*quests, quest.id, &QuestProgress::quest);
    // No row means that the quest was never taken up, which gets the same answer as too little
    // progress.
    if (row == quests->end() || row->progress < quest.target) return refusal(409, "Not done yet. Check your progress.");
    if (row->completed_at) return list(account);  // told twice, rewarded once
    const Result<void> given = store_.together([&] {
        // Completion, items and experience are stored in one together call, and each step runs
        // only if those before it succeeded. The experience is added to a copy of the condition,
        // so the fighter itself is unchanged if the bag turns out to be full.
        Result<void> done = store_.complete_quest(account.id, quest.id, world_.now());
        for (const auto& [kind, count] : quest.items)
            if (done) done = bag_.add(account.id, kind, "", count);
        Condition condition = fighter.condition();
        condition.experience += quest.experience;
        return done ? store_.save_conditions({condition}) : done;
    });
    if (!given && given.error() == Bag::full) return refusal(409, "Your bag is full. Make room, then come back.");
    if (!given) return broken(given.error());
    // Only after the store has taken everything does the fighter in the world get the experience;
    // the other way round, a failed save would leave a reward that the player could claim again.
    world_.transact([&] { fighters_.reward(fighter, quest.experience); });
    return list(account);
}

ApiReply Quests::list(const Account& account) {
    const Result<std::vector<QuestProgress>> quests = store_.quests(account.id);
    if (!quests) return broken(quests.error());
    Json rows = Json::array();
    // The store's rows also include those that count keeps under the name of a deed. They are no
    // quests, so they are left out.
    for (const QuestProgress& each : *quests)
        if (std::ranges::find(data_.quests, each.quest, &Quest::id) != data_.quests.end())
            rows.push_back({{"questId", each.quest}, {"progress", each.progress}, {"completedAt", each.completed_at}});
    const Json body = {{"quests", rows}};
    return {200, body, {}};
}

}  // namespace local_world
