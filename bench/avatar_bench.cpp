// What figures cost when they are first seen: reading all that is known of them, dressing one, and its first steps and
// blows.
#include <benchmark/benchmark.h>

#include "bench/data.h"
#include "game/avatar/avatar.h"

namespace {

using namespace game;
using bench::package;

std::shared_ptr<Wardrobe> open_wardrobe() {
    return bench::sound(engine::at_once([](engine::Scheduler& frames) { return Wardrobe::load(package(), frames); }));
}

Loadout newcomer(const Wardrobe& wardrobe) {
    Loadout worn{.armor = wardrobe.resolver().pieces_of("verdant_set"), .weapon = "tamrik"};
    worn.armor.insert(worn.armor.begin(), "hair_short_brown");
    return worn;
}

void open(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(open_wardrobe());
}
BENCHMARK(open)->Unit(benchmark::kMillisecond);

// From nothing read to the first picture of a movement, as everybody sees it once from each side.
void first(benchmark::State& state, const char* animation, bool prepared) {
    for (auto _ : state) {
        state.PauseTiming();
        const auto wardrobe = open_wardrobe();
        Avatar avatar(wardrobe);
        if (prepared) {
            (void)avatar.set_loadout(newcomer(*wardrobe));
            avatar.present({});
            for (int frame = 0; frame < 30; ++frame) avatar.prepare_deeds();
        }
        state.ResumeTiming();
        (void)avatar.set_loadout(newcomer(*wardrobe));
        avatar.present({.animation = animation});
    }
}
BENCHMARK_CAPTURE(first, step, "walk", false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(first, blow, "strike1", false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(first, blow_of_the_player, "strike1", true)->Unit(benchmark::kMillisecond);

}  // namespace
