#pragma once
// Text with bold headings and coloured words, to read, select and copy. As high as its text: put it into a
// ScrollArea.
#include "engine/ui/control.h"
#include "engine/ui/text_buffer.h"

namespace engine {

struct TextRun {
    std::string text;  // "\n" ends a line
    bool bold = false;
    std::optional<Color> color = {};
};

class Document : public Control {
public:
    Document();
    void set_runs(std::vector<TextRun> runs);
    void append(TextRun run);
    std::string_view text() const override { return buffer_.text(); }

    bool pointer(const PointerEvent& event) override;
    bool key(const KeyEvent& event) override;

protected:
    double measure_width() const override;
    double measure_height(double width) const override;
    void draw(const Painter& painter) const override;

private:
    struct Piece {  // a stretch of one run on one line
        std::size_t from, to;
        double x, width;
        int line;
        const TextRun* run;
    };
    const std::vector<Piece>& pieces(double width) const;
    std::size_t position_at(Vec2 point) const;

    std::vector<TextRun> runs_;
    TextBuffer buffer_;
    mutable std::vector<Piece> pieces_;
    mutable double pieces_width_ = -1;
};

}  // namespace engine
