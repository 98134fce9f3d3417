#include "game/mobs/mob.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/struck.h"

namespace game {

using engine::Vec3;

namespace {

constexpr double pause_seconds = 0.055;  // after a wound
constexpr double hit_seconds = 0.35, rebirth_seconds = 0.9, strike_seconds = 0.35, notice_seconds = 0.45;
constexpr double splash_seconds = 0.8;  // of a fall
constexpr double calm_seconds = 3;      // after which its first hop toward somebody is a surprise
constexpr double chasing_meters = 8;    // farther away nobody is meant
constexpr double straight = 0.9;        // cosine: others stroll past
constexpr double glide_decay = 30;      // a second: how fast it closes the gap to its row
constexpr double leap_meters = 2.5;     // more isn't a hop: it is there at once

}  // namespace

Mob::Mob(const MobRow& row, double world_ms) : row_(row), place_(row.place) {
    const double since = row.hop_at > 0 ? std::max(0.0, (world_ms - static_cast<double>(row.hop_at)) / 1000) : 0;
    show(row.alive() ? "hop" : "death", since);
}

void Mob::show(std::string_view clip, double seconds) {
    clip_ = clip;
    seconds_ = seconds;
}

void Mob::take(const MobRow& row) {
    const bool stale = row.updated_at > 0 && row_.updated_at > 0 && row.updated_at <= row_.updated_at;
    if (stale && row.life == row_.life) return;
    const struct {
        double health;
        std::int64_t life, hit_at, hop_at;
    } before{row_.health, row_.life, row_.hit_at, row_.hop_at};
    row_ = row;
    if (row.life != before.life) {
        flash_ = pause_ = 0;
        place_ = row.place;
        return show(row.alive() ? "rebirth" : "death");
    }
    if (row.health < before.health) flash_ = struck_seconds, pause_ = pause_seconds;
    if (!row.alive()) {
        if (before.health > 0) show("death");
    } else if (row.hit_at > 0 && row.hit_at > before.hit_at) {
        if (clip_ != "wind_up") show("hit");  // a warning keeps its face
    } else if (row.hop_at > 0 && row.hop_at > before.hop_at) {
        hopped_ = true;
    }
}

void Mob::warn(const MobThreat* threat, double world_ms) {
    if (threat) {
        warning_ = *threat;
        if (row_.alive() && clip_ != "wind_up") show("wind_up");
    } else if (warning_) {
        const bool struck = world_ms >= warning_->active_at - 1;
        warning_.reset();
        if (row_.alive()) show(struck ? "strike" : "rest");
    }
}

bool Mob::gives_way() const { return flash_ > struck_seconds - recoil_seconds; }

bool Mob::lies() const { return clip_ == "death" && seconds_ > splash_seconds; }

const MobFrame& Mob::frame(const MobClip& clip) const {
    if (!guise.clip.empty()) return clip.at(guise.seconds);
    return clip.at(clip_ == "wind_up" ? seconds_ * clip.duration : seconds_);
}

// Who hops straight toward somebody near chases, who hops straight away flees. It turns before it moves.
void Mob::hop(Vec3 player) {
    hopped_ = false;
    if (clip_ != "hop" && clip_ != "chase" && clip_ != "flee" && clip_ != "rest" && clip_ != "notice") return;
    const Vec3 way = player - row_.place;
    const double away = std::hypot(way.x, way.z);
    const double toward = (way.x * std::sin(row_.rotation) + way.z * std::cos(row_.rotation)) / std::max(0.001, away);
    const bool meant = away < chasing_meters;
    if (meant && toward > straight) {
        show(calm_ > calm_seconds ? "notice" : "chase");
        calm_ = 0;
    } else {
        show(meant && toward < -straight && calm_ < calm_seconds ? "flee" : "hop");
    }
}

void Mob::update(double dt, double world_ms, Vec3 player) {
    const bool paused = pause_ > 0;
    flash_ = std::max(0.0, flash_ - dt);
    pause_ = std::max(0.0, pause_ - dt);
    calm_ += dt;
    const Vec3 gap = row_.place - place_;
    place_ = gap.length() > leap_meters ? row_.place : place_ + gap * (1 - std::exp(-glide_decay * dt));
    if (hopped_) hop(player);
    if (warning_ && clip_ == "wind_up") {  // its last picture is the one before the blow
        const double length = std::max(1.0, warning_->active_at - warning_->started_at);
        seconds_ = std::clamp((world_ms - warning_->started_at) / length, 0.0, 1.0);
        return;
    }
    if (!paused) seconds_ += dt;
    const double ends = clip_ == "hit"       ? hit_seconds
                        : clip_ == "rebirth" ? rebirth_seconds
                        : clip_ == "strike"  ? strike_seconds
                        : clip_ == "notice"  ? notice_seconds
                                             : INFINITY;
    if (seconds_ >= ends && row_.alive()) show(clip_ == "strike" ? "rest" : "hop");
}

}  // namespace game
