#pragma once
// One drawn humanoid. Its owner changes the loadout when that changes, asks each frame for the picture of a moment,
// and draws it with the foot point where the figure stands. What can't be drawn leaves the figure as it was.
#include "engine/canvas/painter.h"
#include "game/avatar/wardrobe.h"

namespace game {

class Avatar {
public:
    explicit Avatar(std::shared_ptr<Wardrobe> wardrobe) : wardrobe_(std::move(wardrobe)) {}

    // False: error() says why, and the last look stays. Asking for the same again costs nothing.
    bool set_loadout(const Loadout& loadout, Form form = Form::normal);
    const Loadout& loadout() const { return loadout_; }
    Form form() const { return form_; }
    const Look* look() const { return look_.get(); }
    const std::string& error() const { return error_; }

    const SpriteClip* clip(std::string_view animation, Facing facing = Facing::right) const;

    // The figure at a moment of an animation; hidden while its family lacks it.
    void present(Form form, Facing facing, std::string_view animation, double seconds);
    const FigurePicture* picture() const { return picture_.get(); }
    void hide() { picture_ = nullptr; }

    // `foot` in screen pixels, `scale` screen pixels to one of the baked art.
    void draw(engine::Painter painter, engine::Vec2 foot, double scale, engine::Color light = {}) const;

private:
    struct Wish {
        Loadout loadout;
        Form form;
        friend bool operator==(const Wish&, const Wish&) = default;
    };

    std::shared_ptr<Wardrobe> wardrobe_;
    Loadout loadout_;
    Form form_ = Form::normal;
    LookRef look_;
    Facing facing_ = Facing::front;
    std::optional<Wish> refused_;
    LookRef coming_;  // refused because its pages are still on their way
    std::string error_;
    std::shared_ptr<const FigurePicture> picture_;
};

}  // namespace game
