#include "game/fighting/mob_kinds.h"

#include "game/places/sluice_plan.h"

namespace game {

using engine::JsonReader;

namespace {

constexpr char kinds_file[] = "world-mobs-dor119-v1.json", king_file[] = "ports/king-slime-v1/policy-v1.json";
constexpr std::string_view foreman = "foreman", king = "king";

}  // namespace

engine::Result<MobKinds> MobKinds::load(const engine::Package& package) {
    engine::Documents documents(package);
    MobKinds read;
    documents.read(kinds_file, [&](const JsonReader& json) {
        for (const JsonReader& row : json["profiles"].members())
            read.kinds_[row.key()] = {.name = row["profile"]["name"].text(),
                                      .health = row["profile"]["maxHealth"].number(),
                                      .body = row.has("body") ? row["body"].number() : 0,
                                      .boss = row.has("boss") && row["boss"].boolean(),
                                      .voice = row.has("voice") ? row["voice"].text() : row.key(),
                                      .pitch = row.has("pitch") ? row["pitch"].number() : 1};
        for (const std::string_view leader : {foreman, king})
            if (!read.kinds_.contains(leader)) json["profiles"].refuse("lack the " + std::string(leader));
    });
    if (!documents.sound()) return documents.done(std::move(read));
    read.kinds_.find(foreman)->second.body = documents.load<SluicePlan>().foreman.body_radius;
    read.kinds_.find(king)->second.body =
        documents.read(king_file, [](const JsonReader& json) { return json["boss"]["bodyRadius"].number(); });
    return documents.done(std::move(read));
}

const MobKind& MobKinds::of(std::string_view mob) const {
    static const MobKind unknown;
    const auto found = kinds_.find(SluicePlan::boss(mob) ? foreman : kind_of_mob(mob));
    return found == kinds_.end() ? unknown : found->second;
}

std::string_view kind_of_mob(std::string_view mob) {
    const std::size_t colon = mob.find(':');
    if (colon == std::string_view::npos) return mob.substr(mob.size());
    mob.remove_prefix(colon + 1);
    return mob.substr(0, mob.find(':'));
}

}  // namespace game
