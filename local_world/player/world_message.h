#pragma once
// What the world says, as a player without a game understands it.
#include <map>
#include <optional>
#include <vector>

#include "local_world/rows.h"

namespace local_world {

struct WorldMessage {
    enum class Kind { connected, result, subscribed, update, refused };
    struct Rows {
        std::string table;
        Bytes inserts, deletes;
    };

    Kind kind = Kind::update;
    std::string identity, connection;  // connected
    std::uint32_t request = 0;         // result
    std::uint32_t query_set = 0;       // subscribed, refused
    std::string error;                 // result, refused; empty: it went well
    std::vector<Rows> rows;
};

std::optional<WorldMessage> read_world_message(ByteView message);
std::optional<PlayerRow> find_player(const WorldMessage& message, std::string_view actor);  // reads no other row

// The tables that tests and load look into, as all messages so far have left them.
class PlayerTables {
public:
    void apply(const WorldMessage& message);

    template <class Row>
    using Rows = std::map<std::decay_t<decltype(std::declval<const Row&>().key())>, Row>;

    Rows<PlayerRow> players;
    Rows<CorrectionRow> corrections;
    Rows<StateRow> combat_actors, parties, social, kings;
    Rows<ArmorRow> armor;
    Rows<ChatRow> general_chat, party_chat;
};

}  // namespace local_world
