#pragma once
// Fields the player types into: one line, or many.
#include "engine/ui/control.h"
#include "engine/ui/text_buffer.h"

namespace engine {

// What both have in common.
class TextField : public Control {
public:
    std::function<void()> on_change;  // by the player

    void set_text(std::string text);
    std::string_view text() const override { return buffer_.text(); }
    void set_placeholder(std::string text) { placeholder_ = std::move(text), redraw(); }
    const std::string& placeholder() const { return placeholder_; }
    void set_max_length(std::size_t characters) { max_length_ = characters; }
    void set_read_only(bool read_only);
    bool read_only() const { return read_only_; }
    void set_text_kind(TextKind kind) { text_kind_ = kind; }
    const TextBuffer& buffer() const { return buffer_; }
    void select_all();

    bool pointer(const PointerEvent& event) override;
    bool key(const KeyEvent& event) override;
    bool type(const TextEvent& event) override;
    bool keeps_drag() const override { return true; }
    TextKind text_kind() const override { return read_only_ ? TextKind::none : text_kind_; }

protected:
    explicit TextField(Kind kind);
    virtual std::size_t position_at(Vec2 point) const = 0;
    virtual std::size_t line_up(bool down) const = 0;  // where the arrow keys lead
    virtual std::size_t line_end(bool start) const = 0;
    virtual bool enter(bool) { return false; }  // true: used
    virtual std::string accepted(std::string_view typed) const = 0;
    virtual bool secret() const { return false; }
    virtual void scroll_to_caret() = 0;
    void edit(const std::function<void(TextBuffer&)>& change);  // and what follows from it
    StyleRef Look::*ground() const;
    bool caret_shown() const;

    TextBuffer buffer_;

private:
    void move_caret(std::size_t to, bool selecting);
    std::string placeholder_;
    std::size_t max_length_ = ~std::size_t{0};
    bool read_only_ = false;
    TextKind text_kind_ = TextKind::plain;
};

class LineEdit : public TextField {
public:
    explicit LineEdit(std::string placeholder = {});
    std::function<void()> on_submit;  // Enter
    void set_masked(bool masked);     // shows dots, and never reaches the clipboard

    Rect caret_area() const override;

protected:
    double measure_width() const override;
    double measure_height(double) const override;
    void draw(const Painter& painter) const override;
    std::size_t position_at(Vec2 point) const override;
    std::size_t line_up(bool down) const override { return line_end(!down); }
    std::size_t line_end(bool start) const override { return start ? 0 : buffer_.text().size(); }
    bool enter(bool) override;
    std::string accepted(std::string_view typed) const override;
    bool secret() const override { return masked_; }
    void scroll_to_caret() override;

private:
    std::string seen() const;  // the text, or its mask
    double x_of(std::size_t position) const;
    bool masked_ = false;
    double scroll_ = 0;
};

class TextEdit : public TextField {
public:
    explicit TextEdit(std::string placeholder = {});
    Rect caret_area() const override;
    bool wheel(const WheelEvent& event) override;

protected:
    double measure_width() const override;
    double measure_height(double) const override;
    void arrange() override;
    void draw(const Painter& painter) const override;
    std::size_t position_at(Vec2 point) const override;
    std::size_t line_up(bool down) const override;
    std::size_t line_end(bool start) const override;
    bool enter(bool) override;
    std::string accepted(std::string_view typed) const override;
    void scroll_to_caret() override;

private:
    struct Line {
        std::size_t from, to;
    };
    const std::vector<Line>& lines() const;
    std::size_t line_of(std::size_t position) const;
    mutable std::vector<Line> lines_;
    mutable std::string broken_;  // the text that lines_ belongs to
    mutable double broken_width_ = -1;
    double scroll_ = 0;
};

}  // namespace engine
