// What a step of the own character costs on the whole meadow among a hundred bodies, and what an update of the world
// costs before it.
#include <benchmark/benchmark.h>

#include "bench/allocations.h"
#include "bench/data.h"
#include "engine/base/check.h"
#include "engine/base/random.h"
#include "game/movement/contact_solver.h"
#include "game/net/protocol.h"
#include "game/net/wire_writer.h"
#include "game/places/places.h"

namespace game {
namespace {

using bench::package;
using engine::Vec3;

// Times the ContactSolver against a table of bodies. Crowd writes made-up players as wire rows and
// has Tables read them, so they arrive in the form that the solver takes from the net; tables()
// keeps one such crowd for both benchmarks. step() feeds each resulting position into the next
// move and counts allocations, while snapshot() only hands the table over again and again.
constexpr int people = 100;
constexpr Vec3 square{-20001.5, 0, 9.2};

// All of them stand around the square.
struct Crowd {
    Crowd() {
        const WireType& type = protocol.tables.at("world_players");
        engine::Random chance(1);
        for (int i = 0; i < people; ++i) {
            engine::Json fields;
            // Gives every column a value of its kind, so that the writer finds them all; only the
            // name and the position are then replaced.
            for (const WireType::Member& column : type.members)
                fields[column.name] = column.type.kind == WireType::Kind::text      ? engine::Json("")
                                      : column.type.kind == WireType::Kind::boolean ? engine::Json(false)
                                                                                    : engine::Json(0);
            fields["actorId"] = "player-" + std::to_string(i);
            fields["x"] = square.x + chance.between(-8, 8);
            fields["z"] = square.z + chance.between(-8, 8);
            engine::Bytes row;
            WireWriter(row).write(type, &fields);
            engine::check(bool(tables.add_rows("world_players", row)), "the row can be read");
        }
    }
    // Has to stay before tables, which is built from it.
    const Protocol protocol = *Protocol::load(package());
    Tables tables{protocol.tables};
};
const Tables& tables() {
    // Built at the first call. The fixed seed puts everybody in the same spots at each run.
    static const Crowd crowd;
    return crowd.tables;
}

void step(benchmark::State& state) {
    const Places places = *Places::load(package());
    ContactSolver contact = *ContactSolver::load(package());
    contact.go_to(places[0]);
    // No row is called "me", so all hundred bodies are other people to the solver.
    contact.apply_snapshot(tables(), "me");
    Vec3 at = square;
    double angle = 0;
    std::int64_t before = 0, steps = 0;
    for (auto _ : state) {
        // Taken as the 1000th step begins, so the counter covers 299,001 of the 300,000 steps.
        // With fewer than 1000 it would still subtract 0.
        if (++steps == 1000) before = allocations;  // buffers have their size by now
        angle += 0.003;
        // Steps of 0.06 that turn by 0.003 radians make a circle of radius 20 in about 2,094
        // steps, where nothing is in the way.
        at = contact.move(at, at + Vec3(std::cos(angle) * 0.06, 0, std::sin(angle) * 0.06), false).position;
    }
    state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(step)->Iterations(300'000);

void snapshot(benchmark::State& state) {
    ContactSolver contact = *ContactSolver::load(package());
    for (auto _ : state) contact.apply_snapshot(tables(), "me");
}
BENCHMARK(snapshot);

}  // namespace
}  // namespace game
