#pragma once
// How controls look. A style box draws the ground of a control and says how far its content keeps from the edge.
// A look gathers what one kind of control needs, a theme has a look for each kind. Whatever a look leaves open is
// asked of the next: the control's own look, the themes of its ancestors from the nearest on, the Ui's theme.
#include <array>
#include <memory>
#include <optional>

#include "engine/base/geometry.h"
#include "engine/canvas/painter.h"
#include "engine/host/host.h"

namespace engine {

class StyleBox {
public:
    explicit StyleBox(Insets keep = {}) : margins(keep) {}
    virtual ~StyleBox() = default;
    virtual void draw(const Painter& painter, const Rect& area) const = 0;
    virtual std::shared_ptr<StyleBox> copy() const = 0;  // to change one value, such as the margins

    Insets margins;  // distance of the content from the edges
};
using StyleRef = std::shared_ptr<const StyleBox>;

class EmptyStyle final : public StyleBox {
public:
    using StyleBox::StyleBox;
    void draw(const Painter&, const Rect&) const override {}
    std::shared_ptr<StyleBox> copy() const override { return std::make_shared<EmptyStyle>(*this); }
};

class FlatStyle final : public StyleBox {
public:
    explicit FlatStyle(Color ground, Insets keep = {}) : StyleBox(keep), fill(ground) {}
    void draw(const Painter& painter, const Rect& area) const override;
    std::shared_ptr<StyleBox> copy() const override { return std::make_shared<FlatStyle>(*this); }

    Color fill, border;
    double border_width = 0;
    double radius = 0;  // of the corners
};

struct Look {
    StyleRef normal, hover, pressed, disabled;  // the ground of what can be used
    StyleRef focus;                             // drawn above it while it has the keyboard
    StyleRef panel;                             // the ground of what holds others
    StyleRef track, fill, fill_hover;           // bars: the way, the part that moves or grows
    StyleRef selected;                          // a row of a list that is chosen or pointed at

    std::optional<Color> text, text_hover, text_pressed, text_focus, text_disabled;
    std::optional<Color> outline, placeholder, caret, selection;

    FontRef font;
    std::optional<double> font_size, outline_width;
    std::optional<double> gap;                        // between rows of a list, buttons of a dialog, icon and text
    std::optional<double> thickness;                  // of bars
    std::optional<double> least_grip;                 // length of a scroll bar's grip
    std::optional<double> least_row;                  // height of a list's row
    std::optional<double> least_width, least_height;  // of the control, for fingers
};

enum class Kind : std::uint8_t {
    plain,
    label,
    document,
    button,
    toggle,
    drop_down,
    line_edit,
    text_edit,
    list,
    menu,
    panel,
    window,
    dialog,
    dialog_button,
    tab,
    tooltip,
    scroll_bar,
    slider,
    progress,
    separator,
    count
};

// What a kind looks like where a theme has nothing of its own for it; plain at last.
Kind relative(Kind kind);

class Theme {
public:
    Look& operator[](Kind kind) { return looks_[static_cast<std::size_t>(kind)]; }
    const Look& operator[](Kind kind) const { return looks_[static_cast<std::size_t>(kind)]; }

    Look every;  // for all kinds, asked after those of the kind and its relatives

private:
    std::array<Look, static_cast<std::size_t>(Kind::count)> looks_;
};
using ThemeRef = std::shared_ptr<const Theme>;

// Plain and complete: what the Ui falls back to when a game has no theme of its own.
Theme plain_theme(FontRef font);

}  // namespace engine
