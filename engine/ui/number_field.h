#pragma once
// A number to type, or to change in steps with its two buttons, the arrows and the wheel.
#include "engine/ui/containers.h"
#include "engine/ui/slider.h"
#include "engine/ui/text_field.h"

namespace engine {

class NumberField : public Row {
public:
    NumberField(double from, double to, double step, double value, std::function<void(double)> on_change = {});
    std::function<void(double)> on_change;  // by the player
    void set_value(double value);           // to the nearest step in range
    double value() const { return value_; }
    LineEdit& field() const { return *field_; }

    bool key(const KeyEvent& event) override;

private:
    class Digits;
    void move(double value);
    void read();   // what is typed, as soon as it is a number in range
    void write();  // the value, in place of it
    Steps steps_;
    double value_ = 0;
    LineEdit* field_;
};

}  // namespace engine
