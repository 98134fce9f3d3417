/*
 * Turns a measured JSON document into hulls and a note of where it came from. SourceStatus::of
 * tolerates gaps and fills them with empty values, whereas Estate::load gives either the whole
 * estate or an empty one.
 */
#include "extras/reserve/estate.h"

namespace reserve {

using engine::Json;

SourceStatus SourceStatus::of(const Json& document) {
    const auto object = [](const Json& holder, const char* key) {
        const Json* found = engine::find(holder, key);
        return found && found->is_object() ? *found : Json::object();
    };
    // Once traceOracle is there, counts come from it alone: if it holds none they are empty, even
    // where the document has its own.
    return {engine::text_or(document, "schema"), engine::text_or(document, "status"), object(document, "sourcePins"),
            object(document.contains("traceOracle") ? object(document, "traceOracle") : document, "counts")};
}

Estate Estate::load(const engine::Package& package) {
    const std::string file = "ports/full-parity-v1/estate-v1/data/estate-native-web144-v1.json";
    const auto document = package.read_json(file);
    if (!document || !document->is_object()) return {};
    const engine::JsonReader read(*document, file);
    Estate estate{.hulls = {}, .source = SourceStatus::of(*document)};
    for (const engine::JsonReader& hull : read["hulls"].items()) estate.hulls.push_back(game::Hull::read(hull));
    // Asked after the last hull, so that one bad entry empties the estate instead of leaving it
    // half built.
    return read.done() ? estate : Estate();
}

}  // namespace reserve
