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
    ui()->set_focus(first_focus_.get());
}

void Window::show_centered(Vec2 size) {
    attach({0.5, 0.5}, {}, size);
    show();
}

void Window::hide() {
    if (!visible()) return;
    set_visible(false);
    if (ui()) ui()->set_focus(std::exchange(focus_before_, {}).get());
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
    content_ = &column.add<Margin>();
    content_->expand({0, 1});
    message_ = &content_->add<Label>();
    message_->set_wrap(true);
    set_message(std::move(message));
    buttons_ = &column.add<Row>(8);
    buttons_->set_packing(Align::center);
    confirm_ = &add_button(std::move(confirm), [this] { this->confirm(); });
    set_first_focus(*confirm_);
}

void Dialog::set_message(std::string message) {
    message_->set_visible(!message.empty());
    message_->set_text(std::move(message));
}

Button& Dialog::add_cancel(std::string text) {
    return add_button(std::move(text), [this] { cancel(); });
}

Button& Dialog::add_button(std::string text, std::function<void()> action, bool at_end) {
    auto button = std::make_unique<Button>(std::move(text), std::move(action), Kind::dialog_button);
    return static_cast<Button&>(buttons_->insert(std::move(button), at_end ? last : 0));
}

void Dialog::confirm() {
    if (!stays_open_) hide();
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
