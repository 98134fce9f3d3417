#pragma once
// What happens in the world. The rules themselves are members in rules.cpp, where a new one joins them.
#include <set>

#include "engine/base/random.h"
#include "engine/files/files.h"
#include "local_world/requests.h"
#include "local_world/tickets.h"
#include "local_world/world.h"

namespace local_world {

class Races;

class Rules {
    struct Documents;
    struct All;

public:
    using Data = std::shared_ptr<Documents>;
    static Result<Data> load(const engine::Package& package);

    Rules(World& world, Store& store, Tickets& tickets, Requests& requests, Data data, engine::Random random);
    ~Rules();

    Races& races();
    // The kinds of enemies that somebody fights near this player.
    std::set<std::string> fought_near(std::int64_t account) const;
    void hear(std::int64_t account, std::string_view map);  // whose music its game asks for
    void save();                                            // what everyone has reached; also done every few seconds

private:
    World& world_;
    std::unique_ptr<All> all_;
};

}  // namespace local_world
