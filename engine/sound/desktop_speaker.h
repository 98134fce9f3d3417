#pragma once
// The desktop's sound device. Where there is none, or it goes, all is silent until there is one again.
#include <atomic>
#include <string>

#include "engine/sound/speaker.h"

union SDL_Event;

namespace engine {

class DesktopSpeaker final : public Speaker {
public:
    DesktopSpeaker();
    ~DesktopSpeaker() override;

    void send(const SoundCommand& command) override;
    const SoundReport& report() const override { return mixer_.report(); }
    void update(double seconds) override;
    void set_paused(bool paused) override;

private:
    // Commands on their way to the device's thread. What finds no room waits on this side.
    class Queue {
    public:
        bool push(const SoundCommand& command);
        const SoundCommand* front() const;  // null: empty
        void pop() { first_.fetch_add(1, std::memory_order_release); }

    private:
        std::array<SoundCommand, 1024> commands_;
        std::atomic<std::uint32_t> first_ = 0, end_ = 0;
    };

    static int notice_event(void* speaker, SDL_Event* event);
    void open();
    void close();
    void render(float* stereo, int frames);  // on the device's thread

    Mixer mixer_;
    Queue queue_;
    std::vector<SoundCommand> waiting_;
    std::vector<float> unheard_;
    std::uint32_t device_ = 0;  // 0: none
    bool paused_ = false;
    double next_try_ = 0;             // seconds until a device is looked for again
    std::atomic<bool> lost_ = false;  // somebody pulled it out
    std::string problem_;             // that was told last
};

}  // namespace engine
