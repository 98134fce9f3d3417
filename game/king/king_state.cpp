#include "game/king/king_state.h"

namespace game {

using engine::find;
using engine::Json;
using engine::number_or;
using engine::Vec2;

namespace {

std::optional<Vec2> point(const Json& parent, std::string_view key) {
    const Json* at = find(parent, key);
    const Json *x = at ? find(*at, "x") : nullptr, *z = at ? find(*at, "z") : nullptr;
    const auto across = x ? engine::as_number(*x) : std::nullopt, along = z ? engine::as_number(*z) : std::nullopt;
    if (!across || !along) return {};
    return Vec2{*across, *along};
}

int whole(const Json& object, std::string_view key) {
    return static_cast<int>(std::clamp(number_or(object, key, 0), 0.0, 1e9));
}

std::optional<KingCast> cast_in(const Json& boss) {
    const Json* cast = find(boss, "cast");
    if (!cast || !cast->is_object()) return {};
    return KingCast{.skill = engine::text_or(*cast, "skill"),
                    .origin = point(*cast, "origin"),
                    .marker = point(*cast, "marker"),
                    .direction = point(*cast, "direction").value_or(Vec2{0, 1}),
                    .started_at = number_or(*cast, "startedAt", 0),
                    .active_at = number_or(*cast, "activeAt", 0)};
}

}  // namespace

KingState KingState::of(const Json& json) {
    KingState state;
    state.role = engine::text_or(json, "role");
    state.cooldown_until = number_or(json, "cooldownUntil", 0);
    if (const Json* party = find(json, "party"); party && party->is_array())
        for (const Json& member : *party)
            if (const std::string actor = engine::text_or(member, "actorId"); !actor.empty())
                state.party.push_back({.actor_id = actor,
                                       .name = engine::text_or(member, "name"),
                                       .role = engine::text_or(member, "role"),
                                       .health = whole(member, "health"),
                                       .max_health = whole(member, "maxHealth")});
    const Json* boss = find(json, "boss");
    const auto place = point(json, "boss");
    if (boss && place)
        state.boss = Boss{.place = *place,
                          .health = whole(*boss, "health"),
                          .max_health = whole(*boss, "maxHealth"),
                          .phase = engine::text_or(*boss, "phase", "idle"),
                          .life = engine::integer_or(*boss, "life", 0),
                          .mine = engine::bool_or(*boss, "mine", false),
                          .vulnerable_until = number_or(*boss, "vulnerableUntil", 0),
                          .after = engine::text_or(*boss, "after"),
                          .called_at = number_or(*boss, "calledAt", 0),
                          .cast = cast_in(*boss)};
    return state;
}

bool KingNews::read(const Tables& tables, std::string_view self) {
    const Table& table = tables["world_king_slime_v1"];
    if (std::exchange(table_revision_, table.revision()) == table.revision()) return false;
    const Row* own = table.find(table.column("actorId"), self);
    if (!own) return false;
    const std::string_view text = own->text(table.column("state"));
    if (text == text_) return false;
    text_ = text;
    const auto json = engine::parse_json(text);
    state_ = json ? KingState::of(*json) : KingState();
    ++revision_;
    return true;
}

}  // namespace game
