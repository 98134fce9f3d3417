#include "game/ui/inquiry.h"

namespace game {

using engine::Control;

namespace {

bool only_reads(const engine::Json& question) {
    const std::string action = engine::text_or(question, "action");
    return action == "list" || action == "read" || action == "catalog";
}

}  // namespace

Inquiry::Inquiry(WorldLink world, Control& resting, engine::Label& line)
    : world_(world), resting_(resting), tell_([line = engine::Handle(line)](std::string text, Tone tone) {
          if (line) say(*line, std::move(text), tone);
      }) {}

Inquiry::Inquiry(WorldLink world, Control& resting, StateLine& line)
    : world_(world), resting_(resting), tell_([line = engine::Handle(line)](std::string text, Tone tone) {
          using State = StateLine::State;
          if (line) line->say(tone == Tone::warning ? State::failed : State::busy, std::move(text));
      }) {}

engine::Task<std::optional<ApiResult>> Inquiry::ask_plainly(std::string path, engine::Json body,
                                                            std::string_view meanwhile, std::string method) {
    forget();
    busy_ = true;
    rest();
    tell_(std::string(meanwhile), Tone::quiet);
    const engine::Guard current(question_);
    ApiResult answer = co_await world_.api(path, body, method);
    const auto lost = [&] { return answer.stale || (answer.may_pass() && !world_.ready()); };
    while (lost() && only_reads(body) && current.holds()) {
        co_await world_.until_ready();
        if (current.holds()) answer = co_await world_.api(path, body, method);
    }
    if (!current.holds()) co_return std::nullopt;
    if (answer.stale) answer.error = "The line broke just then. Look whether it worked.";
    forget();
    co_return std::move(answer);
}

engine::Task<std::optional<engine::Json>> Inquiry::ask(std::string path, engine::Json body, std::string_view meanwhile,
                                                       std::string method) {
    auto answer = co_await ask_plainly(std::move(path), std::move(body), meanwhile, std::move(method));
    if (!answer) co_return std::nullopt;
    if (answer->failed) {
        tell_(std::move(answer->error), Tone::warning);
        co_return std::nullopt;
    }
    co_return std::move(answer->data);
}

void Inquiry::forget() {
    question_.advance();
    if (!std::exchange(busy_, false)) return;
    wake();
    tell_({}, Tone::quiet);
}

void Inquiry::rest() {
    if (!resting_) return;
    resting_->each([this](Control& control) {
        for (const char* mark : {"closes", "awake"})
            if (!control.mark(mark).empty()) return;
        if (!control.focusable() || !control.enabled()) return;
        control.set_enabled(false);
        asleep_.emplace_back(control);
    });
}

void Inquiry::wake() {
    for (const auto& control : std::exchange(asleep_, {}))
        if (control) control->set_enabled(true);
}

}  // namespace game
