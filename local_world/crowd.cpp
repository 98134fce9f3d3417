#include "local_world/crowd.h"

#include "local_world/rows.h"

namespace local_world {
namespace {

// Of what a game draws: its character is a step ahead of the world, and whoever comes near must be there already.
constexpr double margin = 1.25;

Crowd::Limit limit(double metres, double count) {
    return {static_cast<float>(metres * margin), static_cast<std::size_t>(count * margin)};
}

std::size_t number_of(const BeingRef& being) { return being->number; }

}  // namespace

void Viewer::turn_to(std::vector<BeingRef> near) {
    near_ = std::move(near);
    sees_.assign(near_.empty() ? 1 : near_.back()->number + 1, false);
    sees_[nobody] = true;
    for (const BeingRef& being : near_) sees_[being->number] = true;
}

Passage Viewer::passage_to(const std::vector<BeingRef>& near) const {
    Passage passage;
    std::ranges::set_difference(near, near_, std::back_inserter(passage.come), {}, number_of, number_of);
    std::ranges::set_difference(near_, near, std::back_inserter(passage.gone), {}, number_of, number_of);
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
    tables.players.each_being([this](const BeingRef& being, const PlayerRow& row) {
        people_.push_back({being, row.place});
    });
    tables.mobs.each_being([this](const BeingRef& being, const MobRow& row) { mobs_.push_back({being, row.place}); });
    if (beings_.size() == people_.size() + mobs_.size()) return;  // nobody has gone
    std::erase_if(beings_, [this](const auto& entry) {
        if (entry.second.use_count() > 1) return false;
        free_numbers_.push_back(entry.second->number);
        return true;
    });
}

std::vector<BeingRef> Crowd::around(const std::string& actor) const {
    std::vector<BeingRef> near;
    const auto self = std::ranges::lower_bound(people_, actor, {},
                                               [](const Member& each) -> const std::string& { return each.being->id; });
    if (self == people_.end() || self->being->id != actor) return near;
    found_.assign({{0, self->being->number, &self->being}});
    const auto add = [&](const std::vector<Member>& members, const Limit& limit) {
        const auto before = static_cast<std::ptrdiff_t>(found_.size());
        for (const Member& member : members) {
            const float x = member.place.x - self->place.x, z = member.place.z - self->place.z, away = x * x + z * z;
            if (away <= limit.metres * limit.metres && &member != &*self)
                found_.push_back({away, member.being->number, &member.being});
        }
        if (found_.size() - static_cast<std::size_t>(before) <= limit.count) return;
        const auto last = found_.begin() + before + static_cast<std::ptrdiff_t>(limit.count);
        std::ranges::nth_element(found_.begin() + before, last, found_.end(), {}, &Candidate::away);
        found_.erase(last, found_.end());
    };
    add(people_, limits.people);
    add(mobs_, limits.mobs);
    std::ranges::sort(found_, {}, &Candidate::number);
    near.reserve(found_.size());
    for (const Candidate& each : found_) near.push_back(*each.being);
    return near;
}

}  // namespace local_world
