#pragma once
// Why something that the player asked for doesn't happen.
#include <string>

namespace game {

struct Refusal {
    Refusal(std::string reducer, std::string why);

    std::string call;  // the reducer that the world refused; empty: it never went out
    std::string text;  // what the player reads
    bool exhausted;    // stamina or mana was missing
};

}  // namespace game
