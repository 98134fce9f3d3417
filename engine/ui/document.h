#pragma once
// Text with bold headings and coloured words, to read, select and copy. As high as its text: put it into a
// ScrollArea.
#include "engine/ui/control.h"
#include "engine/ui/text_buffer.h"
#include "engine/ui/text_lines.h"

namespace engine {

struct TextRun {
    std::string text;  // "\n" ends a line
    bool bold = false;
    std::optional<Color> color = {};
};

class Document : public Control {
public:
    explicit Document(std::vector<TextRun> runs = {});
    void set_runs(std::vector<TextRun> runs);
    std::string_view text() const override { return buffer_.text(); }

    bool pointer(const PointerEvent& event) override;
    bool key(const KeyEvent& event) override;

protected:
    double measure_width() const override { return 0; }
    double measure_height(double width) const override { return std::ceil(lines(width).height()); }
    void draw(const Painter& painter) const override;

private:
    const TextLines& lines(double width) const;
    std::vector<TextRun> runs_;
    TextBuffer buffer_;  // all runs together
    bool selecting_ = false;
    mutable TextLines lines_;
};

}  // namespace engine
