// The start screen and the sign-in window: the theme itself.
#include "art/music/pieces.h"

// Scores are set by hand.
// clang-format off

namespace sound {

Piece intro() {
    const std::string theme = R"(
          A4 - D5 E5 A5 - - - | - - F#5 - E5 - - -  | D5 - E5 F#5 B4 - - - | . B4 D5 E5 D5 - B4 -
        | A4 - D5 E5 A5 - - - | B5 - A5 G5 E5 - - - | D5 - B4 - E5 - F#5 - | D5 - - - - - . . )";
    const std::string theme_goes_on = R"(
          A4 - D5 E5 A5 - - - | - - F#5 - E5 - - -     | D5 - E5 F#5 B4 - - -  | . B4 D5 E5 F#5~G5 - F#5 D5
        | A4 - D5 E5 A5 - - - | A5~B5 - A5 G5 B5 - - - | A5 - F#5 - E5 - C#5 - | D5 - - A4 D5 - F#5 - )";
    const std::string walk = "D | A/C# | Bm7 | G | D/F# | Em7 | G A | D";
    return {
        .name = "intro", .title = "Good Evening, Meadow", .tempo = 84,
        .form = "prelude theme theme2 bridge",
        .band = {
            // name    voice        level   side  room  echo  low
            {"flute",  flute,          0,  0.05, 0.35, 0.10},
            {"answer", flute,         -7,  0.05, 0.35, 0.10},
            {"violin", violin,        -2,  -0.3,  0.5},
            {"viola",  violin,       -10,  -0.3,  0.5},
            {"box",    music_box,     -9,  0.35,  0.5, 0.25},
            {"harp",   harp,          -6, -0.25, 0.35,    0,  50},
            {"pad",    pad,          -12,     0,  0.5,    0,  54, wide},
            {"bass",   round_bass,    -6,     0, 0.05,    0,  38},
            {"kick",   soft_kick,    -11,     0,  0.1,    0,   0, drum},
            {"shaker", shaker,       -21,   0.4,  0.2,    0,   0, drum},
            {"wash",   wash,         -17,  -0.3,  0.4,    0,   0, drum},
        },
        .sections = {
            {"end", "D",
             {{"flute", "D5 - - - - - - -"}, {"harp", "1 2 3 4 5 6 - -"}, {"box", ". . . . A6 - D6 -"}, {"pad", "* - - -"},
              {"bass", "r - - -"}},
             {.force = 0.9, .bright = 0.4, .brighter = 0.2}},
            {"prelude", "D | G/D | D | A7sus",
             {{"box", "A5 - D6 E6 A6 - - - | . . F#6 E6 D6 - B5 - | A5 - D6 E6 F#6 - - - | E6 - - - . . . ."},
              {"harp", "1 2 3 4 5 4 3 2"}, {"pad", "* - - -"}, {"bass", "r - - -"}},
             {.force = 1.15, .bright = 0.4, .brighter = 0.5}},
            {"theme", walk,
             {{"flute", theme}, {"harp", "1 2 3 4 5 4 3 2"}, {"pad", "* - - -"},
              {"bass", "r - - - f - r -|r - - - f - a -"}, {"shaker", "..o...o...o.o.om | ..o.m.o...o...o."}},
             {.force = 0.95, .bright = 0.4}},
            {"theme2", walk,
             {{"flute", theme_goes_on},
              {"viola", R"(
                      F#4 - - - | E4 - - - | D4 - - -   | B3 - - D4
                    | F#4 - - - | G4 - - - | D4 - C#4 - | D4 - - - )"},
              {"box", R"(
                      . | . . . . . . A6 E6 | . | . . . . . . B6 G6
                    | . | . . . . . . B6 G6 | . | . . A6 F#6 D6 - . . )"},
              {"harp", "1 3 2 4 3 5 4 3"}, {"pad", "* - - -"}, {"bass", "r - - r f - r -|r - - r f - a -"},
              {"kick", "x.......x.....o. | x.......x.m....."}, {"shaker", "o.x.o.x.o.x.oox. | o.x.omx.o.x.o.xm"}},
             {.force = 1.05, .bright = 0.5}},
            {"bridge", "G | A | F#m7 | Bm | Em7 | A7 | D | A7sus",
             {{"violin", R"(
                      B5 - - A5 G5 - D5 -  | A5 - - G5 E5 - C#5 - | F#5 - - E5 C#5 - A4 - | B4 - D5 - F#5 - - -
                    | G5 - - F#5 E5 - B4 - | C#5 - E5 - G5 - - -  | F#5 - - E5 D5 - A4 -  | D5 - - - E5 - - - )"},
              {"answer", R"(
                      . | .                 | . | . . . . . . F#5 B5
                    | . | . . . . . . E5 A5 | . | A4 - D5 - E5 - - - )"},
              {"harp", "1 2 3 4 5 4 3 2"}, {"pad", "* - - -"}, {"bass", "r - - - f - - -|r - - - f - a -"},
              {"kick", "x.......o....... | x.......o....... | x.......o....... | x.......o....... | x.......o....... | x.......o....... | x | ."},
              {"wash", "x | . | . | . | o | . | . | ."}},
             {.force = 1.0, .bright = 0.6, .brighter = 0.35}},
        },
        .room_seconds = 2.2,
    };
}

}  // namespace sound
