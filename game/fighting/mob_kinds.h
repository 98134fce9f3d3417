#pragma once
// What kinds of mobs there are: a row each, by which the game and the world go.
#include <map>
#include <string>

#include "engine/files/files.h"

namespace game {

struct MobKind {
    std::string name = "Mob";
    double health = 0;  // of one that meets a single player; 0: not known
    double body = 0;    // metres from its middle; 0: as wide as slimes are
    bool boss = false;  // leads the others, and is told apart from them
    std::string voice;  // its sounds begin with that word: "green-hurt"
    double pitch = 1;   // of these; warnings keep theirs, for they last as long as they are shown
};

class MobKinds {
public:
    static engine::Result<MobKinds> load(const engine::Package& package);

    const MobKind& of(std::string_view mob) const;  // by its id: "meadow:green:7"
    const std::map<std::string, MobKind, std::less<>>& all() const { return kinds_; }

private:
    std::map<std::string, MobKind, std::less<>> kinds_;
};

std::string_view kind_of_mob(std::string_view mob);  // "green"

}  // namespace game
