#include "local_world/world.h"

namespace local_world {
namespace {

using Selection = std::map<std::uint32_t, std::vector<AnyTable*>>;
using Changes = std::map<const AnyTable*, TableChanges>;

bool empty(const TableChanges::Rows& rows) { return rows.inserts.empty() && rows.deletes.empty(); }

// What a game that sees these tables learns of the changes: those for everyone, and its own.
std::vector<SetUpdate> select(const Changes& changes, const Selection& selection, const std::string& actor) {
    std::vector<SetUpdate> update;
    for (const auto& [id, tables] : selection) {
        SetUpdate set;
        for (const AnyTable* table : tables) {
            const auto found = changes.find(table);
            if (found == changes.end()) continue;
            TableUpdate rows{table->name(), {}};
            rows.groups.reserve(2);
            const auto add = [&rows](const TableChanges::Rows& group) {
                if (!empty(group)) rows.groups.push_back({false, group.inserts, group.deletes});
            };
            add(found->second.everyone);
            for (const auto& [owner, others] : found->second.others)
                if (owner != actor) add(others);
            if (const auto own = found->second.owners.find(actor); own != found->second.owners.end()) add(own->second);
            if (!rows.groups.empty()) set.push_back(std::move(rows));
        }
        if (!set.empty()) update.push_back(std::move(set));
    }
    return update;
}

Frame frame(Bytes bytes) { return std::make_shared<const Bytes>(std::move(bytes)); }

}  // namespace

Visitor& World::connect(Line& line, const WideNumber<32>& identity, const WideNumber<16>& connection) {
    Visitor& visitor = *visitors_.emplace_back(std::make_unique<Visitor>());
    visitor.identity = wide_text(identity);
    visitor.actor = wide_text(connection);
    visitor.line = &line;
    line.send(frame(initial_connection(identity, connection)));
    return visitor;
}

void World::disconnect(Visitor& visitor) {
    const auto found =
        std::ranges::find_if(visitors_, [&visitor](const auto& other) { return other.get() == &visitor; });
    const std::unique_ptr<Visitor> gone = std::move(*found);
    visitors_.erase(found);
    transact([&] { left.emit(*gone); });
}

void World::beat() {
    transact([this] { beating.emit(); });
}

void World::receive(Visitor& visitor, ByteView message) {
    const std::optional<GameMessage> parsed = read_game_message(message);
    if (!parsed)
        visitor.line->hang_up(Goodbye::refused, "Malformed message");
    else if (const auto* reducer = std::get_if<CallReducer>(&*parsed))
        call(visitor, *reducer);
    else
        subscribe(visitor, std::get<Subscribe>(*parsed));
}

void World::call(Visitor& visitor, const CallReducer& message) {
    const auto answer = [&](Bytes bytes) { visitor.line->send(frame(std::move(bytes))); };
    const auto found = calls_.find(message.reducer);
    if (found == calls_.end()) return answer(reducer_failed(message.request, "Unknown reducer"));
    if (found->second.before_joining != (visitor.account == 0))
        return answer(
            reducer_refused(message.request, visitor.account ? "Already in the world" : "Join the world first"));
    WireReader arguments(message.arguments);
    const Result<Outcome> outcome = found->second.run(visitor, arguments);
    if (!outcome) {
        undo();
        answer(reducer_refused(message.request, outcome.error()));
    } else if (*outcome == Outcome::malformed) {
        answer(reducer_failed(message.request, "Malformed arguments"));
    } else {
        publish(&visitor, message.request);
    }
}

void World::subscribe(Visitor& visitor, const Subscribe& message) {
    const auto refuse = [&](std::string_view reason) {
        visitor.line->send(frame(subscription_error(message.query_set, reason)));
    };
    if (!visitor.account) return refuse("Join the world first");
    if (refused_query_sets.contains(message.query_set)) return refuse("Query set refused");
    if (visitor.query_sets.contains(message.query_set)) return refuse("Query set already in use");

    constexpr std::string_view start = "SELECT * FROM ";
    std::vector<AnyTable*> selected;
    std::vector<TableRows> rows;
    for (const std::string& query : message.queries) {
        AnyTable* table =
            query.starts_with(start) ? tables.find(std::string_view(query).substr(start.size())) : nullptr;
        if (!table) return refuse("Unknown query");
        selected.push_back(table);
        rows.push_back({table->name(), table->rows_for(visitor.actor)});
    }
    visitor.query_sets[message.query_set] = std::move(selected);
    visitor.line->send(frame(subscribe_applied(message.query_set, rows)));
}

// Ends a transaction: everyone learns what it changed, the caller as the answer to the call. Games that see the same
// tables share one message, unless a change is for one of them alone.
void World::publish(Visitor* caller, std::uint32_t request) {
    Changes changes;
    std::set<std::string> owners;
    for (AnyTable* table : tables.all()) {
        if (!table->changed()) continue;
        TableChanges change = table->take_changes();
        for (const auto& [owner, rows] : change.owners) owners.insert(owner);
        for (const auto& [owner, rows] : change.others) owners.insert(owner);
        changes.emplace(table, std::move(change));
    }
    if (caller) {
        const std::vector<SetUpdate> update = select(changes, caller->query_sets, caller->actor);
        caller->line->send(frame(reducer_done(request, update)));
    }
    if (changes.empty()) return;

    std::map<Selection, Frame> shared;
    for (const auto& visitor : visitors_) {
        if (visitor.get() == caller || visitor->query_sets.empty()) continue;
        const bool alone = owners.contains(visitor->actor);
        Frame own;
        Frame& message = alone ? own : shared[visitor->query_sets];
        if (!message) {
            const std::vector<SetUpdate> update = select(changes, visitor->query_sets, visitor->actor);
            message = frame(update.empty() ? Bytes{} : transaction_update(update));
        }
        if (!message->empty()) visitor->line->send(message);
    }
}

void World::undo() {
    for (AnyTable* table : tables.all()) table->undo();
}

Visitor* World::visitor_of(std::int64_t account) const {
    const auto found = std::ranges::find(visitors_, account, [](const auto& visitor) { return visitor->account; });
    return found == visitors_.end() ? nullptr : found->get();
}

Visitor* World::visitor_named(std::string_view actor) const {
    const auto found =
        std::ranges::find(visitors_, actor, [](const auto& visitor) { return std::string_view(visitor->actor); });
    return found == visitors_.end() ? nullptr : found->get();
}

}  // namespace local_world
