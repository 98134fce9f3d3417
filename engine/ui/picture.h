#pragma once
// What is only looked at: a picture, and the line between groups.
#include "engine/ui/button.h"

namespace engine {

// In the middle of its room, as large as its icon says.
class Picture : public Control {
public:
    explicit Picture(std::optional<Icon> icon = {}) : icon_(std::move(icon)) {}
    void set_icon(std::optional<Icon> icon);

protected:
    double measure_width() const override { return icon_ ? icon_->size.x : 0; }
    double measure_height(double) const override { return icon_ ? icon_->size.y : 0; }
    void draw(const Painter& painter) const override;

private:
    std::optional<Icon> icon_;
};

// Lies in a column, and stands in a row that isn't higher than wide.
class Separator : public Control {
public:
    Separator() : Control(Kind::separator) {}

protected:
    double measure_width() const override { return look(&Look::thickness); }
    double measure_height(double) const override { return look(&Look::thickness); }
    void draw(const Painter& painter) const override;
};

}  // namespace engine
