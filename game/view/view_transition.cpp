#include "game/view/view_transition.h"

#include <algorithm>
#include <cmath>

#include "engine/base/geometry.h"

namespace game {
namespace {

constexpr char policy_file[] = "ports/quarter-transition-v1/policy-v4.json";

}  // namespace

engine::Result<ViewTransition::Policy> ViewTransition::Policy::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const engine::JsonReader& json) {
        return Policy{json["durationSeconds"].number(), json["halfTurnSeconds"].number()};
    });
}

bool ViewTransition::begin(int source, int target) {
    const auto is_quarter = [](int quarter) { return quarter >= 0 && quarter < 4; };
    if (active_ || source == target || !is_quarter(source) || !is_quarter(target)) return false;
    source_ = source, target_ = target;
    steps_ = (target - source + 4) % 4;
    if (steps_ == 3) steps_ = -1;
    duration_ = steps_ == 2 ? policy_.half_seconds : policy_.quarter_seconds;
    elapsed_ = 0;
    active_ = true;
    return true;
}

bool ViewTransition::advance(double dt) {
    if (!active_) return false;
    elapsed_ = std::min(duration_, elapsed_ + std::max(0.0, dt));
    if (elapsed_ + 0.000001 < duration_) return false;
    active_ = false;
    return true;
}

double ViewTransition::travelled() const {
    const double p = std::clamp(elapsed_ / std::max(duration_, 0.001), 0.0, 1.0);
    return steps_ * (3 * p * p - 2 * p * p * p);
}

double ViewTransition::angle() const { return (source_ + travelled()) * engine::pi / 2; }

int ViewTransition::nearest_quarter() const {
    return static_cast<int>(engine::positive_modulo(std::round(source_ + travelled()), 4));
}

}  // namespace game
