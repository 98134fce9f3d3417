// What the pictures of enemies hold in memory, without the graphics card's: as they are read, and once all were seen.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "bench/data.h"
#include "game/mobs/mob_atlas.h"

namespace {

using namespace engine;

// Loads an atlas of enemies, asks for the picture of every frame in its manifest, and notes how
// far the heap has grown after each stage. Both counters are measured from the same start, so
// seen_MB includes read_MB.
double megabytes() {
    // glibc counts blocks inside its arenas in uordblks and large ones that it maps separately in
    // hblkhd; big buffers would be missed without the second.
    const auto held = mallinfo2();
    return static_cast<double>(held.uordblks + held.hblkhd) / 1e6;
}

void memory_of(benchmark::State& state, const std::string& who) {
    const std::string file = "ports/anime-art-direction-v1/" + who + "-mobs-v1.json";
    const Json manifest = bench::sound(bench::package().read_json(file));
    const SystemClock clock;
    Scheduler scheduler(clock);
    for (auto _ : state) {
        const double before = megabytes();
        std::shared_ptr<const game::MobAtlas> atlas;
        Tasks tasks;
        // The lambda captures nothing: its parameters live in the coroutine's frame, while
        // captures would be gone with the lambda itself after this statement. The atlas is passed
        // by reference and outlives the loop below.
        tasks.start([](Scheduler& frames, std::string name, auto& read) -> Task<> {
            read = bench::sound(co_await game::MobAtlas::load(bench::package(), frames, std::move(name)));
        }(scheduler, file, atlas));
        while (!tasks.empty()) scheduler.run();
        state.counters["read_MB"] = megabytes() - before;
        for (const auto& [clip, frames] : manifest["clips"].items()) {  // "profile/facing/name"
            // Cuts at the first two slashes: in "a/bc/d" they are at 1 and 4, so the facing is the
            // 2 letters from 2.
            const std::size_t first = clip.find('/'), second = clip.find('/', first + 1);
            const auto facing = game::facing_by_name(std::string_view(clip).substr(first + 1, second - first - 1));
            for (const game::MobFrame& frame :
                 atlas->clip(clip.substr(0, first), facing, clip.substr(second + 1))->frames)
                benchmark::DoNotOptimize(atlas->picture(frame));
        }
        state.counters["seen_MB"] = megabytes() - before;
    }
}
// A single pass, since memory kept from an earlier one could hide some of the growth.
BENCHMARK_CAPTURE(memory_of, meadow, std::string("meadow"))->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(memory_of, king, std::string("king"))->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(memory_of, sluice, std::string("sluice"))->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(memory_of, foreman, std::string("foreman"))->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
