// More of the meadow by day, for those who stay for hours: hardly a drum, and silence between the phrases.
#include "art/music/pieces.h"

// Scores are set by hand.
// clang-format off

namespace sound {

// A harp that takes its time; later a violin plays the theme, four times as slow as everywhere else.
Piece meadow_brook() {
    const std::string bend = "Dadd9 | G/D | Dadd9 | A7sus | Bm7 | Gmaj7 | Em7 | A7sus";
    const std::string drops = ". . 1 . 3 . 2 . | . . 1 . 4 . 3 . | . . 1 . 3 . 2 . | . . 2 . 1 . . .";
    return {
        .name = "meadow-brook", .title = "What the Brook Said", .tempo = 72,
        .form = "a b c a",
        .band = {
            // name     voice        level   side  room  echo  low
            {"harp",    harp,            0,  -0.2, 0.45, 0.18},
            {"violin",  violin,         -2,  0.25,  0.5, 0.08},
            {"viola",   violin,        -11,  0.25,  0.5},
            {"strum",   harp,          -10,   0.3,  0.4,  0.1,  50},
            {"box",     music_box,      -8,  0.45,  0.6,  0.4},
            {"pad",     pad,           -14,     0,  0.5,    0,  54, wide},
            {"bass",    round_bass,     -9,     0, 0.05,    0,  38},
            {"shaker",  shaker,        -24,  -0.4,  0.3,    0,   0, drum},
            {"wood",    wood,          -21,  -0.5,  0.5,  0.3,   0, drum},
        },
        .sections = {
            {"end", "D",
             {{"harp", "D4 - A4 - F#5 - - -"}, {"pad", "* - - -"}, {"box", ". . . . A5 - D6 -"}, {"bass", "r - - -"}},
             {.force = 0.9, .bright = 0.4, .brighter = 0.2}},
            {"a", bend,
             {{"harp", R"(
                      F#5 - E5 D5 A4 - - -  | . . . . . . B4 D5 | E5 - - - F#5 - - -    | E5 - - - . . . .
                    | D5 - F#5 - B5 - A5 -  | F#5 - - - - - . . | E5 - - D5 G4 - B4 -   | A4 - - - - - . . )"},
              {"harp'", R"(
                      F#5 - E5 D5 A4 - - D5 | - - . . . . B4 D5 | E5 - F#5 - A5 - - -   | G5 - - - . . . .
                    | B5 - A5 - F#5 - D5 -  | B4 - - - - - . .  | E5 - - G5 - - B4 -    | D5 - - - A4 - . . )"},
              {"box'", ". | . . . . D6 - B5 - | . | . . . . E6 - D6 - | . | . | . | ."},
              {"viola'", ". | . | . | . | F#4 - - - | - - D4 - | E4 - - - | D4 - - -"},
              {"strum", drops}, {"pad'", "* - - -"}, {"bass", "r - - -"},
              {"shaker'", "........o...m... | ....m...o....... | ........o...m.o. | ............m..."}},
             {.force = 0.95, .bright = 0.3}},
            {"b", "G | D/F# | Em7 | D | G | A | F#m7 | Bm7",
             {{"violin", R"(
                      B4 - - D5   | A4 - - -  | G4 - B4 E5 | D5 - - .
                    | B4 - D5 G5  | E5 - - C#5 | A4 - - C#5 | B4 - - . )"},
              {"harp", R"(
                      . | . . . . D5? F#5? A5? - | . | . . . . . . F#5? A5?
                    | . | . . . . E5? - A5? -   | . | . . . . F#5? - D5? - )"},
              {"strum", "1 . 2 . 3 . 2 . | 1 . 3 . 4 . 3 ."}, {"pad", "* - - -"}, {"bass", "r - - - - - f -"},
              {"shaker", "..m...o...m...o. | ..o...m...o..... | ..m...o...m...o. | ..o...o.m......."},
              {"wood", ". | ..........m..m.. | . | ......o..o......"}},
             {.force = 0.9, .bright = 0.3, .brighter = 0.45}},
            {"c", "Dadd9 | Dadd9 | G/D | Dadd9 | Em7 | G | Dadd9 | A7sus",
             {{"violin", R"(
                      A4 - D5 -   | E5 - A5 -  | - - . .   | F#5 - E5 -
                    | D5 - - -    | . . . .    | . . . .   | . . . . )"},
              {"box", R"(
                      . | . | . . D6 - B5 - G5 - | .
                    | . . . . . . B5 G5 | D5 - - - . . . . | . . . . E6 - D6 - | A5 - - - . . . . )"},
              {"strum", drops}, {"pad", "* - - -"}, {"bass", "r - - -"}},
             {.force = 1.0, .bright = 0.35, .brighter = 0.25}},
        },
        .room_seconds = 2.4,
    };
}

// In the shade a low reed hums to itself; an electric piano answers when it feels like it.
Piece meadow_shade() {
    const std::string tree = "Em7 | Cmaj7 | G | D | Em7 | Am7 | C | D7sus";
    return {
        .name = "meadow-shade", .title = "Cat on the Bench", .tempo = 84,
        .form = "a b a c b",
        .band = {
            // name    voice        level   side  room  echo  low
            {"reed",   reed,            0,  0.05, 0.35, 0.12},
            {"keys",   keys,           -3,  -0.3,  0.4, 0.15},
            {"chords", keys,          -10,  -0.2, 0.35,    0,  52},
            {"marimba", marimba,      -10,   0.4, 0.35, 0.15,  55},
            {"bell",   bell,           -3,  0.45,  0.5,  0.4},
            {"pad",    pad,           -15,     0,  0.5,    0,  55, wide},
            {"bass",   round_bass,     -7,     0, 0.05,    0,  36},
            {"brush",  brush,         -19,  -0.1, 0.25,    0,   0, drum},
            {"shaker", shaker,        -23,  0.35,  0.2,    0,   0, drum},
        },
        .sections = {
            {"end", "G",
             {{"keys", "D5 - - B4 G4 - - -"}, {"chords", "* - - -"}, {"pad", "* - - -"}, {"bass", "r - - -"}},
             {.force = 0.9, .bright = 0.3, .brighter = 0.2}},
            {"a", tree,
             {{"reed", R"(
                      B3 - E4 F#4 B4 - - - | - - A4 - G4 - - .  | . . . . D4 - G4 - | F#4 - - - - - . .
                    | B3 - E4 F#4 B4 - - - | C5 - - B4 A4 - - . | .                 | . )"},
              {"reed'", R"(
                      B3 - E4 F#4 B4 - D5 - | C5 - - B4 G4 - - .  | . | . . . . D4 F#4 A4 -
                    | B4 - - - G4 - E4 -   | A4 - - - E4 - - . | . | . )"},
              {"keys", R"(
                      . | . | B4 - D5 - - - . . | . . . . A4 - D5 -
                    | . | . | . . E5 - G5 - E5 - | D5 - - - G4 - A4 - )"},
              {"keys'", R"(
                      . | . | . . B4 D5 G5 - D5 - | A4 - - - . . . .
                    | . | . | G4 - C5 - E5 - - - | D5 - A4 - G4 - - - )"},
              {"chords", "* - - - . . . . | . . * - - - . ."}, {"bass", "r - - - . . f - | r - - - - - . ."},
              {"shaker'", "..o...m...o...m. | ..m...o...o.m..."}},
             {.force = 0.92, .bright = 0.15}},
            {"b", "C | G/B | Am7 | Em7 | C | D | G | D7sus",
             {{"keys", R"(
                      E5 - - G5 - - E5 - | D5 - - - B4 - . .    | C5 - - E5 - - C5 - | B4 - - - - - . .
                    | G4 - C5 - E5 - G5 - | F#5 - - - D5 - . .  | .                  | . )"},
              {"reed", R"(
                      . | . | . | . . . . . . E4 F#4
                    | G4 - - - - - . . | . . . . . . A4 - | B4 - - A4 G4 - D4 - | G4 - - - A4 - . . )"},
              {"reed'", R"(
                      . | . . . . D4 - G4 - | E4 - - - . . . . | .
                    | . | . . . . A4 - D5 - | B4 - G4 - D4 - - - | G4 - - - - - . . )"},
              {"marimba", "1 . 3 . 2 . 3 . | 1 . 3 . 4 . 2 ."}, {"pad", "* - - -"}, {"bass", "r - - - - - f -"},
              {"brush", "....o.......o... | ....o.......o..m | ....o.......m... | ....o...m...o.oo"},
              {"shaker", "o.m.o.m.o.m.o.m."}},
             {.force = 0.95, .bright = 0.2, .brighter = 0.3}},
            {"c", "Am7 | Em7 | Cmaj7 | G | Am7 | Em7 | C | D",
             {{"bell", R"(
                      . . . . E5 - C5 - | B4 - - - . . . . | . . . . G5 - E5 - | D5 - - - . . . .
                    | . . . . C5 - E5 - | G5 - - - . . . . | . . . . . . E5 G5 | F#5 - - - D5 - - - )"},
              {"chords", "* - - - - - . ."}, {"pad", "* - - -"}, {"bass", "r - - - - - . ."}},
             {.force = 0.95, .bright = 0.2, .brighter = 0.35}},
        },
        .swing = 0.54,
        .room_seconds = 1.9,
    };
}

}  // namespace sound
