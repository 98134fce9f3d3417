#include "local_world/rules/departed.h"

#include "local_world/report.h"

namespace local_world {
namespace {

constexpr int beats_a_second = 1000 / beat_msec, beats_before = 10 * 60 * beats_a_second;

}  // namespace

Departed::Departed(World& world, Store& store) {
    beating_ = world.beating.connect([this, &world, &store] {
        if (++beats_ < beats_before) return;
        const auto forgotten =
            beats_ % beats_a_second == 0 ? store.forget_unused(world.now()) : store.forget_passers_by();
        if (!forgotten) report(forgotten.error());
    });
}

}  // namespace local_world
