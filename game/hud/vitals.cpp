#include "game/hud/vitals.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace game {
namespace {

Metric metric(const engine::JsonValue& state, std::string_view current, std::string_view maximum) {
    const auto now = state[current].number(), most = state[maximum].number();
    if (!now || !most || *most <= 0) return {};
    return {true, std::clamp(*now, 0.0, *most), *most};
}

}  // namespace

Vitals Vitals::read(const engine::JsonValue& state, const Inventory::Progress& progress, const PortraitPolicy& policy) {
    const auto largest = static_cast<std::int64_t>(policy.largest_number);
    return {.hp = metric(state, policy.hp.current, policy.hp.maximum),
            .mp = metric(state, policy.mp.current, policy.mp.maximum),
            .stamina = metric(state, "stamina", "maxStamina"),
            .level = std::clamp<std::int64_t>(progress.level, 1, largest),
            .experience = std::clamp<std::int64_t>(progress.experience, 0, largest)};
}

std::string label(const Metric& metric, double largest_number) {
    return metric.known ? fmt::format("{:.0f}", std::min(std::ceil(metric.now), largest_number)) : "—";
}

}  // namespace game
