#pragma once
// What can be said on the wire: the messages, the reducers with their arguments, the tables with their columns.
#include <map>
#include <string>
#include <vector>

#include "engine/files/files.h"
#include "game/net/wire_type.h"

namespace game {

// Tables are subscribed to in sets. The world stands or falls with the main set, which comes first; the others belong
// to features that an older world may not serve.
struct QuerySet {
    int id;
    std::string feature;
    std::vector<std::string> tables;
};

struct Protocol {
    WireType server, client;                                // messages: a sum with a variant for each kind
    std::map<std::string, WireType, std::less<>> reducers;  // their arguments
    std::map<std::string, WireType, std::less<>> tables;    // their rows
    std::vector<std::string> animations;                    // a clip's place is its code in movement frames
    std::vector<QuerySet> query_sets;

    static engine::Result<Protocol> load(const engine::Package& package);
};

}  // namespace game
