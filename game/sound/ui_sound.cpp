#include "game/sound/ui_sound.h"

#include <fmt/format.h>

#include "engine/base/output.h"
#include "engine/ui/button.h"
#include "engine/ui/ui.h"

namespace game {

using engine::Control;

UiSound::UiSound(engine::Services& services) : mute(services.user_files, "ui"), services_(services) {
    auto policy = UiSoundPolicy::load(services.package);
    if (!policy) {
        engine::print_line(fmt::format("UI sound definition unavailable: {}", policy.error()));
        return;
    }
    policy_ = *std::move(policy);
    for (std::size_t i = 0; i < policy_.voices; ++i)
        voices_.push_back(std::make_unique<engine::Voice>(services.sound, "BrackenEffects"));

    mute.load(policy_.preference_file);
    heard_.push_back(mute.changed.connect([this](bool muted) {
        if (!muted) return;
        for (const auto& voice : voices_) voice->stop();
    }));
    heard_.push_back(services.ui.pointed.connect([this](Control& control) { hover(control); }));
    heard_.push_back(services.ui.pressed.connect([this](Control& control) { press(control); }));
}

void UiSound::hover(const Control& control) {
    if (!control.mark("ui_sound_silent").empty()) return;
    const double now = 1000 * services_.clock.seconds();
    if (now - last_hover_ < policy_.hover_interval) return;
    last_hover_ = now;
    const std::string_view own = control.mark("ui_sound_hover");
    cue(own.empty() ? policy_.hover : own);
}

void UiSound::press(const Control& control) {
    if (!control.mark("ui_sound_silent").empty()) return;
    const auto* button = dynamic_cast<const engine::Button*>(&control);
    const bool toggles = button && button->toggles();
    std::string_view id = toggles && button->on()                ? policy_.toggle_off  // it is about to change
                          : toggles                              ? policy_.toggle_on
                          : control.kind() == engine::Kind::menu ? policy_.menu_select
                          : control.kind() == engine::Kind::tab  ? policy_.tab_select
                                                                 : policy_.press;
    if (const auto own = policy_.by_purpose.find(purpose_of(control)); own != policy_.by_purpose.end())
        id = own->second;
    if (const std::string_view own = control.mark("ui_sound_press"); !own.empty()) id = own;
    cue(id);
}

bool UiSound::cue(std::string_view id) {
    const auto cue = policy_.cues.find(id);
    if (mute.on() || cue == policy_.cues.end()) return false;
    const double now = 1000 * services_.clock.seconds();
    double& last = last_.try_emplace(cue->first, -10000).first->second;
    if (now - last < cue->second.interval) return false;
    last = now;
    engine::Voice& voice = *voices_[next_voice_];
    next_voice_ = (next_voice_ + 1) % voices_.size();
    voice.set_volume(cue->second.gain_db);
    voice.play(cue->second.clip);
    return true;
}

}  // namespace game
