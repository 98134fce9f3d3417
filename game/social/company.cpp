#include "game/social/company.h"

#include "engine/base/utf8.h"
#include "game/social/chat_log.h"

namespace game {

using engine::bool_or;
using engine::JsonValue;
using engine::number_or;
using engine::text_or;

namespace {

constexpr std::string_view somebody = "Player";

// What a list in the state of the player's own row says; nothing without that row.
template <class Read>
auto own_list(const Table& table, std::string_view self, std::string_view key, const Read& read)
    -> std::optional<std::vector<decltype(read(JsonValue()))>> {
    const Row* own = table.find(table.column("actorId"), self);
    if (!own) return {};
    std::vector<decltype(read(JsonValue()))> entries;
    for (const JsonValue entry : own->document("state")[key]) entries.push_back(read(entry));
    return entries;
}

Company::Member member(const JsonValue& entry) {
    return {.name = text_or(entry, "name", somebody),
            .pastime = text_or(entry, "pastime"),
            .place = text_or(entry, "place"),
            .self = bool_or(entry, "self", false),
            .online = bool_or(entry, "online", false),
            .health = number_or(entry, "health", 0),
            .max_health = number_or(entry, "maxHealth", 100),
            .mana = number_or(entry, "mana", 0),
            .max_mana = number_or(entry, "maxMana", 100)};
}

Company::Request request(const JsonValue& entry) {
    return {.id = text_or(entry, "id"),
            .kind = text_or(entry, "kind"),
            .name = text_or(entry, "name", somebody),
            .incoming = bool_or(entry, "incoming", false)};
}

}  // namespace

void Company::read(const Tables& tables, std::string_view self) {
    const auto take = [this](auto& kept, auto heard) {
        if (kept == heard) return;
        kept = std::move(heard);
        ++revision_;
    };
    const Table &parties = tables["world_party_v1"], &social = tables["world_social_v1"];
    if (std::exchange(members_read_, parties.revision()) != parties.revision())
        if (auto members = own_list(parties, self, "members", member)) take(members_, *std::move(members));
    if (std::exchange(social_read_, social.revision()) == social.revision()) return;
    const auto name = [](const JsonValue& entry) { return text_or(entry, "name", somebody); };
    take(party_, own_list(social, self, "party", name).value_or(std::vector<std::string>()));
    take(requests_, own_list(social, self, "requests", request).value_or(std::vector<Request>()));
}

std::string short_name(std::string_view received) {
    constexpr std::size_t longest = 16, cut = 13;  // characters
    const std::string name = shown_line(received);
    std::size_t characters = 0, end = 0;
    for (std::size_t at = 0; at < name.size(); ++characters) {
        if (characters == cut) end = at;
        engine::next_character(name, at);
    }
    return characters > longest ? name.substr(0, end) + "..." : name;
}

}  // namespace game
