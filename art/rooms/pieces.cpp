#include "art/rooms/pieces.h"

#include "art/rooms/things.h"

namespace art::rooms {

Thing outdoor(const char* name) {
    const place::Thing& thing = place::thing(name);
    return {name, thing.build, {2 * thing.body.half_x, thing.body.height, 2 * thing.body.half_z}};
}

const std::vector<Thing>& things() {
    static const std::vector<Thing> all = [] {
        std::vector<Thing> out;
        for (const auto& kind : {plants(), hangings(), furniture(), machines()})
            out.insert(out.end(), kind.begin(), kind.end());
        return out;
    }();
    return all;
}

}  // namespace art::rooms
