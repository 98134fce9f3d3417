#include "local_world/crowd.h"

#include <algorithm>
#include <cmath>

#include "local_world/rows.h"

namespace local_world {
namespace {

// Of what a game draws: its character is a step ahead of the world, and whoever comes near must be there already.
constexpr double margin = 1.25;

Crowd::Limit limit(double metres, double count) {
    return {static_cast<float>(metres * margin), static_cast<std::size_t>(count * margin)};
}

// Metres from where on a stride looks the same when it is told half as often.
constexpr float afar = 15;

}  // namespace

Passage Viewer::passage_to(const std::vector<Neighbour>& near) const {
    Passage passage;
    constexpr auto number = &Neighbour::number;
    std::ranges::set_difference(near, near_, std::back_inserter(passage.come), {}, number, number);
    std::ranges::set_difference(near_, near, std::back_inserter(passage.gone), {}, number, number);
    return passage;
}

engine::Result<Crowd::Limits> Crowd::Limits::load(const engine::Package& package) {
    engine::Documents documents(package);
    Limits limits;
    limits.people = documents.read("ports/pixel-landscape-v1/live-policy-v1.json", [](const engine::JsonReader& json) {
        return limit(json["interestMeters"].number(), json["peerLimit"].number());
    });
    limits.mobs = documents.read("ports/anime-art-direction-v1/mob-policy-v1.json", [](const engine::JsonReader& json) {
        return limit(json["interestMeters"].number(), json["maximumActors"].number());
    });
    return documents.done(limits);
}

BeingRef Crowd::being(const std::string& id) {
    BeingRef& being = beings_[id];
    if (being) return being;
    std::size_t number = beings_.size();
    if (!free_numbers_.empty()) {
        number = free_numbers_.back();
        free_numbers_.pop_back();
    }
    return being = std::make_shared<const Being>(Being{id, number});
}

void Crowd::gather(const WorldTables& tables) {
    people_.clear();
    mobs_.clear();
    const auto add_to = [](Members& members) {
        return [&members](const BeingRef& being, const auto& row) {
            members.push_back({row.place.x, row.place.z, &being});
        };
    };
    tables.players.each_being(add_to(people_));
    tables.mobs.each_being(add_to(mobs_));
    std::ranges::sort(people_, {}, &Member::x);
    std::ranges::sort(mobs_, {}, &Member::x);
    if (beings_.size() == people_.size() + mobs_.size()) return;  // nobody has gone
    std::erase_if(beings_, [this](const auto& entry) {
        if (entry.second.use_count() > 1) return false;
        free_numbers_.push_back(entry.second->number);
        return true;
    });
}

// Looks west and east, always at the next nearest, no farther than the farthest whom it would keep.
void Crowd::find_nearest(const Members& members, const Member& self, Limit limit, std::vector<Candidate>& found) {
    constexpr float nowhere = std::numeric_limits<float>::infinity();
    float reach = limit.metres;
    const auto keep_nearest = [&] {
        if (found.size() <= limit.count) return;
        const auto last = found.begin() + static_cast<std::ptrdiff_t>(limit.count);
        std::ranges::nth_element(found, last, {}, &Candidate::away);
        reach = last->away;
        found.erase(last, found.end());
    };
    found.clear();
    auto east = std::ranges::lower_bound(members, self.x, {}, &Member::x), west = east;
    for (;;) {
        const float to_west = west == members.begin() ? nowhere : self.x - std::prev(west)->x;
        const float to_east = east == members.end() ? nowhere : east->x - self.x;
        if (std::min(to_west, to_east) > reach || std::min(to_west, to_east) == nowhere) break;
        const Member& next = to_west < to_east ? *--west : *east++;
        const float x = next.x - self.x, z = next.z - self.z, away = std::sqrt(x * x + z * z);
        if (away > reach || (away == 0 && *next.being == *self.being)) continue;
        found.push_back({away, next.being});
        if (found.size() / 2 > limit.count) keep_nearest();
    }
    keep_nearest();
}

std::vector<Neighbour> Crowd::around(const BeingRef& self, const Point& place) const {
    std::vector<Neighbour> near;
    near.emplace_back(self);
    const Member middle{place.x, place.z, &self};
    find_nearest(people_, middle, limits.people, found_);
    for (const Candidate& each : found_) near.emplace_back(*each.being, each.away > afar);
    find_nearest(mobs_, middle, limits.mobs, found_);
    for (const Candidate& each : found_) near.emplace_back(*each.being);
    std::ranges::sort(near, {}, &Neighbour::number);
    return near;
}

}  // namespace local_world
