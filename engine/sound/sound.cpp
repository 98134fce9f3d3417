/*
 * Turns calls on buses and voices into numbered commands for the mixer behind the speaker, and
 * keeps alive what that mixer may still read. Commands carry bare pointers to clips, decoders and
 * processors, so their owners aren't dropped at once: let_go() stamps them with the count of
 * commands sent, and update() frees them when the mixer has taken that many. News comes back
 * through the speaker's report, where a serial number tells one play of a voice from the next.
 */
#include "engine/sound/sound.h"

#include "engine/base/check.h"

namespace engine {

using namespace sound_command;

// ---------------------------------------------------------------- buses

void Bus::send_to(const Bus& earlier) {
    // As a target has a lower index than its sender, sends can't run in a circle; a bus can't send
    // to itself either.
    check(earlier.index_ < index_, "a bus sends to an earlier one");
    sound_.send(SendBus{index_, earlier.index_});
}

void Bus::set_volume(double db) {
    volume_ = db;
    tell_level();
}

void Bus::set_muted(bool muted) {
    muted_ = muted;
    tell_level();
}

// The volume is kept while muted, so unmuting brings back the old level, or one set in the
// meantime.
void Bus::tell_level() { sound_.send(BusLevel{index_, muted_ ? 0 : gain_of(volume_)}); }

int Bus::add(const Effect& effect) {
    check(effects_.size() < most_effects, "a bus has room for eight effects");
    effects_.push_back({++sound_.last_effect_, make_processor(effect)});
    sound_.send(AddEffect{index_, effects_.back().number, effects_.back().processor.get(), effect});
    return effects_.back().number;
}

void Bus::change(int effect, const Effect& settings) { sound_.send(ChangeEffect{index_, effect, settings}); }

void Bus::remove(int effect) {
    const auto found =
        std::find_if(effects_.begin(), effects_.end(), [&](const Added& added) { return added.number == effect; });
    if (found == effects_.end()) return;
    // The command goes first, so that the stamp which let_go() takes from sent_ counts it, and the
    // processor outlives its removal.
    sound_.send(RemoveEffect{index_, effect});
    sound_.let_go(std::move(found->processor));
    effects_.erase(found);
}

Spectrum Bus::spectrum(int effect) const {
    for (const Added& added : effects_)
        if (added.number == effect) return Spectrum(added.processor->recent());
    return {};
}

// ---------------------------------------------------------------- all of it

Sound::Sound(Speaker& speaker) : speaker_(speaker) { bus("Master"); }

Sound::~Sound() { speaker_.set_paused(true); }  // the mixer rests before anything that it reads goes

Bus* Sound::find_bus(std::string_view name) {
    const auto found = std::find_if(buses_.begin(), buses_.end(), [&](const auto& bus) { return bus->name() == name; });
    return found == buses_.end() ? nullptr : found->get();
}

Bus& Sound::bus(std::string_view name) {
    if (Bus* known = find_bus(name)) return *known;
    check(buses_.size() < most_buses, "there is room for sixteen buses");
    // The index is the place in buses_, which only grows, so an index in a command stays true.
    buses_.emplace_back(new Bus(*this, static_cast<int>(buses_.size()), std::string(name)));
    return *buses_.back();
}

void Sound::update(double seconds) {
    speaker_.update(seconds);
    for (std::size_t index = 0; index < voices_.size(); ++index)  // a listener may free any voice
        if (voices_[index]) voices_[index]->look();
    // The signed difference survives the counter's wrap: with after at 0xfffffffe and taken at 2
    // it is 4, so the entry goes. Stamps never fall along the queue, so the first one that must
    // wait ends the search.
    const std::uint32_t taken = speaker_.report().taken.load(std::memory_order_acquire);
    while (!let_go_.empty() && static_cast<std::int32_t>(taken - let_go_.front().after) >= 0) let_go_.pop_front();
}

void Sound::set_paused(bool paused) { speaker_.set_paused(paused); }

void Sound::send(const SoundCommand& command) {
    speaker_.send(command);
    ++sent_;
}

void Sound::let_go(std::shared_ptr<const void> what) {
    if (what) let_go_.push_back({sent_, std::move(what)});
}

// ---------------------------------------------------------------- a voice

Voice::Voice(Sound& sound, std::string_view bus) : sound_(sound), bus_(sound.bus(bus).index_) {
    const auto free = std::find(sound.voices_.begin(), sound.voices_.end(), nullptr);
    // Without a free slot index_ stays -1 and play() does nothing, so clip_ stays null and the
    // other calls send nothing.
    if (free == sound.voices_.end()) return;
    *free = this;
    index_ = static_cast<int>(free - sound.voices_.begin());
}

Voice::~Voice() {
    // Stopping comes before the slot is given up, so a new voice there can't have its clip ended
    // by this one's command.
    stop();
    if (index_ >= 0) sound_.voices_[static_cast<std::size_t>(index_)] = nullptr;
}

void Voice::play(ClipRef clip, const Playback& how) {
    if (index_ < 0 || !clip) return;
    DecoderRef decoder = open_decoder(*clip);
    const auto frame = [&](double seconds) { return static_cast<std::int64_t>(std::max(0.0, seconds) * clip->rate); };
    // A new serial for each play keeps a late report about the clip before from being taken for
    // this one.
    serial_ = ++sound_.last_serial_;
    from_ = how.from;
    sound_.speaker_.lend(clip);
    sound_.send(Play{.voice = index_,
                     .bus = bus_,
                     .serial = serial_,
                     .clip = clip.get(),
                     .decoder = decoder.get(),
                     .from = std::min(frame(how.from), clip->frames),
                     .loop_from = how.loop ? frame(how.loop_from) : ClipReader::no_loop,
                     .volume_db = volume_,
                     .speed = speed_,
                     .paused = paused_});
    // The old clip and decoder go only after Play is sent: their stamp then counts the command
    // that replaces them.
    drop();
    clip_ = std::move(clip);
    decoder_ = std::move(decoder);
}

void Voice::stop(double fade_seconds) {
    if (!clip_) return;
    sound_.send(Stop{index_, fade_seconds});
    // With a fade the clip stays held, and playing() true, until look() sees its end; without one
    // it is dropped here.
    stopping_ = fade_seconds > 0;
    if (!stopping_) drop();
}

void Voice::drop() {
    sound_.let_go(std::move(clip_));
    sound_.let_go(std::move(decoder_));
    stopping_ = false;
}

void Voice::look() {
    if (!clip_ || sound_.speaker_.report().voices[static_cast<std::size_t>(index_)].ended.load(
                      std::memory_order_acquire) != serial_)
        return;
    // Read before drop(), which clears stopping_. The signal comes last because a listener may
    // free this voice or play the next clip on it.
    const bool by_itself = !stopping_;
    drop();
    if (by_itself) finished.emit();
}

void Voice::set_paused(bool paused) {
    paused_ = paused;
    if (clip_) sound_.send(Pause{index_, paused});
}

void Voice::seek(double seconds) {
    if (clip_) sound_.send(Seek{index_, seconds});
}

void Voice::set_volume(double db, double fade_seconds) {
    volume_ = db;
    // While a stop fades out, a new volume is only remembered for the next play, so it can't
    // disturb the fade.
    if (clip_ && !stopping_) sound_.send(Volume{index_, db, fade_seconds});
}

void Voice::set_speed(double factor) {
    speed_ = factor;
    if (clip_) sound_.send(Speed{index_, factor});
}

double Voice::position() const {
    if (!clip_) return 0;
    const SoundReport::Voice& heard = sound_.speaker_.report().voices[static_cast<std::size_t>(index_)];
    // Until the mixer reports this play's serial, its position belongs to an earlier clip, so the
    // starting point is given instead.
    return heard.playing.load(std::memory_order_acquire) == serial_ ? heard.position.load(std::memory_order_relaxed)
                                                                    : from_;
}

}  // namespace engine
