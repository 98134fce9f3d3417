/*
 * Keeps one figure dressed and at rest, and tells its owner when there is another picture. wear()
 * notes what is wanted and tries it at once; if that fails, advance() tries again at each redraw
 * until it succeeds. Success measures the new look and starts its movement afresh.
 */
#include "game/avatar/idle_figure.h"

#include <algorithm>
#include <cmath>

namespace game {
namespace {

constexpr double redraw_seconds = 0.1;
constexpr double longest_frame = 0.25;  // seconds that one frame moves it

// In all its pictures, from the foot point.
engine::Rect covered_by(const SpriteClip* clip) {
    if (!clip) return {};
    engine::Vec2 from{1e9, 1e9}, to{-1e9, -1e9};
    for (const SpriteFrame& frame : clip->frames) {
        const engine::Vec2 corner = engine::Vec2(frame.trim_x, frame.trim_y) - frame.pivot;
        from = {std::min(from.x, corner.x), std::min(from.y, corner.y)};
        to = {std::max(to.x, corner.x + frame.width), std::max(to.y, corner.y + frame.height)};
    }
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

}  // namespace

// The small addition lets 2.99 count as 3 despite rounding errors. A wish of 1.7 at 2 screen
// pixels per unit covers 3 whole ones and gives 1.5. Where not even one fits, the wish is returned
// as it is, since 0 would make the figure vanish.
double whole_scale(double wished, double screen_pixels) {
    constexpr double nearly = 0.02;
    const double whole = std::floor(wished * screen_pixels + nearly);
    return whole < 1 ? wished : whole / screen_pixels;
}

bool IdleFigure::wear(const Loadout& loadout) {
    if (loadout.armor != wanted_.armor || loadout.weapon != wanted_.weapon || loadout.back != wanted_.back) {
        wanted_ = loadout;
        // Whoever rides or flies is shown on foot too, which is why mobility isn't compared above.
        wanted_.mobility = Mobility::ground;
        dressed_ = false;
    }
    return dressed_ || dress();
}

bool IdleFigure::dress() {
    dressed_ = avatar_.set_loadout(wanted_);
    if (!dressed_) return false;
    measure();
    changed_ = true;
    seconds_ = 0;
    avatar_.present({});
    return true;
}

bool IdleFigure::advance(double dt, bool hurt) {
    seconds_ += std::min(dt, longest_frame);
    since_drawn_ += dt;
    // Comes before the wait below, so that new clothes show without delay.
    if (std::exchange(changed_, false)) return true;
    if (since_drawn_ < redraw_seconds) return false;
    since_drawn_ = 0;
    if (!dressed_) return dress();
    const FigurePicture* before = avatar_.picture();
    // Without a hurt clip it goes on resting.
    avatar_.present(hurt && avatar_.clip("hurt") ? Pose{.animation = "hurt"} : Pose{.seconds = seconds_});
    return avatar_.picture() != before;
}

void IdleFigure::measure() {
    bounds_ = {};
    // Starting from 0 keeps the foot point within the span. From -20 to 44 the middle is 12, so a
    // long weapon shifts the figure aside.
    double left = 0, right = 0;
    for (const Look::Layer& layer : avatar_.look()->layers) {
        const engine::Rect covered = covered_by(layer.package->clip(Facing::front, "idle"));
        if (layer.role == WornLayer::Role::body) bounds_ = covered;
        left = std::min(left, covered.x), right = std::max(right, covered.right());
    }
    middle_ = (left + right) / 2;
}

}  // namespace game
