#include "game/masters/clip_player.h"

#include <algorithm>

namespace game {

ClipPlayer::ClipPlayer(const MasterGate& gate, const Avatar& avatar, std::vector<std::string> facings)
    : gate_(gate), avatar_(avatar), facings_(std::move(facings)) {}

bool ClipPlayer::open(Facing facing) {
    look_.reset();
    refresh();
    if (names_.empty()) return false;
    facing_ = std::ranges::count(facings_, facing_name(facing)) > 0 ? facing : Facing::right;
    active_ = true;
    return true;
}

void ClipPlayer::close() {
    active_ = false;
    seconds_ = 0;
    look_.reset();
    body_.reset();
    names_.clear();
    selected_.clear();
}

void ClipPlayer::refresh() {
    const Look* const look = avatar_.look();
    if (!gate_.open() || !look) return close();
    if (look_ == look->id) return;
    look_ = look->id;
    body_ = look->layers.front().package;
    names_ = body_->animations;
    std::ranges::sort(names_);
    names_.erase(std::unique(names_.begin(), names_.end()), names_.end());
    ++revision_;
    if (!select("idle") && !names_.empty()) select(names_.front());
}

bool ClipPlayer::select(std::string_view name) {
    if (!gate_.open() || std::ranges::find(names_, name) == names_.end()) return false;
    selected_ = name;
    replay();
    const SpriteClip* const chosen = clip();
    looping_ = chosen && chosen->loop;
    return true;
}

void ClipPlayer::replay() {
    seconds_ = 0;
    playing_ = true;
}

void ClipPlayer::set_playing(bool playing) {
    const SpriteClip* const shown = clip();
    if (playing && !looping_ && shown && seconds_ >= shown->duration) seconds_ = 0;
    playing_ = playing;
}

void ClipPlayer::look(Facing facing) {
    facing_ = facing;
    seconds_ = 0;
}

const SpriteClip* ClipPlayer::clip() const { return body_ ? body_->clip(facing_, selected_) : nullptr; }

void ClipPlayer::tick(double dt) {
    if (!active_) return;
    refresh();
    const SpriteClip* const shown = clip();
    if (!active_ || !playing_ || !shown || shown->duration <= 0) return;
    seconds_ += std::max(0.0, dt) * speed_;
    if (looping_) {
        seconds_ = engine::positive_modulo(seconds_, shown->duration);
    } else if (seconds_ >= shown->duration) {
        seconds_ = shown->duration;
        playing_ = false;
    }
}

void ClipPlayer::seek(double seconds) {
    const SpriteClip* const shown = clip();
    seconds_ = std::clamp(seconds, 0.0, shown ? std::max(0.0, shown->duration) : 0.0);
    playing_ = false;
}

std::optional<Pose> ClipPlayer::pose() const {
    const SpriteClip* const shown = clip();
    if (!active_ || !gate_.open() || !shown) return std::nullopt;
    // At its end one sees the last frame, also of a clip that would go on with the first.
    constexpr double just_before = 1e-6;
    return Pose{.facing = facing_,
                .animation = selected_,
                .seconds = std::clamp(seconds_, 0.0, std::max(0.0, shown->duration - just_before)),
                .form = avatar_.form()};
}

}  // namespace game
