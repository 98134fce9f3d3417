/*
 * Turns the music's spectrum into bass and energy from 0 to 1, measured at most eight times a
 * second and returned unchanged in between. The first update() adds the analyser and rest()
 * removes it.
 */
#include "game/sound/envelope.h"

namespace game {
namespace {

constexpr double interval = 0.125;  // seconds

double loudness(const engine::Spectrum& spectrum, double from_hertz, double to_hertz) {
    const engine::Spectrum::Sides loudest = spectrum.loudest(from_hertz, to_hertz);
    return loudest.left + loudest.right;
}

}  // namespace

const Envelope& MusicMeter::update(double dt, bool playing, double gain_db) {
    if (!analyser_) analyser_ = bus_.add(engine::Analyser{.size = 512});
    since_ += dt;
    if (since_ < interval) return envelope_;
    since_ = 0;

    double bass = 0, energy = 0;
    if (playing) {
        const engine::Spectrum spectrum = bus_.spectrum(analyser_);
        // Music played at -9 dB is raised by 6, so dancers move as they do at -3.
        const double even = engine::gain_of(usual_db - gain_db);
        bass = std::clamp(loudness(spectrum, 40, 220) * even * 8, 0.0, 1.0);
        energy = std::clamp(loudness(spectrum, 220, 4000) * even * 6 + bass * 0.55, 0.0, 1.0);
    }
    // The pulse needs the former bass, which envelope_ still holds here: 0.3 to 0.5 gives 0.2, a
    // fall gives 0.
    envelope_ = {.energy = energy,
                 .bass = bass,
                 .pulse = std::max(0.0, bass - envelope_.bass),
                 .playing = playing,
                 .samples = envelope_.samples + 1};
    return envelope_;
}

void MusicMeter::rest() {
    if (analyser_) bus_.remove(std::exchange(analyser_, 0));
    envelope_ = {};
    since_ = 0;
}

}  // namespace game
