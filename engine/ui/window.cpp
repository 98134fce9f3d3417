#include "engine/ui/window.h"

#include "engine/ui/ui.h"

namespace engine {

Window::Window(std::string title, Kind kind) : Layer(windows, kind), title_(std::move(title)) {
    set_pointer_use(PointerUse::stop);
    set_visible(false);
}

void Window::show() {
    if (!ui()) return;
    ui()->raise(*this);
    if (visible()) return;
    focus_before_ = ui()->focus();
    set_visible(true);
    ui()->hide_tooltip();
    ui()->offer_focus(first_focus_.get());
}

void Window::show_centered(Vec2 size) {
    attach({0.5, 0.5}, {}, size);
    show();
}

void Window::hide() {
    if (!visible()) return;
    set_visible(false);
    if (!ui()) return;
    ui()->hide_tooltip();
    ui()->close_menus();  // its own would stay without it
    ui()->offer_focus(std::exchange(focus_before_, {}).get());
}

void Window::request_close() {
    if (const auto tell = on_close_request)
        tell();
    else
        hide();
}

Dialog::Dialog(std::string message, std::string confirm, std::function<void()> action)
    : Window({}, Kind::dialog), on_confirm(std::move(action)) {
    panel_ = &add<Panel>(Kind::dialog);
    panel_->fill();
    auto& column = panel_->add<Column>(12);
    auto& words = column.add<Label>(std::move(message));
    words.set_wrap(true);
    words.expand({0, 1});
    buttons_ = &column.add<Row>(8);
    buttons_->set_packing(Align::center);
    set_first_focus(add_button(std::move(confirm), [this] { this->confirm(); }));
}

Button& Dialog::add_cancel(std::string text) {
    return add_button(std::move(text), [this] { cancel(); });
}

Button& Dialog::add_button(std::string text, std::function<void()> action) {
    return buttons_->add<Button>(std::move(text), std::move(action), Kind::dialog_button);
}

void Dialog::confirm() {
    hide();
    if (const auto tell = on_confirm) tell();
}

void Dialog::cancel() {
    hide();
    if (const auto tell = on_cancel) tell();
}

void Dialog::request_close() {
    if (on_close_request)
        Window::request_close();
    else
        cancel();
}

}  // namespace engine
