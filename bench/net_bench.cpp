// What the world's updates cost: reading rows, applying changes to small and large tables, publishing movement.
#include <benchmark/benchmark.h>

#include "bench/allocations.h"
#include "engine/net/scripted.h"
#include "game/net/movement.h"
#include "game/net/tables.h"
#include "game/net/world_socket.h"

namespace game {
namespace {

using engine::Bytes;
using engine::ByteView;
using engine::Json;

// Times the net code in both directions without a network. For reading, mob() and mobs() write
// enemy rows by the loaded protocol, replacement() wraps them in an update message, and the
// benchmarks feed them to Tables, with MessagePack for comparison. For sending, a pose goes
// through the traffic gate, the encoder and a WorldSocket whose connection is a Sink that drops
// everything. The protocol is loaded once and shared by all of them.
const Protocol& protocol() {
    static const Protocol loaded = *Protocol::load(engine::FolderPackage({"data"}));
    return loaded;
}

// The same number gives the same bytes each time, which replace_rows needs to delete exactly what
// was added. Number 4 is "mob-4" at x 2 and z -1.
Bytes mob(int number) {
    Bytes row;
    WireWriter writer(row);
    // Has a name of its own because the row holds only a view of it until it is written.
    const std::string id = "mob-" + std::to_string(number);
    writer.write(protocol().tables.at("world_mobs"), {{"mobId", std::string_view(id)},
                                                      {"x", number * 0.5},
                                                      {"y", 0.0},
                                                      {"z", number * -0.25},
                                                      {"rotation", 1.5},
                                                      {"health", 80.0},
                                                      {"maxHealth", 100.0},
                                                      {"life", std::int64_t{3}},
                                                      {"hitAt", std::int64_t{1'800'000'000'000}},
                                                      {"hopAt", std::int64_t{1'800'000'000'100}},
                                                      {"attackAt", std::int64_t{0}},
                                                      {"updatedAt", std::int64_t{1'800'000'000'200}}});
    return row;
}

// Rows follow each other with nothing between them, so the reader finds where each ends from the
// column types.
Bytes mobs(int first, int count) {
    Bytes rows;
    for (int i = first; i < first + count; ++i) {
        const Bytes row = mob(i);
        rows.insert(rows.end(), row.begin(), row.end());
    }
    return rows;
}

// Picked by its position among the server's messages, so a protocol with another order needs
// another index here. Writing and decoding both use it and so agree.
const WireType& update_type() { return protocol().server.members[3].type; }

// A message that replaces some rows by others.
Bytes replacement(const Bytes& inserts, const Bytes& deletes) {
    // One group carries both lists, and the deletes are whole rows like the inserts, not just
    // their keys.
    const Json group = {
        {"tag", "PersistentTable"},
        {"value",
         {{"inserts", {{"rowsData", Json::binary(inserts)}}}, {"deletes", {{"rowsData", Json::binary(deletes)}}}}}};
    const Json table = {{"tableName", "world_mobs"}, {"rows", Json::array({group})}};
    const Json set = {{"tables", Json::array({table})}};
    const Json update = {{"querySets", Json::array({set})}};
    Bytes out;
    WireWriter(out).write(update_type(), &update);
    return out;
}

constexpr int batch = 1000;

void rows_from_the_wire(benchmark::State& state) {
    const Bytes rows = mobs(0, batch);
    for (auto _ : state) {
        // New in each pass, so the rows go into an empty table; building and freeing it is part of
        // the time.
        Tables tables(protocol().tables);
        if (!tables.add_rows("world_mobs", rows)) state.SkipWithError("unreadable");
        benchmark::DoNotOptimize(tables);
    }
    state.SetItemsProcessed(state.iterations() * batch);
}
BENCHMARK(rows_from_the_wire);

void rows_from_messagepack(benchmark::State& state) {
    Tables tables(protocol().tables);
    if (!tables.add_rows("world_mobs", mobs(0, batch))) state.SkipWithError("unreadable");
    nlohmann::json all = nlohmann::json::array();
    // Turns the same rows into objects with named columns. Only unpacking them is timed below, and
    // that ends in JSON, not in a table.
    for (const Row& row : tables["world_mobs"]) {
        nlohmann::json object;
        for (const WireType::Member& column : protocol().tables.at("world_mobs").members)
            object[column.name] = nlohmann::json(row.value(tables["world_mobs"].column(column.name)).json());
        all.push_back(std::move(object));
    }
    const std::vector<std::uint8_t> packed = nlohmann::json::to_msgpack(all);
    for (auto _ : state) benchmark::DoNotOptimize(nlohmann::json::from_msgpack(packed));
    state.SetItemsProcessed(state.iterations() * batch);
}
BENCHMARK(rows_from_messagepack);

// Swaps rows back and forth, so that the table keeps its size.
void replace_rows(benchmark::State& state) {
    const int held = static_cast<int>(state.range(0)), changed = static_cast<int>(state.range(1));
    Tables tables(protocol().tables);
    if (!tables.add_rows("world_mobs", mobs(0, held))) state.SkipWithError("unreadable");
    // With 100 held and 10 changed, the old rows are 50 to 59 and the new ones 100 to 109. The new
    // ones aren't in the table yet, and the old ones must be.
    const Bytes old_rows = mobs(held / 2, changed), new_rows = mobs(held, changed);
    const Bytes there = replacement(new_rows, old_rows), back = replacement(old_rows, new_rows);
    // True while the table holds its first rows. The two messages have to alternate, as each
    // deletes what the other inserted.
    bool changed_back = true;
    for (auto _ : state) {
        // Decoding is timed together with applying, as both are needed for each message.
        const auto message = decode(changed_back ? there : back, update_type());
        if (!tables.apply(*message)) state.SkipWithError("unreadable");
        changed_back = !changed_back;
    }
}
BENCHMARK(replace_rows)->ArgNames({"held", "changed"})->Args({100, 10})->Args({100'000, 10})->Args({10'000, 1});

// Is always open, takes every message and reports nothing unsent, so the time measured is the
// game's own and nothing waits for a connection.
struct Sink final : engine::WebSocket {
    State state() const override { return State::open; }
    std::optional<Message> receive() override { return {}; }
    engine::Result<void> send(ByteView, bool) override { return {}; }
    std::size_t unsent_bytes() const override { return 0; }
    void close(int, std::string) override {}
    std::string protocol() const override { return ""; }
    int close_code() const override { return 0; }
    std::string problem() const override { return ""; }
};
struct Sinks final : engine::WebSockets {
    engine::Result<std::unique_ptr<engine::WebSocket>> open(const engine::WebSocketOptions&) override {
        return std::unique_ptr<engine::WebSocket>(std::make_unique<Sink>());
    }
};

void movement_frame(benchmark::State& state) {
    Sinks sinks;
    WorldSocket socket(sinks, protocol());
    if (!socket.open("wss://world.test")) state.SkipWithError("closed");
    const MovementEncoder encoder(protocol().animations);
    TrafficGate gate(*TrafficPolicy::load(engine::FolderPackage({"data"})));
    MovementPose pose{.speed = 3, .clip = "combat_pulse_cast_v1"};
    std::int64_t now = 0, before = 0;
    std::uint32_t sequence = 0;
    for (auto _ : state) {
        // Read before the sequence goes up, so this is the 101st pass and the counter covers the
        // last 999,900.
        if (sequence == 100) before = allocations;  // buffers have their size by now
        pose.position.x += 0.1;
        // The pose moves on by 0.1 and the clock by 50 ms in each pass, so that the gate lets
        // every frame through; one held back ends the benchmark with an error. The last time is
        // 50,000,000, which fits the 32 bits below.
        now += 50;
        if (!gate.accept(pose, now)) state.SkipWithError("held back");
        const auto frame = encoder.encode(pose, ++sequence, static_cast<std::uint32_t>(now));
        if (!socket.prepare_call("move_intent", {{"payload", ByteView(*frame)}})) state.SkipWithError("refused");
        // Each call is finished in the pass that sent it, by the request that send_call returned,
        // so that open calls don't pile up.
        const auto request = socket.send_call(now);
        benchmark::DoNotOptimize(socket.finish_call(*request));
    }
    state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(movement_frame)->Iterations(1'000'000);

}  // namespace
}  // namespace game
