/*
 * Sorts hulls into square cells of ground once, then collects those whose cells a step may touch.
 * Buckets hold positions in hulls_, and find() hands out pointers into that list, which stay good
 * only as long as the index keeps it. Hulls or searches that would cover too many cells go round
 * the grid.
 */
#include "game/places/hull_index.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

// If this were smaller than near_margin in hull_sweep.cpp, hulls that the sweep counts as near
// could be left out.
constexpr double margin = 2;  // as the sweep's own test

}  // namespace

template <class Visit>
void HullIndex::Cells::each(Visit visit) const {
    // The key holds x in its upper 32 bits and z in its lower ones. Without the mask, a negative z
    // would also flip the bits of x.
    for (std::int64_t z = top; z <= bottom; ++z)
        for (std::int64_t x = left; x <= right; ++x)
            visit(static_cast<std::uint64_t>(x) << 32 ^ (static_cast<std::uint64_t>(z) & 0xffffffff));
}

HullIndex::Cells HullIndex::cells(double left, double top, double right, double bottom) const {
    constexpr double edge = 1e9;  // keeps the casts defined; no map reaches that far
    auto cell = [&](double at) {
        // Rounds down, not towards zero: with cells of 8, -3 is in cell -1 and 3 in cell 0.
        return static_cast<std::int64_t>(std::floor(std::clamp(at, -edge, edge) / cell_size_));
    };
    return {cell(left), cell(top), cell(right), cell(bottom)};
}

HullIndex::HullIndex(std::vector<Hull> hulls, double cell_size, std::size_t bucket_limit)
    : hulls_(std::move(hulls)), cell_size_(cell_size), bucket_limit_(bucket_limit) {
    for (std::size_t i = 0; i < hulls_.size(); ++i) {
        const Hull& hull = hulls_[i];
        // A moving hull is entered for the ground from its old to its new place; its extent allows
        // for every yaw in between.
        Hull::Pose before = hull.previous.value_or(Hull::Pose{hull.x, hull.z, hull.yaw});
        double extent = hull.extent();
        Cells covered = cells(std::min(hull.x, before.x) - extent, std::min(hull.z, before.z) - extent,
                              std::max(hull.x, before.x) + extent, std::max(hull.z, before.z) + extent);
        if (covered.count() > static_cast<double>(bucket_limit_))
            large_.push_back(i);
        else
            covered.each([&](std::uint64_t cell) { buckets_[cell].push_back(i); });
    }
}

void HullIndex::find(engine::Vec3 from, engine::Vec3 to, double reach, std::vector<const Hull*>& found) const {
    const double radius = reach + planar_distance(from, to) + margin;
    const Cells region = cells(from.x - radius, from.z - radius, from.x + radius, from.z + radius);
    // Beyond the limit the whole list is given, already in order.
    if (!(region.count() <= static_cast<double>(bucket_limit_))) {
        for (const Hull& hull : hulls_) found.push_back(&hull);
        return;
    }
    // What the caller had collected before stays in front, neither sorted nor compared with the
    // new finds.
    const auto already = static_cast<std::ptrdiff_t>(found.size());
    for (std::size_t i : large_) found.push_back(&hulls_[i]);
    region.each([&](std::uint64_t cell) {
        if (auto bucket = buckets_.find(cell); bucket != buckets_.end())
            for (std::size_t i : bucket->second) found.push_back(&hulls_[i]);
    });
    // A hull turns up once for each shared cell. Sorting puts these repeats side by side, as
    // std::unique needs.
    std::sort(found.begin() + already, found.end());  // the list's own order
    found.erase(std::unique(found.begin() + already, found.end()), found.end());
}

}  // namespace game
