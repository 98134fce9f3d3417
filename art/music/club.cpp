// Three tracks for the dancing crowd. All begin with eight bars of drums and bass and keep their phrases in eights, so
// that decks can mix them.
#include "art/music/pieces.h"

// Scores are set by hand.
// clang-format off

namespace sound {
namespace {

const char* const four = "X...x...x...x...";
const char* const off = "..x...x...x...x.";

}  // namespace

Piece club_petals() {
    const std::string road = "Fmaj7 | G | Em7 | Am7";  // the meadow's bridge, dressed for the night
    const std::string hook = R"(
          C5 . F5 G5 - C6 - . | - . B5 . A5 G5 D5 .  | B4 . E5 G5 - B5 - . | A5 - G5 . E5 - C5 .
        | C5 . F5 G5 - C6 - . | D6 - B5 . A5 G5 B5 . | B5 . G5 E5 - G5 - . | A5 - - . E5 - A5 . )";
    return {
        .name = "club-petals", .title = "Petals on the Wire", .tempo = 122,
        .form = "beat verse lift drop break drop2",
        .band = {
            // name  voice       level   side  room  echo  low
            {"lead", reed,          0,  0.05, 0.25, 0.25},
            {"bell", bell,         -3,   0.4,  0.4,  0.4},
            {"stab", stab,         -6,     0, 0.25,  0.1,  57, wide | ducks},
            {"keys", keys,         -7,  -0.2,  0.3,  0.1,  50, ducks},
            {"pad",  pad,          -7,     0,  0.5,    0,  55, wide | ducks},
            {"bass", grit_bass,    -2,     0,    0,    0,  31, ducks},
            {"kick", kick,          1,     0, 0.02,    0,   0, drum},
            {"clap", clap,         -5,  0.05, 0.25,    0,   0, drum},
            {"open", open_hat,    -11,   0.2, 0.08,    0,   0, drum},
            {"hat",  hat,         -14, -0.25, 0.05,    0,   0, drum},
            {"rise", riser,        -7,     0,  0.4,    0,  60},
            {"wash", wash,         -9,     0,  0.4,    0,   0, drum},
        },
        .sections = {
            {"end", "Am",
             {{"keys", "* - - -"}, {"bell", "E5 - A5 - E6 - - -"}, {"bass", "r - - -"},
              {"kick", "X..............."}, {"wash", "X..............."}},
             {.force = 0.9, .bright = 0.4, .brighter = 0.2}},
            {"beat", road + "|" + road,
             {{"kick", four}, {"clap", "....x.......x..."}, {"hat", "o.oxo.oxo.oxo.ox"},
              {"bass", ". r . r . r . r | . r . r . r . a"},
              {"stab", R"(
                      .               | . | . | .
                    | * . . * . . * . | % | % | % )"}},
             {.force = 0.95, .bright = 0.15, .brighter = 0.4}},
            {"verse", road + "|" + road,
             {{"kick", four}, {"clap", "....x.......x..."}, {"open", off}, {"hat", "o.oxo.oxo.oxo.ox"},
              {"bass", ". r . r . r . r | . r . r . r . a"}, {"keys", "* . . * . . * ."}, {"bell", hook}},
             {.force = 0.95, .bright = 0.4}},
            {"lift", "F | G | Am | Am | F | G | Em7 | E7",
             {{"pad", "* - - -"}, {"keys", "1 2 3 4 3 2 3 4"},
              {"lead", R"(
                      A5 - - - C6 - - - | B5 - - - G5 - - - | A5 - - - E5 - - - | C5 - E5 - A5 - - -
                    | A5 - - - C6 - - - | B5 - - - D6 - - - | B5 - - - G5 - - - | G#5 - - - - - . . )"},
              {"kick", "X | . | X | . | X...x...x...x... | X...x...x...x... | x.x.x.x.x.x.x.x. | xxxxxxxx........"},
              {"hat", "o.o.o.o.o.o.o.o."}, {"rise", ". | . | . | . | C4 - - - | - - - - | - - - - | - - - ."}},
             {.force = 0.9, .bright = 0.25, .brighter = 0.75}},
            {"drop", road + "|" + road,
             {{"wash", "X | . | . | . | . | . | . | ."},
              {"kick", four}, {"clap", "....X.......X..."}, {"open", off}, {"hat", "o.oxo.oxo.oxo.ox"},
              {"bass", "r . r o . r o . | r . r o . r . a"}, {"stab", "* . . * . . * . | . * . . * . * ."},
              {"lead", hook}},
             {.force = 1.08, .bright = 0.6}},
            {"break", "F | C/E | Dm7 | C | F | G | Am | G",
             {{"pad", "* - - -"}, {"keys", "* - - - - - - -"},
              {"bell", R"(
                      A4 - - - C5 - F5 - | G5 - - - E5 - - - | F5 - - - D5 - A4 - | C5 - - - - - . .
                    | A4 - - - C5 - F5 - | G5 - - - B5 - - - | C6 - - - A5 - E5 - | D5 - - - - - . . )"},
              {"bass", "r - - - - - - -"},
              {"clap", ". | . | . | . | ....x.......x... | ....x.......x... | ....x...x...x... | x.x.x.x.xxxx...."},
              {"rise", ". | . | . | . | . | . | C4 - - - | - - - ."}},
             {.force = 0.85, .bright = 0.3, .brighter = 0.6}},
            {"drop2", road + "|" + road,
             {{"wash", "X | . | . | . | . | . | . | ."},
              {"kick", four}, {"clap", "....X.......X..."}, {"open", off}, {"hat", "oxoxoxoxoxoxoxox"},
              {"bass", "r . r o . r o . | r . r o . r . a"}, {"stab", "* . . * . . * . | . * . . * . * ."},
              {"bell", R"(
                      . . . . . . . C6 | D6 - - . . . . . | . . . . . . . B5 | C6 - - . . . . . )"},
              {"lead", hook}},
             {.force = 1.1, .bright = 0.65, .brighter = 0.4}},
        },
        .room_seconds = 1.3,
    };
}

Piece club_undertow() {
    const std::string tide = "Fm7 | Fm7 | Dbmaj7 | Eb";
    const std::string riff = R"(
          F2 . . F2 . F3 . Eb2 . . F2 . Ab2 . C3 . | F2 . . F2 . F3 . Eb2 . . F2 . C3 . Eb3 . | Db2 . . Db2 . Db3 . C3 . . Ab2 . F2 . Ab2 . | Eb2 . . Eb2 . Eb3 . Db3 . . Bb2 . G2 . Eb2 . )";
    return {
        .name = "club-undertow", .title = "The Floor Is Listening", .tempo = 125,
        .form = "beat tide wave calm wave2 tide2",
        .band = {
            // name    voice       level   side  room  echo  low
            {"bell",   bell,         -2,  0.15,  0.4,  0.4},
            {"lead",   flute,         0,  -0.1,  0.4,  0.3},
            {"stab",   stab,         -8,     0, 0.35,  0.3,  53, wide | ducks},
            {"chip",   chip,        -10,     0,  0.2,  0.3,  53, wide | ducks},
            {"pad",    pad,          -7,     0,  0.5,    0,  53, wide | ducks},
            {"bass",   acid_bass,    -1,     0, 0.02, 0.03,  29, ducks},
            {"kick",   kick,          1,     0, 0.02,    0,   0, drum},
            {"clap",   clap,         -6,     0,  0.3,    0,   0, drum},
            {"rim",    rim,         -11,   0.3,  0.2, 0.25,   0, drum},
            {"open",   open_hat,    -13,   0.2, 0.08,    0,   0, drum},
            {"shaker", shaker,      -14, -0.25, 0.05,    0,   0, drum},
            {"rise",   riser,        -8,     0,  0.4,    0,  60},
        },
        .sections = {
            {"end", "Fm",
             {{"stab", "* . . ."}, {"bell", "C5 - F5 - C6 - - -"}, {"bass", "F2 . . ."},
              {"kick", "X..............."}},
             {.force = 0.9, .bright = 0.4, .brighter = 0.2}},
            {"beat", tide + "|" + tide,
             {{"kick", four}, {"shaker", "xoxoxoxoxoxoxoxo"}, {"rim", "...x..x....x..x."}, {"bass", riff}},
             {.force = 0.95, .bright = 0.1, .brighter = 0.35}},
            {"tide", tide + "|" + tide,
             {{"kick", four}, {"clap", "....x.......x..."}, {"shaker", "xoxoxoxoxoxoxoxo"},
              {"rim", "...x..x....x..x."}, {"open", off}, {"bass", riff},
              {"stab", ". . . * . . . . | . . . . . . . ."},
              {"bell", R"(
                      C5 - - F5 - - G5 - | C6 - - - - - Ab5 G5 | F5 - - - . . . . | .
                    | C5 - - F5 - - G5 - | C6 - - - - - Eb6 C6 | Ab5 - - - F5 - - - | G5 - - - . . . . )"}},
             {.force = 1, .bright = 0.35}},
            {"wave", tide + "|" + tide,
             {{"kick", four}, {"clap", "....X.......X..."}, {"shaker", "xoxoxoxoxoxoxoxo"}, {"open", off},
              {"bass", riff}, {"stab", "* . . * . . . * | . . * . . * . ."},
              {"chip", "1 2 3 4 . 3 2 . 5 4 . 3 2 . 3 4"},
              {"lead", R"(
                      C5 - - F5 - - G5 - | C6 - - Ab5 - - G5 - | Ab5 - - F5 - - C5 - | Bb4 - - - G5 - - -
                    | C5 - - F5 - - G5 - | C6 - - Eb6 - - C6 - | F5 - - Ab5 - - C6 - | Bb5 - - - G5 - . . )"}},
             {.force = 1.08, .bright = 0.45, .brighter = 0.7}},
            {"calm", "Dbmaj7 | Eb | Cm7 | Fm | Dbmaj7 | Eb | Csus | C",
             {{"pad", "* - - -"}, {"chip", "1 . 2 . 3 . 4 . 5 . 4 . 3 . 2 ."},
              {"lead", R"(
                      F5 - - - Ab5 - - - | G5 - - - Bb5 - - - | G5 - - - Eb5 - - - | F5 - - - C5 - - -
                    | F5 - - - Ab5 - - - | Bb5 - - - G5 - - - | F5 - - - - - - -   | E5 - - - - - . . )"},
              {"shaker", "o.o.o.o.o.o.o.o."},
              {"kick", "X | . | . | . | X | . | x...x...x...x... | x.x.x.x.xxxx...."},
              {"rise", ". | . | . | . | C4 - - - | - - - - | - - - - | - - - ."}},
             {.force = 0.88, .bright = 0.25, .brighter = 0.7}},
            {"wave2", tide + "|" + tide,
             {{"kick", four}, {"clap", "....X.......X..."}, {"shaker", "xoxoxoxoxoxoxoxo"}, {"open", off},
              {"rim", "...x..x....x..x."}, {"bass", riff}, {"stab", "* . . * . . . * | . . * . . * . ."},
              {"chip", "1 2 3 4 . 3 2 . 5 4 . 3 2 . 3 4"},
              {"bell", R"(
                      C5 - - F5 - - G5 - | C6 - - Ab5 - - G5 - | Ab5 - - F5 - - C5 - | Bb4 - - - G5 - - - )"}},
             {.force = 1.1, .bright = 0.7, .brighter = 0.5}},
            {"tide2", tide + "|" + tide,
             {{"kick", four}, {"clap", "....x.......x..."}, {"shaker", "xoxoxoxoxoxoxoxo"},
              {"rim", "...x..x....x..x."}, {"bass", riff},
              {"bell", R"(
                      C5 - - F5 - - G5 - | C6 - - - . . . . | . | . )"}},
             {.force = 1, .bright = 0.5, .brighter = 0.12}},
        },
        .room_seconds = 1.8,
    };
}

Piece club_lanterns() {
    const std::string sky = "Dm | Bb | F | C";
    const std::string song = R"(
          A4 - D5 E5 - A5 - .  | F5 - - D5 - F5 - .    | C5 - F5 G5 - C6 - .  | G5 - - E5 - G5 - .
        | A4 - D5 E5 - A5 - C6 | Bb5 - - A5 F5 - D5 -  | C6 - - A5 - F5 A5 -  | G5 - - - E5 - . . )";
    return {
        .name = "club-lanterns", .title = "One More, Then the Train", .tempo = 128,
        .form = "beat arp song lift drop calm drop2",
        .band = {
            // name   voice       level   side  room  echo  low
            {"lead",  neon,          0,     0, 0.35, 0.25},
            {"koto",  koto,         -2,  0.25, 0.35,  0.3},
            {"strum", koto,         -9,  0.25, 0.35,  0.3},
            {"chip",  chip,         -8,     0,  0.2, 0.25,  50, wide | ducks},
            {"stab",  stab,         -8,     0,  0.3,    0,  57, wide | ducks},
            {"pad",   pad,          -5,     0,  0.5,    0,  57, wide | ducks},
            {"bass",  grit_bass,    -3,     0,    0,    0,  34, ducks},
            {"kick",  kick,          1,     0, 0.02,    0,   0, drum},
            {"clap",  clap,         -5,     0, 0.25,    0,   0, drum},
            {"open",  open_hat,    -11,   0.2, 0.08,    0,   0, drum},
            {"hat",   hat,         -15, -0.25, 0.05,    0,   0, drum},
            {"rise",  riser,        -7,     0,  0.4,    0,  60},
            {"wash",  wash,         -9,     0,  0.4,    0,   0, drum},
        },
        .sections = {
            {"end", "Dm",
             {{"koto", "D5 - A5 - D6 - - -"}, {"pad", "* - - -"}, {"bass", "r - - -"},
              {"kick", "X..............."}, {"wash", "X..............."}},
             {.force = 0.9, .bright = 0.4, .brighter = 0.2}},
            {"beat", sky + "|" + sky,
             {{"kick", four}, {"clap", "....x.......x..."}, {"open", off}, {"hat", "o.ooo.ooo.ooo.oo"},
              {"bass", ". r r r . r r r . r r r . r r r"}},
             {.force = 0.95, .bright = 0.15, .brighter = 0.4}},
            {"arp", sky + "|" + sky,
             {{"kick", four}, {"clap", "....x.......x..."}, {"open", off}, {"hat", "o.ooo.ooo.ooo.oo"},
              {"bass", ". r r r . r r r . r r r . r r r"}, {"chip", "1 3 2 4 3 5 4 3 1 3 2 4 3 5 4 6"}},
             {.force = 0.97, .bright = 0.2, .brighter = 0.6}},
            {"song", sky + "|" + sky,
             {{"kick", four}, {"clap", "....x.......x..."}, {"open", off}, {"hat", "o.ooo.ooo.ooo.oo"},
              {"bass", ". r r r . r r r . r r r . r r r"}, {"chip", "1 3 2 4 3 5 4 3 1 3 2 4 3 5 4 6"},
              {"koto", song}},
             {.force = 1, .bright = 0.45}},
            {"lift", "Gm | Gm | Dm | Dm | Bb | Bb | Asus | A",
             {{"pad", "* - - -"}, {"chip", "1 2 3 4 5 4 3 2 1 2 3 4 5 6 5 4"},
              {"koto", R"(
                      D5 - - - G5 - - - | Bb5 - - - - - . . | A5 - - - F5 - - - | D5 - - - - - . .
                    | D5 - - - F5 - - - | Bb5 - - - - - . . | A5 - - - - - - -  | E5 - - - C#5 - . . )"},
              {"kick", "X | . | X | . | X...x...x...x... | X...x...x...x... | x.x.x.x.x.x.x.x. | xxxxxxxxxxxx...."},
              {"rise", ". | . | . | . | C4 - - - | - - - - | - - - - | - - - ."}},
             {.force = 1.1, .bright = 0.35, .brighter = 0.85}},
            {"drop", sky + "|" + sky,
             {{"wash", "X | . | . | . | . | . | . | ."},
              {"kick", four}, {"clap", "....X.......X..."}, {"open", off}, {"hat", "o.ooo.ooo.ooo.oo"},
              {"bass", ". r r r . r r r . r r r . r o r"}, {"chip", "1 3 2 4 3 5 4 3 1 3 2 4 3 5 4 6"},
              {"stab", "* . . * . . * ."}, {"lead", song}},
             {.force = 1.1, .bright = 0.65}},
            {"calm", "Bb | C | Am | Dm | Bb | C | Asus | A",
             {{"pad", "* - - -"}, {"bass", "r - - - - - - -"},
              {"koto", R"(
                      F5 - - D5 Bb4 - - - | E5 - - C5 G4 - - - | E5 - - C5 A4 - - - | D5 - - F5 A5 - - -
                    | F5 - - D5 Bb5 - - - | G5 - - E5 C6 - - - | A5 - - - D5 - E5 - | E5 - - - C#5 - . . )"},
              {"chip", R"(
                      .                               | . | .                               | .
                    | 1 . 2 . 3 . 4 . 5 . 4 . 3 . 2 . | % | 1 2 3 4 5 4 3 2 1 2 3 4 5 6 5 4 | % )"},
              {"clap", ". | . | . | . | . | . | ....x...x...x... | x.x.x.x.xxxx...."},
              {"rise", ". | . | . | . | . | . | C4 - - - | - - - ."}},
             {.force = 0.85, .bright = 0.3, .brighter = 0.7}},
            {"drop2", sky + "|" + sky,
             {{"wash", "X | . | . | . | . | . | . | ."},
              {"kick", four}, {"clap", "....X.......X..."}, {"open", off}, {"hat", "oxooOxooxoooxoox"},
              {"bass", ". r r r . r r r . r r r . r o r"}, {"chip", "1 3 2 4 3 5 4 3 1 3 2 4 3 5 4 6"},
              {"stab", "* . . * . . * . | . * . . * . * ."}, {"lead", song},
              {"strum", "4 . . 5 . . 4 . | 3 . . 4 . . 5 ."}},
             {.force = 1.12, .bright = 0.7, .brighter = 0.45}},
        },
        .room_seconds = 1.5,
    };
}

}  // namespace sound
