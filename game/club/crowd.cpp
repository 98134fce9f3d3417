/*
 * Lets dancers hop to the beat. Crowd::update moves the clock on, asks hears_beat about the newest
 * measure and takes each hop from idle through queued to airborne and back; step then turns a hop
 * into a pose and a height without changing anything. hops_ and dancers_ share their indices.
 */
#include "game/club/crowd.h"

namespace game {
namespace {

// 0 to 1, as far apart as can be for neighbours.
double scattered(std::uint32_t number) {
    // Wraps at 32 bits, and the division by 2^32 keeps the result below 1.
    std::uint32_t x = number ^ 0x6d2b79f5;
    x = (x ^ x >> 15) * (x | 1);
    x ^= x + (x ^ x >> 7) * (x | 61);
    return (x ^ x >> 14) / 4294967296.0;
}

}  // namespace

// The cooldown comes in milliseconds: 250 makes a pause of 0.25 s.
DanceRules DanceRules::read(const engine::JsonReader& motion) {
    return {.least_energy = motion["energyThreshold"].number(),
            .bass_rise = motion["bassRise"].number(),
            .pulse_rise = motion["pulseRise"].number(),
            .pause = motion["cooldown"].number() / 1000,
            .lowest = motion["minHeight"].number(),
            .highest = motion["maxHeight"].number()};
}

Crowd::Crowd(DanceRules rules, std::vector<Dancer> dancers)
    : rules_(rules), dancers_(std::move(dancers)), hops_(dancers_.size()) {}

// Only a new measure of the music can hold one.
bool Crowd::hears_beat(const Envelope& music) {
    if (music.samples == heard_.samples) return false;
    // Quiet measures are remembered too, so a rise counts from the measure heard just before.
    const Envelope before = std::exchange(heard_, music);
    return music.playing && music.energy > rules_.least_energy &&
           (music.bass - before.bass >= rules_.bass_rise || music.pulse - before.pulse >= rules_.pulse_rise) &&
           seconds_ - last_beat_ >= rules_.pause;
}

void Crowd::update(double dt, const Envelope& music, bool still) {
    seconds_ += std::max(0.0, dt);
    const bool beat = hears_beat(music) && !still, quiet = !music.playing || music.energy <= rules_.least_energy;
    if (beat) last_beat_ = seconds_;
    for (std::size_t i = 0; i < hops_.size(); ++i) {
        using enum Hop::Phase;
        Hop& hop = hops_[i];
        const Dancer& dancer = dancers_[i];
        // Stillness ends hops in the air as well; silence merely drops those that wait.
        if (still || (hop.phase == queued && quiet)) hop.phase = idle;
        if (hop.phase == queued && seconds_ >= hop.start) {
            // Dancer number 2 has the seed 33 for its first hop and 64 for its next, so heights
            // vary but repeat from run to run.
            const double vigour = scattered(hop.count++ * 31 + dancer.number * 7 + 19);
            hop = {airborne, seconds_, std::lerp(rules_.lowest, rules_.highest, vigour), hop.count};
        }
        if (hop.phase == airborne && seconds_ - hop.start >= dancer.duration) hop.phase = idle;
        // Comes after the landing, so a dancer who lands now can catch this beat; one still queued
        // or airborne misses it.
        if (beat && hop.phase == idle) hop = {queued, seconds_ + dancer.delay, 0, hop.count};
    }
}

Crowd::Step Crowd::step(std::size_t dancer) const {
    const Hop& hop = hops_[dancer];
    if (hop.phase != Hop::Phase::airborne) return {};
    const double done = std::clamp((seconds_ - hop.start) / dancers_[dancer].duration, 0.0, 1.0);
    // A parabola: nothing at both ends, the full height halfway, 0.75 of it at a quarter.
    return {done < 0.5 ? Pose::up : Pose::down, 4 * hop.height * done * (1 - done)};
}

}  // namespace game
