#include "game/masters/live_map.h"

#include <fmt/format.h>

namespace game {

using engine::Json;
using engine::Vec2;

namespace {

constexpr const char* detail_keys[] = {"name",         "kind", "health", "maxHealth", "damage",   "level",
                                       "poise",        "mode", "life",   "occupied",  "revision", "phase",
                                       "participants", "x",    "y",      "z",         "respawnAt"};

constexpr double widest = 10'000;  // metres; the lines of more would take for ever

std::string plain_text(const Json& value) {
    if (const std::string* text = engine::as_text(value)) return *text;
    if (const auto whole = engine::as_integer(value)) return fmt::to_string(*whole);
    return engine::write_json(value);
}

std::string text_of(const Json& object, std::string_view key) {
    const Json* value = engine::find(object, key);
    return value ? plain_text(*value) : std::string();
}

std::optional<Vec2> ground_point(const Json& object) {
    const Json *x = engine::find(object, "x"), *z = engine::find(object, "z");
    const auto across = x ? engine::as_number(*x) : std::nullopt, along = z ? engine::as_number(*z) : std::nullopt;
    if (!across || !along) return std::nullopt;
    return Vec2{*across, *along};
}

LiveEntry read_entry(const Json& json) {
    LiveEntry entry{.id = text_of(json, "id"),
                    .name = text_of(json, "name"),
                    .place = ground_point(json),
                    .health = engine::number_or(json, "health", 0),
                    .max_health = engine::number_or(json, "maxHealth", 0)};
    if (entry.name.empty()) entry.name = entry.id;
    for (const char* key : detail_keys)
        if (const Json* value = engine::find(json, key))
            entry.details += fmt::format("{}{}: {}", entry.details.empty() ? "" : "\n", key, plain_text(*value));
    if (const Json* updated_at = engine::find(json, "updatedAt")) entry.seen.updated_at = *updated_at;
    entry.seen.version = engine::integer_or(json, "version", 0);
    return entry;
}

}  // namespace

LiveMap LiveMap::read(const Json& selected, const std::vector<std::string>& lists) {
    static const Json none = Json::object();
    const auto member = [](const Json& object, std::string_view key) -> const Json& {
        const Json* found = engine::find(object, key);
        return found ? *found : none;
    };
    const Json &map = member(selected, "map"), &counts = member(selected, "counts");
    LiveMap read{.id = text_of(map, "id"),
                 .summary = fmt::format("{} · {} × {}m · {}", text_of(map, "cohort"), text_of(map, "width"),
                                        text_of(map, "depth"), text_of(map, "status")),
                 .size = {std::min(engine::number_or(map, "width", 0), widest),
                          std::min(engine::number_or(map, "depth", 0), widest)},
                 .origin = ground_point(member(map, "origin")).value_or(Vec2()),
                 .spawn = ground_point(member(map, "spawn")).value_or(Vec2())};
    for (std::size_t i = 0; i < std::min(live_kinds, lists.size()); ++i) {
        read.groups[i].count = engine::integer_or(counts, lists[i], 0);
        if (const Json& list = member(selected, lists[i]); list.is_array())
            for (const Json& entry : list) read.groups[i].entries.push_back(read_entry(entry));
    }
    return read;
}

}  // namespace game
