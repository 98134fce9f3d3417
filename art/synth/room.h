#pragma once
// Where sounds happen, and how loud they leave. All of it works on rings: the end of a piece flows into its start.
#include "art/synth/signal.h"

namespace sound {

// Turns a dry ring into its reverberation; it has heard the end of the ring before the start begins.
Stereo room(const Stereo& dry, double seconds, double dark_hertz = 3800);
// Repeats to the left and right in turn.
Stereo echo(const Stereo& dry, double delay_seconds, double keep = 0.42);

// A ring without the lowest rumble, its highest peaks lowered before they come, no sample above `ceiling`.
void cut_rumble(Stereo& s, double hertz = 30);
// Lifts what lies above `hertz` until it has this part of the energy (dB), but never by more than 9 dB.
void brighten(Stereo& s, double hertz, double part);
void limit(Stereo& s, double ceiling);

// Loudness as broadcasters measure it (ITU-R BS.1770), in LUFS.
struct Loudness {
    double whole;    // quiet passages left out
    double loudest;  // loudest 0.4 s
    double when;     // seconds
};
Loudness loudness(const Stereo& s);
Loudness loudness(const Mono& m);
double peak(const Mono& m);
double peak(const Stereo& s);

}  // namespace sound
