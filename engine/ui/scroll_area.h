#pragma once
// A view of content that is higher (or wider) than itself, moved by wheel, finger, scroll bar and focus.
//     auto& list = window.add<ScrollArea>().content().add<Column>(10);
#include "engine/base/signal.h"
#include "engine/ui/containers.h"

namespace engine {

class ScrollBar : public Control {
public:
    ScrollBar(bool upright, std::function<void(double)> on_move);
    void set(double value, double page, double whole);  // the distance from the start, and what is seen of how much

    bool pointer(const PointerEvent& event) override;
    bool keeps_drag() const override { return true; }

protected:
    double measure_width() const override { return look(&Look::thickness); }
    double measure_height(double) const override { return look(&Look::thickness); }
    void draw(const Painter& painter) const override;

private:
    double along(Vec2 v) const { return upright_ ? v.y : v.x; }
    Vec2 grip() const;  // where it starts, and its length
    bool upright_;
    std::function<void(double)> on_move_;
    double value_ = 0, page_ = 0, whole_ = 0;
    std::optional<double> held_;  // distance of the pointer from the start of the grip
};

class ScrollArea : public Control {
public:
    ScrollArea();
    static ScrollArea* around(const Control& inside);  // the nearest; null: none
    Margin& content() const { return *content_; }

    void set_sideways(bool on);  // off: content is as wide as the area
    bool scrolls_sideways() const { return sideways_; }
    void set_strip(bool on);        // sideways alone, and as high as its content
    void set_follows_end(bool on);  // whoever sees the end goes on seeing it, with more content or less room
    void set_dead_zone(double length) { dead_zone_ = length; }
    double dead_zone() const { return dead_zone_; }  // a finger moves so far before it scrolls

    Vec2 offset() const { return offset_; }
    void scroll_to(Vec2 offset);
    void reveal(const Control& inside, const Rect& part);  // moves as little as needed
    bool can_scroll(Vec2 movement) const;                  // a finger's
    Rect seen_of(const Control& inside) const;             // the part of it that is in sight
    Signal<> scrolled;                                     // or resized

    bool pointer(const PointerEvent& event) override;
    bool wheel(const WheelEvent& event) override;
    bool key(const KeyEvent& event) override;
    bool tick(double seconds) override;

protected:
    double measure_width() const override;
    double measure_height(double width) const override;
    void arrange() override;

private:
    double bar_below() const;  // with the gap above it
    Vec2 end() const;          // the largest offset
    Margin* content_;
    ScrollBar *upright_, *level_;
    double dead_zone_ = 10;
    bool sideways_ = false, strip_ = false, follows_end_ = false;
    Vec2 offset_, page_;
    std::optional<Vec2> finger_;  // the point of the content that it holds
    Vec2 speed_, ticked_;         // pixels a second, from the offset at the last tick
};

}  // namespace engine
