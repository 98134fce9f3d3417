#pragma once
// One drawn humanoid. Its owner changes the loadout when that changes, asks each frame for the picture of a moment,
// and draws it with the foot point where the figure stands. What can't be drawn leaves the figure as it was.
#include "engine/canvas/painter.h"
#include "game/avatar/wardrobe.h"

namespace game {

// One moment of a figure. While `seconds` stand still, so does the figure.
struct Pose {
    Facing facing = Facing::front;
    std::string_view animation = "idle";
    double seconds = 0;
    Form form = Form::normal;
};

// What is done to the whole figure, about its foot point.
struct Jolt {
    bool struck = false;         // it lights up: whoever draws it sees to that
    double lean = 0;             // radians, clockwise on the screen
    engine::Vec2 shift;          // in pixels of the art
    engine::Vec2 stretch{1, 1};  // wide and tall
    friend bool operator==(const Jolt&, const Jolt&) = default;
};

// From the pixels of its picture to the screen: `foot` in screen pixels, `scale` screen pixels to one of the baked art.
engine::Transform placed(const FigurePicture& picture, engine::Vec2 foot, double scale, const Jolt& jolt = {});

class Avatar {
public:
    explicit Avatar(std::shared_ptr<Wardrobe> wardrobe) : wardrobe_(std::move(wardrobe)) {}

    // False: error() says why, and the last look stays. Asking for the same again costs nothing.
    bool set_loadout(const Loadout& loadout, Form form = Form::normal);
    // The same in each frame, for who comes into the world: nobody sees it before its clothes are there. If they take
    // too long it has those of a newcomer meanwhile. `now`: seconds of any clock.
    bool dress(const Loadout& loadout, double now);
    const Loadout& loadout() const { return loadout_; }
    const LoadoutResolver& resolver() const { return wardrobe_->resolver(); }  // of what it could wear
    Form form() const { return form_; }
    const Look* look() const { return look_.get(); }  // null: not dressed yet, and not to be seen
    const std::string& error() const { return error_; }
    bool awaits_clothes() const { return refused_ && !awaited_.empty(); }  // it was refused until they come

    const SpriteClip* clip(std::string_view animation, Facing facing = Facing::right) const;
    // Any frame of a clip that it has; null while its page is on its way.
    std::shared_ptr<const FigurePicture> picture_of(std::string_view animation, Facing facing, std::size_t frame) const;

    // Hidden while its family lacks the animation. Only who wields the tamrik on foot takes the other form.
    void present(const Pose& pose);
    const FigurePicture* picture() const { return picture_.get(); }
    void hide() { picture_ = nullptr; }

    // Once a frame for a figure that may strike at any time: reads ahead what its deeds look like from this side.
    void prepare_deeds();
    // Reads ahead one thing of its other form; false once there is none left.
    bool prepare_form();

    void draw(engine::Painter painter, engine::Vec2 foot, double scale, engine::Color light = {},
              const Jolt& jolt = {}) const;

private:
    bool transforms() const { return loadout_.weapon == "tamrik" && loadout_.mobility == Mobility::ground; }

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
    std::optional<std::pair<std::uint32_t, Facing>> prepared_;  // a look's id and the side
    std::optional<std::uint32_t> other_form_;                   // there is all of it for this look
    std::optional<double> waits_since_;                         // for its first clothes
    std::optional<Wish> refused_;
    std::string awaited_;  // refused because this file is still on its way
    std::string error_;
    std::shared_ptr<const FigurePicture> picture_;
};

}  // namespace game
