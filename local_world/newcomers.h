#pragma once
// How a character begins: its name until it gets a better one, where it stands, what it owns.
#include "engine/base/random.h"
#include "engine/files/files.h"
#include "local_world/store.h"

namespace local_world {

class Newcomers {
public:
    static engine::Result<Newcomers> load(const engine::Package& package);

    Character character(engine::Random& random) const;
    std::vector<Item> items(engine::Random& random) const;

private:
    std::vector<std::string> names_;
    Place place_;
    float scatter_ = 0;  // metres around the place
    std::vector<Item> items_;
    std::vector<std::vector<std::string>> looks_;  // kinds of items; everybody begins with one of these, worn
};

}  // namespace local_world
