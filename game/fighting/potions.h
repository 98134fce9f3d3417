#pragma once
// What one can drink: a row of data/potions.json each.
#include "engine/files/files.h"

namespace game {

struct Potion {
    double health = 0, mana = 0;  // what it gives back: a share of all that one can have, and so many points
    std::string caption;          // at hand, in this colour
    engine::Color ink;
    std::string sound;
};

struct Potions {
    std::map<std::string, Potion, std::less<>> kinds;

    static engine::Result<Potions> load(const engine::Package& package) {
        return engine::read_document(package, "potions.json", [](const engine::JsonReader& json) {
            Potions potions;
            for (const engine::JsonReader& each : json.members())
                potions.kinds[each.key()] = {.health = each["health"].number(),
                                             .mana = each["mana"].number(),
                                             .caption = each["caption"].text(),
                                             .ink = each["ink"].color(),
                                             .sound = each["sound"].text()};
            return potions;
        });
    }
    const Potion* find(std::string_view kind) const {
        const auto found = kinds.find(kind);
        return found == kinds.end() ? nullptr : &found->second;
    }
};

}  // namespace game
