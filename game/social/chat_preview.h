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

    void show(std::vector<Line> lines);  // the newest last
    void set_rows(int rows) { rows_ = rows, redraw(); }
    void set_centered(bool centered) { centered_ = centered, redraw(); }
    std::string_view text() const override { return told_; }

protected:
    void draw(const engine::Painter& painter) const override;

private:
    std::vector<Line> lines_;
    std::string told_;  // all of it
    int rows_ = 2;
    bool centered_ = true;  // else at the left
};

}  // namespace game
