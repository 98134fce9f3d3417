#pragma once
// Music as text, and the notes that it stands for.
//
// A line has bars between "|". The words of a bar share its time evenly; words in ( ) share the time of one.
//   D5  F#5  Bb3+D4    notes, chords        1 2 3 …  voices of the bar's chord, from below
//   E5~F5              F5, touched from E5
//   *                  the whole chord      r f o    its root, fifth, octave, for the bass
//   -                  goes on sounding     a        a step that leads to the next root
//   .                  silence              ! ?      after a note: stronger, softer
//   %                  the bar before again %2 %4    the bar two, four before
// A drum's bar is a row of letters: X strong, x normal, o soft, m soft and only now and then, anything else is a rest.
// When a section comes again, a line for "flute'" takes the place of the one for "flute".
// Chords: one or more a bar, as "D  Bm7  G/B  A7sus". Their voices move by the smallest steps; what is held changes
// with them, and a chord that is struck at the end of a bar and held over is already the next one.
#include <string>
#include <string_view>
#include <vector>

#include "art/synth/voices.h"

namespace sound {

enum Manner : unsigned {
    drum = 1,   // plays rows of letters
    wide = 2,   // two players, left and right
    ducks = 4,  // makes way for the kick
};
struct Seat {  // a player's place in the band
    std::string name;
    Voice voice;
    double level = 0;  // how loud it is heard beside the melody, dB
    double side = 0;   // −1 left to 1 right
    double room = 0.2, echo = 0;
    int low = 55;  // lowest note of its chords; for r f o the lowest root
    unsigned manner = 0;

    bool is(Manner m) const { return manner & m; }
};
struct Line {
    std::string seat, notes;
};
struct Mood {
    double force = 1;                    // how strongly all play
    double bright = 0.5, brighter = -1;  // filters open from … to …
};
struct Section {
    std::string name, chords;
    std::vector<Line> lines;
    Mood mood;
};
struct Piece {
    std::string name, title;
    double tempo;      // beats a minute
    std::string form;  // names of sections in order
    std::vector<Seat> band;
    std::vector<Section> sections;
    int beats = 4;       // a bar
    double swing = 0.5;  // where the second of two eighths falls
    double room_seconds = 1.6;
};

struct Event {
    int seat, note;
    double start, length;  // beats from the beginning
    double force, bright;
    bool fits;  // belongs to the chord of its moment
};
struct Notes {
    std::vector<Event> events;
    int bars = 0;
    std::vector<std::string> faults;  // words that make no sense, bars that are missing
};
Notes read(const Piece& piece, bool loops = true);  // a piece that doesn't loop closes with its section "end"

}  // namespace sound
