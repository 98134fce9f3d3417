#pragma once
// All that the bakers have made for figures, read once and verified: the bodies of each family of movements, what comes
// with them, and the items that are fitted to them.
#include <memory>

#include "engine/base/slices.h"
#include "game/avatar/loadout.h"
#include "game/avatar/sprite_package.h"

namespace game {

struct BakedFigures {
    struct Family {
        std::map<std::string, std::string, std::less<>> layers;  // role → package: base, armor, weapon, back, mount
        std::string metal_armor;
    };
    struct Weapon {
        std::string family;
        bool as_piece = false;  // drawn like clothes, not as the family's own layer
    };

    // Takes its time between frames. The error is the first thing that isn't as it was shipped.
    static engine::Task<engine::Result<BakedFigures>> load(const engine::Package& package, engine::Slices& slices);

    const SpritePackage& body(std::string_view family) const;

    std::map<std::string, std::shared_ptr<const SpritePackage>, std::less<>> packages;
    std::map<std::string, Family, std::less<>> families;
    std::map<std::string, Weapon, std::less<>> weapons;
    std::vector<ArmorSet> sets;
    ItemPolicy items;
    std::int64_t max_decoded_bytes = 0;  // of the families' own pages of one facing
    int ink_step = 0;
    std::string view_sha256;  // of the view that they were baked for
};

// Whether the file is the one that was pinned; the output names it if it isn't.
bool has_digest(const engine::Package& package, std::string_view path, std::string_view sha256);

}  // namespace game
