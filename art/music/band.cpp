#include "art/music/band.h"

#include <algorithm>

namespace sound {
namespace {

// Second eighths come late when the music swings.
double swung(double beat, double swing) {
    const double whole = std::floor(beat), part = beat - whole;
    return whole + (part < 0.5 ? part * 2 * swing : swing + (part - 0.5) * 2 * (1 - swing));
}

void pour(Stereo& ring, const Mono& m, std::size_t at, double left, double right) {
    const std::size_t size = ring.size();
    std::size_t to = at % size;
    for (float v : m) {
        ring.left[to] += static_cast<float>(v * left);
        ring.right[to] += static_cast<float>(v * right);
        if (++to == size) to = 0;
    }
}

}  // namespace

Stereo play(const Piece& piece, bool loops) {
    const Notes notes = read(piece, loops);
    const double beat = 60 / piece.tempo;
    const std::size_t size = samples(notes.bars * piece.beats * beat + (loops ? 0 : 1.5 + piece.room_seconds));
    Stereo dry(size), to_room(size), to_echo(size);

    Mono duck(size, 1);  // what makes way for the kick
    for (const Event& e : notes.events) {
        if (piece.band[e.seat].name != "kick") continue;
        const int length = samples(0.28), start = samples(e.start * beat);
        for (int i = 0; i < length; ++i) {
            float& d = duck[(start + i) % size];
            d = std::min(d, static_cast<float>(1 - 0.62 * (1 - smooth(static_cast<double>(i) / length))));
        }
    }
    // The dip begins softly, a few thousandths before the kick.
    const int early = samples(0.006);
    Mono eased = duck;
    double sum = 0;
    for (int i = 0; i < early; ++i) sum += duck[i];
    for (std::size_t i = 0; i < size; ++i) {
        eased[i] = static_cast<float>(sum / early);
        sum += duck[(i + early) % size] - duck[i];
    }

    Chance human(7);
    unsigned seed = 1;
    Stereo own(size);
    for (std::size_t k = 0; k < piece.band.size(); ++k) {
        const Seat& seat = piece.band[k];
        std::fill(own.left.begin(), own.left.end(), 0.0f);
        std::fill(own.right.begin(), own.right.end(), 0.0f);
        const Event* last = nullptr;
        for (const Event& e : notes.events) {
            if (e.seat != static_cast<int>(k)) continue;
            // A note that follows another without a gap is drawn out of it, by a quarter tone at most.
            const bool follows = last && std::abs(last->start + last->length - e.start) < 1e-6;
            const double slur = follows ? std::clamp(0.25 * (last->note - e.note), -0.5, 0.5) : 0;
            last = &e;
            const double start = swung(e.start, piece.swing) * beat,
                         end = swung(e.start + e.length, piece.swing) * beat;
            const double late = seat.is(drum) ? 0.0015 : 0.004;  // nobody plays like a clock
            const std::size_t at = samples(start + late * (1 + human()));
            for (int twin = 0; twin < (seat.is(wide) ? 2 : 1); ++twin) {
                // The second of two players is a trace higher and later: that makes the width.
                const Note n{hertz(e.note + 0.05 * twin),
                             end - start - std::min(0.1 * (end - start), 0.02),
                             e.force,
                             e.bright,
                             ++seed,
                             slur};
                const double side = seat.is(wide) ? (twin ? 0.9 : -0.9) : seat.side;
                const double level = 0.25 * std::min(1.3, e.force);
                pour(own, seat.voice(n), at + 400 * twin, level * std::sqrt(0.5 * (1 - side)),
                     level * std::sqrt(0.5 * (1 + side)));
            }
        }
        const Loudness heard = loudness(own);  // of rare strokes, the stroke counts and not the silence after it
        const double level = from_decibel(music_loudness - 4 + seat.level - std::max(heard.whole, heard.loudest - 4.5));
        for (std::size_t i = 0; i < size; ++i) {
            const double gain = seat.is(ducks) ? level * eased[i] : level;
            const float left = static_cast<float>(own.left[i] * gain), right = static_cast<float>(own.right[i] * gain);
            const float far = static_cast<float>(seat.room), again = static_cast<float>(seat.echo);
            dry.left[i] += left, dry.right[i] += right;
            to_room.left[i] += left * far, to_room.right[i] += right * far;
            to_echo.left[i] += left * again, to_echo.right[i] += right * again;
        }
    }
    const Stereo repeats = echo(to_echo, beat * 0.75);
    for (std::size_t i = 0; i < size; ++i) {
        to_room.left[i] += 0.3f * repeats.left[i], to_room.right[i] += 0.3f * repeats.right[i];
        dry.left[i] += repeats.left[i], dry.right[i] += repeats.right[i];
    }
    const Stereo hall = room(to_room, piece.room_seconds);
    for (std::size_t i = 0; i < size; ++i) dry.left[i] += hall.left[i], dry.right[i] += hall.right[i];

    cut_rumble(dry);
    brighten(dry, 1800, -11);
    for (int round = 0; round < 3; ++round) {  // peaks lowered cost a little loudness
        const double gain = from_decibel(music_loudness - loudness(dry).whole);
        scale(dry.left, gain), scale(dry.right, gain);
        limit(dry, from_decibel(-2.5));
    }
    return dry;
}

}  // namespace sound
