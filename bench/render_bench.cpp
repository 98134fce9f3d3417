// What the land costs with 40 figures who walk about and 400 things around them: the game's own share of a frame, and
// all of it with a software renderer.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <ctime>

#include "bench/data.h"
#include "bench/land_scene.h"
#include "engine/canvas/batches.h"
#include "engine/canvas/canvas.h"
#include "engine/host/egl_context.h"
#include "game/places/places.h"

namespace {

using namespace engine;
using bench::package;

constexpr int width = 1280, height = 720;

bench::LandScene& scene() {
    static const auto loaded = bench::sound(bench::LandScene::load(package()));
    return *loaded;
}

void write_frame(DrawList& list, double seconds) {
    scene().character = {10.8 + std::sin(seconds * 0.3) * 5, 9.2 + std::sin(seconds * 0.17) * 4};
    scene().update(seconds);
    list.clear();
    scene().draw(Painter(list), {width, height});
}

void own_share(benchmark::State& state) {
    scene().invite(40);
    DrawList list;
    Batches batches;
    double seconds = 0;
    for (auto _ : state) {
        write_frame(list, seconds += 1.0 / 60);
        batches.arrange(list);
    }
    state.counters["batches"] = double(batches.batches().size());
}
BENCHMARK(own_share)->Unit(benchmark::kMillisecond);

void whole_frame(benchmark::State& state) {
    scene().invite(static_cast<int>(state.range(0)));
    scene().landscape->lighting().set_night(state.range(1) != 0);
    const auto context = EglContext::create(width, height);
    Canvas canvas;
    DrawList list;
    double seconds = 0;
    const auto draw = [&] {
        write_frame(list, seconds += 1.0 / 60);
        canvas.draw(list, {width, height}, width, height, Color::rgb(0));
        glFinish();
    };
    for (int i = 0; i < 300; ++i) draw();  // until most pictures of the walkers have been seen
    for (auto _ : state) draw();
    state.counters["calls"] = canvas.last_cost().draw_calls;
    state.counters["uploaded"] = canvas.last_cost().uploaded_bytes;
    state.counters["frames"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
}
BENCHMARK(whole_frame)
    ->ArgNames({"figures", "night"})
    ->Args({0, 0})
    ->Args({40, 0})
    ->Args({40, 1})
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

// What stands between the player and the world, and the longest that it holds up a frame.
void load_land(benchmark::State& state) {
    const SystemClock clock;
    Scheduler scheduler(clock);
    const auto places = bench::sound(game::Places::load(package()));
    double longest = 0;
    for (auto _ : state) {
        Tasks tasks;
        tasks.start([](Scheduler& frames, const game::Place& outdoors) -> Task<> {
            bench::sound(co_await game::Landscape::load(package(), frames, outdoors));
        }(scheduler, places.outdoors()));
        while (!tasks.empty()) {
            const std::clock_t before = std::clock();  // of the processor: others may use the machine
            scheduler.run();
            longest = std::max(longest, double(std::clock() - before) / CLOCKS_PER_SEC);
        }
    }
    state.counters["longest_ms"] = longest * 1000;
}
BENCHMARK(load_land)->Unit(benchmark::kMillisecond);

}  // namespace
