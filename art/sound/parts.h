#pragma once
// What many cues are built from.
#include <initializer_list>

#include "art/synth/room.h"
#include "art/synth/voices.h"

namespace sound {

// Air moved aside: noise whose band rises to the middle of the stroke and falls again.
Mono whoosh(double seconds, double low, double high, unsigned seed, double width = 1.8);
Mono thump(double from, double to, double seconds);
// A short burst of noise within a band: cloth, gravel, leaves.
Mono scrape(double seconds, double middle, double width, unsigned seed, double attack = 0.004);
Mono in_room(Mono m, double seconds, double level);

// Small voices that speak no language. A throat hums at its pitch, a mouth above it opens and closes.
struct Throat {
    Form form;
    double note;          // its resting pitch
    double mouth;         // Hz: small creatures have high ones
    double air = 0;       // how much breath is heard
    double wet = 0;       // semitones by which it gurgles
    double bubbles = 15;  // a second
};
struct Syllable {
    double at, seconds, from, to;  // semitones beside the resting pitch
    double open = 1, force = 1;
};
Mono say(const Throat& throat, const std::vector<Syllable>& words, unsigned seed);

struct Tap {
    double at;  // seconds
    int note;
    double force = 1;
};
Mono phrase(Voice voice, std::initializer_list<Tap> taps, double length);

// Rings: the end flows into the start.
Mono ring_hiss(double seconds, unsigned seed);
void ring_filter(Mono& ring, Filter::Kind kind, double hertz, double resonance = 0.7);
void ring_add(Mono& ring, const Mono& m, double level, double at);
void ring_room(Mono& ring, double seconds, double level);

}  // namespace sound
