// The race and the training room.
#include "art/music/pieces.h"

// Scores are set by hand.
// clang-format off

namespace sound {

Piece race() {
    const std::string straight = "E | E | D | A | E | E | D A | B";
    const std::string chorus = "A | B | G#m7 | C#m7 | F#m7 | B | E | Bsus B";
    const std::string theme = R"(
          B4 E5 F#5 B5 - - G#5 -  | F#5 - E5 - B4 - E5 - | A4 D5 E5 A5 - - F#5 - | E5 - C#5 - A4 - C#5 E5
        | B4 E5 F#5 B5 - - G#5 B5 | E6 - B5 - G#5 - B5 - | A5 - F#5 - E5 - C#5 - | D#5 - F#5 - B5 - . . )";
    const std::string refrain = R"(
          C#6 - - B5 A5 - E5 -   | D#5 - F#5 - B5 - - - | B5 - - F#5 D#5 - G#5 - | G#5 - - E5 C#5 - - -
        | A5 - - G#5 F#5 - C#5 - | D#5 - F#5 - A5 - - - | G#5 - - F#5 E5 - B4 -  | E5 - - - D#5 - F#5 - )";
    const std::string run = "r r o r r r o r | r r o r r r o a";
    return {
        .name = "race", .title = "No Brakes Till Sunday", .tempo = 160,
        .form = "a a2 chorus bend a2 chorus2 bend2 chorus2",
        .band = {
            // name    voice         level  side  room  echo  low
            {"neon",   neon,            0,    0,  0.2, 0.15},
            {"reed",   reed,           -4, 0.25, 0.25,  0.2},
            {"second", reed,           -9, 0.25, 0.25,  0.2},
            {"chip",   chip,          -10,    0, 0.12,  0.2,  52, wide},
            {"stab",   stab,           -9,    0,  0.2,    0,  57, wide | ducks},
            {"pad",    pad,           -11,    0,  0.4,    0,  57, wide | ducks},
            {"bass",   grit_bass,      -3,    0,    0,    0,  33, ducks},
            {"kick",   kick,           -2,    0, 0.02,    0,   0, drum},
            {"snare",  snare,          -4,    0,  0.2,    0,   0, drum},
            {"hat",    hat,           -15,  0.3, 0.05,    0,   0, drum},
            {"open",   open_hat,      -14,  0.3, 0.08,    0,   0, drum},
            {"tom",    small_taiko,    -7, -0.3,  0.2,    0,   0, drum},
            {"wash",   wash,          -11,    0,  0.3,    0,   0, drum},
        },
        .sections = {
            {"a", straight,
             {{"neon", theme}, {"bass", run}, {"stab", ". . * . . . * ."}, {"kick", "x.....x.x......."},
              {"snare", "....x.......x..."}, {"hat", "x.o.x.o.x.o.x.o."},
              {"tom", ". | . | . | . | . | . | . | ........x.x.xxxx"}},
             {.force = 0.95, .bright = 0.4}},
            {"a2", straight,
             {{"neon", theme}, {"bass", run}, {"chip", "1 2 3 4 5 4 3 2 1 2 3 4 5 4 3 4"},
              {"stab", "* . . * . . * ."}, {"kick", "x.....x.x.x....."},
              {"snare", "....X.......X..o | % | % | ....X.......X.oo | %4 | % | % | ....X...X.x.xxXX"},
              {"hat", "xoxoxoxoxoxoxoxo"}},
             {.force = 1.02, .bright = 0.5}},
            {"chorus", chorus,
             {{"neon", refrain}, {"bass", run}, {"pad", "* - - -"}, {"chip", "1 2 3 4 5 4 3 2 1 2 3 4 5 4 3 4"},
              {"kick", "x...x...x...x..."},
              {"snare", "....X.......X... | % | % | ....X.......X.oo | %4 | % | % | ....X...X.x.xxXX"}, {"open", "..x...x...x...x."},
              {"wash", "X | . | . | . | x | . | . | ."}},
             {.force = 1.08, .bright = 0.6}},
            {"bend", "C#m7 | A | E | B | C#m7 | A | F#m7 | B",
             {{"reed", R"(
                      G#5 - - - E5 - - - | C#5 - - - E5 - - - | B4 - E5 F#5 B5 - - - | - - - - F#5 - D#5 -
                    | G#5 - - - E5 - - - | C#5 - - - A5 - - - | A5 - - - F#5 - C#5 - | D#5 - - - F#5 - . . )"},
              {"pad", "* - - -"}, {"chip", "1 . 2 . 3 . 4 . 5 . 4 . 3 . 2 ."}, {"bass", "r - - - - - f -"},
              {"kick", "x | ........x....... | x | ........x....... | x | ........x....... | x...x...x...x... | x.x.x.x.xxxx...."},
              {"hat", "o.o.o.o.o.o.o.o."}, {"snare", "........x......."}},
             {.force = 0.88, .bright = 0.3, .brighter = 0.6}},
            {"bend2", "C#m7 | A | E | B | C#m7 | A | F#m7 | Bsus B",
             {{"chip", "1 2 3 4 5 4 3 2 3 4 5 6 5 4 3 2"}, {"pad", "* - - -"}, {"bass", "r . . r . . r ."},
              {"reed", R"(
                      G#5 - - - B5 - - - | A5 - - - E5 - - -  | G#5 - - - B5 - - -   | F#5 - - - D#5 - - -
                    | G#5 - - - B5 - - - | C#6 - - - A5 - - - | F#5 - A5 - C#6 - - - | B5 - - - - - . . )"},
              {"kick", "x..x..x.x..x..x."}, {"hat", "x.x.x.x.x.x.x.x."},
              {"snare", ". | . | . | . | ........x....... | ........x....... | ....x.......x... | x.x.x.x.xxxxxxxx"}},
             {.force = 0.92, .bright = 0.3, .brighter = 0.8}},
            {"chorus2", chorus,
             {{"neon", refrain}, {"bass", run}, {"stab", "* . . * . . * ."},
              {"chip", "1 2 3 4 5 4 3 2 1 2 3 4 5 4 3 4"},
              {"second", R"(
                      E5 - - - C#5 - - - | B4 - D#5 - F#5 - - - | D#5 - - - B4 - - - | E5 - - - G#4 - - -
                    | C#5 - - - A4 - - - | B4 - D#5 - F#5 - - - | B4 - - - G#4 - - - | B4 - - - - - - - )"},
              {"kick", "x...x...x...x..."},
              {"snare", "....X.......X..o | % | % | ....X.......X.oo | %4 | % | % | ....X...X.x.xxXX"}, {"open", "..x...x...x...x."},
              {"hat", "o.o.o.o.o.o.o.o."},
              {"wash", "X | . | . | . | x | . | . | ."}},
             {.force = 1.12, .bright = 0.65}},
        },
        .room_seconds = 1.1,
    };
}

Piece training() {
    const std::string theme = R"(
          A4 - D5 - - E5 A5 -       | - - E5~F5 E5 D5 - A4 -   | Bb4 - D5 E5~F5 - - D5 F5 | D5 - - A4 D5 - - .
        | A4 D5 E5 A5 - A5~Bb5 A5 - | F5 - D5 F5 A5~Bb5 - - -  | G5 - D5 - Bb4 - D5 -     | D5~E5 - - - A4 - - . )";
    return {
        .name = "training", .title = "One More Try", .tempo = 104,
        .form = "a a2 drums song a2",
        .band = {
            // name    voice         level   side  room  echo  low
            {"koto",   koto,            0,   0.1,  0.3,  0.1,  50},
            {"strum",  koto,          -10,   0.1,  0.3,  0.1,  50},
            {"second", koto,           -8, -0.35,  0.3,    0,  50},
            {"flute",  flute,          -1,  0.25,  0.4, 0.15},
            {"answer", flute,          -6,  0.25,  0.4, 0.15},
            {"pad",    pad,           -13,     0,  0.5,    0,  50, wide},
            {"bass",   round_bass,     -6,     0, 0.05,    0,  33},
            {"taiko",  taiko,          -2,     0, 0.25,    0,   0, drum},
            {"small",  small_taiko,    -7,   0.3, 0.25,    0,   0, drum},
            {"wood",   wood,          -13,  -0.4,  0.3, 0.05,   0, drum},
            {"shaker", shaker,        -19,   0.4, 0.15,    0,   0, drum},
        },
        .sections = {
            {"a", "D5 | D5 | Bb | D5 | Dm | Bb | Gm | A5",
             {{"koto", theme}, {"bass", "r - - . f - - ."}, {"taiko", "X.......x......."},
              {"wood", "....x.......x.o. | ....x..m....x... | ....x.....m.x.o. | ....x..o..o.x.oo"}},
             {.force = 0.92, .bright = 0.4}},
            {"a2", "D5 | D5 | Bb | D5 | Dm | Bb | Gm | A5",
             {{"koto", theme}, {"second", "1 . 3 2 . 3 2 3"}, {"bass", "r - - r f - - a"},
              {"answer", R"(
                      . | . . . . . . D5 E5 | F5 - - - D5 - - -  | .
                    | . | . . . . D5 - F5 - | Bb5 - - - G5 - - - | A5 - - - - - . . )"},
              {"taiko", "X.....x.x......."},
              {"small", "...o..o....o..x. | % | % | ...o..o....o.xx. | %4 | % | % | ..x..x..x.x.xxxx"}, {"wood", "....x.......x.o. | ....x..m....x... | ....x.....m.x.o. | ....x..o..o.x.oo"},
              {"shaker", "o.o.o.o.o.o.o.o."}},
             {.force = 1.03, .bright = 0.5}},
            {"drums", "D5 | D5 | D5 | D5 | D5 | D5 | Bb | A5",
             {{"taiko", "X..x..x.X....... | ........X..x..x. | X..x..x.X..x..x. | X...X...X.x.x..."},
              {"small", "..........x.xxx. | x.xxx.x......... | ..o...o...o...o. | ..x...x...x.xxxx"},
              {"wood", "....x.......x..."},
              {"koto", R"(
                      . | .                  | . . . . A4 - D5 E5  | A5 - - - . . . .
                    | . | . . . . F5 E5 D5 - | Bb4 - D5 - F5 - - - | E5 - - - A5 - . . )"}},
             {.force = 1, .bright = 0.4}},
            {"song", "Dm | C | Bb | Am | Gm | Dm/F | Bb | Asus A",
             {{"flute", R"(
                      F5 - - E5 D5 - A4 - | G4 - - C5 E5 - - - | D5 - - F5 Bb5 - - - | A5 - - E5 C5 - - -
                    | D5 - - Bb4 G4 - - - | A4 - D5 - F5 - - - | F5 - - D5 Bb4 - - - | D5 - - - C#5 - - - )"},
              {"strum", "1 2 3 4 3 2 3 2"}, {"pad", "* - - -"}, {"bass", "r - - - f - - a"},
              {"taiko", "X.......o....m.."}, {"shaker", "..o...o...o.m.o. | ..o.m.o...o...om"}},
             {.force = 0.92, .bright = 0.45}},
        },
        .room_seconds = 1.7,
    };
}

}  // namespace sound
