#pragma once
// Which things can be worn, and the baked packages that fit them to every family of movements.
#include <map>
#include <string>

#include "engine/files/files.h"

namespace game {

struct ItemPin {
    std::string path, sha256;
    std::size_t raw_bytes = 0;
};

struct ItemKind {
    std::int64_t bit = 0;  // in armour masks; 0: none stands for it
    std::string slot;
    std::map<std::string, ItemPin, std::less<>> packages, occlusion;  // by family
};

struct ItemPolicy {
    std::size_t max_pieces = 0;
    std::int64_t max_decoded_bytes = 0;  // of the pages of one facing
    std::map<std::string, ItemKind, std::less<>> items;

    static engine::Result<ItemPolicy> load(const engine::Package& package);
};

}  // namespace game
