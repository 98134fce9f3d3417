// What a floor of the tower costs while one walks about: the game's own share of a frame, all of it with a software
// renderer, and how long reading it holds up a frame. People cost the same everywhere: crowded_fight has them.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <ctime>

#include "bench/data.h"
#include "engine/canvas/batches.h"
#include "engine/canvas/canvas.h"
#include "engine/host/egl_context.h"
#include "game/tower/tower_floor.h"

namespace {

using namespace engine;
using bench::package;

constexpr int width = 1280, height = 720;

// `longest`: seconds of a frame that it took.
std::unique_ptr<game::TowerFloor> read_floor(double& longest) {
    const SystemClock clock;
    Scheduler scheduler(clock);
    std::unique_ptr<game::TowerFloor> floor;
    Tasks tasks;
    tasks.start([](Scheduler& frames, std::unique_ptr<game::TowerFloor>& out) -> Task<> {
        out = bench::sound(
            co_await game::TowerFloor::load(package(), frames, "ports/exterior-facade-v1/floor-1.json", 0));
    }(scheduler, floor));
    while (!tasks.empty()) {
        const std::clock_t before = std::clock();  // of the processor: others may use the machine
        scheduler.run();
        longest = std::max(longest, double(std::clock() - before) / CLOCKS_PER_SEC);
    }
    return floor;
}

class Walk {
public:
    void write_frame(DrawList& list) {
        seconds_ += 1.0 / 60;
        view_.focus = {std::sin(seconds_ * 0.3) * 8, -17 + std::sin(seconds_ * 0.17) * 5};
        list.clear();
        floor_->draw(Painter(list), game::ScreenMapping(view_, {0, 0, width, height}, {width / 2, 576}), seconds_);
    }

private:
    double longest_ = 0, seconds_ = 0;
    std::unique_ptr<game::TowerFloor> floor_ = read_floor(longest_);
    game::Navigation view_{*game::HorizonCamera::load(package()), *game::NavigationPolicy::load(package())};
};

void own_share(benchmark::State& state) {
    Walk walk;
    DrawList list;
    Batches batches;
    for (auto _ : state) {
        walk.write_frame(list);
        batches.arrange(list);
    }
    state.counters["batches"] = double(batches.batches().size());
}
BENCHMARK(own_share)->Unit(benchmark::kMicrosecond);

void whole_frame(benchmark::State& state) {
    const auto context = EglContext::create(width, height);
    Canvas canvas;
    Walk walk;
    DrawList list;
    for (auto _ : state) {
        walk.write_frame(list);
        canvas.draw(list, {width, height}, width, height, Color::rgb(0x142c30));
        glFinish();
    }
    state.counters["calls"] = canvas.last_cost().draw_calls;
}
BENCHMARK(whole_frame)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

void load_floor(benchmark::State& state) {
    double longest = 0;
    for (auto _ : state) read_floor(longest);
    state.counters["longest_ms"] = longest * 1000;
}
BENCHMARK(load_floor)->Unit(benchmark::kMillisecond);

}  // namespace
