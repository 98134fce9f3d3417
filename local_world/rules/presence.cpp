/*
 * Remembers for a while which accounts are beside the world, from their leaving it and from the
 * maps that hear is given. An entry runs out unless it is renewed, and the beat then removes it.
 */
#include "local_world/rules/presence.h"

namespace local_world {
namespace {

constexpr std::int64_t silent_msec = 40'000;  // games ask every 15 seconds
constexpr std::int64_t on_the_way_msec = 2'000;

constexpr std::pair<std::string_view, std::string_view> pastimes[] = {{"glasswake", "Racing"},
                                                                      {"training-room", "Training"}};

}  // namespace

Presence::Presence(World& world) : world_(world) {
    connections_.push_back(world.joined.connect([this](Visitor& visitor) { beside_.erase(visitor.account); }));
    connections_.push_back(world.left.connect([this](Visitor& visitor) {
        // An entry that hear made before the connection ended is kept, pastime included.
        if (visitor.account) beside_.try_emplace(visitor.account, Stay{{}, world_.now() + on_the_way_msec});
    }));
    connections_.push_back(world.beating.connect([this] {
        std::vector<std::int64_t> gone;
        std::erase_if(beside_, [&](const auto& each) {
            if (world_.now() < each.second.ends_at) return false;
            gone.push_back(each.first);
            return true;
        });
        // Told after the removal, so that listeners asking is_here or pastime get the new answer.
        for (const std::int64_t account : gone) changed.emit(account);
    }));
}

void Presence::hear(std::int64_t account, std::string_view map) {
    const auto found = std::ranges::find(pastimes, map, [](const auto& each) { return each.first; });
    if (found == std::end(pastimes)) {
        // Without a connection, an unknown map neither ends nor prolongs a stay.
        if (world_.visitor_of(account) && beside_.erase(account) > 0) changed.emit(account);  // back from a lobby
        return;
    }
    Stay& stay = beside_[account];
    stay.ends_at = world_.now() + silent_msec;
    // A new entry has an empty pastime, so the first hearing counts as a change too.
    if (std::exchange(stay.pastime, found->second) != found->second) changed.emit(account);
}

std::string_view Presence::pastime(std::int64_t account) const {
    const auto found = beside_.find(account);
    return found == beside_.end() ? std::string_view() : found->second.pastime;
}

}  // namespace local_world
