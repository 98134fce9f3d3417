#pragma once
// What all controls of the game share, whoever makes them: the look, and rules that are applied when a control enters
// the tree or changes. Buttons get the icons of their purpose, everything its colours and a size for fingers.
#include "engine/ui/window.h"
#include "game/ui/design_theme.h"
#include "game/ui/frame_definition.h"
#include "game/ui/icons.h"

namespace game {

class Interface {
public:
    static engine::Result<std::unique_ptr<Interface>> open(engine::Services& services);
    ~Interface();

    const DesignTheme theme, master_theme;  // everybody's, and that of what only game masters may do
    const Icons icons;
    const FrameDefinition frame;
    const engine::Display& display;

    // What a control and all in it wear: nothing of its own, or a game master's.
    void set_for_masters(engine::Control& control, bool for_masters) const;
    const DesignTheme& theme_of(const engine::Control& control) const;

    // In the size that suits the device.
    std::optional<engine::Icon> icon(std::string_view role) const;

    mutable engine::Signal<> resized;  // the look already fits

private:
    Interface(const engine::Services& services, DesignTheme look, DesignTheme of_masters, Icons pictures,
              FrameDefinition definition);
    void fit_device();  // another look when fingers or the canvas need one

    void dress(engine::Control& control);
    static void dismiss(engine::Window& window);
    void give_icon(engine::Button& button);
    void give_look(engine::Control& control);
    void give_size(engine::Control& control);
    void give_frames(engine::Control& control);
    void give_letters(engine::Control& control);
    void give_least_letters(engine::Control& control);

    engine::Ui& ui_;
    engine::ThemeRef master_look_;
    double target_height_ = 0, body_font_ = 0, scale_ = 0;  // of the theme in force
    engine::Connection fitting_, dismissing_;
    engine::Tasks tasks_;
};

}  // namespace game
