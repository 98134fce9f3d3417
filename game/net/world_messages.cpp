// What the connection does with each message of the world.
#include "engine/base/output.h"
#include "game/net/world_connection.h"

namespace game {

using engine::Guard;

namespace {

constexpr double confirming_distance = 0.05;  // metres

// A refusal by the world's rules carries a text of the wire's own form.
std::string reducer_error_text(const WireValue& outcome) {
    if (outcome.tag() != "Err") return std::string(outcome.content().text());
    static const WireType text_type = WireType::read({{"tag", "String"}});
    const auto text = decode(outcome.content().bytes(), text_type);
    return text ? std::string(text->text()) : "Malformed reducer error";
}

}  // namespace

void WorldConnection::drain() {
    const Guard here = this_generation();
    while (here.holds()) {
        const auto message = socket_.next_message();
        if (!message) return;
        if (!*message) return disconnect_world(message->error());
        handle(**message);
        check_admission();
    }
}

void WorldConnection::handle(const WireValue& message) {
    const std::string_view kind = message.tag();
    const WireValue content = message.content();
    if (kind == "InitialConnection") {
        if (!identity_.empty()) return;  // said again: the admission is under way
        identity_ = content["identity"]["__identity__"].hex();
        actor_id_ = content["connectionId"]["__connection_id__"].hex();
        tasks_.start(admit());
    } else if (kind == "ReducerResult") {
        reducer_result(content);
    } else if (kind == "SubscribeApplied") {
        subscription_applied(content);
    } else if (kind == "TransactionUpdate") {
        apply(content);
    } else if (kind == "SubscriptionError") {
        // A feature that the world doesn't serve stays off; without the main set there is no world.
        const std::int64_t set = content["querySetId"]["id"].integer();
        if (set >= 2 && set <= 4)
            supported_[static_cast<std::size_t>(set)] = false;
        else
            disconnect_world(std::string(content["error"].text()));
    }
}

void WorldConnection::reducer_result(const WireValue& result) {
    const int request = static_cast<int>(result["requestId"].integer());
    const WireValue outcome = result["result"];
    const bool changed = outcome.tag() == "Ok", succeeded = changed || outcome.tag() == "OkEmpty";
    const bool joins = request == join_request_;
    const std::string reducer = socket_.finish_call(request);
    const Guard here = this_generation();
    if (!succeeded) {
        const std::string error = reducer_error_text(outcome);
        if (joins)
            disconnect_world("Admission failed: " + error);
        else
            command_error.emit({reducer, error});
    }
    if (changed) apply(outcome.content()["transactionUpdate"]);
    if (succeeded && joins && here.holds()) subscribe_world();
    if (reducer.empty()) return;
    command_completed.emit(reducer, succeeded);
    reducer_completed.emit(reducer, changed);
}

void WorldConnection::subscribe_world() {
    supported_.fill(false);
    for (const QuerySet& set : data_.protocol.query_sets)
        if (const auto sent = socket_.subscribe(set); !sent) return fail_to_send(sent.error());
}

void WorldConnection::subscription_applied(const WireValue& answer) {
    const Guard here = this_generation();
    answer["rows"]["tables"].each([&](const WireValue& table) {
        if (!here.holds()) return;
        const auto added = tables_.add_rows(table["table"].text(), table["rows"]["rowsData"].bytes());
        if (!added) disconnect_world(added.error());
    });
    if (!here.holds()) return;
    const std::int64_t set = answer["querySetId"]["id"].integer();
    if (set < 2 || set > 4) return main_set_applied();
    supported_[static_cast<std::size_t>(set)] = true;
    snapshot.emit(tables_);
}

void WorldConnection::main_set_applied() {
    const Guard here = this_generation();
    world_ready_ = true;
    started_ = now();
    heartbeat_at_ = started_ + 10'000;
    status_changed.emit({"Connected · shared web + Android world", true});
    admitted.emit(actor_id_);
    snapshot.emit(tables_);
    if (!here.holds()) return;  // a listener has left the world
    renewal_.start(now());
    status_changed.emit({"Connected · Android starting room", true});
    ++diagnostics_.ready;
    engine::print_line("ENTRY_WORLD_READY");
}

void WorldConnection::apply(const WireValue& transaction_update) {
    if (const auto applied = tables_.apply(transaction_update); !applied) return disconnect_world(applied.error());
    confirm_movement();
    snapshot.emit(tables_);
}

// One line a session, for whoever watches from outside: the world has moved the own character.
void WorldConnection::confirm_movement() {
    const Table& players = tables_["world_players"];
    const Row* own = movement_confirmed_ ? nullptr : players.find(players.column("actorId"), actor_id_);
    if (!own) return;
    const engine::Vec3 position{own->number(players.column("x")), own->number(players.column("y")),
                                own->number(players.column("z"))};
    movement_confirmed_ = seen_position_ && (position - *seen_position_).length() > confirming_distance;
    seen_position_ = position;
    if (movement_confirmed_) engine::print_line("NATIVE_MOVEMENT_CONFIRMED");
}

bool WorldConnection::character_ready() const {
    const Table &players = tables_["world_players"], &fighters = tables_["world_combat_actors_v1"];
    if (!world_ready_ || !players.find(players.column("actorId"), actor_id_)) return false;
    const Column actor = fighters.column("actorId"), state = fighters.column("state");
    return std::any_of(fighters.begin(), fighters.end(), [&](const Row& row) {
        if (row.text(actor) != actor_id_) return false;
        const engine::JsonValue document = row.document(state);
        return document["health"] && document["mana"] && number_or(document, "maxMana", 0) > 0;
    });
}

void WorldConnection::check_admission() {
    if (!recovery_.wants_world || admission_complete_ || !character_ready()) return;
    admission_complete_ = true;
    if (recovery_.recovery_pending) ++diagnostics_.recovered_count;
    recovery_.admitted(session_profile().id);
    interrupted_ = false;
    recovery_changed.emit();
}

}  // namespace game
