#include "engine/app/player.h"

#include <fmt/format.h>

#include <fstream>

#include "engine/ui/text_field.h"

namespace engine {
namespace {

constexpr double frame_time = FramePace::frame_time;

// Texts are found whatever way they are broken into lines.
std::string one_line(std::string_view text) {
    std::string line;
    for (const char c : text) {
        const bool blank = c == ' ' || c == '\n' || c == '\t';
        if (!blank)
            line += c;
        else if (!line.empty() && line.back() != ' ')
            line += ' ';
    }
    return line;
}

}  // namespace

Player::Player(Application& application, ManualClock& clock, Pace pace)
    : application_(application),
      services_(application.services()),
      clock_(clock),
      pace_(pace),
      listening_(printed().connect([this](std::string_view line) { lines_.emplace_back(line); })) {}

void Player::press(Key key) {
    const auto held = [&](Key left, Key right) {
        return key == left || key == right || services_.keys.has(left) || services_.keys.has(right);
    };
    send(KeyEvent{.key = key,
                  .pressed = true,
                  .repeated = services_.keys.has(key),
                  .shift = held(Key::left_shift, Key::right_shift),
                  .control = held(Key::left_control, Key::right_control),
                  .alt = held(Key::left_alt, Key::right_alt)});
}

void Player::release(Key key) { send(KeyEvent{.key = key}); }

void Player::type(std::string_view utf8) { send(TextEvent{std::string(utf8)}); }

void Player::point(Vec2 at) { send(PointerEvent{.phase = Phase::move, .position = at}); }

void Player::click(Vec2 at, int button) {
    point(at);
    send(PointerEvent{.phase = Phase::press, .button = button, .position = at});
    send(PointerEvent{.phase = Phase::release, .button = button, .position = at});
}

void Player::click(std::string_view control) {
    if (const auto at = find(control)) click(*at);
}

void Player::double_click(std::string_view control) {
    const auto at = find(control);
    if (!at) return;
    click(*at);
    for (const Phase phase : {Phase::press, Phase::release})
        send(PointerEvent{.phase = phase, .button = 1, .position = *at, .clicks = 2});
}

void Player::drag(Vec2 from, Vec2 to, double seconds) {
    point(from);
    send(PointerEvent{.phase = Phase::press, .button = 1, .position = from});
    glide(from, to, seconds, [this](Vec2 at) { point(at); });
    send(PointerEvent{.phase = Phase::release, .button = 1, .position = to});
}

void Player::wheel(Vec2 at, double steps) {
    point(at);
    send(WheelEvent{.position = at, .steps = {0, steps}});
}

void Player::touch(int finger, Vec2 at) {
    lift(finger);
    fingers_[finger] = at;
    send(TouchEvent{.phase = Phase::press, .index = finger, .position = at});
}

void Player::slide(int finger, Vec2 to, double seconds) {
    const auto found = fingers_.find(finger);
    if (found == fingers_.end()) return complain(fmt::format("finger {} isn't on the screen", finger));
    Vec2& place = found->second;
    glide(place, to, seconds, [&](Vec2 at) {
        place = at;
        send(TouchEvent{.phase = Phase::move, .index = finger, .position = at});
    });
}

void Player::lift(int finger) {
    const auto found = fingers_.find(finger);
    if (found == fingers_.end()) return;
    send(TouchEvent{.phase = Phase::release, .index = finger, .position = found->second});
    fingers_.erase(finger);
}

void Player::touch(std::string_view control) {
    if (const auto at = find(control)) touch(0, *at), lift(0);
}

void Player::frame() {
    if (pace_ == Pace::real_time) {
        const auto keep_time = [this] {
            const double now = real_clock_.seconds();
            clock_.advance(now - std::exchange(real_last_, now));
        };
        real_pace_.wait([&] { return keep_time(), application_.hurry(); });
        keep_time();
    } else {
        clock_.advance(frame_time);
    }
    if (before_frame) before_frame();
    if (!application_.frame()) ended_ = true;
}

void Player::wait(double seconds) {
    wait_until([] { return false; }, seconds);
}

bool Player::wait_until(const std::function<bool()>& holds, double at_most) {
    const double end = clock_.seconds() + at_most - frame_time / 2;
    while (!holds()) {
        if (clock_.seconds() >= end || ended_) return false;
        frame();
    }
    return true;
}

void Player::wait_for(std::string_view text, double at_most) {
    if (!wait_until([&] { return sees(text); }, at_most))
        complain(fmt::format("no \"{}\" on the screen after {} seconds; it shows: {}", text, at_most, screen_text()));
}

void Player::wait_for_line(std::string_view start, double at_most) {
    const auto came = [&] {
        const auto line =
            std::find_if(lines_.begin(), lines_.end(), [&](const auto& l) { return l.starts_with(start); });
        if (line == lines_.end()) return false;
        lines_.erase(lines_.begin(), line + 1);
        return true;
    };
    if (!wait_until(came, at_most)) complain(fmt::format("no line of output \"{}\" after {} seconds", start, at_most));
}

bool Player::sees(std::string_view text) const {
    return one_line(screen_text()).find(one_line(text)) != std::string::npos;
}

std::string Player::screen_text() const {
    std::string texts;
    services_.ui.root().each([&](const Control& control) {
        const auto* field = dynamic_cast<const TextField*>(&control);
        if (control.text().empty() || !control.shown() || (field && field->masked())) return;
        if (!texts.empty()) texts += '\n';
        texts += control.text();
    });
    return texts;
}

Image Player::picture() { return application_.picture(); }

void Player::picture(const std::filesystem::path& file) {
    const Bytes png = encode_png(picture());
    std::ofstream out(file, std::ios::binary);
    out.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    if (!out.flush()) complain(fmt::format("the picture {} can't be written", file.string()));
}

void Player::set_screen(const Screen& screen) {
    if (const Result<void> set = services_.host.set_screen(screen); !set) complain(set.error());
    frame();
}

void Player::choose_next_file(const std::filesystem::path& file) { services_.host.choose_next(file); }

void Player::close_window() {
    services_.host.push(HostNotice::close_wanted);
    frame();
}

void Player::resize(int width, int height) {
    Screen changed = screen();
    changed.width = width, changed.height = height;
    set_screen(changed);
}

void Player::send(const InputEvent& event) {
    InputEvent physical = event;
    std::visit(
        [this](auto& what) {
            if constexpr (requires { what.position; }) what.position = what.position * services_.display.scale();
        },
        physical);
    services_.host.push(std::move(physical));
    frame();
}

std::optional<Vec2> Player::find(std::string_view name) {
    services_.ui.settle();  // what came up since the last frame has its place then
    Control* control = services_.ui.find(name);
    if (control) return control->global_rect().center();
    complain(fmt::format("no \"{}\" on the screen; it shows: {}", name, screen_text()));
    return {};
}

void Player::glide(Vec2 from, Vec2 to, double seconds, const std::function<void(Vec2)>& step) {
    const int steps = std::max(1, static_cast<int>(seconds / frame_time + 0.5));
    for (int i = 1; i <= steps; ++i) step(from + (to - from) * (static_cast<double>(i) / steps));
}

}  // namespace engine
