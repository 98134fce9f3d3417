#pragma once
// A rectangle on the screen with children: the base of everything that is laid out, drawn and used.
//     auto& row = window.add<Row>(8);
//     row.add<Label>("Volume").expand({1, 0});
//     row.add<Button>("Mute", [this] { mute(); });
// A parent owns its children. Layout asks for the least width first, then for the least height at the width given.
// Pictures are kept: whoever changes what a control shows calls redraw(), or remeasure() when its least size may
// change too.
#include <functional>
#include <string>

#include "engine/base/handle.h"
#include "engine/host/input.h"
#include "engine/ui/lettering.h"
#include "engine/ui/theme.h"

namespace engine {

class Ui;

// What a control does with pointers over it. Children are asked first in any case.
enum class PointerUse : std::uint8_t {
    stop,    // all end here
    pass,    // what it doesn't use goes on to its parent, and to the world at last
    ignore,  // it isn't there
};

enum class Align : std::uint8_t { fill, start, center, end };

// Where a control stands in a parent that doesn't arrange its children. Each edge is a fraction of the parent's
// size, moved inward by its offset. A control that needs more room grows away from `pivot` (0, 0: to the right
// and down).
struct Placement {
    Vec2 from, to, pivot;
    Insets offset;
    friend bool operator==(const Placement&, const Placement&) = default;
};

class Control {
public:
    explicit Control(Kind kind = Kind::plain) : kind_(kind) {}
    Control(const Control&) = delete;
    Control& operator=(const Control&) = delete;
    virtual ~Control();

    // The tree.
    template <class T = Control, class... Args>
    T& add(Args&&... args) {
        return static_cast<T&>(insert(std::make_unique<T>(std::forward<Args>(args)...)));
    }
    Control& insert(std::unique_ptr<Control> child, std::size_t place = last);
    std::unique_ptr<Control> take();  // out of its parent, to be inserted elsewhere
    void discard();                   // out of its parent, and freed after the frame: also from its own handlers
    void clear();                     // discards all children
    Control* parent() const { return parent_; }
    const std::vector<std::unique_ptr<Control>>& children() const { return children_; }
    template <class Visit>
    void each(const Visit& visit) {  // itself and all below, parents first
        visit(*this);
        for (std::size_t i = 0; i < children_.size(); ++i) children_[i]->each(visit);
    }
    bool within(const Control& ancestor) const;  // or the same
    Ui* ui() const { return ui_; }               // null outside a tree
    std::weak_ptr<const void> alive() const { return alive_; }
    static constexpr std::size_t last = ~std::size_t{0};

    void set_visible(bool visible);
    bool visible() const { return visible_; }
    bool shown() const;               // visible with all its ancestors, in a tree
    void set_keeps_room(bool keeps);  // while it is hidden, in a parent that arranges its children
    void set_opacity(float opacity);
    float opacity() const { return opacity_; }
    void set_scale(double scale);   // of itself and all below, about its upper left corner
    void set_clipping(bool clips);  // of what lies outside
    void draw_apart();              // above the rest of its layer, which isn't drawn anew when this changes
    void set_enabled(bool enabled);
    bool enabled() const { return enabled_; }

    // Place and size, in a parent that leaves them to the control.
    void place(const Placement& placement);
    void place(const Rect& rect);                                // from the parent's upper left corner
    void fill(Insets margins = {});                              // all of the parent
    void attach(Vec2 corner, Vec2 offset = {}, Vec2 size = {});  // {1, 0}: upper right corners together
    // Place and size, in a parent that arranges its children.
    void expand(Vec2 shares);  // of the free width and height
    void align(Align horizontal, Align vertical);
    Vec2 shares() const { return shares_; }

    void set_minimum_size(Vec2 size);
    double least_width() const;  // as needed
    double least_height(double width) const;
    Vec2 least_size() const { return {least_width(), least_height(least_width())}; }

    const Rect& rect() const { return rect_; }  // in the parent, as last laid out
    Vec2 size() const { return rect_.size(); }
    Rect global_rect() const;  // in the view
    Control* hit(Vec2 point);  // the innermost below a point of the parent that pointers find; null: none
    Vec2 to_view(Vec2 point) const;
    Vec2 to_local(Vec2 view_point) const;
    double global_scale() const;

    // Looks.
    Kind kind() const { return kind_; }
    void set_theme(ThemeRef theme);  // for itself and all below; null: that of the parent
    const ThemeRef& theme() const { return theme_; }
    const ThemeRef& theme_in_force() const;  // its own, or that of the nearest ancestor with one
    Look& restyle();                         // its own look, to be changed at once: it is measured and drawn anew
    const Look* own_look() const { return own_look_.get(); }
    Color look(std::optional<Color> Look::*part, Color otherwise = {}) const;
    double look(std::optional<double> Look::*part) const;  // 0 when nothing sets it
    const StyleBox& look(StyleRef Look::*part) const;      // empty when nothing sets it
    Lettering lettering() const;

