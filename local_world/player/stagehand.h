#pragma once
// Puts people where a test, a measurement or a film wants them, and tells what the world knows of them. The first who
// came is visitor 1.
#include "local_world/server.h"

namespace local_world {

class Stagehand {
public:
    explicit Stagehand(Server& server) : server_(server) {}

    bool in_world(std::int64_t visitor = 1) {
        bool there = false;
        server_.inside([&](const Server::Workings& workings) {
            const auto* known = workings.world.visitor_of(visitor);
            there = known && workings.world.tables.players.find(known->actor);
        });
        return there;
    }
    PlayerRow row_of(std::int64_t visitor = 1) {
        PlayerRow row;
        server_.inside([&](const Server::Workings& workings) {
            row = *workings.world.tables.players.find(workings.world.visitor_of(visitor)->actor);
        });
        return row;
    }
    void stand_at(Point place, std::int64_t visitor = 1) {
        server_.inside([&](const Server::Workings& workings) {
            auto& players = workings.world.tables.players;
            workings.world.transact([&] {
                PlayerRow row = *players.find(workings.world.visitor_of(visitor)->actor);
                row.place = place;
                ++row.motion_revision;
                row.updated_at = workings.world.now();
                players.put(std::move(row));
            });
        });
    }

    std::vector<MobRow> mobs() {
        std::vector<MobRow> all;
        server_.inside([&](const Server::Workings& workings) {
            workings.world.tables.mobs.each([&](const MobRow& row) { all.push_back(row); });
        });
        return all;
    }
    MobRow mob(const std::string& id) {
        MobRow row;
        server_.inside([&](const Server::Workings& workings) { row = *workings.world.tables.mobs.find(id); });
        return row;
    }
    // The first whose id has this in it; whether it lives is another question. Empty: there is none.
    std::string find_mob(std::string_view kind) {
        for (const MobRow& row : mobs())
            if (row.id.find(kind) != std::string::npos) return row.id;
        return {};
    }

private:
    Server& server_;
};

}  // namespace local_world
