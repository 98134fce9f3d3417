#pragma once
// What the player presses. It acts when the pointer is let go above it.
//     auto& potion = bar.add<Button>("Potion", [this] { drink(); });
//     potion.on_hold = [this] { choose_another(); };      // then nothing is drunk
#include "engine/ui/control.h"

namespace engine {

// A part of a texture, drawn at `size`.
struct Icon {
    TextureRef texture;
    Rect source;
    Vec2 size;
    Color tint = {};

    void draw(Painter painter, Vec2 at) const { painter.region(texture, source, {at.x, at.y, size.x, size.y}, tint); }
};

class Button : public Control {
public:
    explicit Button(std::string text = {}, std::function<void()> on_press = {}, Kind kind = Kind::button);
    ~Button() override;
    std::function<void()> on_press;
    std::function<void(bool)> on_toggle;  // of a button that stays down

    std::function<void()> on_hold;  // held down for a moment, or pressed with the right button

    // Makes it a thing that can be dragged away, and is not pressed then. A ghost follows the pointer, and on_drop
    // learns where in the view it was let go.
    using Ghost = std::function<std::unique_ptr<Control>()>;
    void set_dragging(Ghost ghost, std::function<void(Vec2)> on_drop);

    void press();  // as the player does; nothing while disabled
    void set_text(std::string text);
    std::string_view text() const override { return text_; }
    void set_icon(std::optional<Icon> icon);
    void set_icon_above(bool above);  // the text
    const std::optional<Icon>& icon() const { return icon_; }
    void set_text_align(Align align) { text_align_ = align, redraw(); }

    void set_toggling(bool toggles) { toggles_ = toggles; }
    bool toggles() const { return toggles_; }
    void set_on(bool on);  // without telling on_toggle
    bool on() const { return on_; }
    void set_press_at_once(bool at_once) { at_once_ = at_once; }  // when the pointer goes down
    void set_hold_time(double seconds) { hold_time_ = seconds; }
    bool held() const { return down_ && over_; }

    bool pointer(const PointerEvent& event) override;
    bool key(const KeyEvent& event) override;
    bool tick(double seconds) override;
    bool keeps_drag() const override { return dragging_ != nullptr; }

protected:
    double measure_width() const override;
    double measure_height(double width) const override;
    void draw(const Painter& painter) const override;
    virtual double mark_width() const { return 0; }  // what a derived kind draws at the right
    const StyleBox& ground() const;                  // for its state
    Color ink() const;

private:
    bool sunken() const { return held() || (on_ && mark_width() == 0); }
    double content_width() const;
    std::vector<std::string> tile_lines(double width) const;
    double room() const;                  // across, for icon and text
    double start_of(double width) const;  // of something so wide, by the alignment
    void draw_line(const Painter& painter) const;
    void draw_tile(const Painter& painter) const;
    void draw_icon(const Painter& painter, Vec2 at) const;
    void hold();
    bool drag(const PointerEvent& event);  // true: it is under way
    std::string text_;
    std::optional<Icon> icon_;
    bool icon_above_ = false, toggles_ = false, on_ = false, at_once_ = false;
    bool down_ = false, over_ = false;  // a pointer has pressed it, and is above it
    Align text_align_ = Align::center;
    double hold_time_ = 0.5, held_for_ = 0;  // seconds

    struct Dragging;
    std::unique_ptr<Dragging> dragging_;
};

// Shows by a mark whether it is on.
class CheckBox : public Button {
public:
    explicit CheckBox(std::string text, bool on = false, std::function<void(bool)> on_toggle = {});

protected:
    double mark_width() const override;
    void draw(const Painter& painter) const override;
};

}  // namespace engine
