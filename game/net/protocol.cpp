/*
 * Builds the protocol description from protocol.json and from tables fixed in this code. The
 * server and client messages and the clip names go through a JsonReader, whose errors are checked
 * before the reducers and tables are read from the raw document. Later reducers and tables then
 * get their types by copying earlier ones. The first failure ends the load, so no partly filled
 * Protocol is returned.
 */
#include "game/net/protocol.h"

namespace game {

using engine::Error;
using engine::Json;
using engine::Result;

namespace {

// Later additions that look like what was there before. A copy may be copied in turn.
struct Copy {
    const char *name, *from;
};
// Order matters: read_types works from top to bottom, so send_general_chat_v1 must be made before
// send_party_chat_v1 can copy it.
constexpr Copy copied_reducers[] = {
    {"join_android_room_v1", "join_world"},
    {"send_general_chat_v1", "send_chat"},
    {"send_party_chat_v1", "send_general_chat_v1"},
};
// Here too general_chat_v1 must come before party_chat_v1.
constexpr Copy copied_tables[] = {
    {"general_chat_v1", "world_chat"},          {"world_sluice_v1", "world_social_v1"},
    {"world_king_slime_v1", "world_social_v1"}, {"world_party_v1", "world_social_v1"},
    {"party_chat_v1", "general_chat_v1"},
};

// These names are not checked against the loaded tables. A table added here also needs a type,
// from the document or from copied_tables.
const std::vector<QuerySet> all_query_sets = {
    {1,
     "",
     {"world_players",
      "world_correction",
      "world_character",
      "world_appearance",
      "world_chat",
      "world_combat_actors_v1",
      "world_combat_enemies_v1",
      "world_combat_events_v1",
      "world_trees",
      "world_mobs",
      "world_ground_loot_v1",
      "world_equipment",
      "world_guns",
      "world_mounts_v1",
      "world_armor_v1",
      "world_formal_davoz_equipment_v1",
      "world_objects_v1",
      "world_object_scales_v1",
      "world_blinks",
      "world_assets",
      "world_entity_assets",
      "world_pets_v2",
      "world_mossvel_coats_v1",
      "world_landscape_v1",
      "world_reactions_v1",
      "world_social_v1",
      "world_clubs_v1",
      "world_services_v1",
      "player_view_preferences_v1",
      "general_chat_v1"}},
    {2, "sluice", {"world_sluice_v1"}},
    {3, "king", {"world_king_slime_v1"}},
    {4, "party", {"world_party_v1", "party_chat_v1"}},
};

// Fills types with what the document describes under key, then adds the copies. A missing key is
// no error by itself, but the first copy then fails for want of its source.
template <std::size_t Count>
Result<void> read_types(const Json& document, const char* key, const Copy (&copies)[Count],
                        std::map<std::string, WireType, std::less<>>& types) {
    if (const Json* described = engine::find(document, key))
        for (const auto& [name, type] : described->items()) types[name] = WireType::read(type);
    for (const Copy& copy : copies) {
        const auto source = types.find(copy.from);
        if (source == types.end()) return Error{std::string("protocol.json lacks ") + copy.from};
        // A copy replaces a type that the document gave under the same name. Adding to a map
        // leaves the source iterator valid.
        types[copy.name] = source->second;
    }
    return {};
}

}  // namespace

Result<Protocol> Protocol::load(const engine::Package& package) {
    auto document = package.read_json("protocol.json");
    if (!document) return Error{document.error()};
    const engine::JsonReader read(*document, "protocol.json");
    Protocol protocol{.query_sets = all_query_sets};
    protocol.server = WireType::read(read["server"].json());
    protocol.client = WireType::read(read["client"].json());
    for (const engine::JsonReader& clip : read["animations"].items()) protocol.animations.push_back(clip.text());
    if (auto done = read.done(); !done) return Error{done.error()};
    if (auto done = read_types(*document, "reducers", copied_reducers, protocol.reducers); !done)
        return Error{done.error()};
    if (auto done = read_types(*document, "tables", copied_tables, protocol.tables); !done) return Error{done.error()};
    return protocol;
}

}  // namespace game
