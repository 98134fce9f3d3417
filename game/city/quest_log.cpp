#include "game/city/quest_log.h"

#include <algorithm>

namespace game {

using engine::Json;
using engine::JsonReader;

engine::Result<CityRules> CityRules::load(const engine::Package& package) {
    return engine::read_document(package, "ports/city-playability-v1/city-rules-v1.json", [](const JsonReader& json) {
        CityRules rules{.talks_within = json["interactionRadiusMeters"].number()};
        for (const JsonReader& npc : json["npcs"].items()) {
            std::vector<std::string> worn = npc["worn"].texts();
            std::ranges::sort(worn);
            rules.givers.push_back({.id = npc["id"].text(),
                                    .name = npc["name"].text(),
                                    .role = npc["role"].text(),
                                    .tint = npc["tint"].color(),
                                    .place = {npc["x"].number(), npc["z"].number()},
                                    .worn = std::move(worn),
                                    .weapon = npc["weapon"].text(),
                                    .quest = npc["questId"].text(),
                                    .title = npc["title"].text(),
                                    .description = npc["description"].text(),
                                    .reward = npc["reward"].text(),
                                    .thanks = npc["thanks"].text(),
                                    .target = npc["target"].integer()});
        }
        return rules;
    });
}

void QuestLog::refresh() {
    if (world_.actor_id().empty()) return;
    again_ = asking_;
    if (!asking_) tasks_.start(ask());
}

engine::Task<> QuestLog::ask() {
    asking_ = true;
    do {
        again_ = false;
        const engine::Guard newest(told_);  // a dialog may hear of something later meanwhile
        Json question = {{"action", "list"}, {"actorId", world_.actor_id()}};
        const ApiResult reply = co_await world_.api("/api/quests", std::move(question));
        if (reply && newest.holds()) take(reply.data);
    } while (again_);
    asking_ = false;
}

void QuestLog::take(const Json& reply) {
    told_.advance();
    std::map<std::string, Row, std::less<>> now;
    if (const Json* quests = engine::find(reply, "quests"); quests && quests->is_array())
        for (const Json& quest : *quests)
            now[engine::text_or(quest, "questId")] = {engine::integer_or(quest, "progress", 0),
                                                      engine::number_or(quest, "completedAt", 0) > 0};
    const auto before = std::exchange(rows_, std::move(now));
    if (!std::exchange(known_, true)) return;
    for (const QuestGiver& giver : givers_) {
        const auto old = before.find(giver.quest);
        if (const Row* row = this->row(giver); row && old != before.end() && row->progress > old->second.progress)
            progressed.emit(giver);
    }
}

const QuestLog::Row* QuestLog::row(const QuestGiver& giver) const {
    const auto found = rows_.find(giver.quest);
    return found == rows_.end() ? nullptr : &found->second;
}

QuestLog::Stage QuestLog::stage(const QuestGiver& giver) const {
    const Row* row = this->row(giver);
    return !row                            ? Stage::offered
           : row->rewarded                 ? Stage::rewarded
           : row->progress >= giver.target ? Stage::done
                                           : Stage::under_way;
}

}  // namespace game
