#pragma once
// The messages between a game and the world, as plain structs and byte strings.
#include <optional>
#include <span>
#include <variant>
#include <vector>

#include "local_world/wire.h"

namespace local_world {

// What a game sends.
struct CallReducer {
    std::uint32_t request = 0;
    std::string reducer;
    Bytes arguments;
};
struct Subscribe {
    std::uint32_t request = 0;
    std::uint32_t query_set = 0;
    std::vector<std::string> queries;
};
using GameMessage = std::variant<CallReducer, Subscribe>;

std::optional<GameMessage> read_game_message(ByteView message);
Bytes write_game_message(const GameMessage& message);

// What the world sends. Every message begins with a byte 0: it is not compressed.
struct RowGroup {
    bool events = false;                     // rows that exist only in this update
    std::vector<ByteView> inserts, deletes;  // events are inserts

    void clear() {
        inserts.clear();
        deletes.clear();
    }
};

// What changed in the tables of some query sets, written as it is found.
class UpdateWriter {
public:
    explicit UpdateWriter(WireWriter begun);  // a message up to its update

    void begin_set();
    void add(std::string_view table, const RowGroup& rows);  // several of a table one after the other; empty ones too
    bool empty() const { return empty_; }
    Bytes take() { return out_.take(); }

private:
    WireWriter out_;
    std::size_t sets_, tables_ = 0, groups_ = 0;  // where their numbers stand
    std::string_view table_;                      // the last one of the set
    bool empty_ = true;
};

struct TableRows {
    std::string_view table;
    Bytes rows;
};

Bytes initial_connection(const WideNumber<32>& identity, const WideNumber<16>& connection);
Bytes reducer_done(std::uint32_t request);  // nothing changed
UpdateWriter reducer_changed(std::uint32_t request);
Bytes reducer_refused(std::uint32_t request, std::string_view reason);  // by the rules of the world
Bytes reducer_failed(std::uint32_t request, std::string_view reason);   // unknown or malformed
Bytes subscribe_applied(std::uint32_t query_set, std::span<const TableRows> tables);
Bytes subscription_error(std::uint32_t query_set, std::string_view reason);
UpdateWriter transaction_update(Bytes memory = {});  // in memory that served before

}  // namespace local_world
