/*
 * Polls the server for one map and sends what a game master does there, with one request under way
 * at a time. update(), choose() and act() go through ask(), which starts exchange(); the answer
 * passes through take(), then a deed that waited is sent, then listeners are told. question_
 * advances on opening, closing and choosing, so an answer to an earlier question is dropped. While
 * stale_ is set, act() does nothing.
 */
#include "game/masters/map_reader.h"

#include "game/ui/labels.h"

namespace game {

using engine::Json;
using State = StateLine::State;

namespace {

constexpr double at_once = 0.3;  // seconds: whatever is read within them needs no notice

}  // namespace

engine::Result<MapReader::Policy> MapReader::Policy::load(const engine::Package& package) {
    return engine::read_document(
        package, "ports/gm-map-console-v1/definition-v2.json", [](const engine::JsonReader& read) {
            Policy policy{read["path"].text(), read["pollSeconds"].number(), read["categories"].texts()};
            // Only the number of lists is checked here, not what they are called.
            if (policy.lists.size() != live_kinds)
                read["categories"].refuse("must name players, mobs, bosses, actors, events");
            return policy;
        });
}

MapReader::MapReader(WorldConnection& connection, const MasterGate& gate, Policy policy)
    : connection_(connection), gate_(gate), policy_(std::move(policy)) {}

void MapReader::open() {
    // A request from before a close may still be under way. Then the refresh() below sends
    // nothing, and exchange() asks anew when that one returns.
    question_.advance();
    open_ = stale_ = true;
    until_poll_ = policy_.poll_seconds;
    until_reread_ = 0;
    say(State::busy, "Waiting for server");
    refresh();
}

void MapReader::close() {
    // asks_ stays as it is, because the request isn't called back. chosen_ stays too, so the next
    // opening asks for the same map.
    question_.advance();
    open_ = false;
    stale_ = true;
    next_.reset();
    map_.reset();
    choices_.clear();
}

void MapReader::update(double dt) {
    if (!open_) return;
    until_poll_ -= dt;
    until_reread_ -= dt;
    if (asks_ == Asks::nothing) {
        if (until_poll_ > 0) return;
        until_poll_ = policy_.poll_seconds;
        return refresh();
    }
    // Compared before and after adding dt, so the notice comes once, in the update that crosses
    // the limit: 0.29 s plus 0.02 s does it. Quicker answers pass without it.
    const bool was_slow = slow();
    waits_ += dt;
    if (was_slow || !slow()) return;
    say(State::busy, "Reading live server map…");
    tell();
}

bool MapReader::slow() const { return asks_ != Asks::nothing && waits_ >= at_once; }

void MapReader::refresh() {
    Json body = {{"action", "read"}};
    if (!chosen_.empty()) body["mapId"] = chosen_;
    ask(Asks::news, std::move(body));
}

void MapReader::choose(const std::string& map) {
    // Makes an answer still on its way count for nothing. If there is one, refresh() below has no
    // effect, and exchange() asks for the new map once it arrives.
    question_.advance();
    stale_ = true;
    next_.reset();
    map_.reset();
    chosen_ = map;
    say(State::busy, "Reading live server map…");
    refresh();
    tell();
}

void MapReader::act(std::string action, LiveKind kind, std::string id) {
    // A second deed is dropped while one is under way. During a reading the latest deed waits in
    // next_ and replaces one that waited before.
    if (!map_ || stale_ || asks_ == Asks::deed) return;
    if (asks_ == Asks::news) {
        next_ = {std::move(action), kind, std::move(id)};
        return;
    }
    const std::vector<LiveEntry>& entries = map_->group(kind).entries;
    // Looked up at the time of sending, so a deed that waited carries the version from the newest
    // reading. If its entry has gone meanwhile, nothing is sent.
    const auto entry = std::ranges::find(entries, id, &LiveEntry::id);
    if (entry == entries.end()) return;
    ask(Asks::deed, {{"action", std::move(action)},
                     {"mapId", chosen_},
                     {"actorId", std::move(id)},
                     {"expectedUpdatedAt", entry->seen.updated_at},
                     {"expectedVersion", entry->seen.version}});
}

void MapReader::ask(Asks what, Json body) {
    if (asks_ != Asks::nothing || !open_ || !gate_.open()) return;
    asks_ = what;
    waits_ = 0;
    tasks_.start(exchange(std::move(body)));
}

engine::Task<> MapReader::exchange(Json body) {
    // Both are taken before the wait, so that afterwards they tell whether the question and the
    // access are still those of the start.
    const engine::Guard current(question_);
    const MasterGate::Pass pass = gate_.pass();
    const ApiResult answer = co_await connection_.api(policy_.path, std::move(body));
    // Has to come before everything below, since ask() refuses while something is under way.
    asks_ = Asks::nothing;
    if (!current.holds() || !pass.holds()) {  // another map was chosen meanwhile
        refresh();
        co_return;
    }
    until_poll_ = policy_.poll_seconds;
    take(answer);
    // next_ is emptied before act() runs, because act() fills it again if take() has started
    // another reading.
    if (std::optional<Deed> next = std::exchange(next_, {}))
        act(std::move(next->action), next->kind, std::move(next->id));
    tell();
}

void MapReader::take(const ApiResult& answer) {
    const std::string error = answer.failed ? answer.error : engine::text_or(answer.data, "error");
    if (!error.empty()) {
        // The old map stays to be looked at, but no deeds are accepted until a reading succeeds.
        stale_ = true;
        return say(State::stale, "STALE / " + error);
    }
    if (engine::bool_or(answer.data, "refreshRequired", false)) {
        // Limits the extra readings: with a poll every 2 s, a second such answer within 2 s of the
        // first starts none.
        if (until_reread_ > 0) return;  // the next poll does it
        until_reread_ = policy_.poll_seconds;
        return refresh();
    }
    // Both parts are checked before anything is replaced, so a malformed answer leaves the former
    // map and choices in place.
    const Json *selected = engine::find(answer.data, "selected"), *maps = engine::find(answer.data, "maps");
    if (!selected || !selected->is_object() || !maps || !maps->is_array()) {
        stale_ = true;
        return say(State::failed, "Live map data unavailable");
    }
    stale_ = false;
    map_ = LiveMap::read(*selected, policy_.lists);
    // If the server made the choice, later readings ask for that same map by its id.
    chosen_ = map_->id;
    choices_.clear();
    for (const Json& map : *maps) {
        const Json* counts = engine::find(map, "counts");
        choices_.push_back({engine::text_or(map, "id"),
                            fmt::format("{} · {}", engine::text_or(map, "name"),
                                        counted(counts ? engine::integer_or(*counts, "players", 0) : 0, "player"))});
    }
    say(State::good, "Live · " + map_->summary);
}

void MapReader::say(State state, std::string words) {
    state_ = state;
    words_ = std::move(words);
}

void MapReader::tell() const {
    if (open_ && on_news) on_news();
}

}  // namespace game
