#pragma once
// A window onto content that is higher (or wider) than itself, moved by wheel, finger, scroll bar and focus.
#include "engine/ui/control.h"

namespace engine {

class ScrollBar : public Control {
public:
    explicit ScrollBar(bool upright);
    void set_range(double page, double whole);  // what is seen of how much
    void set_value(double value);               // the distance from the start; kept in range
    double value() const { return value_; }
    double end() const { return std::max(0.0, whole_ - page_); }
    std::function<void(double)> on_move;  // by the player

    bool pointer(const PointerEvent& event) override;
    bool keeps_drag() const override { return true; }

protected:
    double measure_width() const override;
    double measure_height(double) const override;
    void draw(const Painter& painter) const override;

private:
    Rect grip() const;
    double along(Vec2 v) const { return upright_ ? v.y : v.x; }
    void move(double value);
    bool upright_;
    double page_ = 0, whole_ = 0, value_ = 0;
    std::optional<double> held_;  // where on the grip the pointer holds it
};

class ScrollArea : public Control {
public:
    ScrollArea();
    Control& content() const { return *content_; }  // stacks what it gets: add one Column, say
    template <class T, class... Args>
    T& fill_with(Args&&... args) {
        return content_->add<T>(std::forward<Args>(args)...);
    }

    void set_sideways(bool on);                                     // off: content is as wide as the area
    void set_dead_zone(double distance) { dead_zone_ = distance; }  // before a finger scrolls
    double dead_zone() const { return dead_zone_; }
    void set_follows_focus(bool follows) { follows_focus_ = follows; }
    bool follows_focus() const { return follows_focus_; }

    Vec2 offset() const { return offset_; }
    void scroll_to(Vec2 offset);
    void reveal(const Control& control, const Rect& part);  // part of a control inside; as little as needed
    bool can_scroll(Vec2 movement) const;                   // a finger's movement

    bool pointer(const PointerEvent& event) override;
    bool wheel(const WheelEvent& event) override;

protected:
    double measure_width() const override;
    double measure_height(double width) const override;
    void arrange() override;

private:
    Control* content_;
    ScrollBar *upright_, *level_;
    bool sideways_ = false, follows_focus_ = true;
    double dead_zone_ = 10;
    Vec2 offset_;
    std::optional<Vec2> finger_;
};

}  // namespace engine
