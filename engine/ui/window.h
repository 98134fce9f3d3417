#pragma once
// What stands on its own in the view: layers, and above all of them windows inside the game window.
//     auto& window = ui.add<Window>("Settings");
//     window.add<Panel>().fill();
//     window.show_centered({480, 450});
#include "engine/ui/button.h"
#include "engine/ui/containers.h"
#include "engine/ui/label.h"

namespace engine {

// Fills the view, and draws at one order of the canvas's layers. A child stands where it was placed.
class Layer : public Control {
public:
    explicit Layer(int order) : Layer(order, Kind::plain) { fill(); }
    int order() const { return order_; }
    virtual bool modal() const { return false; }  // while shown, nothing below can be used
    static constexpr int windows = 1000, popups = 2000, ghosts = 2500, tooltips = 3000;

protected:
    Layer(int order, Kind kind) : Control(kind), order_(order) {}

private:
    friend class Ui;
    int order_;
    double presence_ = 0;                // of a window, which comes and goes: 0 to 1
    bool seen_ = false;                  // in the last update
    DrawList picture_;                   // as last drawn
    std::vector<const Control*> apart_;  // and these above it
};

// Hidden at first, and without any ground of its own.
class Window : public Layer {
public:
    explicit Window(std::string title = {}, Kind kind = Kind::window);
    std::function<void()> on_close_request;      // in place of hiding
    std::function<bool(Vec2)> on_press_outside;  // if it isn't modal; true: used up

    void show();                         // above the other windows
    void show_centered(Vec2 size = {});  // at least as large as it needs
    void hide();                         // the focus goes back to who had it
    virtual void request_close();        // Escape does it

    std::string_view text() const override { return title_; }
    void set_modal(bool modal) { modal_ = modal; }  // all are at first
    bool modal() const override { return modal_; }
    void set_first_focus(Control& control) { first_focus_ = control; }  // has it when the window is shown

private:
    std::string title_;
    bool modal_ = true;
    Handle<Control> first_focus_, focus_before_;
};

// A message or a question with its buttons.
class Dialog : public Window {
public:
    explicit Dialog(std::string message, std::string confirm = "OK", std::function<void()> on_confirm = {});
    std::function<void()> on_confirm, on_cancel;  // the dialog is hidden by then

    Button& add_cancel(std::string text = "Cancel");
    Button& add_button(std::string text, std::function<void()> on_press);  // the dialog stays open
    Panel& panel() const { return *panel_; }
    void request_close() override;

private:
    void confirm();
    void cancel();
    Panel* panel_;
    Row* buttons_;
};

}  // namespace engine
