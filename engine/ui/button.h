#pragma once
#include "engine/ui/control.h"

namespace engine {

// A picture out of a texture, drawn at `size`.
struct Icon {
    TextureRef texture;
    Rect source;
    Vec2 size;
    Color tint;
};

class Button : public Control {
public:
    explicit Button(std::string text = {}, std::function<void()> on_press = {});
    std::function<void()> on_press;
    std::function<void(bool)> on_toggle;  // of a button that stays down

    void press();  // as the player does; nothing while disabled
    void set_text(std::string text);
    std::string_view text() const override { return text_; }
    void set_icon(std::optional<Icon> icon, bool above_text = false);
    const std::optional<Icon>& icon() const { return icon_; }
    void set_text_align(Align align) { text_align_ = align, redraw(); }

    void set_toggling(bool toggles) { toggles_ = toggles; }
    void set_on(bool on);  // without telling on_toggle
    bool on() const { return on_; }
    void set_press_at_once(bool at_once) { at_once_ = at_once; }  // when a pointer goes down, not up
    bool held() const { return held_; }

    bool pointer(const PointerEvent& event) override;
    bool key(const KeyEvent& event) override;

protected:
    Button(Kind kind, std::string text);
    StyleRef Look::*ground() const;  // for its state
    Color ink() const;
    double measure_width() const override;
    double measure_height(double width) const override;
    void draw(const Painter& painter) const override;
    virtual double mark_width() const { return 0; }  // room for a mark of a derived kind, at the right

private:
    std::string text_;
    std::optional<Icon> icon_;
    bool icon_above_ = false, toggles_ = false, on_ = false, held_ = false, at_once_ = false;
    Align text_align_ = Align::center;
};

// A button that shows whether it is on by a box with a mark.
class CheckBox : public Button {
public:
    explicit CheckBox(std::string text, bool on = false, std::function<void(bool)> on_toggle = {});

protected:
    double mark_width() const override;
    void draw(const Painter& painter) const override;
};

}  // namespace engine
