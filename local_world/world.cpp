#include "local_world/world.h"

#include <atomic>

#include "local_world/secrets.h"

namespace local_world {
namespace {

// Nobody walks through the margin of a crowd's limits meanwhile. Those far away are told of with every second beat, and
// whenever the viewer looks around: so it knows the same of everyone when somebody comes near.
constexpr std::size_t beats_between_looks = 6, beats_between_news_from_afar = 2;
static_assert(beats_between_looks % beats_between_news_from_afar == 0);

constexpr std::size_t most_query_sets = 16;
constexpr std::int64_t joins_within_msec = 30'000;  // a game gives up sooner
constexpr float longest_step = 0.25f;               // seconds

Frame frame(Bytes bytes) { return std::make_shared<const Bytes>(std::move(bytes)); }

}  // namespace

std::unique_ptr<Listener> World::meet(Line& line) {
    struct Guest final : Listener {
        Guest(World& entered, Visitor& self) : world(entered), visitor(self) {}
        ~Guest() override { world.disconnect(visitor); }
        std::function<void()> receive(ByteView message) override {
            return [this, read = read_game_message(message)] { world.receive(visitor, read); };
        }

        World& world;
        Visitor& visitor;
    };
    WideNumber<32> identity{};
    WideNumber<16> connection{};
    fill_random(identity);
    fill_random(connection);
    return std::make_unique<Guest>(*this, connect(line, identity, connection));
}

Visitor& World::connect(Line& line, const WideNumber<32>& identity, const WideNumber<16>& connection) {
    Visitor& visitor = *visitors_.emplace_back(std::make_unique<Visitor>());
    visitor.identity = wide_text(identity);
    visitor.actor = wide_text(connection);
    visitor.self = tables.crowd.being(visitor.actor);
    visitor.turn = visitors_.size();  // to look around takes long, so they do it one after the other
    visitor.line = &line;
    visitor.joins_until = now() + joins_within_msec;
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
    step_ = std::clamp(static_cast<float>(now() - std::exchange(beat_at_, now())) / 1000, 0.f, longest_step);
    transact([this] { beating.emit(); });
    tables.crowd.gather(tables);
    for (const auto& visitor : visitors_) {
        if (visitor->query_sets.empty()) continue;
        visitor->hears_afar = ++visitor->turn % beats_between_news_from_afar == 0;
        tell(*visitor, visitor->turn % beats_between_looks == 0);
    }
    const std::uint64_t known = std::exchange(told_, transactions_);  // to everybody, also of those far away
    for (AnyTable* table : tables.all()) table->forget_news(known);
    send_off_idlers();
}

// Who takes a line and doesn't play.
void World::send_off_idlers() {
    for (const auto& visitor : visitors_)
        if (!visitor->account && now() >= visitor->joins_until) {
            visitor->line->hang_up(Goodbye::refused, "Not joined in time");
            visitor->joins_until = now() + joins_within_msec;  // it may take a moment to go
        }
}

void World::receive(Visitor& visitor, const std::optional<GameMessage>& message) {
    if (!message)
        visitor.line->hang_up(Goodbye::refused, "Malformed message");
    else if (const auto* reducer = std::get_if<CallReducer>(&*message))
        call(visitor, *reducer);
    else
        subscribe(visitor, std::get<Subscribe>(*message));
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
        // The caller needn't wait for the beat, as everyone else does.
        UpdateWriter news = reducer_changed(message.request);
        visitor.hears_afar = false;
        if (end_transaction()) write_news(visitor, {}, news);
        answer(news.empty() ? reducer_done(message.request) : news.take());
    }
}

void World::subscribe(Visitor& visitor, const Subscribe& message) {
    const auto refuse = [&](std::string_view reason) {
        visitor.line->send(frame(subscription_error(message.query_set, reason)));
    };
    if (!visitor.account) return refuse("Join the world first");
    if (refused_query_sets.contains(message.query_set)) return refuse("Query set refused");
    if (visitor.query_sets.contains(message.query_set)) return refuse("Query set already in use");
    if (visitor.query_sets.size() >= most_query_sets) return refuse("Too many query sets");

    constexpr std::string_view start = "SELECT * FROM ";
    std::vector<AnyTable*> selected;
    std::set<const AnyTable*> known;
    for (const auto& [id, tables_of_set] : visitor.query_sets) known.insert(tables_of_set.begin(), tables_of_set.end());
    for (const std::string& query : message.queries) {
        AnyTable* table =
            query.starts_with(start) ? tables.find(std::string_view(query).substr(start.size())) : nullptr;
        if (!table) return refuse("Unknown query");
        if (!known.insert(table).second) return refuse("Table already subscribed to");
        selected.push_back(table);
    }
    tables.crowd.gather(tables);
    visitor.hears_afar = true;
    tell(visitor, true);  // rows that come now are known from now on
    std::vector<TableRows> rows;
    for (const AnyTable* table : selected) rows.push_back({table->name(), table->rows_for(visitor)});
    visitor.query_sets[message.query_set] = std::move(selected);
    visitor.line->send(frame(subscribe_applied(message.query_set, rows)));
}

bool World::end_transaction() {
    bool changed = false;
    for (AnyTable* table : tables.all()) changed |= table->end_transaction(transactions_ + 1);
    transactions_ += changed;
    return changed;
}

// What the visitor doesn't know yet of those around it, and then whoever comes or goes.
void World::write_news(Visitor& visitor, const Passage& passage, UpdateWriter& out) {
    for (const auto& [id, selected] : visitor.query_sets) {
        out.begin_set();
        for (const AnyTable* table : selected) {
            rows_.clear();
            table->news_for(visitor, rows_);
            out.add(table->name(), rows_);
            rows_.clear();
            table->rows_about(passage, visitor, rows_);
            out.add(table->name(), rows_);
        }
    }
    visitor.heard = transactions_;
    if (visitor.hears_afar) visitor.heard_afar = transactions_;
}

void World::tell(Visitor& visitor, bool looks_around) {
    if (visitor.told.use_count() == 1)
        std::atomic_thread_fence(std::memory_order_acquire);  // the line's thread has let go of it
    else  // it is still being sent, or there was none: with room for as much
        visitor.told = std::make_shared<Bytes>(visitor.told ? visitor.told->size() : 0);
    UpdateWriter news = transaction_update(std::move(*visitor.told));
    if (looks_around) {
        const PlayerRow* row = tables.players.find(visitor.actor);
        std::vector<Neighbour> near;
        if (row) near = tables.crowd.around(visitor.self, row->place);
        write_news(visitor, visitor.passage_to(near), news);
        visitor.turn_to(std::move(near));
    } else {
        write_news(visitor, {}, news);
    }
    *visitor.told = news.take();
    if (!news.empty()) visitor.line->send(visitor.told);
}

void World::undo() {
    for (AnyTable* table : tables.all()) table->undo();
}

Visitor* World::visitor_of(std::int64_t account) const {
    const auto found = std::ranges::find(visitors_, account, [](const auto& visitor) { return visitor->account; });
    return found == visitors_.end() ? nullptr : found->get();
}

}  // namespace local_world
