#pragma once
// Values on a line from one end to the other: one that the player sets, and one that is only shown.
#include "engine/ui/control.h"

namespace engine {

struct Steps {
    double from, to, step;
    double nearest(double value) const;  // in range
};

class Slider : public Control {
public:
    Slider(double from, double to, double step, double value, std::function<void(double)> on_change = {});
    std::function<void(double)> on_change;  // by the player
    std::function<void()> on_release;       // after a drag
    void set_value(double value);           // to the nearest step in range
    double value() const { return value_; }
    void set_end(double to);  // of its range

    bool pointer(const PointerEvent& event) override;
    bool key(const KeyEvent& event) override;
    bool keeps_drag() const override { return true; }

protected:
    double measure_width() const override { return 4 * grip(); }
    double measure_height(double) const override { return grip(); }
    void draw(const Painter& painter) const override;

private:
    void move(double value);
    double grip() const;  // length of its edges
    Steps steps_;
    double value_;
    bool held_ = false;
};

class ProgressBar : public Control {
public:
    explicit ProgressBar(double full = 100) : Control(Kind::progress), full_(full) {}
    void set_value(double value);
    double value() const { return value_; }
    void set_shows_percent(bool shows) { percent_ = shows, redraw(); }

protected:
    double measure_width() const override { return std::ceil(lettering().width("100%")) + 2 * look(&Look::gap); }
    double measure_height(double) const override { return look(&Look::thickness); }
    void draw(const Painter& painter) const override;

private:
    double full_, value_ = 0;
    bool percent_ = true;
};

}  // namespace engine
