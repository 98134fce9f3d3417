// Below the meadow: dripping halls, and what waits in the last of them.
#include "art/music/pieces.h"

// Scores are set by hand.
// clang-format off

namespace sound {

Piece sluice() {
    return {
        .name = "dungeon", .title = "Mind the Drain", .tempo = 66,
        .form = "a b c",
        .band = {
            // name    voice    level   side  room  echo  low
            {"violin", violin,    -2, -0.15,  0.6,  0.1},
            {"koto",   koto,       0,  0.25, 0.55,  0.3},
            {"strum",  koto,     -10,  0.25, 0.55,  0.3},
            {"bell",   bell,      -8,  0.45,  0.7,  0.5},
            {"pad",    pad,      -11,     0,  0.6,    0,  51, wide},
            {"drone",  drone,     -7,     0,  0.4,    0,  36},
            {"taiko",  taiko,     -5,     0,  0.5,    0,   0, drum},
            {"wood",   wood,     -16,  -0.5,  0.6,  0.4,   0, drum},
            {"shaker", shaker,   -24,   0.4,  0.5,    0,   0, drum},
        },
        .sections = {
            {"end", "Cm",
             {{"koto", "C4 - - - G3 - - -"}, {"drone", "r - - -"}, {"taiko", "x..............."}},
             {.force = 0.9, .bright = 0.4, .brighter = 0.2}},
            {"a", "Cm | Cm | Db/C | Cm | Ab/C | Fm/C | Db/C | Cm",
             {{"drone", "r - - -"},
              {"koto", R"(
                      G3 - C4 D4 G4 - - -   | . . D4~Eb4 - D4 - C4 - | F4 - - - Db4 - - -   | C4 - - - - - . .
                    | G3 - C4 Eb4 Ab4 - - - | . . F4~G4 - F4 - C4 -  | Db4 - - F4 Ab4 - - - | G4 - - - - - . . )"},
              {"bell", R"(
                      . | . . . . . . . G5 | . | . . . Eb5 . . . .
                    | . | . . . . . C6 . . | . | . . . . G5 . . . )"},
              {"taiko", "X | ..............o. | x | ."},
              {"wood", ". | ......x..o...... | . | ...........x...."}},
             {.force = 0.8, .bright = 0.15, .brighter = 0.35}},
            {"b", "Fm | Cm | Ab | Gsus G | Fm | Cm/Eb | Db | G",
             {{"drone", "r - - -"}, {"pad", "* - - -"},
              {"violin", R"(
                      C5 - - - Ab4 - - - | G4 - - - Eb4 - - -  | C5 - - Bb4 Ab4 - Eb4 - | C4 - D4 - B3 - - -
                    | C5 - - - F5 - - -  | Eb5 - - - C5 - G4 - | F4 - Ab4 - Db5 - - -   | D5 - - - B4 - - - )"},
              {"strum", "1 . 2 . 3 . 4 . | 5 . 4 . 3 . 2 ."}, {"taiko", "X.......o.......|x.......o...m.o.|X.......o.....m.|x..m....o..o..o."},
              {"shaker", "o...o...o...o..."}},
             {.force = 0.88, .bright = 0.3, .brighter = 0.5}},
            {"c", "Cm | Db/C | Cm | G/C",
             {{"drone", "r - - -"},
              {"bell", "G5 - C6 D6 G6 - - - | . . F6 - Db6 - - - | . . Eb6 D6 C6 - - - | . . . . B5 - - -"},
              {"koto", ". | . . . . Db4 - F4 - | . | . . . . G3 - D4 -"},
              {"taiko", "X...............|................"}, {"wood", "................|......x..o......"}},
             {.force = 0.95, .bright = 0.3}},
        },
        .room_seconds = 3.2,
    };
}

// What lives down there is at home: it hums while the pipes drip in time.
Piece dungeon_pipes() {
    const std::string way = "Gm | Eb | Cm7 | D | Gm | Bb/F | Cm7 D | Gm";
    return {
        .name = "dungeon-pipes", .title = "Something in the Pipes", .tempo = 84,
        .form = "drops a b a c",
        .band = {
            // name     voice         level   side  room  echo  low
            {"reed",    reed,            0, -0.05,  0.4, 0.12},
            {"flute",   flute,          -1,  0.15,  0.5, 0.15},
            {"koto",    koto,           -3,  0.25, 0.55,  0.3},
            {"drips",   marimba,        -9,   0.4,  0.5, 0.25,  55},
            {"bell",    bell,           -7, -0.45,  0.7,  0.5},
            {"viola",   violin,        -11,  -0.3,  0.6},
            {"pad",     pad,           -13,     0,  0.6,    0,  55, wide},
            {"bass",    round_bass,     -5,     0, 0.08,    0,  36},
            {"kick",    soft_kick,      -9,     0,  0.2,    0,   0, drum},
            {"brush",   brush,         -17,  -0.1,  0.4,    0,   0, drum},
            {"wood",    wood,          -17,  -0.5,  0.6,  0.4,   0, drum},
            {"shaker",  shaker,        -23,  0.35,  0.4,    0,   0, drum},
        },
        .sections = {
            {"end", "Gm",
             {{"reed", "G4 - - - D4 - - -"}, {"drips", "1 . 3 . 2 . . ."}, {"bell", ". . . . D5 - G5 -"}, {"pad", "* - - -"},
              {"bass", "r - - -"}},
             {.force = 0.9, .bright = 0.3, .brighter = 0.2}},
            {"drops", "Gm | Gm | Eb/G | D",
             {{"drips", ". . 3 . . . 2 . | . 4 . . 3 . 2 ."}, {"bass", "r - - - - - . ."},
              {"koto", "G4 - - - D4 - - - | . | Bb4 - - - G4 - - - | F#4 - - - - - . ."}, {"pad", "* - - -"},
              {"bell", ". | . . . . D5 - - - | . | . . . . . . A5 -"},
              {"wood", "..........x..... | ......o......x.."}},
             {.force = 1.0, .bright = 0.2}},
            {"a", way,
             {{"reed", R"(
                      D4 - G4 A4 D5 - - -  | - - Bb4 - - A4 G4 -   | . . Eb4 G4 C5 - Bb4 - | A4 - - - F#4 - . .
                    | D4 - G4 A4 D5 - - -  | F5 - - D5 Bb4 - D5 -  | Eb5 - C5 - A4 - F#4 - | G4 - - - - - . . )"},
              {"reed'", R"(
                      D4 - G4 A4 D5 - F5 - | Eb5 - D5 - Bb4 - G4 - | . . G4 C5 Eb5 - D5 C5 | D5 - - - A4 - . .
                    | D4 - G4 A4 D5 - - -  | F5 - - D5 Bb4 - F4 -  | G4 - C5 - D5 - F#4 -  | G4 - - - - - . . )"},
              {"koto'", R"(
                      . | . | . | . . . . . . F#4 A4
                    | G4 - - - . . . .     | .                     | .                     | . . . . D5 - G4 - )"},
              {"bell", ". | . | . | . . . . . . A5 D6 | . | . | . | . . . . G5 - D5 -"},
              {"viola'", "D4 - - - | Eb4 - - - | G4 - - - | F#4 - - - | D4 - - - | F4 - - - | Eb4 - D4 - | D4 - - -"},
              {"drips", "1 . 3 . 2 . 3 . | 1 . 3 . 4 . 2 ."}, {"pad'", "* - - -"},
              {"bass", "r - - . f - r . | r - - . f - a -"},
              {"kick", "x.........o..... | x.......o.m....."}, {"brush", "....o.......o... | ....o.......o.m."},
              {"shaker'", "o.m.o.m.o.m.o.m."}, {"wood", ". | ..........x..m.."}},
             {.force = 0.95, .bright = 0.2, .brighter = 0.3}},
            {"b", "Eb | Bb/D | Cm7 | F | Eb | Dm7 | Cm7 | D7sus D7",
             {{"flute", R"(
                      G4 - Bb4 - Eb5 - D5 -  | F5 - - - D5 - Bb4 - | C5 - Eb5 - G5 - F5 -  | F5 - - - C5 - A4 -
                    | Bb4 - Eb5 - G5 - F5 Eb5 | F5 - - D5 A4 - - - | G4 - C5 - Eb5 - D5 C5 | D5 - C5 - A4 - F#4 - )"},
              {"koto", "1 . 2 . 3 . 2 . | 1 . 3 . 4 . 3 ."}, {"pad", "* - - -"}, {"bass", "r - - . f - r . | r - - . r - a -"},
              {"kick", "x.......o......."}, {"brush", "....o.......o... | ....o...m...o.oo"},
              {"shaker", "o.x.o.m.o.x.o.m."}},
             {.force = 1.0, .bright = 0.35, .brighter = 0.45}},
            {"c", "Gm | Gm/F | Eb | D",
             {{"koto", "D4 - G4 A4 D5 - - - | . . Bb4 - - A4 G4 - | Bb4 - - - Eb4 - G4 - | F#4 - - - - - . ."},
              {"drips", ". . 3 . . . 2 . | . 4 . . 3 . 2 ."}, {"pad", "* - - -"}, {"bass", "r - - - - - . ."},
              {"wood", "..........x..... | ......o......x.."}},
             {.force = 1.05, .bright = 0.3, .brighter = 0.2}},
        },
        .swing = 0.53,
        .room_seconds = 2.6,
    };
}

Piece boss() {
    const std::string march = "Dm | Dm | Bb | C | Dm | F | Gm | A";
    const std::string theme = R"(
          A4 - - D5 - E5 A5 - | - - - - F5 E5 D5 -  | F5 - D5 - Bb4 - D5 F5 | G5 - - E5 C5 - - -
        | A4 - - D5 - E5 A5 - | C6 - A5 - F5 - A5 - | Bb5 - A5 G5 D5 - G5 - | E5 - - - C#5 - E5 - )";
    return {
        .name = "boss", .title = "He Found a Crown", .tempo = 150,
        .form = "call a a2 b call a3 b2",
        .band = {
            // name     voice         level   side  room  echo  low
            {"brass",   brass,           0,  -0.1,  0.3},
            {"second",  brass,          -6,  -0.1,  0.3},
            {"violin",  violin,         -3,   0.3, 0.35},
            {"strings", violin,         -9,   0.3, 0.35},
            {"neon",    neon,           -5,   0.1, 0.25, 0.15},
            {"arp",     neon,          -12,   0.1, 0.25, 0.15},
            {"chip",    chip,          -11,     0, 0.15,  0.1,  50, wide},
            {"low",     brass,          -7,   0.2, 0.25,    0,  45},
            {"bass",    grit_bass,      -4,     0, 0.02,    0,  33},
            {"taiko",   taiko,          -2,     0,  0.2,    0,   0, drum},
            {"small",   small_taiko,    -7,  0.35, 0.25,    0,   0, drum},
            {"kick",    kick,           -4,     0, 0.03,    0,   0, drum},
            {"snare",   snare,          -6, -0.05,  0.2,    0,   0, drum},
            {"hat",     hat,           -16,   0.3, 0.05,    0,   0, drum},
            {"wash",    wash,          -11,  -0.2,  0.3,    0,   0, drum},
        },
        .sections = {
            {"call", "Dm | Eb/D | Dm | A",
             {{"taiko", "X..x..x.X..x..x.|X..x..x.X.xxx.x."}, {"small", "..o...o...o.o.oo|..o...o.x.x.xxxx"},
              {"bass", "r . . r . . r ."},
              {"low", R"(
                      D4+A4! . . D4+A4 . . . . | Eb4+G4! - - - . . . . | D4+A4! . . D4+A4 . . . . | C#4+E4! - - - - - . . )"}},
             {.force = 0.95, .bright = 0.4, .brighter = 0.7}},
            {"a", march,
             {{"brass", theme}, {"bass", "r r o r r o r a"}, {"chip", "1 2 3 2 1 2 3 2 1 2 3 2 1 2 3 4"},
              {"taiko", "X.....x...x....."}, {"kick", "x...x...x...x..."}, {"snare", "....x.......x..."},
              {"hat", "x.o.x.o.x.o.x.o."},
              {"wash", "x | . | . | . | . | . | . | ."}},
             {.force = 1, .bright = 0.5}},
            {"a2", march,
             {{"brass", theme}, {"bass", "r r o r r o r a"},
              {"strings", R"(
                      F4 - - - - - - - | A4 - - - - - F4 - | D4 - - - F4 - - -  | E4 - - - G4 - - -
                    | F4 - - - - - - - | A4 - - - C5 - - - | Bb4 - - - G4 - - - | A4 - - - - - - - )"},
              {"chip", "1 2 3 4 3 2 1 2 3 4 5 4 3 2 3 4"}, {"taiko", "X.....x...x...o."},
              {"kick", "x..xx...x..xx..."},
              {"snare", "....X.......X..o | % | % | ....X.......X.oo | %4 | % | % | ....X...x.x.xxXX"}, {"hat", "xoxoxoxoxoxoxoxo"}},
             {.force = 1.05, .bright = 0.6}},
            {"b", "Bb | C | Am | Dm | Gm | C | A | A7",
             {{"violin", R"(
                      D5 - - - F5 - Bb5 -  | G5 - - - E5 - - -  | E5 - - - C5 - E5 -   | F5 - - E5 D5 - - -
                    | G5 - - A5 Bb5 - G5 - | E5 - - G5 C6 - - - | C#6 - A5 - E5 - A5 - | G5 - E5 - C#5 - - . )"},
              {"arp", "1 2 3 4 3 2 3 4"}, {"low", "* - - - * - - -"}, {"bass", "r - r r - r r a"},
              {"taiko", "X.......x......."}, {"kick", "x.......x.x....."}, {"snare", "........X......."},
              {"hat", "x...x...x...x..."},
              {"wash", "x | . | . | . | x | . | . | ."}},
             {.force = 0.98, .bright = 0.5, .brighter = 0.7}},
            {"a3", march,
             {{"neon", theme}, {"brass", theme}, {"bass", "r r o r r o r a"},
              {"chip", "1 2 3 4 3 2 1 2 3 4 5 4 3 2 3 4"}, {"low", "* . . * . . * ."},
              {"taiko", "X.....x...x...o."}, {"kick", "x..xx...x..xx..."},
              {"snare", "....X.......X..o | % | % | ....X.......X.oo | %4 | % | % | ....X...x.x.xxXX"},
              {"hat", "xoxoxoxoxoxoxoxo"},
              {"wash", "X | . | . | . | . | . | . | ."}},
             {.force = 1.1, .bright = 0.65}},
            {"b2", "Bb | C | Am | Dm | Gm | C | A | A7",
             {{"violin", R"(
                      D5 - - - F5 - Bb5 -  | G5 - - - E5 - - -  | E5 - - - C5 - E5 -   | F5 - - E5 D5 - - -
                    | G5 - - A5 Bb5 - G5 - | E5 - - G5 C6 - - - | C#6 - A5 - E5 - A5 - | C#6 - - - - - - . )"},
              {"second", R"(
                      Bb4 - - - D5 - - - | E5 - - - C5 - - - | C5 - - - A4 - C5 -  | A4 - - - - - F4 -
                    | Bb4 - - - D5 - - - | C5 - - - E5 - - - | A4 - C#5 - - - E5 - | E5 - - - - - - . )"},
              {"arp", "1 2 3 4 3 2 3 4"}, {"bass", "r r o r r o r a"},
              {"taiko", "X.....x...x.....|X.....x...x.x.x."}, {"kick", "x...x...x...x..."},

              {"snare", "....X.......X... | % | % | ....X.......X.oo | %4 | % | % | ....X...x.x.xxXX"}, {"hat", "x.o.x.o.x.o.x.o."},
              {"wash", "X | . | . | . | x | . | . | ."}},
             {.force = 1.08, .bright = 0.65}},
        },
        .room_seconds = 1.4,
    };
}

}  // namespace sound
