// What a busy frame costs: writing the draw list, sorting and joining it, and all of it with the graphics card's work.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <fstream>
#include <iterator>
#include <random>

#include "engine/canvas/batches.h"
#include "engine/canvas/canvas.h"
#include "engine/host/egl_context.h"

namespace {

using namespace engine;

constexpr int width = 1280, height = 720;

struct Sprite {
    int atlas, order;
    float x, y, u, v;
};
constexpr int sprite_size = 16, atlas_size = 1024, atlas_count = 4;

// 20,000 sprites of a few atlases, with the draw orders of things that stand on the ground.
const std::vector<Sprite>& sprites() {
    static const std::vector<Sprite> made = [] {
        // The fixed seed gives every run the same sprites, so that times can be compared.
        std::mt19937 random(7);
        // Gives 0 to limit − 1: a sprite's left edge is at most 1263, and it ends inside the 1280
        // pixels. With 20,000 sprites on 1600 draw orders, 12 or 13 share one on average, and
        // sorting has neighbours to join.
        auto below = [&](int limit) { return int(random() % unsigned(limit)); };
        std::vector<Sprite> all(20'000);
        for (Sprite& s : all)
            s = {below(atlas_count),
                 1500 + below(1600),
                 float(below(width - sprite_size)),
                 float(below(height - sprite_size)),
                 float(below(atlas_size - sprite_size)),
                 float(below(atlas_size - sprite_size))};
        return all;
    }();
    return made;
}

const std::vector<TextureRef>& atlases() {
    static const std::vector<TextureRef> made = [] {
        std::vector<TextureRef> all;
        for (int i = 0; i < atlas_count; ++i) {
            Image image(atlas_size, atlas_size);
            // The product is taken before the shift and cut to a byte: byte 100 of the first atlas
            // is 700 >> 5 = 21. The factor grows with i, so the atlases differ.
            for (std::size_t p = 0; p < image.pixels.size(); ++p) image.pixels[p] = std::uint8_t(p * (7 + i) >> 5);
            all.push_back(std::make_shared<Texture>(std::move(image)));
        }
        return all;
    }();
    return made;
}

// Empties the list before it fills it, so a benchmark can use one list for all its rounds.
void write_sprites(DrawList& list) {
    list.clear();
    Painter painter(list);
    for (const Sprite& s : sprites())
        painter.at(s.order).region(atlases()[s.atlas], {s.u, s.v, sprite_size, sprite_size},
                                   {s.x, s.y, sprite_size, sprite_size});
}

void write_list(benchmark::State& state) {
    DrawList list;
    for (auto _ : state) write_sprites(list);
}
BENCHMARK(write_list)->Unit(benchmark::kMillisecond);

// The list is written before the timed loop, so the time is that of arranging alone.
void sort_and_join(benchmark::State& state) {
    DrawList list;
    write_sprites(list);
    Batches batches;
    for (auto _ : state) batches.arrange(list);
    state.counters["batches"] = double(batches.batches().size());
}
BENCHMARK(sort_and_join)->Unit(benchmark::kMillisecond);

struct Screen {
    // Declared before the canvas, so that it is there when the canvas is made and still there when
    // it is destroyed.
    std::unique_ptr<EglContext> context = *EglContext::create(width, height);
    Canvas canvas;

    void draw(const DrawList& list) {
        canvas.draw(list, {width, height}, width, height, Color::rgb(0));
        // Waits until the graphics commands are carried out. Without it the time would cover
        // little more than handing them over.
        glFinish();
    }
};

void whole_frame(benchmark::State& state) {
    Screen screen;
    DrawList list;
    write_sprites(list);
    screen.draw(list);  // uploads the atlases
    for (auto _ : state) {
        write_sprites(list);
        screen.draw(list);
    }
    state.counters["calls"] = screen.canvas.last_cost().draw_calls;
}
// Counts the processor time of all threads, the driver's too, while the real time decides how many
// rounds are run.
BENCHMARK(whole_frame)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

void text_page(benchmark::State& state) {
    std::ifstream file("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", std::ios::binary);
    Result<std::shared_ptr<Font>> font = Font::load(Bytes(std::istreambuf_iterator<char>(file), {}));
    // Where no font comes of the file, this benchmark reports an error and the others still run.
    if (!font) return state.SkipWithError("no font to draw with");
    Screen screen;
    DrawList list;
    for (auto _ : state) {
        list.clear();
        Painter painter(list);
        // The baselines run from 12 to 698, so all fifty lines fit into the height of 720.
        for (int line = 0; line < 50; ++line)
            painter.text(*font, 12, "A page of text with some eighty characters a line, as in a long conversation.",
                         {10, 14.0 * line + 12});
        screen.draw(list);
    }
}
BENCHMARK(text_page)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

}  // namespace
