#pragma once
// How a person fights the King: who sees a warning in time leaves it, strikes when nothing threatens, and drinks when
// badly hurt. It decides from what every player is told about him.
#include <limits>

#include "engine/base/json.h"
#include "engine/base/random.h"
#include "local_world/rules/ground.h"

namespace test {

struct Person {
    const char* name = "";
    double sees = 0;               // this share of the warnings
    std::int64_t reacts_msec = 0;  // until the feet move
};
inline constexpr Person careless{"careless", 0.4, 480}, middling{"middling", 0.75, 340}, good{"good", 0.94, 250};

class KingWatcher {
public:
    KingWatcher(Person person, std::uint64_t seed) : person_(person), random_(seed) {}

    struct Sight {
        std::int64_t now = 0;
        local_world::Point self;
        double health = 1;         // the share that is left
        const engine::Json& king;  // the own row of world_king_slime_v1
    };
    struct Wish {
        std::optional<float> walk, strike;  // that way
        bool drink = false, use_role = false;
    };
    Wish look(const Sight& sight) {
        const engine::Json& boss = sight.king["boss"];
        const engine::Json cast = boss.value("cast", engine::Json());
        if (cast != std::exchange(cast_, cast))
            leaves_at_ = random_.unit() < person_.sees ? sight.now + person_.reacts_msec : never;
        const float yaw = yaw_between(sight.self, point(boss)), away = distance_between(sight.self, point(boss));
        const bool feast = cast.is_object() && cast["skill"] == "royal_feast";
        Wish wish{.drink = sight.health < 0.4, .use_role = feast || sight.health < 0.7};
        if (cast.is_object() && !feast && sight.now >= leaves_at_) {
            const local_world::Patch patch = shown(cast);
            if (patch.covers(sight.self, safety)) {
                wish.walk = way_out(patch, sight.self);
                return wish;
            }
            if (patch.covers(ahead(sight.self, yaw, 0.6f), safety)) return wish;  // it waits at the edge
        }
        (away > reach ? wish.walk : wish.strike) = yaw;
        return wish;
    }

private:
    static constexpr float reach = 2.6f, safety = 0.3f;
    static constexpr std::int64_t never = std::numeric_limits<std::int64_t>::max();

    static local_world::Point point(const engine::Json& at) { return {at["x"], 0, at["z"]}; }
    static local_world::Patch shown(const engine::Json& cast) {
        const float yaw = std::atan2(cast["direction"]["x"].get<float>(), cast["direction"]["z"].get<float>());
        if (cast["skill"] == "gel_spit") return {point(cast["marker"]), yaw, 2.4f, 360, 0};
        return {point(cast["origin"]), yaw, 6, 90, 0};
    }
    // Straight out of a ring, across out of a sector.
    static float way_out(const local_world::Patch& patch, const local_world::Point& self) {
        const float yaw = yaw_between(patch.from, self);
        if (patch.angle >= 360) return yaw;
        return yaw + (local_world::turned(yaw - patch.yaw) < 0 ? -1.6f : 1.6f);
    }

    const Person person_;
    engine::Random random_;
    engine::Json cast_;
    std::int64_t leaves_at_ = never;  // the spot that a cast threatens
};

}  // namespace test