    // Use.
    void set_pointer_use(PointerUse use) { pointer_use_ = use; }
    PointerUse pointer_use() const { return pointer_use_; }
    void set_focusable(bool focusable) { focusable_ = focusable; }  // by Tab, arrows and clicks
    bool focusable() const { return focusable_; }
    void grab_focus();
    void reveal(const Rect& part) const;  // scrolls until it is seen
    bool has_focus() const;
    bool shows_focus() const;  // has it, and the player leads it by keys
    bool hovered() const;      // by the mouse
    void set_tooltip(std::string text) { tooltip_ = std::move(text); }
    const std::string& tooltip() const { return tooltip_; }
    void set_cursor(Cursor cursor) { cursor_ = cursor; }
    Cursor cursor() const { return cursor_; }

    // What screen readers and scripts call it: the given name, else its text.
    void set_accessible_name(std::string name) { accessible_name_ = std::move(name); }
    std::string_view accessible_name() const { return accessible_name_.empty() ? caption() : accessible_name_; }
    virtual std::string_view text() const { return {}; }

    // Notes of the game about this control, for its dressing: "ui_role" is "gm". Empty when never set.
    void set_mark(std::string_view name, std::string value = "yes");
    std::string_view mark(std::string_view name) const;

    void animate();    // calls tick() in each frame that shows it, until it returns false
    void redraw();     // the picture changed
    void remeasure();  // the least size, the arrangement or the picture changed
    void dress();      // the Ui's dresser looks at it again before the next frame

    // What kinds of controls do. Positions are the control's own; true: used.
    virtual bool pointer(const PointerEvent&) { return false; }
    virtual bool wheel(const WheelEvent&) { return false; }
    virtual bool key(const KeyEvent&) { return false; }
    virtual bool type(const TextEvent&) { return false; }
    virtual bool type(const Written&) { return false; }            // in place of all that is written here
    virtual bool tick(double) { return false; }                    // seconds since the last frame
    virtual void state_changed() { redraw(); }                     // hovered or focused, or no longer
    virtual bool keeps_drag() const { return false; }              // a finger on it never scrolls what it lies in
    virtual TextKind text_kind() const { return TextKind::none; }  // what the on-screen keyboard offers
    virtual const Written* written() const { return nullptr; }     // of what can be written into
    virtual Rect caret_area() const { return {0, 0, rect_.width, rect_.height}; }  // kept in view while typing

protected:
    virtual std::string_view caption() const { return text(); }
    virtual double measure_width() const;  // what the content needs; here: the widest child as placed
    virtual double measure_height(double width) const;
    virtual void arrange();                                     // gives the children their rectangles
    virtual void draw(const Painter&) const {}                  // below the children
    virtual void draw_over(const Painter&) const {}             // above them
    std::vector<Control*> cells() const;                        // the children that take room
    static void give(Control& child, const Rect& rect);         // for arrange()
    static void give_within(Control& child, const Rect& cell);  // by the child's alignment

private:
    friend class Ui;
    void enter(Ui* ui);
    void lay_out();
    void draw_all(const Painter& painter, const Rect& seen) const;
    void draw_tree(const Painter& painter, const Rect& seen) const;
    void replay_apart(Painter& painter) const;
    template <class T>
    const T* find_look(T Look::*part) const;
    Rect placed(const Control& child) const;

    Control* parent_ = nullptr;
    Ui* ui_ = nullptr;
    std::vector<std::unique_ptr<Control>> children_;
    std::shared_ptr<const void> alive_ = std::make_shared<char>();

    Kind kind_;
    PointerUse pointer_use_ = PointerUse::ignore;
    Align horizontal_ = Align::fill, vertical_ = Align::fill;
    Cursor cursor_ = Cursor::arrow;
    bool visible_ = true, enabled_ = true, focusable_ = false, clips_ = false, keeps_room_ = false;
    bool stale_ = true;           // to be arranged; then all its ancestors are too
    bool dressed_ = false;        // since its last change
    mutable bool drawn_ = false;  // since then; else all its ancestors are not either
    float opacity_ = 1;
    double scale_ = 1;
    Rect rect_;
    Placement placement_;
    Vec2 shares_, minimum_;
    struct Apart {
        std::optional<Painter> painter;  // the parent's; none while an ancestor is apart and draws this with it
        Rect seen;
        DrawList picture;
    };
    std::unique_ptr<Apart> apart_;
    mutable std::optional<double> width_;  // measured
    mutable std::optional<Vec2> height_;   // measured: x is the width it holds for

    ThemeRef theme_;
    std::unique_ptr<Look> own_look_;
    std::string tooltip_, accessible_name_;
    std::vector<std::pair<std::string, std::string>> marks_;
};

}  // namespace engine
