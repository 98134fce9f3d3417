#pragma once
// Fields the player types into: one line, or many.
#include "engine/ui/control.h"
#include "engine/ui/text_buffer.h"
#include "engine/ui/text_lines.h"

namespace engine {

class TextField : public Control {
public:
    std::function<void()> on_change;  // by the player
    std::function<void()> on_submit;  // Enter in a field of one line

    void set_text(std::string text);
    std::string_view text() const override { return buffer_.text(); }
    void set_placeholder(std::string text) { placeholder_ = std::move(text), remeasure(); }
    const std::string& placeholder() const { return placeholder_; }
    void set_max_length(std::size_t characters) { max_length_ = characters; }
    void set_read_only(bool read_only) { read_only_ = read_only, redraw(); }
    void set_masked(bool masked) { masked_ = masked, redraw(); }  // shows dots, and can't be copied
    bool masked() const { return masked_; }
    void set_text_kind(TextKind kind) { text_kind_ = kind; }  // for the on-screen keyboard
    const TextBuffer& buffer() const { return buffer_; }
    void select_all();

    bool pointer(const PointerEvent& event) override;
    bool wheel(const WheelEvent& event) override;
    bool key(const KeyEvent& event) override;
    bool type(const TextEvent& event) override;
    bool type(const Written& written) override;
    bool keeps_drag() const override { return true; }
    TextKind text_kind() const override { return read_only_ ? TextKind::none : text_kind_; }
    const Written* written() const override { return &buffer_.written(); }
    Rect caret_area() const override;

protected:
    TextField(Kind kind, bool one_line, std::string placeholder);
    std::string_view caption() const override { return placeholder_; }  // never what was typed
    double measure_width() const override;
    double measure_height(double) const override;
    void arrange() override { Control::arrange(), scroll_to_caret(); }
    void draw(const Painter& painter) const override;

private:
    template <class Change>
    void edit(const Change& change);  // and what follows from it
    void write(std::string_view text);
    bool edit_key(const KeyEvent& event);
    Rect inside() const;
    const TextLines& lines() const;  // as shown: masked, maybe
    std::size_t shown(std::size_t position) const;
    std::size_t position_at(Vec2 point) const;
    void scroll_to_caret();

    TextBuffer buffer_;
    std::string placeholder_;
    std::size_t max_length_ = ~std::size_t{0};
    bool one_line_, masked_ = false, read_only_ = false, selecting_ = false;
    TextKind text_kind_ = TextKind::plain;
    Vec2 scroll_;
    mutable TextLines lines_;
};

class LineEdit : public TextField {
public:
    explicit LineEdit(std::string placeholder = {}) : TextField(Kind::line_edit, true, std::move(placeholder)) {}
};

class TextEdit : public TextField {
public:
    explicit TextEdit(std::string placeholder = {}) : TextField(Kind::text_edit, false, std::move(placeholder)) {
        set_text_kind(TextKind::lines);
    }
};

}  // namespace engine
