#pragma once
// Where the songs of each playlist were left. It outlives the scenes: nobody who comes from a race, a boss or another
// house hears the same first bar again.
#include <map>
#include <string>

namespace game {

struct SongMark {
    std::size_t song = 0;
    double seconds = 0;
};
using SongMarks = std::map<std::string, SongMark, std::less<>>;  // by playlist and its revisions

}  // namespace game
