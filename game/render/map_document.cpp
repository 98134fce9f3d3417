#include "game/render/map_document.h"

#include <algorithm>
#include <unordered_map>

namespace game {

using engine::as_integer;
using engine::as_text;
using engine::Error;
using engine::find;
using engine::Json;
using engine::Result;

namespace {

constexpr char schema[] = "brackenfold.pixel-map.v1", map_id[] = "map/android-pixel-start-v1";

bool is_number(const Json* value, double wanted) {
    const auto number = value ? engine::as_number(*value) : std::nullopt;
    return number == wanted;
}

// A member that is a whole number from 0 up to below `end`.
std::optional<int> index(const Json& record, std::string_view key, int end) {
    const Json* value = find(record, key);
    const auto number = value ? as_integer(*value) : std::nullopt;
    if (!number || *number < 0 || *number >= end) return std::nullopt;
    return static_cast<int>(*number);
}

bool is_list(const Json* value, std::size_t size) { return value && value->is_array() && value->size() == size; }

std::optional<Decoration> read_decoration(const std::string& key, const Json& record, const MapCatalog& catalog) {
    if (!record.is_object() || record.size() != 4) return std::nullopt;
    const auto x = index(record, "x", MapDocument::width), z = index(record, "z", MapDocument::depth),
               turn = index(record, "turn", 4);
    const Json* const asset = find(record, "asset");
    const std::string* const id = asset ? as_text(*asset) : nullptr;
    if (!x || !z || !turn || !id || std::ranges::count(catalog.decoration, *id) == 0) return std::nullopt;
    Decoration decoration{*id, *x, *z, *turn};
    if (decoration.key() != key) return std::nullopt;
    return decoration;
}

std::optional<Corner> read_corner(const std::string& key, const Json& record) {
    if (!record.is_object() || record.size() != 5) return std::nullopt;
    const auto x = index(record, "x", MapDocument::width), z = index(record, "z", MapDocument::depth),
               target = index(record, "targetView", 4), back = index(record, "returnView", 4);
    const Json* const depth = find(record, "depth");
    if (!x || !z || !target || !back || !depth || !depth->is_boolean()) return std::nullopt;
    if (cell_key(*x, *z) != key) return std::nullopt;
    return Corner{*x, *z, *target, *back, depth->get<bool>()};
}

std::optional<MapMarker> read_marker(const Json& record) {
    constexpr std::string_view kinds[] = {"quest", "npc", "portal", "shop", "boss"};
    const Json *const x = find(record, "x"), *const z = find(record, "z");
    const auto east = x ? engine::as_number(*x) : std::nullopt, south = z ? engine::as_number(*z) : std::nullopt;
    std::string kind = engine::text_or(record, "kind");
    if (!east || !south || std::find(std::begin(kinds), std::end(kinds), kind) == std::end(kinds)) return {};
    return MapMarker{std::move(kind), {*east, *south}};
}

template <class Placed>
void sort_by_cell(std::vector<Placed>& placed) {
    std::ranges::sort(placed, {}, [](const Placed& p) { return MapDocument::cell(p.x, p.z); });
}

constexpr std::string_view known_keys[] = {"schema",   "id",     "viewSha256", "size",        "tileMeters", "groundY",
                                           "revision", "ground", "walkable",   "decorations", "corners"};

}  // namespace

std::string cell_key(int x, int z) { return std::to_string(x) + ":" + std::to_string(z); }

Result<MapDocument> MapDocument::read(const Json& document, const MapCatalog& catalog) {
    if (!document.is_object() || engine::text_or(document, "schema") != schema ||
        engine::text_or(document, "id") != map_id)
        return Error{"Wrong map document"};
    const Json* const size = find(document, "size");
    if (engine::text_or(document, "viewSha256") != catalog.view_sha256 || !is_list(size, 2) ||
        !is_number(&(*size)[0], width) || !is_number(&(*size)[1], depth) ||
        !is_number(find(document, "tileMeters"), 1) || !is_number(find(document, "groundY"), 0))
        return Error{"Map camera, dimensions or support contract mismatch"};

    MapDocument map;
    map.revision = engine::integer_or(document, "revision", -1);
    const Json *const ground = find(document, "ground"), *const decorations = find(document, "decorations");
    if (map.revision < 0 || !is_list(ground, cell_count) || !decorations || !decorations->is_object())
        return Error{"Incomplete map document"};

    const Json* const walkable = find(document, "walkable");
    if (!is_list(walkable, cell_count)) return Error{"Missing ground support mask"};
    for (std::size_t i = 0; i < map.walkable.size(); ++i) {
        if (!(*walkable)[i].is_boolean()) return Error{"Missing ground support mask"};
        map.walkable[i] = (*walkable)[i].get<bool>();
    }

    std::unordered_map<std::string_view, std::uint16_t> tiles;
    for (const std::string& id : catalog.ground) tiles.emplace(id, static_cast<std::uint16_t>(tiles.size()));
    for (std::size_t i = 0; i < map.ground.size(); ++i) {
        const std::string* const id = as_text((*ground)[i]);
        const auto tile = id ? tiles.find(*id) : tiles.end();
        if (tile == tiles.end()) return Error{"Unknown ground tile"};
        map.ground[i] = tile->second;
    }

    if (decorations->size() > cell_count) return Error{"Decoration budget exceeded"};
    for (const auto& [key, record] : decorations->items()) {
        const auto decoration = read_decoration(key, record, catalog);
        if (!decoration) return Error{"Invalid decoration placement"};
        map.decorations.push_back(*decoration);
    }
    sort_by_cell(map.decorations);

    const Json* const corners = find(document, "corners");
    if (!corners || !corners->is_object() || corners->size() > most_corners) return Error{"Invalid corner table"};
    for (const auto& [key, record] : corners->items()) {
        const auto corner = read_corner(key, record);
        if (!corner) return Error{"Invalid view boundary"};
        map.corners.push_back(*corner);
    }
    sort_by_cell(map.corners);
    for (const auto& [key, value] : document.items())
        if (std::ranges::find(known_keys, key) == std::end(known_keys)) map.others[key] = value;
    if (const Json* const markers = find(document, "minimapMarkers"); markers && markers->is_array())
        for (const Json& marker : *markers)  // those that make no sense are not there
            if (auto sound = read_marker(marker)) map.markers.push_back(*std::move(sound));
    return map;
}

std::string MapDocument::write(const MapCatalog& catalog) const {
    nlohmann::json document = others;  // the kind that keeps keys in order
    document["schema"] = schema, document["id"] = map_id, document["viewSha256"] = catalog.view_sha256;
    document["size"] = {width, depth}, document["tileMeters"] = 1, document["groundY"] = 0;
    document["revision"] = revision;
    document["walkable"] = walkable;
    for (const std::uint16_t tile : ground) document["ground"].push_back(catalog.ground[tile]);
    nlohmann::json &things = document["decorations"] = nlohmann::json::object(),
                   &seams = document["corners"] = nlohmann::json::object();
    for (const Decoration& d : decorations)
        things[d.key()] = {{"x", d.x}, {"z", d.z}, {"asset", d.asset}, {"turn", d.turn}};
    for (const Corner& c : corners)
        seams[cell_key(c.x, c.z)] = {
            {"x", c.x}, {"z", c.z}, {"targetView", c.target_view}, {"returnView", c.return_view}, {"depth", c.depth}};
    return document.dump(1, ' ', false, nlohmann::json::error_handler_t::replace);
}

}  // namespace game
