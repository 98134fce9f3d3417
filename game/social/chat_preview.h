#pragma once
// The last words that were said, written on the world itself. What doesn't fit makes room for what came later.
#include "engine/ui/control.h"

namespace game {

class ChatPreview final : public engine::Control {
public:
    struct Line {
        std::string name, text;  // a line without a name is a remark
        engine::Color color;     // of the name, or of the remark
        friend bool operator==(const Line&, const Line&) = default;
    };

    explicit ChatPreview(int rows) : most_rows_(rows) {}
    void show(std::vector<Line> lines);                                  // the newest last
    void set_middle(std::optional<double> x) { middle_ = x, redraw(); }  // of short lines; none: all are at the left
    std::string_view text() const override { return told_; }

protected:
    void arrange() override;  // breaks the lines: they fade for long
    void draw(const engine::Painter& painter) const override;

private:
    struct Row {
        std::string text;
        std::size_t named;  // so much of it in the colour of its line
        engine::Color color;
    };
    std::vector<Line> lines_;
    std::vector<Row> rows_;  // from below
    std::string told_;       // all of it
    const int most_rows_;
    std::optional<double> middle_;
};

}  // namespace game
