/*
 * Carries out commands on voices and buses, and sums what plays into one stereo wave in blocks of
 * up to 128 frames. take() changes the state, and the next mix() makes it heard. There each voice
 * reads its clip through a small window, applies its volume, smooths over jumps and adds itself to
 * its bus. The buses then run effects and gain from the last to the first, and bus 0 is the
 * output. take() and render() share plain state, so they must not run at the same time.
 */
#include "engine/sound/mixer.h"

#include <cstring>

namespace engine {
namespace {

// Between b and c, through all four.
float between(float a, float b, float c, float d, float share) {
    // The slope at b is that of the line from a to c, so neighbouring pieces meet without a kink.
    // Share 0 gives b, share 1 gives c.
    const float slope = (c - a) / 2, bend = a - 2.5f * b + 2 * c - d / 2, twist = (d - a) / 2 + 1.5f * (b - c);
    return ((twist * share + bend) * share + slope) * share + b;
}

// Multiplies by a gain that moves evenly from one value to the other.
void scale(float* stereo, int frames, float from, float to) {
    const float step = (to - from) / static_cast<float>(frames);
    for (int frame = 0; frame < frames; ++frame, stereo += 2) {
        // Stepping first lets the last frame reach the new gain, from which the next block goes
        // on.
        from += step;
        stereo[0] *= from;
        stereo[1] *= from;
    }
}

// Loud moments of many sounds meet above full scale. Up to here nothing changes; beyond, the wave bends instead of
// being cut, which one would hear.
float rounded(float sample) {
    // A sample of 1.0 is 0.1 over and becomes 0.9 + 0.1 · 0.1 / 0.2 = 0.95; louder ones only come
    // nearer to 1.
    constexpr float from = 0.9f, room = 1 - from;
    const float over = std::abs(sample) - from;
    return over <= 0 ? sample : std::copysign(from + over * room / (over + room), sample);
}

int frames_in(double seconds) { return static_cast<int>(std::clamp(seconds, 0.0, 3600.0) * sound_rate); }

}  // namespace

// ---------------------------------------------------------------- a voice

void Mixer::Voice::play(const sound_command::Play& start) {
    bus_ = start.bus;
    serial_ = start.serial;
    paused_ = start.paused;
    stopping_ = false;
    // The clip comes first, since set_speed() needs its rate.
    clip_.start(*start.clip, start.decoder, start.from, start.loop_from);
    jump_to(static_cast<double>(start.from));
    set_speed(start.speed);
    set_volume(start.volume_db, 0);
    // Begins at its own volume instead of gliding from that of the clip before.
    gain_ = gain_of(db_);
}

// A paused voice doesn't pass through level(), so a fade would stand still there; it stops at
// once. Only a stop with a fade is reported as ended, by add_to().
void Mixer::Voice::stop(double fade) {
    if (fade > 0 && clip_.clip() && !paused_) {
        set_volume(silent_db, fade);
        stopping_ = true;
    } else {
        clip_.stop();
        jumped_ = true;
    }
}

void Mixer::Voice::pause(bool paused) { jumped_ |= std::exchange(paused_, paused) != paused; }

void Mixer::Voice::seek(double seconds) {
    if (!clip_.clip()) return;
    const double frame = std::clamp(seconds, 0.0, clip_.clip()->seconds()) * clip_.clip()->rate;
    clip_.seek(static_cast<std::int64_t>(frame));
    jump_to(frame);
}

// The window starts with one silent frame, the left neighbour that between() needs. Reading begins
// at place 1, the first frame that is fetched next.
void Mixer::Voice::jump_to(double frame) {
    heard_ = frame;
    std::fill_n(window_.begin(), 2, 0.f);
    held_ = 1;
    at_ = 1;
    end_ = -1;
    jumped_ = true;
}

void Mixer::Voice::set_volume(double db, double fade) {
    wanted_db_ = std::max(db, silent_db);
    fade_left_ = frames_in(fade);
    if (fade_left_ == 0) db_ = wanted_db_;
}

void Mixer::Voice::set_speed(double factor) {
    speed_ = std::clamp(factor, 0.5, 2.0);
    // Clip frames for each mixed frame: 44100 Hz at factor 1 give 0.91875.
    if (clip_.clip()) step_ = speed_ * clip_.clip()->rate / sound_rate;
}

void Mixer::Voice::add_to(float* stereo, int frames, SoundReport::Voice& report) {
    std::array<float, 2 * block> own{};
    if (clip_.clip() && !paused_) {
        read(own.data(), frames);
        level(own.data(), frames);
        const bool over = end_ >= 0 && at_ >= end_;
        if (over || (stopping_ && fade_left_ == 0)) {
            clip_.stop();
            report.ended.store(serial_, std::memory_order_release);
        } else {
            // The position goes before the serial, so whoever acquires a new serial doesn't find
            // the old clip's position with it.
            report.position.store(heard_ / clip_.clip()->rate, std::memory_order_relaxed);
            report.playing.store(serial_, std::memory_order_release);
        }
    }
    // Also without a clip or while paused: then silence comes in, and what is missing fades out
    // over it.
    smoothen(own.data(), frames);
    for (int sample = 0; sample < 2 * frames; ++sample) stereo[sample] += own[static_cast<std::size_t>(sample)];
}

void Mixer::Voice::read(float* stereo, int frames) {
    fetch(frames);
    // After a change of speed the place may stay on a fraction, and then even step 1 has to read
    // between frames.
    if (step_ == 1 && at_ == std::floor(at_)) {
        std::copy_n(window_.data() + 2 * static_cast<int>(at_), 2 * frames, stereo);
    } else {
        for (int frame = 0; frame < frames; ++frame) {
            const double place = at_ + frame * step_;
            const int whole = static_cast<int>(place);
            const float share = static_cast<float>(place - whole);
            const float* near = window_.data() + 2 * (whole - 1);
            for (int side = 0; side < 2; ++side, ++near) *stereo++ = between(near[0], near[2], near[4], near[6], share);
        }
    }
    move_on(frames);
}

void Mixer::Voice::fetch(int frames) {
    // between() reaches two frames past the last whole place. From place 1 at step 1, 128 frames
    // need 131; the window holds 520, enough for steps up to 4.
    const int needed = static_cast<int>(at_ + (frames - 1) * step_) + 3;
    if (needed <= held_) return;
    float* end = window_.data() + 2 * held_;
    const int got = end_ < 0 ? clip_.read(end, needed - held_) : 0;
    // Fewer frames than asked for mean that the clip is over. Silence fills the rest, and nothing
    // more is read.
    if (end_ < 0 && got < needed - held_) end_ = held_ + got;
    std::fill(end + 2 * got, window_.data() + 2 * needed, 0.f);
    held_ = needed;
}

void Mixer::Voice::move_on(int frames) {
    at_ += frames * step_;
    // The frame before the place stays as left neighbour: at place 129, 128 frames go and the
    // place is 1 again.
    const int passed = std::min(static_cast<int>(at_) - 1, held_);
    std::memmove(window_.data(), window_.data() + 2 * passed,
                 sizeof(float) * 2 * static_cast<std::size_t>(held_ - passed));
    held_ -= passed;
    at_ -= passed;
    if (end_ >= 0) end_ = std::max(0, end_ - passed);

    heard_ += frames * step_;
    const auto length = static_cast<double>(clip_.clip()->frames);
    if (heard_ < length) return;
    // With a length of 1000 and a loop from 200, 1010 becomes 210.
    heard_ = clip_.loops() ? heard_ - length + static_cast<double>(clip_.loop_from()) : length;
}

void Mixer::Voice::level(float* stereo, int frames) {
    if (fade_left_ > 0) {
        const int passed = std::min(frames, fade_left_);
        // Even steps in dB: from 0 to -80 in 480 frames, the first 128 go to -21.3, the next 128
        // of the remaining 352 to -42.7.
        db_ += (wanted_db_ - db_) * passed / fade_left_;
        fade_left_ -= passed;
    }
    const float wanted = gain_of(db_);
    if (gain_ != 1 || wanted != 1) scale(stereo, frames, gain_, wanted);
    gain_ = wanted;
}

void Mixer::Voice::smoothen(float* stereo, int frames) {
    if (std::exchange(jumped_, false)) {
        // If 0.5 was heard last and 0.1 comes now, 0.4 is missing: the first frame gets all of it,
        // the one 96 later half. The fade outlasts a block, so the rest carries over.
        for (std::size_t side = 0; side < 2; ++side) missing_[side] = last_[side] - stereo[side];
        missing_left_ = smooth;
    }
    for (int frame = 0; frame < frames && missing_left_ > 0; ++frame, --missing_left_)
        for (std::size_t side = 0; side < 2; ++side)
            stereo[2 * static_cast<std::size_t>(frame) + side] +=
                missing_[side] * static_cast<float>(missing_left_) / smooth;
    // Taken after the mending, so that another jump within the fade starts from what was really
    // heard.
    std::copy_n(stereo + 2 * (frames - 1), 2, last_.begin());
}

// ---------------------------------------------------------------- commands

void Mixer::take(const SoundCommand& command) {
    using namespace sound_command;
    struct Taking {
        Mixer& mixer;
        Voice& voice(int index) const { return mixer.voices_[static_cast<std::size_t>(index)]; }
        Bus& bus(int index) const { return mixer.buses_[static_cast<std::size_t>(index)]; }

        void operator()(const Play& start) const { voice(start.voice).play(start); }
        void operator()(const Stop& stop) const { voice(stop.voice).stop(stop.fade); }
        void operator()(const Pause& pause) const { voice(pause.voice).pause(pause.paused); }
        void operator()(const Seek& seek) const { voice(seek.voice).seek(seek.seconds); }
        void operator()(const Volume& volume) const { voice(volume.voice).set_volume(volume.db, volume.fade); }
        void operator()(const Speed& speed) const { voice(speed.voice).set_speed(speed.factor); }
        // Only noted here; mix() glides to it over the next block.
        void operator()(const BusLevel& level) const { bus(level.bus).wanted_gain = level.gain; }
        void operator()(const SendBus& send) const { bus(send.bus).to = send.to; }
        void operator()(const AddEffect& add) const { bus(add.bus).add(add); }
        void operator()(const ChangeEffect& change) const { bus(change.bus).change(change); }
        void operator()(const RemoveEffect& remove) const { bus(remove.bus).remove(remove.effect); }
    };
    std::visit(Taking{*this}, command);
    // Counted after the work, with release: whoever acquires the new count may let go of what this
    // command gave up.
    report_.taken.fetch_add(1, std::memory_order_release);
}

void Mixer::Bus::add(const sound_command::AddEffect& effect) {
    // Effects run in the order in which they were added. The sender must keep to most_effects.
    effects[static_cast<std::size_t>(effect_count++)] = {effect.effect, effect.processor};
}

void Mixer::Bus::change(const sound_command::ChangeEffect& effect) {
    // This looks at unused slots too. Their null processor keeps them from matching effect 0.
    for (const Slot& slot : effects)
        if (slot.processor && slot.effect == effect.effect) slot.processor->change(effect.settings);
}

void Mixer::Bus::remove(int effect) {
    const auto end = effects.begin() + effect_count;
    const auto rest = std::remove_if(effects.begin(), end, [&](const Slot& slot) { return slot.effect == effect; });
    // Clears the pointers left behind, as change() would still find them after the processor is
    // gone.
    std::fill(rest, end, Slot{});
    effect_count = static_cast<int>(rest - effects.begin());
}

// ---------------------------------------------------------------- the sum

void Mixer::render(float* stereo, int frames) {
    for (; frames > 0; frames -= block, stereo += 2 * block) mix(stereo, std::min(frames, block));
}

void Mixer::mix(float* stereo, int frames) {
    for (Bus& bus : buses_) bus.stereo.fill(0);
    for (std::size_t index = 0; index < voices_.size(); ++index)
        if (Voice& voice = voices_[index]; !voice.silent())
            voice.add_to(buses_[static_cast<std::size_t>(voice.bus())].stereo.data(), frames, report_.voices[index]);

    // A bus sends to an earlier one, so all that reaches it is there when its turn comes.
    for (std::size_t index = buses_.size(); index-- > 0;) {
        Bus& bus = buses_[index];
        for (int effect = 0; effect < bus.effect_count; ++effect)
            bus.effects[static_cast<std::size_t>(effect)].processor->process(bus.stereo.data(), frames);
        // The effects come before the gain, so a compressor's threshold doesn't shift with the
        // level of its own bus.
        scale(bus.stereo.data(), frames, bus.gain, bus.wanted_gain);
        bus.gain = bus.wanted_gain;
        if (index == 0) break;
        // The target needs a lower index: what is added to a bus that has had its turn is wiped
        // unheard by the next block.
        Bus& next = buses_[static_cast<std::size_t>(bus.to)];
        for (std::size_t sample = 0; sample < 2 * static_cast<std::size_t>(frames); ++sample)
            next.stereo[sample] += bus.stereo[sample];
    }
    // Bent only here, so sums above full scale pass between the buses unchanged.
    for (int sample = 0; sample < 2 * frames; ++sample)
        stereo[sample] = rounded(buses_[0].stereo[static_cast<std::size_t>(sample)]);
}

}  // namespace engine
