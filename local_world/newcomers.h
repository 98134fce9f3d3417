#pragma once
// How a character begins: its name until it gets a better one, where it stands, what it owns.
#include <optional>

#include "engine/base/random.h"
#include "engine/files/files.h"
#include "local_world/store.h"

namespace local_world {

class Newcomers {
public:
    static engine::Result<Newcomers> load(const engine::Package& package);

    // Numbers are longer where `taken` names weren't free: however many come, they find one soon.
    Character character(engine::Random& random, int taken) const;
    std::vector<Item> items(engine::Random& random);
    const std::vector<std::string>& taken_names() const { return taken_; }  // of the world's own people and offices

private:
    std::vector<std::string> names_, taken_;
    Point place_;
    std::vector<Item> items_;
    std::vector<std::vector<std::string>> looks_;  // kinds of items; everybody begins with one of these, worn
    std::optional<std::size_t> next_look_;         // dealt in turn: people who come together look different
};

}  // namespace local_world
