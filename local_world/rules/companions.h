#pragma once
// A few characters of the world's own who stroll about, rest and talk, so that nobody walks alone.
#include "engine/base/random.h"
#include "local_world/outfits.h"
#include "local_world/rules/chat.h"

namespace local_world {

struct Companion {
    std::string name;
    std::vector<std::string> worn;  // item kinds
    std::vector<Place> stroll;      // walked from point to point, round and round
    std::vector<std::string> lines;
};

engine::Result<std::vector<Companion>> load_companions(const engine::Package& package);

class Companions {
public:
    Companions(World& world, Chat& chat, const ItemCatalog& catalog, engine::Random random,
               std::vector<Companion> companions);

private:
    struct Stroller {
        Companion who;
        std::string actor;
        std::size_t heading_for = 0;
        std::int64_t rests_until = 0, talks_at = 0;
    };

    void beat();
    void walk(Stroller& stroller, float seconds);
    bool stands_free(const Place& place, const Stroller& stroller) const;
    Place way(const Place& from, const Place& goal, const Stroller& stroller) const;  // one metre of it, past people

    World& world_;
    Chat& chat_;
    engine::Random random_;
    std::vector<Stroller> strollers_;
    std::int64_t last_beat_ = 0;
    engine::Connections connections_;
};

}  // namespace local_world
