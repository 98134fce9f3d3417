#include "game/sluice/expedition.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/places/sluice_plan.h"
#include "game/ui/labels.h"

namespace game {

using engine::JsonValue;

std::optional<Expedition> Expedition::read(const JsonValue& state) {
    if (!state.is_object() || state.empty()) return {};
    const auto count = [&](const char* key) { return std::max<std::int64_t>(engine::integer_or(state, key, 0), 0); };
    Expedition read{.id = engine::text_or(state, "id"),
                    .stage = std::min(static_cast<std::size_t>(count("stage")), SluicePlan::pack_count),
                    .remaining = count("remaining"),
                    .boss_health = count("bossHealth"),
                    .boss_max_health = count("bossMaxHealth"),
                    .completed = engine::bool_or(state, "completed", false)};
    for (const JsonValue member : state["roster"])
        read.roster.push_back({engine::text_or(member, "name"), engine::bool_or(member, "online", false)});
    return read;
}

std::string Expedition::progress() const {
    const std::string place = "SAKURA SLUICE  ·  ";
    if (completed) return place + "CLEAR — loot received!";
    if (stage == SluicePlan::pack_count)
        return place + fmt::format("FOREMAN  {} / {} HP", boss_health, boss_max_health);
    return place + fmt::format("PACK {} / 3  ·  {} left", stage + 1, counted(remaining, "slime"));
}

std::string Expedition::company() const {
    std::string names;
    for (const Member& member : roster) {
        if (!names.empty()) names += "  /  ";
        names += member.name;
        if (!member.online) names += " · offline";
    }
    return names;
}

}  // namespace game
