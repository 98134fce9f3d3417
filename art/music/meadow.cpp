// The sakura meadow: by day a walk with a spring in its step and a waltz, by night the same place in a minor key.
#include "art/music/pieces.h"

// Scores are set by hand.
// clang-format off

namespace sound {

Piece meadow_day() {
    const std::string walk = "A | E/G# | F#m7 | D | A/C# | Bm7 | D E | A";
    const std::string theme = R"(
          E4 A4 B4 E5 - C#5 B4 - | B4 - G#4 B4 E5 - - .    | F#5 - E5 C#5 E5 - C#5 A4 | A4 - F#4 A4 B4 - A4 .
        | E4 A4 B4 E5 - F#5 E5 - | F#5 - D5 F#5 A5 - F#5 - | F#5 E5 D5 - E5 - B4 G#4  | A4 - - E4 A4 - . . )";
    const std::string theme_dances = R"(
          E4 A4 B4 E5 - C#5 B4 - | B4 - G#4 B4 E5 F#5 G#5 -    | G#5~A5 - F#5 E5 C#5 E5 C#5 A4 | A4 - F#4 A4 D5 - A4 .
        | E4 A4 B4 E5 - A5 E5 -  | F#5 - D5 F#5 A5~B5 - A5 F#5 | A5 F#5 D5 - B4 - E5 G#5       | A5 - - E5 A5 - . . )";
    const std::string leaves = "x.o.x.o.x.omx.o. | x.omx.o.x.o.x.om | x.o.x.o.xmo.x.o. | x.o.x.o.x.o.xooo";
    const std::string bounce = "r . . f . . r a | r . . f . . f a";
    return {
        .name = "meadow-day", .title = "The Long Way Round", .tempo = 108,
        .form = "a a2 b a3 c",
        .band = {
            // name     voice        level   side  room  echo  low
            {"flute",   flute,          0,   0.1,  0.3, 0.08},
            {"answer",  flute,         -7,   0.1,  0.3, 0.08},
            {"marimba", marimba,       -8,  -0.3, 0.25,    0,  50},
            {"koto",    koto,          -2,   0.3,  0.3,  0.1,  57},
            {"strum",   koto,         -10,   0.3,  0.3,  0.1,  57},
            {"box",     music_box,    -10,  0.45, 0.45,  0.2},
            {"pad",     pad,          -14,     0,  0.5,    0,  54, wide},
            {"bass",    round_bass,    -5,     0, 0.05,    0,  38},
            {"kick",    soft_kick,     -8,     0, 0.08,    0,   0, drum},
            {"brush",   brush,        -14,  -0.1,  0.2,    0,   0, drum},
            {"shaker",  shaker,       -19,  0.35, 0.15,    0,   0, drum},
            {"wood",    wood,         -17, -0.45, 0.25,    0,   0, drum},
        },
        .sections = {
            {"end", "A",
             {{"flute", "A4 - - - - - - -"}, {"koto", "A4 C#5 E5 A5 - - - -"}, {"pad", "* - - -"},
              {"bass", "r - - -"}},
             {.force = 0.9, .bright = 0.4, .brighter = 0.2}},
            {"a", walk,
             {{"flute", theme}, {"marimba", "1 . 3 2 . 3 2 3"}, {"bass", bounce}, {"shaker", leaves}},
             {.force = 0.9, .bright = 0.4}},
            {"a2", walk,
             {{"flute", theme_dances}, {"strum", ". . 1 . 2 . 3 4 | . . 4 . 3 . 2 ."},
              {"marimba", "1 . 3 2 . 3 2 3"}, {"pad", "* - - -"}, {"bass", bounce}, {"kick", "x......ox....m.."},
              {"brush", "....x.......x..o | ....x..m....x... | %2 | ....x.......o.oo | %4 | ....x.m.....x..o | %2 | ....x...o...x.oo"}, {"shaker", leaves}},
             {.force = 1, .bright = 0.5}},
            {"b", "F#m | C#m | D | A | Bm7 | C#m7 | D | Esus E",
             {{"koto", R"(
                      C#5 - - A4 F#5 - E5 C#5 | E5 - - C#5 G#4 - - B4 | A4 - - F#4 D5 - - A4  | C#5 - - A4 E4 - - .
                    | B4 - D5 - F#5 - - D5    | E5 - G#5 - B5 - - G#5 | A5 - F#5 - D5 - F#5 - | E5 - - - - - G#4 B4 )"},
              {"answer", R"(
                      .                  | . . . . . . G#5 E5 | F#5 - - - - - . .  | . . . . . . C#5 E5
                    | F#5 - - - D5 - - - | G#5 - - - E5 - - - | F#5 - - - A5 - - - | B5 - A5 - G#5 - - - )"},
              {"pad", "* - - -"}, {"bass", "r - - - f - - a"}, {"kick", "x.......x......."},
              {"brush", "....o.......x..m"}, {"wood", "..x..x....x..x.. | ..x..x.m..x....."}},
             {.force = 0.9, .bright = 0.4, .brighter = 0.65}},
            {"a3", walk,
             {{"flute", theme_dances},
              {"box", R"(
                      . . . . A5 - E6 - | . | . . . . A5 - C#6 - | .
                    | . . . . A5 - E6 - | . | .                  | . . C#6 E6 A6 - . . )"},
              {"strum", "1 . 3 2 . 4 3 5"}, {"marimba", "1 . 3 2 . 3 2 3"}, {"pad", "* - - -"}, {"bass", bounce},
              {"kick", "x..o...ox......."},
              {"brush", "....x.......x.oo | ....x..m....x..o | %2 | ....x..o....o.oo | %4 | ....x.m.....x.oo | %2 | ....x..oo.o.x.oo"}, {"shaker", leaves},
              {"wood", "..o..x....o..x.. | ..o..x..m...ox.."}},
             {.force = 1.08, .bright = 0.6}},
            {"c", "A | Aadd9 | D/A | A | F#m7 | E | D | E7sus",
             {{"koto", R"(
                      E5 - C#5 B4 A4 - - -    | .                | F#5 - D5 B4 A4 - - -  | .
                    | E5 - C#5 B4 A4 - C#5 E5 | B4 - - - . . . . | F#4 - A4 - D5 - F#5 - | E5 - - - - - . . )"},
              {"box", R"(
                      . | . . E6 C#6 B5 - A5 - | . | . . E6 C#6 B5 - A5 -
                    | . | . . B5 - G#5 - E5 -  | . | . . . . A5 - B5 - )"},
              {"marimba", "1 . . 2 . . 3 ."}, {"pad", "* - - -"}, {"bass", "r - - - . . . . | r - - - . . f -"},
              {"shaker", "..o...o...o...o. | ..o...m...o...om"}},
             {.force = 1.1, .bright = 0.4}},
        },
    };
}

Piece meadow_picnic() {
    const std::string tree = "D | Bm7 | G | A7 | D/F# | Em7 | A7 | D";
    const std::string theme = R"(
          A4 - D5 - E5 - | A5 - - - F#5 - | D5 - G5 - B5 - | A5 - G5 - E5 -
        | A4 - D5 - E5 - | B5 - - A5 G5 - | G5 - E5 - C#5 - | D5 - - - . . )";
    const std::string theme_turns = R"(
          A4 - D5 - E5 -   | A5 - - B5 A5 F#5 | G5 - D5 - B4 -     | C#5 - E5 - A5 -
        | A5 - F#5 - D5 -  | G5 - B5 - G5 -   | E5 - G5 F#5 E5 C#5 | D5 - - - . . )";
    const std::string sway = "r - - - . . | r - - - f -";
    return {
        .name = "meadow-picnic", .title = "Somebody Forgot the Forks", .tempo = 132,
        .form = "a a2 b a2 c b a2",
        .band = {
            // name    voice        level   side  room  echo  low
            {"flute",  flute,           0,   0.1,  0.3, 0.08},
            {"answer", flute,          -8,   0.1,  0.3, 0.08},
            {"koto",   koto,           -1,   0.3,  0.3,  0.1},
            {"box",    music_box,      -9,  0.45, 0.45,  0.2},
            {"harp",   harp,           -8, -0.25,  0.3,    0,  50},
            {"pad",    pad,           -15,     0,  0.5,    0,  54, wide},
            {"bass",   round_bass,     -5,     0, 0.05,    0,  38},
            {"kick",   soft_kick,     -10,     0, 0.08,    0,   0, drum},
            {"brush",  brush,         -15,  -0.1,  0.2,    0,   0, drum},
            {"shaker", shaker,        -20,  0.35, 0.15,    0,   0, drum},
        },
        .sections = {
            {"end", "D",
             {{"flute", "D5 - - - - -"}, {"harp", "1 2 3 4 5 6"}, {"pad", "* - -"}, {"bass", "r - -"}},
             {.force = 0.9, .bright = 0.4, .brighter = 0.2}},
            {"a", tree,
             {{"flute", theme}, {"harp", ". . * . * ."}, {"bass", sway}, {"shaker", "..o...o.o..m | ..o..mo.o... | ..o...o.o.m. | ..o...o.o.oo"}},
             {.force = 0.92, .bright = 0.4}},
            {"a2", tree,
             {{"flute", theme_turns}, {"harp", "1 3 2 4 3 4"}, {"pad", "* - -"}, {"bass", sway},
              {"box", ". | . . . . D6 A5 | . | . . E6 - C#6 - | . | . . . . B5 D6 | . | . . F#6 - D6 -"},
              {"box'", ". | . | . . B5 - D6 - | . | . . . . A5 F#6 | . | . . C#6 - E6 - | . . D6 - A5 -"},
              {"kick", "x.......m..."}, {"brush", "....x...o..m | ....x.m.o... | ....x...o... | ....x...o.o. | % | %4 | %4 | ....x.o.x.oo"},
              {"shaker", "o.x.o.x.o.xm | o.x.omx.o.x."}},
             {.force = 1.02, .bright = 0.5}},
            {"b", "G | D/F# | Em7 | Bm | G | D/F# | E7 | A7",
             {{"koto", R"(
                      B5 - - - D5 -  | A5 - - - D5 -   | G5 - - F#5 E5 - | F#5 - - - B4 -
                    | B4 - D5 - G5 - | A5 - F#5 - D5 - | G#5 - E5 - B5 - | A5 - - - . . )"},
              {"answer", ". | . . . . F#5 A5 | B5 - - - . . | . . . . D5 F#5 | G5 - - - . . | . | . . . . G#5 B5 | C#6 - - - A5 -"},
              {"answer'", ". | . . . . D5 F#5 | G5 - - - B5 - | F#5 - - - . . | . | . . . . A5 F#5 | B5 - - - . . | C#6 - - - E5 -"},
              {"harp", "1 2 3 4 3 2"}, {"pad", "* - -"}, {"bass", "r - - - f -"}, {"kick", "x.......m..."},
              {"shaker", "..o...o...o. | ..o.m.o...o."}},
             {.force = 0.95, .bright = 0.4, .brighter = 0.6}},
            {"c", "D | G | D | A | Bm | G | Em7 | A7",
             {{"koto", R"(
                      D5 - F#5 - A5 -  | B5 - - - . .   | A5 - F#5 - D5 - | E5 - - - . .
                    | F#5 - D5 - B4 -  | D5 - B4 - G4 - | G4 - B4 - E5 -  | C#5 - E5 - . . )"},
              {"box", ". | . . D6 B5 G5 - | . | . . E6 C#6 A5 - | . | . . D6 B5 G5 - | . | . . . . A5 E6"},
              {"harp", ". . * . * ."}, {"bass", "r - - - - -"}, {"shaker", "..o...o...o."}},
             {.force = 0.98, .bright = 0.35}},
        },
        .beats = 3,
    };
}

Piece meadow_night() {
    const std::string path = "F#m9 | Dmaj7 | A/C# | E | F#m7 | Bm7 | D | C#7sus";
    return {
        .name = "meadow-night", .title = "Lamps, One by One", .tempo = 72,
        .form = "a b a2",
        .band = {
            // name    voice        level   side  room  echo  low
            {"flute",  flute,          0,   0.1,  0.5,  0.2},
            {"answer", flute,         -6,   0.1,  0.5,  0.2},
            {"keys",   keys,          -1, -0.15,  0.4, 0.15,  52},
            {"strum",  keys,         -10, -0.15,  0.4, 0.15,  52},
            {"koto",   koto,          -1,  0.35, 0.45,  0.3},
            {"box",    music_box,    -12,  0.45,  0.6,  0.4},
            {"pad",    pad,          -12,     0,  0.5,    0,  52, wide},
            {"bass",   round_bass,    -7,     0, 0.05,    0,  38},
            {"kick",   soft_kick,    -13,     0,  0.2,    0,   0, drum},
            {"shaker", shaker,       -23,  -0.4,  0.3,    0,   0, drum},
        },
        .sections = {
            {"end", "F#m",
             {{"keys", "F#4 - - A4 C#5 - - -"}, {"pad", "* - - -"}, {"box", ". . . . C#6 - F#6 -"},
              {"bass", "r - - -"}},
             {.force = 0.9, .bright = 0.4, .brighter = 0.2}},
            {"a", path,
             {{"keys", R"(
                      C#4 - F#4 G#4 C#5 - - -  | - - A4 - F#4 - - -  | E4 - A4 B4 E5 - C#5 - | B4 - - - G#4 - - .
                    | C#4 - F#4 G#4 C#5 - - E5 | D5 - - B4 F#4 - - - | A4 - - F#4 D5 - A4 -  | G#4 - - - - - . . )"},
              {"pad", "* - - -"},
              {"box", R"(
                      . | . . . . . . C#6 A5 | . | . . . . . . B5 G#5
                    | . | . . . . . . F#6 D6 | . | . . . . C#6 - G#5 - )"},
              {"bass", "r - - - - - f -"}},
             {.force = 1.05, .bright = 0.35}},
            {"b", "D | E | C#m7 | F#m7 | Bm7 | E7 | A | C#7sus C#7",
             {{"flute", R"(
                      F#5 - - E5 D5 - A4 -  | G#4 - - B4 E5 - - - | E5 - - C#5 B4 - G#4 - | A4 - - - C#5 - - -
                    | D5 - - C#5 B4 - F#4 - | B4 - - D5 G#5 - - - | E5 - - C#5 A4 - - -   | F#4 - G#4 - G#4 - - - )"},
              {"strum", "1 2 3 4 3 2 3 2"}, {"pad", "* - - -"}, {"bass", "r - - - f - - a"},
              {"kick", "x.......o....m.."}, {"shaker", "..o...o...o.m.o. | ..o.m.o...o...o."}},
             {.force = 0.85, .bright = 0.4, .brighter = 0.3}},
            {"a2", path,
             {{"koto", R"(
                      C#4 - F#4 G#4 B4~C#5 - - - | . . . . . . A4 F#4      | E4 - A4 B4 E5 - - - | . . . . B4 - G#4 -
                    | C#4 - F#4 G#4 B4~C#5 - - - | . . C#5~D5 B4 F#4 - - - | A4 - - F#4 D5 - - - | C#5 - - - G#4 - . . )"},
              {"answer", R"(
                      .                | . . . . F#4 - A4 - | C#5 - - - . . . . | . . E4 - G#4 - B4 -
                    | A4 - - - . . . . | .                  | . . . . F#5 - - - | G#5 - - - - - . . )"},
              {"strum", ". . 2 . 3 . 4 ."}, {"pad", "* - - -"}, {"bass", "r - - - - - f -"},
              {"shaker", "..o...o...m...o. | ..o...o.m.o....."}},
             {.force = 0.9, .bright = 0.3}},
        },
        .room_seconds = 2.4,
    };
}

}  // namespace sound
