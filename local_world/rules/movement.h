#pragma once
// Players move themselves and the world believes them, as long as they are no faster than anyone can be. All poses
// of one beat become known together, 20 times a second.
#include "local_world/world.h"

namespace local_world {

class Movement {
public:
    Movement(World& world, std::vector<std::string> animations);

private:
    struct Walker {
        std::uint32_t last_frame = 0;
        float reach = 0;            // metres that time has allowed and steps have not yet used
        std::int64_t reach_at = 0;  // when it was last added to
        std::int64_t corrected_at = 0;
        std::optional<PlayerRow> next;  // what the coming beat will tell
    };

    Result<void> move(Visitor& visitor, const Bytes& payload);
    void beat();

    World& world_;
    std::vector<std::string> animations_;
    std::map<std::string, Walker> walkers_;  // by actor
    engine::Connections connections_;
};

}  // namespace local_world
