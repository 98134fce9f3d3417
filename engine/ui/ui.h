#pragma once
// All controls of the program: layers, and the windows above them. It hands them the player's input, keeps the
// focus, and dresses, lays out and draws anew only what changed.
#include <limits>

#include "engine/base/signal.h"
#include "engine/ui/window.h"

namespace engine {

struct View {  // in logical pixels
    Vec2 size{1280, 720};
    double physical_per_logical = 1;
    Insets safe_area;
    double keyboard_height = 0;  // of an on-screen keyboard
    friend bool operator==(const View&, const View&) = default;
};

class Ui {
public:
    Ui(Host& host, ThemeRef theme);
    ~Ui();

    // The application's part.
    void set_view(const View& view);
    const View& view() const { return view_; }
    void notice(const InputEvent& event);  // each, before anybody uses it
    bool input(const InputEvent& event);   // true: a control used it
    void tell_host();                      // where the player writes now: after input, and in each update
    void update(double seconds);           // frees what was discarded
    void draw(const Painter& painter);

    // A Layer, Window or Menu, above those of the same order.
    template <class T, class... Args>
    T& add(Args&&... args) {
        return static_cast<T&>(put(std::make_unique<T>(std::forward<Args>(args)...)));
    }
    void raise(Layer& layer);          // above those of the same order
    Control& root() { return root_; }  // parent of all layers; its theme is everyone's
    Window* top_window() const;        // the uppermost that is shown
    void close_windows();              // one that has to stay, stays
    // A window that was there, and no other covers the place: a finger may still mean it.
    bool has_just_closed(Vec2 point) const;

    Control* focus() const;
    void set_focus(Control* control);                  // null: nobody's
    bool focus_shown() const { return focus_shown_; }  // as long as keys lead it, not the mouse or a finger
    // Gives it the focus although the player didn't ask for that. Whoever hammers on the keys meanwhile doesn't press
    // it: they count again after a pause.
    void offer_focus(Control* control);
    bool by_finger() const { return fingers_.value_or(host_.screen().touch); }  // points the player, or did so last
    bool offers_focus() const { return focus() && focus() == offered_.get(); }  // and the player hasn't led it since
    Control* hovered() const { return hovered_.get(); }
    bool caret_shown() const;  // carets blink together

    // Rules that hold for all controls: called once for each that enters the tree or changes its text, look or
    // visibility, parents first, before the next frame is laid out. What it changes doesn't call it again, but
    // controls that it adds have their turn too.
    void set_dresser(std::function<void(Control&)> dresser);
    void settle();  // dresses and lays out now what changed

    void hide_tooltip();  // until the mouse moves again
    void close_menus();

    // The uppermost shown control with this accessible name: how a player or a script finds it.
    Control* find(std::string_view name);

    // For sounds: a button goes down, before it acts; the player points at one, or leads the focus to a control.
    Signal<Control&> pressed, pointed;
    Signal<Window&> pressed_outside;  // of a modal window, by a pointer
    Host& host() const { return host_; }

private:
    friend class Control;
    struct Pointer {  // the mouse, or a finger
        int id;
        Vec2 start;
        bool used;               // its press was
        Handle<Control> holder;  // has it until the release
    };

    Control& put(std::unique_ptr<Layer> layer);
    void bury(std::unique_ptr<Control> control) { discarded_.push_back(std::move(control)); }
    void ask_dressing(Control& control) { undressed_.push_back(control); }
    void animate(Control& control);
    void note_closing(Layer& layer, bool shown);
    void lift_focus();   // above the on-screen keyboard
    void drop_hidden();  // pointers let go of what vanished under them
    void show_tooltip();

    Layer& layer(std::size_t at) const { return static_cast<Layer&>(*root_.children()[at]); }
    Layer* barrier() const;  // the uppermost layer that keeps input from all below
    Control* under(Vec2 point) const;

    bool point(int id, const PointerEvent& event);
    Pointer press(int id, const PointerEvent& event);
    bool offer(Control& control, const PointerEvent& event);
    void drag(Pointer& pointer, const PointerEvent& event);
    bool roll(const WheelEvent& event);
    void hover(Control* control);

    bool key(const KeyEvent& event);
    std::vector<Control*> stops() const;  // of the focus, in order
    void lead_focus(Control& control);
    void show_focus(bool shown);
    bool step_focus(bool back);
    bool move_focus(Vec2 direction);

    Host& host_;
    View view_;
    Control root_;
    std::vector<std::unique_ptr<Control>> discarded_;
    std::vector<Handle<Control>> undressed_, moving_;
    std::function<void(Control&)> dresser_;
    bool dressing_ = false;
    std::vector<const Control*>* drawn_apart_ = nullptr;  // of the layer that is drawn anew

    struct Closed {
        Rect place;      // of a window
        double ago = 0;  // seconds
    };
    std::vector<Closed> closed_;
    std::vector<Pointer> pointers_;
    bool finger_used_ = false;  // the last event of one was
    std::optional<bool> fingers_;
    std::optional<Vec2> mouse_;
    Handle<Control> focus_, hovered_, offered_;
    bool focus_shown_ = false;
    bool follow_focus_ = false;  // once it is laid out
    bool by_keys_ = false;       // the player's last press was a key
    bool hasty_ = false;         // keys follow on each other since before the focus was offered
    Handle<Control> typed_;      // the field that the host knows of
    bool typing_ = false;        // it does
    bool tapped_ = false;        // that field, so the keyboard comes back
    Handle<Control> lifted_;     // the layer moved up for the on-screen keyboard
    // Seconds: since the mouse moved, since a key was pressed, and of the caret.
    double still_ = 0, since_key_ = std::numeric_limits<double>::infinity(), blink_ = 0;
    bool used_ = false;  // what the mouse points at was pressed: it needs no hint any more
    Owned<Layer> tooltip_;
};

}  // namespace engine
