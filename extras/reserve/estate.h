#pragma once
// What of the tower's grounds stands in the way out on the wide land: walls, beds, benches. And where documents that
// were measured elsewhere come from.
#include "engine/files/files.h"
#include "game/places/hull.h"

namespace reserve {

struct SourceStatus {  // empty where a document says nothing
    std::string schema, status;
    engine::Json pins = engine::Json::object(), counts = engine::Json::object();

    // `counts` lie in the document itself, or in what its trace was compared with.
    static SourceStatus of(const engine::Json& document);
};

struct Estate {
    std::vector<game::Hull> hulls;  // heights as in the world
    SourceStatus source;

    static Estate load(const engine::Package& package);  // without a sound document nothing stands there
};

}  // namespace reserve
