/*
 * Plays short cues on a pool of voices, and two looping beds of ambience, all on one bus behind a
 * limiter. play_action() checks muting and distance, gets the clips from load_cue(), checks the
 * cue's interval, gets a voice from free_voice(), and only then changes the voice and the cue's
 * history. load_cue() keeps a bounded list of ready cues and makes the history entry that
 * play_action() relies on. Preferences act on the bus, and muting also stops what plays.
 */
#include "game/sound/game_sound.h"

#include <fmt/format.h>

#include <span>

#include "engine/base/output.h"
#include "engine/sound/decoder.h"
#include "game/sound/cue_file.h"

namespace game {
namespace {

constexpr char bus_name[] = "BrackenEffects";
constexpr engine::Compressor limiter{.threshold_db = -5, .ratio = 8, .attack = 0.001, .release = 0.09};

// These must not wait for a file when they are first heard.
constexpr std::string_view common_cues[] = {"punch", "kick",      "body-hit",   "swing", "blade-hit",    "jump",
                                            "land",  "step-road", "step-grass", "hurt",  "low-resource", "pickup"};

constexpr double bed_level = 0.7, bed_fade = 0.8;  // seconds
constexpr std::size_t longest_log = 64;
constexpr std::size_t kept_voices = 6;  // for the player: a blow, what it hits, and steps
constexpr double longest_unpacked = 3;  // seconds

}  // namespace

GameSound::GameSound(engine::Services& services, Preferences& preferences)
    : services_(services), bus_(services.sound.bus(bus_name)), limiter_(bus_.add(limiter)) {
    following_ = preferences.changed.connect([this](const auto& values) { apply_preferences(values); });
    apply_preferences(preferences.values());

    auto scape = Soundscape::load(services.package);
    if (!scape) {
        engine::print_line(fmt::format("There are no sounds: {}", scape.error()));
        return;
    }
    scape_ = *std::move(scape);
    const auto make_voice = [&services] { return std::make_unique<engine::Voice>(services.sound, bus_name); };
    for (std::size_t i = 0; i < scape_.voices; ++i) voices_.push_back({make_voice()});
    for (Bed& bed : beds_) bed.voice = make_voice();
    tasks_.start(load_common_cues());
}

GameSound::~GameSound() { bus_.remove(limiter_); }

void GameSound::apply_preferences(const Preferences::Values& values) {
    const double gain = values.master_volume * values.effects_volume;
    muted_ = values.muted || gain <= 0;
    bus_.set_volume(engine::to_db(gain));
    bus_.set_muted(muted_);
    if (muted_) stop_all();
}

bool GameSound::play_action(std::string_view name, double distance, double pitch, By by) {
    // Written as a negation, so that a distance that is not a number is refused too.
    if (muted_ || !(distance >= 0 && distance <= scape_.farthest)) return false;
    const Ready* ready = load_cue(name);
    if (!ready) return false;
    const Soundscape::Cue& cue = scape_.cues.find(name)->second;
    History& history = history_.find(name)->second;
    const std::int64_t now = services_.clock.ticks_msec();
    std::int64_t& last = history.last[static_cast<std::size_t>(by)];
    // Counted apart for each By, so one's sounds don't hold back another's. 0 means not heard yet,
    // which is why at least 1 is stored below.
    if (last > 0 && double(now - last) < cue.interval) return false;
    Slot* slot = free_voice(cue.priority, by);
    if (!slot) return false;

    // Halfway to the farthest, 0.5 to the power of 1.5 leaves about 0.35. Towards the edge the
    // next step holds it at 0.03.
    const double near = std::pow(1 - distance / scape_.farthest, 1.5);
    const double gain = std::clamp(scape_.gain * cue.gain, 0.0001, 1.0) * std::max(0.03, near);
    const double turn = history.next % 2 == 0 ? 0.985 : 1.015;  // the same blow never sounds twice alike
    slot->voice->set_volume(engine::to_db(gain));
    slot->voice->set_speed(pitch * turn);
    slot->voice->play(ready->variants[history.next]);
    slot->started = now;
    slot->priority = cue.priority;
    history.next = (history.next + 1) % ready->variants.size();
    last = std::max<std::int64_t>(now, 1);
    event_log_.push_back({*ready->name, now});
    if (event_log_.size() > longest_log) event_log_.pop_front();
    return true;
}

// The first that rests; else the one that has played longest among those of lower priority. The player's own stand
// first.
GameSound::Slot* GameSound::free_voice(int priority, By by) {
    Slot* oldest = nullptr;
    // At most half the pool is kept for the player: 8 voices keep 4, and 16 keep 6. Others start
    // their search behind these, while the player may use them all.
    const std::size_t kept = by == By::player ? 0 : std::min(kept_voices, voices_.size() / 2);
    for (Slot& slot : std::span(voices_).subspan(kept)) {
        if (!slot.voice->playing()) return &slot;
        // Equal priority isn't enough to cut a sound off. With no candidate the result is null,
        // and the new sound is dropped.
        if (slot.priority < priority && (!oldest || slot.started < oldest->started)) oldest = &slot;
    }
    return oldest;
}

// One with each picture, or the first would wait for all of them.
engine::Task<> GameSound::load_common_cues() {
    for (const std::string_view cue : common_cues) {
        co_await services_.scheduler.drawn_frame();
        load_cue(cue);
    }
}

const GameSound::Ready* GameSound::load_cue(std::string_view name) {
    for (const Ready& ready : ready_)
        if (*ready.name == name) return &ready;
    const auto cue = scape_.cues.find(name);
    if (cue == scape_.cues.end()) return nullptr;
    History& history = history_[cue->first];
    if (history.damaged) return nullptr;
    Ready ready{&cue->first, {}};
    for (const auto& [path, sha256] : cue->second.variants) {
        // Not marked as damaged, so the next call tries again.
        if (!services_.package.has(path)) return nullptr;  // a browser gets it later
        auto clip = load_cue_file(services_.package, path, sha256);
        if (!clip) {
            // Remembered, so that the file isn't read and reported at every further call.
            history.damaged = true;
            engine::print_line(fmt::format("No sound for \"{}\": {}", name, clip.error()));
            return nullptr;
        }
        const bool short_one = (*clip)->seconds() < longest_unpacked;
        ready.variants.push_back(short_one ? engine::unpack(*clip) : *clip);
    }
    // The one loaded first goes, however often it is used, so a pointer from an earlier call may
    // end here.
    if (ready_.size() == scape_.cached) ready_.pop_front();  // who plays it plays on
    return &ready_.emplace_back(std::move(ready));
}

void GameSound::ambience(std::string_view primary, std::string_view secondary) {
    set_bed(beds_[0], muted_ ? "" : primary);
    set_bed(beds_[1], muted_ ? "" : secondary);
}

void GameSound::set_bed(Bed& bed, std::string_view cue) {
    // The same cue again changes nothing, so repeated calls don't start the loop over.
    if (bed.cue == cue || !bed.voice) return;
    const Ready* ready = cue.empty() ? nullptr : load_cue(cue);
    if (!ready && bed.cue.empty()) return;
    // A cue that can't be loaded ends the one before and leaves the name empty, so it is tried
    // again next time.
    bed.cue = ready ? cue : "";
    if (!ready) return bed.voice->stop(bed_fade);
    bed.voice->set_volume(engine::silent_db);
    bed.voice->set_speed(1);
    bed.voice->play(ready->variants.front(), {.loop = true});
    bed.voice->set_volume(engine::to_db(scape_.cues.find(cue)->second.gain * bed_level), bed_fade);
}

void GameSound::stop_all() {
    for (Slot& slot : voices_) slot.voice->stop();
    for (Bed& bed : beds_) {
        if (bed.voice) bed.voice->stop();
        // Without this, set_bed() would take the stopped bed for one that still plays its cue.
        bed.cue.clear();
    }
}

void GameSound::set_ambience_speed(double speed) {
    if (beds_[0].voice) beds_[0].voice->set_speed(speed);
}

void GameSound::reset_session() {
    stop_all();
    // Entries are reset, not erased: play_action() looks up the one of a ready cue without a
    // check, and damaged files stay known.
    for (auto& [name, history] : history_) history = {.damaged = history.damaged};
    event_log_.clear();
}

}  // namespace game
