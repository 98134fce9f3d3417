#pragma once
// Asks the world for what lies at the character's feet: the nearest thing that has landed and isn't kept for somebody
// else, one question at a time.
#include <deque>

#include "game/items/loot_row.h"
#include "game/net/world_link.h"
#include "game/view/moment.h"

namespace game {

struct PickupPolicy {
    double radius = 0;  // metres
    std::string reducer;
    double scan_seconds = 0, retry_seconds = 0, spacing_seconds = 0;
    std::size_t rows_a_scan = 0, most_attempts = 0;
    double notice_seconds = 0, notice_pause_seconds = 0;
    std::string protected_text;

    static engine::Result<PickupPolicy> load(const engine::Package& package);
};

class LootPickup {
public:
    LootPickup(WorldLink world, PickupPolicy policy) : world_(world), policy_(std::move(policy)) {}

    // `able`: the character stands in the world with free hands.
    void update(const Moment& now, engine::Vec3 position, const Mirror<LootRow>& rows, bool able);
    std::string notice(const Moment& now) const;  // of something that is free soon; mostly empty
    bool take_nearest(engine::Vec3 position, const Mirror<LootRow>& rows);  // by hand; false: nothing in reach
    bool calls(std::string_view reducer) const { return reducer == policy_.reducer; }
    std::optional<LootRow> answered();  // what such a call was about, once the world has answered it

private:
    const LootRow* scan(const Moment& now, engine::Vec3 position, const Mirror<LootRow>& rows);
    bool ask(const LootRow& row);
    double last_attempt(std::string_view id) const;
    void reset();

    const WorldLink world_;
    const PickupPolicy policy_;
    std::uint64_t generation_ = ~std::uint64_t{0};  // of the connection
    int pending_ = -1;                              // the request under way
    std::deque<LootRow> asked_;                     // the oldest first; some by hand
    struct Attempt {
        std::string id;
        double at = 0;
    };
    std::vector<Attempt> attempts_;                                                 // the oldest first
    std::size_t cursor_ = 0;                                                        // where the next scan begins
    double next_scan_ = 0, next_request_ = 0, next_notice_ = 0, notice_until_ = 0;  // seconds
    double protected_until_ = 0;                                                    // world milliseconds
};

}  // namespace game
