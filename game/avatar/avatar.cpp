#include "game/avatar/avatar.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace game {

bool Avatar::set_loadout(const Loadout& loadout, Form form) {
    if (look_ && loadout == loadout_ && form == form_) return true;
    const Wish wish{loadout, form};
    if (refused_ == wish && !(coming_ && wardrobe_->has_pages(*coming_))) return false;
    auto look = wardrobe_->look(loadout, form);
    engine::Result<void> ready = look ? wardrobe_->prepare(**look, facing_) : engine::Error{look.error()};
    if (!ready) {
        error_ = ready.error();
        refused_ = wish;
        coming_ = look && !wardrobe_->has_pages(**look) ? *look : nullptr;
        return false;
    }
    look_ = *std::move(look);
    loadout_ = loadout;
    form_ = form;
    refused_.reset();
    coming_ = nullptr;
    error_.clear();
    return true;
}

const SpriteClip* Avatar::clip(std::string_view animation, Facing facing) const {
    return look_ ? look_->body().clip(facing, animation) : nullptr;
}

void Avatar::present(Form form, Facing facing, std::string_view animation, double seconds) {
    if (!set_loadout(loadout_, form)) return;
    const SpriteClip* shown = clip(animation, facing);
    if (!shown) {
        error_ = fmt::format("Missing motion coverage: {}/{}", look_->family, animation);
        return hide();
    }
    const auto& animations = look_->body().animations;
    const auto index = std::find(animations.begin(), animations.end(), animation) - animations.begin();
    auto picture = wardrobe_->picture(*look_, facing, static_cast<std::size_t>(index), shown->frame_at(seconds));
    if (!picture) return;
    facing_ = facing;
    picture_ = std::move(picture);
}

void Avatar::draw(engine::Painter painter, engine::Vec2 foot, double scale, engine::Color light) const {
    if (!picture_) return;
    const engine::TextureRef& texture = picture_->texture;
    const engine::Vec2 corner = foot - picture_->pivot * scale;
    painter.picture(texture,
                    {std::round(corner.x), std::round(corner.y), texture->width() * scale, texture->height() * scale},
                    light);
}

}  // namespace game
