#pragma once
// A few characters of the world's own who stroll about, rest and talk, so that nobody walks alone.
#include "engine/base/random.h"
#include "local_world/outfits.h"
#include "local_world/rules/chat.h"

namespace local_world {

class Companions {
public:
    struct Stop {
        Point place;
        std::string clip;           // what one does there
        std::optional<Point> seat;  // and on what
    };
    struct Companion {
        std::string name;
        std::vector<std::string> worn;  // item kinds
        std::vector<Stop> stroll;       // walked from one to the next, round and round
        std::vector<std::string> lines;
    };
    struct Data {
        std::vector<Companion> companions;

        static engine::Result<Data> load(const engine::Package& package);
    };
    Companions(World& world, Chat& chat, const Wearables& catalog, engine::Random random, const Data& data);

private:
    struct Stroller {
        const Companion& who;
        std::string actor;
        std::size_t heading_for = 0;
        std::size_t next_line = 0;
        std::int64_t rests_until = 0, talks_at = 0;
    };

    void beat();
    void walk(Stroller& stroller);
    Point way(const Point& from, const Point& goal, const Stroller& stroller) const;  // one metre of it, past people

    World& world_;
    Chat& chat_;
    engine::Random random_;
    std::vector<Stroller> strollers_;
    engine::Connections connections_;
};

}  // namespace local_world
