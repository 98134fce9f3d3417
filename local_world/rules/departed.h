#pragma once
// Guests who have stayed away for months are forgotten, and soon those who never came in: a few after the other, and
// not as soon as the world begins.
#include "local_world/store.h"
#include "local_world/world.h"

namespace local_world {

class Departed {
public:
    Departed(World& world, Store& store);

private:
    std::int64_t beats_ = 0;
    engine::Connection beating_;
};

}  // namespace local_world
