#include "game/ui/inquiry.h"

namespace game {

using engine::Control;

engine::Task<std::optional<engine::Json>> Inquiry::ask(std::string path, engine::Json body, std::string_view meanwhile,
                                                       std::string method) {
    forget();
    busy_ = true;
    rest();
    tell(std::string(meanwhile), Tone::quiet);
    const engine::Guard current(question_);
    ApiResult answer = co_await connection_.api(std::move(path), std::move(body), std::move(method));
    if (!current.holds()) co_return std::nullopt;
    forget();
    if (answer.failed) {
        tell(std::move(answer.error), Tone::warning);
        co_return std::nullopt;
    }
    co_return std::move(answer.data);
}

void Inquiry::forget() {
    question_.advance();
    if (!std::exchange(busy_, false)) return;
    wake();
    tell({}, Tone::quiet);
}

void Inquiry::tell(std::string text, Tone tone) {
    if (line_) say(*line_, std::move(text), tone);
}

void Inquiry::rest() {
    if (!resting_) return;
    resting_->each([this](Control& control) {
        const bool closes = !control.mark("pixel_close_action").empty() || !control.mark("closes").empty();
        if (!control.focusable() || !control.enabled() || closes) return;
        control.set_enabled(false);
        asleep_.emplace_back(control);
    });
}

void Inquiry::wake() {
    for (const auto& control : std::exchange(asleep_, {}))
        if (control) control->set_enabled(true);
}

}  // namespace game
