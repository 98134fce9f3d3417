#pragma once
// The instruments of the game's band. Each gives one note as a row of samples; room and place come later.
#include "art/synth/signal.h"

namespace sound {

struct Note {
    double hertz = 440, seconds = 0.5;
    double force = 1;     // 0 to 1.3: how hard it is played
    double bright = 0.5;  // 0 to 1: how far filters open
    unsigned seed = 1;
    double slur = 0;  // semitones from which it is drawn out of the note before
};
using Voice = Mono (*)(const Note&);

// Melody
Mono flute(const Note&);   // triangle with a little breath
Mono reed(const Note&);    // soft pulse, the retro lead
Mono violin(const Note&);  // saw that swells, for long lines
Mono neon(const Note&);    // two bright pulses, for the fast pieces
// Struck and plucked
Mono koto(const Note&);
Mono harp(const Note&);
Mono music_box(const Note&);
Mono bell(const Note&);  // frequency modulation
Mono marimba(const Note&);
Mono keys(const Note&);  // electric piano
// Harmony
Mono pad(const Note&);
Mono stab(const Note&);  // short chord of the clubs
Mono brass(const Note&);
Mono chip(const Note&);  // short thin pulse for running figures
// Bass
Mono round_bass(const Note&);
Mono grit_bass(const Note&);
Mono acid_bass(const Note&);
Mono drone(const Note&);
// Drums: the pitch of the note is of no account, its force is
Mono kick(const Note&);
Mono soft_kick(const Note&);
Mono snare(const Note&);
Mono brush(const Note&);
Mono clap(const Note&);
Mono hat(const Note&);
Mono open_hat(const Note&);
Mono shaker(const Note&);
Mono wood(const Note&);
Mono rim(const Note&);
Mono taiko(const Note&);
Mono small_taiko(const Note&);
Mono wash(const Note&);   // a cymbal that is more wind than metal
Mono riser(const Note&);  // noise that opens over its whole length

}  // namespace sound
