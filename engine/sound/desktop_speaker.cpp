#include "engine/sound/desktop_speaker.h"

#include <SDL.h>
#include <fmt/format.h>

#include "engine/base/output.h"

namespace engine {
namespace {

constexpr double pause_between_tries = 5;

// 20 ms lie ready: with less, sound is lost when the machine is busy, and more is heard late. ALSA keeps two buffers.
Uint16 device_frames() { return SDL_GetCurrentAudioDriver() == std::string_view("alsa") ? 480 : 960; }

}  // namespace

bool DesktopSpeaker::Queue::push(const SoundCommand& command) {
    const std::uint32_t end = end_.load(std::memory_order_relaxed);
    if (end - first_.load(std::memory_order_acquire) == commands_.size()) return false;
    commands_[end % commands_.size()] = command;
    end_.store(end + 1, std::memory_order_release);
    return true;
}

const SoundCommand* DesktopSpeaker::Queue::front() const {
    const std::uint32_t first = first_.load(std::memory_order_relaxed);
    return first == end_.load(std::memory_order_acquire) ? nullptr : &commands_[first % commands_.size()];
}

DesktopSpeaker::DesktopSpeaker() {
    SDL_AddEventWatch(notice_event, this);
    open();
}

DesktopSpeaker::~DesktopSpeaker() {
    SDL_DelEventWatch(notice_event, this);
    close();
    if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

int DesktopSpeaker::notice_event(void* speaker, SDL_Event* event) {
    auto& self = *static_cast<DesktopSpeaker*>(speaker);
    if (event->type == SDL_AUDIODEVICEREMOVED && !event->adevice.iscapture && event->adevice.which == self.device_)
        self.lost_ = true;
    return 0;
}

void DesktopSpeaker::open() {
    next_try_ = pause_between_tries;
    const auto failed = [this] {
        std::string problem = fmt::format("There is no sound: {}", SDL_GetError());
        if (problem != problem_) print_line(problem);
        problem_ = std::move(problem);
    };
    // It stays ready when a device goes: it can't be made so again while there is none.
    if (!SDL_WasInit(SDL_INIT_AUDIO) && SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return failed();
    if (!problem_.empty() && SDL_GetNumAudioDevices(false) == 0) return;  // told once; ALSA would complain at each try
    SDL_AudioSpec wanted{};
    wanted.freq = sound_rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = device_frames();
    wanted.userdata = this;
    wanted.callback = [](void* speaker, Uint8* bytes, int size) {
        static_cast<DesktopSpeaker*>(speaker)->render(reinterpret_cast<float*>(bytes),
                                                      size / static_cast<int>(2 * sizeof(float)));
    };
    device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device_ == 0) return failed();
    problem_.clear();
    SDL_PauseAudioDevice(device_, paused_);
}

void DesktopSpeaker::close() {
    if (device_ != 0) SDL_CloseAudioDevice(std::exchange(device_, 0));
}

void DesktopSpeaker::send(const SoundCommand& command) {
    if (!waiting_.empty() || !queue_.push(command)) waiting_.push_back(command);
}

void DesktopSpeaker::update(double seconds) {
    auto sent = waiting_.begin();
    while (sent != waiting_.end() && queue_.push(*sent)) ++sent;
    waiting_.erase(waiting_.begin(), sent);

    next_try_ -= seconds;
    if (lost_.exchange(false)) close(), next_try_ = 0;
    if (device_ == 0 && next_try_ <= 0) open();
    if (device_ != 0 || paused_) return;
    unheard_.resize(2 * static_cast<std::size_t>(seconds * sound_rate));
    render(unheard_.data(), static_cast<int>(unheard_.size() / 2));
}

void DesktopSpeaker::set_paused(bool paused) {
    paused_ = paused;
    if (device_ != 0) SDL_PauseAudioDevice(device_, paused);
}

void DesktopSpeaker::render(float* stereo, int frames) {
    for (const SoundCommand* command; (command = queue_.front()); queue_.pop()) mixer_.take(*command);
    mixer_.render(stereo, frames);
}

}  // namespace engine
