#pragma once
// Plays a score: every note through its voice, into the room, levelled and without a seam.
#include "art/music/score.h"
#include "art/synth/room.h"

namespace sound {

// A loop is exactly its bars long; what still sounds at the end sounds on at the start. Otherwise the last chord rings
// out, for playlists.
Stereo play(const Piece& piece, bool loops = true);

inline constexpr double music_loudness = -18;  // LUFS

}  // namespace sound
