/*
 * Sends sound commands and clips from the game to the mixer in the browser, and brings back what
 * the mixer reports and hears. A clip has to be lent before a command plays it. Commands go
 * straight through pass_on() to post(), except those for a voice whose song is still being
 * unpacked: they queue per voice until update() finds the song ready. So update() has to run
 * regularly, for it also drops dead clips and feeds the game's effects.
 */
#include "engine/web/web_speaker.h"

#include "engine/base/browser.h"

namespace engine {
namespace {

// A clip's address is its name on the other side.
std::uint32_t name_of(const Clip* clip) { return static_cast<std::uint32_t>(reinterpret_cast<std::uintptr_t>(clip)); }

int voice_of(const SoundCommand& command) {  // -1: it is for a bus
    // Chosen at compile time for each kind of command: one that has a member called voice is
    // queued by it. That member must be an int, since visit needs one return type.
    return std::visit(
        [](const auto& each) {
            if constexpr (requires { each.voice; })
                return each.voice;
            else
                return -1;
        },
        command);
}

// Whether the page still unpacks what it wants to play.
bool waits(const SoundCommand& command) {
    const auto* play = std::get_if<sound_command::Play>(&command);
    return play && browser_sound_unpacks(name_of(play->clip));
}

}  // namespace

WebSpeaker::WebSpeaker() { browser_sound_start(); }

void WebSpeaker::lend(const ClipRef& clip) {
    auto& lent = lent_[clip.get()];
    // The weak pointer tells a clip that is still lent from a new one at the address of a dead
    // one: the dead one locks to null, so the new one is sent.
    if (lent.lock() == clip) return;
    lent = clip;
    browser_sound_forget(name_of(clip.get()));  // an earlier one may have lain at the same place
    const bool packed = !clip->packed.empty();
    if (packed && !open_decoder(*clip))  // the mixer there can't either
        return browser_sound_unpack(name_of(clip.get()), clip->packed.data(), static_cast<int>(clip->packed.size()));
    const void* bytes = packed ? static_cast<const void*>(clip->packed.data()) : clip->samples.data();
    // The size is in bytes, and a sample takes two: 1000 samples make 2000.
    const std::size_t size = packed ? clip->packed.size() : 2 * clip->samples.size();
    browser_sound_clip(name_of(clip.get()), bytes, static_cast<int>(size), clip->rate, clip->channels,
                       static_cast<int>(clip->frames), packed);
}

void WebSpeaker::send(const SoundCommand& command) {
    const int voice = voice_of(command);
    // A command that needn't wait itself still queues behind one that does, or a stop could
    // overtake its play.
    if (voice < 0 || (!waits(command) && waiting_[static_cast<std::size_t>(voice)].empty())) return pass_on(command);
    const auto* play = std::get_if<sound_command::Play>(&command);
    // Holding the clip keeps its entry in lent_ from expiring, so update() doesn't forget it on
    // the other side before it plays.
    waiting_[static_cast<std::size_t>(voice)].push_back({command, play ? lent_[play->clip].lock() : nullptr});
}

void WebSpeaker::pass_on(const SoundCommand& command) {
    using namespace sound_command;
    if (const auto* play = std::get_if<Play>(&command); play && !browser_sound_runs() && !play->loops()) {
        Play late = *play;
        late.from = play->clip->frames;  // over when it starts
        return post(late);
    }
    if (const auto* add = std::get_if<AddEffect>(&command)) effects_[add->effect] = add->processor;
    if (const auto* remove = std::get_if<RemoveEffect>(&command)) effects_.erase(remove->effect);
    post(command);
}

void WebSpeaker::post(const SoundCommand& command) { browser_sound_command(&command, sizeof command); }

void WebSpeaker::update(double) {
    // Each queue stops at its first command that still waits, which keeps the order within a
    // voice.
    for (auto& commands : waiting_)
        for (; !commands.empty() && !waits(commands.front().command); commands.pop_front())
            pass_on(commands.front().command);
    for (auto lent = lent_.begin(); lent != lent_.end();) {
        if (!lent->second.expired()) {
            ++lent;
            continue;
        }
        browser_sound_forget(name_of(lent->first));
        lent = lent_.erase(lent);
    }
    const int size = browser_sound_told(&report_, nullptr);
    if (size < 0) return;
    heard_.resize(static_cast<std::size_t>(size) / sizeof(float) + 1);  // never null
    browser_sound_told(nullptr, heard_.data());
    heard_.pop_back();
    // Each record is an effect's number, a count of frames, then two floats for each frame: 128
    // frames take 2 + 256 floats. Records for effects removed meanwhile are stepped over.
    for (std::size_t at = 0; at + 2 <= heard_.size();) {
        const int frames = static_cast<int>(heard_[at + 1]);
        const auto effect = effects_.find(static_cast<int>(heard_[at]));
        if (effect != effects_.end()) effect->second->process(&heard_[at + 2], frames);
        at += 2 + 2 * static_cast<std::size_t>(frames);
    }
}

void WebSpeaker::set_paused(bool paused) { browser_sound_pause(paused); }

}  // namespace engine
