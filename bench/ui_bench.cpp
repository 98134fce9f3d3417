// A page with 300 controls: made, laid out and drawn; drawn again with one change; and drawn again as it was.
#include <benchmark/benchmark.h>

#include "engine/host/headless_host.h"
#include "samples/pages.h"

namespace {

using namespace engine;

struct Page {
    std::unique_ptr<HeadlessHost> host = *HeadlessHost::create();
    Ui ui{*host, samples::theme()};
    Layer& layer = ui.add<Layer>(2);
    DrawList list;

    Page() { samples::add_many_controls(layer, 300); }
    void draw() {
        list.clear();
        ui.update(1.0 / 60);
        ui.draw(Painter(list));
    }
};

void build_and_draw_300_controls(benchmark::State& state) {
    Page page;
    for (auto _ : state) {
        page.layer.clear();
        samples::add_many_controls(page.layer, 300);
        page.draw();
    }
}
BENCHMARK(build_and_draw_300_controls)->Unit(benchmark::kMicrosecond);

void lay_out_and_draw_300_controls(benchmark::State& state) {
    Page page;
    for (auto _ : state) {
        page.layer.each([](Control& control) { control.remeasure(); });
        page.draw();
    }
}
BENCHMARK(lay_out_and_draw_300_controls)->Unit(benchmark::kMicrosecond);

void change_one_of_300_controls(benchmark::State& state) {
    Page page;
    int count = 0;
    auto& label = static_cast<Label&>(*page.layer.children().front()->children().front());
    for (auto _ : state) {
        label.set_text(std::to_string(++count));
        page.draw();
    }
}
BENCHMARK(change_one_of_300_controls)->Unit(benchmark::kMicrosecond);

void keep_300_controls(benchmark::State& state) {
    Page page;
    for (auto _ : state) page.draw();
}
BENCHMARK(keep_300_controls)->Unit(benchmark::kMicrosecond);

}  // namespace
