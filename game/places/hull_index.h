#pragma once
// Finds the hulls near a step without looking at all of them: a grid over the ground.
#include <unordered_map>
#include <vector>

#include "game/places/hull.h"

namespace game {

class HullIndex {
public:
    HullIndex() = default;
    // A hull that covers more cells than `bucket_limit` is simply always near.
    HullIndex(std::vector<Hull> hulls, double cell_size, std::size_t bucket_limit = 256);

    const std::vector<Hull>& hulls() const { return hulls_; }
    double cell_size() const { return cell_size_; }
    // Adds all that a sweep from one point to the other can meet, and some more, in the order of the list.
    void find(engine::Vec3 from, engine::Vec3 to, double reach, std::vector<const Hull*>& found) const;

private:
    struct Cells {
        std::int64_t left, top, right, bottom;
        double count() const { return (double(right) - double(left) + 1) * (double(bottom) - double(top) + 1); }
        template <class Visit>
        void each(Visit visit) const;
    };
    Cells cells(double left, double top, double right, double bottom) const;

    std::vector<Hull> hulls_;
    double cell_size_ = 8;
    std::size_t bucket_limit_ = 256;
    std::unordered_map<std::uint64_t, std::vector<std::size_t>> buckets_;
    std::vector<std::size_t> large_;
};

}  // namespace game
