#include "game/settings/render_quality.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/base/output.h"

namespace game {
namespace {

constexpr char file_name[] = "render-quality-v1.cfg";
constexpr double scales[] = {0, 1, 0.75, 0.5};
constexpr double many_pixels = 1'500'000;
constexpr double art_pixel = 2;  // logical pixels

}  // namespace

RenderQuality::RenderQuality(engine::Display& display, engine::UserFiles& files)
    : display_(display), files_(files), resized_(display.changed.connect([this] { apply(); })) {
    const auto saved = files_.read_json(file_name);
    const engine::Json* section = saved ? engine::find(*saved, "display") : nullptr;
    const std::string quality = section ? engine::text_or(*section, "quality") : "";
    const auto known = std::find(std::begin(choices), std::end(choices), quality);
    if (known != std::end(choices)) selected_ = static_cast<int>(known - std::begin(choices));
    apply();
}

void RenderQuality::choose(int choice) {
    selected_ = choice;
    if (const auto written = files_.write_json(file_name, {{"display", {{"quality", choices[choice]}}}}); !written)
        engine::print_line("The picture's quality can't be saved: " + written.error());
    apply();
}

void RenderQuality::apply() {
    const double detail = selected_ == 0 ? automatic() : scales[selected_];
    if (detail == display_.detail()) return;
    display_.set_detail(detail);
    const engine::Screen& screen = display_.screen();
    engine::print_line(fmt::format("RENDER_QUALITY {} ({:.0f}, {:.0f}) scale={}", choices[selected_],
                                   screen.width * detail, screen.height * detail, detail));
}

// Three quarters, or near it: every pixel of the art takes a whole number of drawn ones, or they would be uneven.
double RenderQuality::automatic() const {
    const engine::Screen& screen = display_.screen();
    if (double(screen.width) * screen.height <= many_pixels) return 1;
    const double pixels = art_pixel * display_.scale();
    return std::min(1.0, std::max(1.0, std::round(pixels * 0.75 - 0.01)) / pixels);
}

}  // namespace game
