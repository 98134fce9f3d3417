// The tower: glass, lifts, potted plants. A lounge band with a little swing.
#include "art/music/pieces.h"

// Scores are set by hand.
// clang-format off

namespace sound {

Piece tower() {
    const std::string lobby = "Em9 | A9 | Em9 | A9 | Cmaj7 | Bm7 | Am7 | B7sus";
    const std::string beat = "x......x..x.....";
    return {
        .name = "tower", .title = "Going Up, Probably", .tempo = 92,
        .form = "a b a2 c",
        .band = {
            // name    voice        level   side  room  echo  low
            {"reed",   reed,           0,   0.1, 0.25, 0.15},
            {"answer", reed,          -8,   0.1, 0.25, 0.15},
            {"keys",   keys,          -7, -0.25, 0.25, 0.05},
            {"solo",   keys,          -1,  -0.1, 0.35, 0.25},
            {"bell",   bell,          -3,   0.4,  0.4, 0.35},
            {"chip",   chip,         -12,     0,  0.2,  0.3,  64, wide},
            {"pad",    pad,          -14,     0,  0.4,    0,  55, wide},
            {"bass",   round_bass,    -4,     0, 0.03,    0,  35},
            {"kick",   kick,          -6,     0, 0.05,    0,   0, drum},
            {"rim",    rim,          -10,  -0.2, 0.25, 0.05,   0, drum},
            {"hat",    hat,          -17,   0.3, 0.08,    0,   0, drum},
        },
        .sections = {
            {"end", "Em9",
             {{"reed", "B4 - - - - - - -"}, {"keys", "* - - -"}, {"bell", ". . E5 F#5 B5 - - -"},
              {"bass", "r - - -"}, {"kick", "x..............."}},
             {.force = 0.9, .bright = 0.4, .brighter = 0.2}},
            {"a", lobby,
             {{"reed", R"(
                      B4 - E5 F#5 A5~B5 - - - | - - F#5~G5 - E5 - C#5 - | D5 - E5 - G5 - F#5 E5 | C#5 - - - E5 - . .
                    | G4 - C5 D5 G5 - - E5    | D5 - - B4 F#5 - - -     | E5 - - C5 A4 - C5 -   | E5 - F#5 - B4 - . . )"},
              {"keys", ". . * - . . . * | - - . . * - . ."}, {"bass", "r - - o . f - a | r - - f . o - a"},
              {"kick", beat}, {"rim", "....x.......x..m | ....x..m....x... | ....x.......x... | ....x..o....x.oo"},
              {"hat", "x.x.x.x.xmx.x.xo | x.x.xmx.x.x.x.x."}},
             {.force = 0.95, .bright = 0.4}},
            {"b", "Gmaj7 | F#m7 | Bm7 | Bm7 | Cmaj7 | D | Em7 | B7sus B7",
             {{"bell", R"(
                      D5 - - B4 G5 - - - | F#5 - - E5 C#5 - - - | D5 - - - F#5 - B5 -  | A5 - - - F#5 - - .
                    | G5 - - E5 C5 - - - | F#5 - - D5 A4 - - -  | G5 - - F#5 E5 - B4 - | E5 - - - D#5 - - - )"},
              {"answer", R"(
                      .                | . . . . . . E4 A4  | B4 - - - . . . .  | . . D4 - F#4 - A4 -
                    | G4 - - - . . . . | . . . . . . F#4 A4 | G4 - - - B4 - - - | A4 - - - - - . . )"},
              {"keys", "* - - . . * - . | . . . * - - . ."}, {"pad", "* - - -"}, {"bass", "r - - - f - - a"},
              {"kick", "x.........x....."}, {"rim", "....x.......x..o | ....x.....m.x..o | % | ....x..o..o.x.oo"}, {"hat", "..x...x.m.x...x."}},
             {.force = 0.9, .bright = 0.45, .brighter = 0.6}},
            {"a2", lobby,
             {{"reed", R"(
                      B4 - E5 F#5 A5~B5 - - A5 | F#5~G5 - - E5 - C#5 - - | B4 D5 E5 - G5 - F#5 E5 | C#5 - E5 - F#5~G5 - . .
                    | G4 - C5 D5 G5 - - B5     | A5 - F#5 D5 F#5 - - -   | E5 - G5 E5 C5 - A4 -   | B4 - - - E5 - . . )"},
              {"bell", R"(
                      . | . . . . . . B5 E6 | . | . . . . . . G5 C#6
                    | . | . . . . . . A5 D6 | . | . . . . F#5 - B5 - )"},
              {"keys", ". . * - . . . * | - - . . * - . ."}, {"pad", "* - - -"},
              {"bass", "r - - o . f - a | r - - f . o - a"}, {"kick", beat},
              {"rim", "....x..o....x.o. | % | % | % | % | % | % | ....x..o..o.x.oo"},
              {"hat", "xox.xox.xox.xoxo"}},
             {.force = 1.05, .bright = 0.55}},
            {"c", "Em9 | Cmaj7 | Am7 | B7sus | Em9 | Cmaj7 | Am7 | B7sus B7",
             {{"chip", "1 2 3 4 5 4 3 2 3 4 5 6 5 4 3 2"},
              {"solo", R"(
                      B4 - - - E5 - - - | G5 - - - - - . .  | E5 - - - C5 - - - | B4 - - - - - . .
                    | B4 - - - E5 - - - | G5 - - - B5 - - - | A5 - - - E5 - - - | F#5 - - - D#5 - - . )"},
              {"pad", "* - - -"}, {"bass", "r - - - - - - -"}, {"hat", "....x.......x... | ....x...m...x..m"}},
             {.force = 0.85, .bright = 0.25, .brighter = 0.6}},
        },
        .swing = 0.57,
        .room_seconds = 1.2,
    };
}

// Above the last floor grass grows. The meadow's instruments have come up here, the city hums below them.
Piece tower_roof() {
    const std::string dusk = "Bm7 | Gmaj7 | D/F# | Asus A | Bm7 | Em7 | Gmaj7 | F#m7";
    return {
        .name = "tower-roof", .title = "Tea Above the Weather", .tempo = 80,
        .form = "a b a c",
        .band = {
            // name    voice        level   side  room  echo  low
            {"koto",   koto,            0,   0.2,  0.4, 0.25},
            {"flute",  flute,          -1, -0.15,  0.4,  0.2},
            {"keys",   keys,          -10, -0.25,  0.3,  0.1,  54},
            {"bell",   bell,           -2,   0.4,  0.5,  0.4},
            {"chip",   chip,          -15,     0,  0.3,  0.3,  62, wide},
            {"pad",    pad,           -12,     0,  0.5,    0,  54, wide},
            {"bass",   round_bass,     -5,     0, 0.03,    0,  35},
            {"kick",   soft_kick,      -9,     0,  0.1,    0,   0, drum},
            {"rim",    rim,           -17,  -0.2, 0.35, 0.15,   0, drum},
            {"hat",    hat,           -24,   0.3,  0.1,    0,   0, drum},
        },
        .sections = {
            {"end", "Bm7",
             {{"koto", "B4 - - F#4 D5 - - -"}, {"pad", "* - - -"}, {"bell", ". . . . F#5 - B5 -"}, {"bass", "r - - -"}},
             {.force = 0.9, .bright = 0.35, .brighter = 0.2}},
            {"a", dusk,
             {{"koto", R"(
                      F#4 - B4 C#5 F#5 - - - | - - D5 - B4 - - .  | . . . . A4 - D5 -   | E5 - - - C#5 - . .
                    | F#4 - B4 C#5 F#5 - A5 - | G5 - - E5 B4 - - . | .                   | . )"},
              {"koto'", R"(
                      F#4 - B4 C#5 F#5 - - A5 | F#5 - - D5 B4 - - .  | . . . . F#5 - D5 -  | E5 - - D5 C#5 - . .
                    | D5 - - C#5 F#4 - A4 - | B4 - - G4 E4 - - . | .                   | . )"},
              {"flute", ". | . | . | . | . | . | . . B4 D5 F#5 - - - | E5 - - C#5 A4 - - ."},
              {"flute'", ". | . | . | . | . | . | . . D5 F#5 B5 - - - | A5 - - - E5 - - ."},
              {"keys", "* - - . . . * - | - - . . . . . ."}, {"pad", "* - - -"}, {"bass", "r - - - . . f - | r - - - - - . a"},
              {"kick'", "x.........m..... | x.......o......."}, {"rim'", "........x......m | ........x..m...."},
              {"hat", "....m.......o... | ....o.......m..."}},
             {.force = 0.92, .bright = 0.3}},
            {"b", "G | A | F#m7 | Bm7 | Em7 | A | D | F#m7",
             {{"flute", R"(
                      D5 - - B4 G5 - - - | E5 - - C#5 A4 - . . | A4 - C#5 - E5 - - - | D5 - - - B4 - . .
                    | G4 - B4 - E5 - - - | C#5 - - E5 A5 - - - | F#5 - - E5 D5 - - . | . )"},
              {"koto", R"(
                      . | . . . . . . E5 A5 | . | . . . . . . F#5 B5
                    | . | .                 | . . . . . . A4 D5 | E5 - C#5 - A4 - - - )"},
              {"chip", "1 2 3 4 3 2 3 4 5 4 3 2 3 4 3 2"}, {"pad", "* - - -"}, {"bass", "r - - - f - - a"},
              {"kick", "x.......o.m..... | x.......o......m | x.......o.m..... | x.......o..o.o.."},
              {"rim", "....x.......x..m | ....x..m....x... | ....x.......x..m | ....x..o....x.oo"},
              {"hat", "..o.m.o...o.m.o."}},
             {.force = 0.95, .bright = 0.3, .brighter = 0.5}},
            {"c", "Gmaj7 | Gmaj7 | F#m7 | F#m7 | Em7 | Em7 | F#m7 | F#m7",
             {{"bell", R"(
                      . . D5 - F#5 - B5 - | - - - - . . . . | . . C#5 - E5 - A5 - | - - - - . . . .
                    | . . B4 - D5 - G5 - | - - - - . . . . | . . . . A4 - C#5 -  | E5 - - - . . . . )"},
              {"chip", "1 2 3 4 5 4 3 2 3 4 5 6 5 4 3 2"}, {"pad", "* - - -"}, {"bass", "r - - - - - - -"},
              {"hat", "............o... | ....m..........."}},
             {.force = 0.85, .bright = 0.2, .brighter = 0.5}},
        },
        .swing = 0.54,
        .room_seconds = 2.0,
    };
}

}  // namespace sound
