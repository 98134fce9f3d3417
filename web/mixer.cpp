// The browser's mixer: a small program of its own on the page's sound thread, which sound.js runs there. It shares no
// memory with the game; WebSpeaker sends what it needs.
#include "engine/sound/mixer.h"

#include <emscripten.h>

#include <map>

namespace {

using namespace engine;

class RemoteMixer {
public:
    void keep(std::uint32_t id, Clip clip) { clips_[id] = std::make_shared<Clip>(std::move(clip)); }
    Clip* kept(std::uint32_t id) { return clips_.contains(id) ? clips_[id].get() : nullptr; }
    void forget(std::uint32_t id) { clips_.erase(id); }

    // Pointers in a command are the game's own: here they are only names.
    void take(SoundCommand command) {
        if (auto* play = std::get_if<sound_command::Play>(&command)) {
            const ClipRef clip = clips_[static_cast<std::uint32_t>(reinterpret_cast<std::uintptr_t>(play->clip))];
            Playing& playing = playing_[static_cast<std::size_t>(play->voice)];
            const Playing before = std::exchange(playing, {clip, open_decoder(*clip)});  // goes after the mixer knows
            play->clip = clip.get();
            play->decoder = playing.decoder.get();
            return mixer_.take(command);
        }
        if (auto* add = std::get_if<sound_command::AddEffect>(&command)) {
            effects_[add->effect] = make_processor(add->settings);
            add->processor = effects_[add->effect].get();
        }
        mixer_.take(command);
        if (const auto* remove = std::get_if<sound_command::RemoveEffect>(&command)) effects_.erase(remove->effect);
    }

    const float* render() {
        mixer_.render(frames_.data(), static_cast<int>(frames_.size()) / 2);
        return frames_.data();
    }
    const SoundReport* report() const { return &mixer_.report(); }

    // What the analysers heard last, one after the other: number of the effect, frames, and these in stereo.
    const std::vector<float>& heard() {
        heard_.clear();
        for (const auto& [number, processor] : effects_) {
            const std::vector<float> recent = processor->recent();
            if (recent.empty()) continue;
            heard_.push_back(static_cast<float>(number));
            heard_.push_back(static_cast<float>(recent.size() / 2));
            heard_.insert(heard_.end(), recent.begin(), recent.end());
        }
        return heard_;
    }

private:
    struct Playing {
        ClipRef clip;
        DecoderRef decoder;
    };
    std::map<std::uint32_t, std::shared_ptr<Clip>> clips_;
    std::array<Playing, most_voices> playing_;
    std::map<int, std::unique_ptr<Processor>> effects_;
    Mixer mixer_;
    std::array<float, 2 * 128> frames_{};  // what a page's sound asks for at once
    std::vector<float> heard_;
};

RemoteMixer& mixer() {
    static RemoteMixer only;
    return only;
}

}  // namespace

extern "C" {
EMSCRIPTEN_KEEPALIVE void* room(int size) { return std::malloc(static_cast<std::size_t>(size)); }
EMSCRIPTEN_KEEPALIVE void leave(void* bytes) { std::free(bytes); }

// A long one comes in pieces, and isn't played before it is whole.
EMSCRIPTEN_KEEPALIVE void keep_clip(std::uint32_t id, const std::uint8_t* bytes, int size, int rate, int channels,
                                    int frames, bool packed) {
    if (!mixer().kept(id)) mixer().keep(id, {.rate = rate, .channels = channels, .frames = frames});
    Clip& clip = *mixer().kept(id);
    if (packed) return clip.packed.assign(bytes, bytes + size);
    const auto* samples = reinterpret_cast<const std::int16_t*>(bytes);
    clip.samples.reserve(static_cast<std::size_t>(frames * channels));
    clip.samples.insert(clip.samples.end(), samples, samples + size / 2);
}
EMSCRIPTEN_KEEPALIVE void forget_clip(std::uint32_t id) { mixer().forget(id); }
EMSCRIPTEN_KEEPALIVE void take(const SoundCommand* command) { mixer().take(*command); }
EMSCRIPTEN_KEEPALIVE const float* render() { return mixer().render(); }
EMSCRIPTEN_KEEPALIVE const void* report() { return mixer().report(); }
EMSCRIPTEN_KEEPALIVE int report_size() { return sizeof(SoundReport); }
EMSCRIPTEN_KEEPALIVE const float* heard() { return mixer().heard().data(); }
EMSCRIPTEN_KEEPALIVE int heard_size() { return static_cast<int>(mixer().heard().size()); }
}
