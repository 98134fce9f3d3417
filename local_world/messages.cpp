/*
 * Turns the messages between a game and the world into bytes and back. A game's message is a tag
 * and its fields; the world's start with a 0 and a tag, and answers to a reducer add the request's
 * number and a result tag. Reading gives nothing unless the reader is done after the last field.
 * Updates are written in a single pass by UpdateWriter, which reserves places for its counts and
 * raises them as sets, tables and groups of rows arrive.
 */
#include "local_world/messages.h"

namespace local_world {
namespace {

// Positions of the variants in data/protocol.json.
enum class GameTag : std::uint8_t { call_reducer, subscribe };
enum class WorldTag : std::uint8_t {
    initial_connection,
    reducer_result,
    subscribe_applied,
    transaction_update,
    subscription_error
};
// Decides what follows in the answer: an update after ok, nothing after ok_empty, and the reason
// after the other two, each in its own form.
enum class ResultTag : std::uint8_t { ok, ok_empty, refused, failed };
enum class GroupTag : std::uint8_t { rows, events };

constexpr std::size_t most_queries = 64;

WireWriter begin(WorldTag tag, Bytes memory = {}) {
    WireWriter out(std::move(memory));
    out.u8(0);
    out.u8(static_cast<std::uint8_t>(tag));
    return out;
}

WireWriter begin_result(std::uint32_t request, ResultTag tag) {
    WireWriter out = begin(WorldTag::reducer_result);
    out.u32(request);
    out.u8(static_cast<std::uint8_t>(tag));
    return out;
}

// One size for all rows together, in bytes, goes ahead of them: rows of 12, 12 and 20 bytes follow
// the number 44.
void write_rows(WireWriter& out, const std::vector<ByteView>& rows) {
    std::size_t size = 0;
    for (const ByteView row : rows) size += row.size();
    out.u32(static_cast<std::uint32_t>(size));
    out.raw(rows, size);
}

}  // namespace

std::optional<GameMessage> read_game_message(ByteView message) {
    WireReader in(message);
    // An unknown tag matches no case and ends at the empty result below.
    switch (static_cast<GameTag>(in.u8())) {
        case GameTag::call_reducer: {
            CallReducer call;
            call.request = in.u32();
            in.u8();  // flags: none are known
            call.reducer = in.text();
            const ByteView arguments = in.bytes();
            call.arguments.assign(arguments.begin(), arguments.end());
            if (in.done()) return call;
            return {};
        }
        case GameTag::subscribe: {
            Subscribe subscribe;
            subscribe.request = in.u32();
            subscribe.query_set = in.u32();
            const std::uint32_t count = in.u32();
            // Checked before the loop, so that a huge count in a malformed message starts no long
            // work.
            if (count > most_queries) return {};
            for (std::uint32_t i = 0; i < count; ++i) subscribe.queries.push_back(in.text());
            if (in.done()) return subscribe;
            return {};
        }
    }
    return {};
}

Bytes write_game_message(const GameMessage& message) {
    WireWriter out;
    if (const auto* call = std::get_if<CallReducer>(&message)) {
        out.u8(static_cast<std::uint8_t>(GameTag::call_reducer));
        out.u32(call->request);
        out.u8(0);
        out.text(call->reducer);
        out.bytes(call->arguments);
    } else {
        const auto& subscribe = std::get<Subscribe>(message);
        out.u8(static_cast<std::uint8_t>(GameTag::subscribe));
        out.u32(subscribe.request);
        out.u32(subscribe.query_set);
        out.u32(static_cast<std::uint32_t>(subscribe.queries.size()));
        for (const std::string& query : subscribe.queries) out.text(query);
    }
    return out.take();
}

Bytes initial_connection(const WideNumber<32>& identity, const WideNumber<16>& connection) {
    WireWriter out = begin(WorldTag::initial_connection);
    out.raw(identity);
    out.raw(connection);
    return out.take();
}

Bytes reducer_done(std::uint32_t request) { return begin_result(request, ResultTag::ok_empty).take(); }

UpdateWriter reducer_changed(std::uint32_t request) { return UpdateWriter(begin_result(request, ResultTag::ok)); }

Bytes reducer_refused(std::uint32_t request, std::string_view reason) {
    // The reason is first written as text on its own and then put in as a byte string, so it is
    // wrapped twice. reducer_failed writes its text directly.
    WireWriter text;
    text.text(reason);
    WireWriter out = begin_result(request, ResultTag::refused);
    out.bytes(text.written());
    return out.take();
}

Bytes reducer_failed(std::uint32_t request, std::string_view reason) {
    WireWriter out = begin_result(request, ResultTag::failed);
    out.text(reason);
    return out.take();
}

Bytes subscribe_applied(std::uint32_t query_set, std::span<const TableRows> tables) {
    WireWriter out = begin(WorldTag::subscribe_applied);
    out.u32(query_set);
    out.u32(static_cast<std::uint32_t>(tables.size()));
    for (const TableRows& table : tables) {
        out.text(table.table);
        out.bytes(table.rows);
    }
    return out.take();
}

Bytes subscription_error(std::uint32_t query_set, std::string_view reason) {
    WireWriter out = begin(WorldTag::subscription_error);
    out.u32(query_set);
    out.text(reason);
    return out.take();
}

UpdateWriter transaction_update(Bytes memory) {
    return UpdateWriter(begin(WorldTag::transaction_update, std::move(memory)));
}

// The class declares out_ before sets_, and that order matters: the place for the count is
// reserved in a writer that must already exist.
UpdateWriter::UpdateWriter(WireWriter begun) : out_(std::move(begun)), sets_(out_.count()) {}

// Has to come before the first add, which raises the table count reserved here. Forgetting the
// last table lets the same name start afresh in the next set.
void UpdateWriter::begin_set() {
    out_.count_up(sets_);
    tables_ = out_.count();
    table_ = {};
}

// Two groups of table "a" and then one of "b" give a table count of 2, with 2 groups under "a" and
// 1 under "b". table_ is only a view, so the name must stay in memory until the next add or
// begin_set.
void UpdateWriter::add(std::string_view table, const RowGroup& rows) {
    // A group without rows leaves no trace, not even its table's name, and empty() stays true.
    if (rows.inserts.empty() && rows.deletes.empty()) return;
    if (table != table_) {
        out_.count_up(tables_);
        out_.text(table_ = table);
        groups_ = out_.count();
    }
    empty_ = false;
    out_.count_up(groups_);
    out_.u8(static_cast<std::uint8_t>(rows.events ? GroupTag::events : GroupTag::rows));
    write_rows(out_, rows.inserts);
    if (!rows.events) write_rows(out_, rows.deletes);
}

}  // namespace local_world
