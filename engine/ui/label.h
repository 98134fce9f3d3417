#pragma once
// Text that is only read.
#include "engine/ui/control.h"

namespace engine {

class Label : public Control {
public:
    explicit Label(std::string text = {}) : Control(Kind::label), text_(std::move(text)) {}
    void set_text(std::string text);
    std::string_view text() const override { return text_; }
    void set_wrap(bool wrap) { wrap_ = wrap, remeasure(); }  // else a text too long ends in "…" when it is cut
    void set_text_align(Align horizontal, Align vertical = Align::center);  // fill: as start
    Align text_align() const { return across_; }

protected:
    double measure_width() const override;
    double measure_height(double width) const override;
    void draw(const Painter& painter) const override;

private:
    std::vector<std::string> lines(double width) const;
    std::string text_;
    bool wrap_ = false;
    Align across_ = Align::start, along_ = Align::center;
};

}  // namespace engine
