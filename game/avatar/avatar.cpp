/*
 * Keeps one figure dressed and holds the picture that it shows now. set_loadout() changes the look
 * only when the wardrobe is ready with it; present() picks the picture of a moment from that look,
 * and draw() puts the last one on the screen. Files may still be on their way, so the methods are
 * made to be called again in each frame and mostly keep what was there until the new is ready.
 */
#include "game/avatar/avatar.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace game {

namespace {

constexpr double patience = 5;  // seconds

}  // namespace

bool Avatar::set_loadout(const Loadout& loadout, Form form) {
    // Without the test of look_ a figure not dressed yet would pass as wearing the default
    // loadout.
    if (look_ && loadout == loadout_ && form == form_) return true;
    const Wish wish{loadout, form};
    // The same wish is not tried again in each frame, only once the file it waited for is there.
    if (refused_ == wish && !wardrobe_->has_file(awaited_)) return false;
    auto look = wardrobe_->look(loadout, form);
    engine::Result<void> ready = look ? wardrobe_->prepare(**look, facing_) : engine::Error{look.error()};
    if (!ready) {
        error_ = ready.error();
        refused_ = wish;
        awaited_ = wardrobe_->awaited_file(loadout, form, facing_);
        return false;
    }
    look_ = *std::move(look);
    loadout_ = loadout;
    form_ = form;
    refused_.reset();
    error_.clear();
    return true;
}

bool Avatar::dress(const Loadout& loadout, double now) {
    if (set_loadout(loadout)) return true;
    if (!waits_since_) waits_since_ = now;
    // Only a figure without a look gets these, either when no file is awaited or after the wait:
    // asked first at 10, it gets them past 15. The result stays false even so, because these are
    // not the clothes asked for.
    if (!look_ && (!awaits_clothes() || now - *waits_since_ > patience))
        (void)set_loadout({.armor = wardrobe_->resolver().pieces_of("verdant_set"), .weapon = "tamrik"});
    return false;
}

const SpriteClip* Avatar::clip(std::string_view animation, Facing facing) const {
    return look_ ? look_->body().clip(facing, animation) : nullptr;
}

void Avatar::present(const Pose& pose) {
    if (!look_) return;
    (void)set_loadout(loadout_, transforms() ? pose.form : Form::normal);  // until that has come it goes on as it is
    const SpriteClip* shown = clip(pose.animation, pose.facing);
    if (!shown) {
        error_ = fmt::format("Missing motion coverage: {}/{}", look_->family, pose.animation);
        return hide();
    }
    auto picture = picture_of(pose.animation, pose.facing, shown->frame_at(pose.seconds));
    if (!picture) picture = picture_of("idle", pose.facing, 0);  // the deed's pages are still on their way
    if (!picture) return;
    // Changes only along with the picture, so that set_loadout() prepares the side that is really
    // seen.
    facing_ = pose.facing;
    picture_ = std::move(picture);
}

std::shared_ptr<const FigurePicture> Avatar::picture_of(std::string_view animation, Facing facing,
                                                        std::size_t frame) const {
    const auto& animations = look_->body().animations;
    const auto index = std::find(animations.begin(), animations.end(), animation) - animations.begin();
    return wardrobe_->picture(*look_, facing, static_cast<std::size_t>(index), frame);
}

void Avatar::prepare_deeds() {
    if (!look_) return;
    const std::pair now{look_->id, facing_};
    // Noted only once the wardrobe answers false; until then it is asked again at each call. A new
    // look or side starts anew.
    if (prepared_ != now && !wardrobe_->prepare_deeds(*look_, facing_)) prepared_ = now;
}

bool Avatar::prepare_form() {
    if (!look_ || !transforms() || other_form_ == look_->id) return false;
    if (wardrobe_->prepare_look(loadout_, Form::burst)) return true;
    other_form_ = look_->id;
    return false;
}

engine::Transform placed(const FigurePicture& picture, engine::Vec2 foot, double scale, const Jolt& jolt) {
    // Without a jolt the corner falls on whole screen pixels: foot 100.4, pivot 16 and scale 3
    // give 52.4, so 52. A jolted figure is not rounded; its pivot goes to zero first, so that it
    // stretches and leans about the foot.
    if (jolt == Jolt()) {
        const engine::Vec2 corner = foot - picture.pivot * scale;
        return {.xx = scale, .yy = scale, .dx = std::round(corner.x), .dy = std::round(corner.y)};
    }
    return engine::Transform::translation(foot + jolt.shift * scale) * engine::Transform::rotation(jolt.lean) *
           engine::Transform{.xx = jolt.stretch.x * scale, .yy = jolt.stretch.y * scale} *
           engine::Transform::translation(picture.pivot * -1);
}

void Avatar::draw(engine::Painter painter, engine::Vec2 foot, double scale, engine::Color light,
                  const Jolt& jolt) const {
    if (!picture_) return;
    const engine::TextureRef& texture = picture_->texture;
    painter.transformed(placed(*picture_, foot, scale, jolt))
        .picture(texture, {0, 0, double(texture->width()), double(texture->height())}, light);
}

}  // namespace game
