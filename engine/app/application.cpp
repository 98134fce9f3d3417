#include "engine/app/application.h"

namespace engine {
namespace {

// After a pause the game goes on where it stood, instead of leaping ahead.
constexpr double longest_step = 0.1;

}  // namespace

Application::Application(const Machine& machine, ThemeRef theme)
    : sound_(machine.speaker),
      ui_(machine.host, std::move(theme)),
      services_{machine, ui_, stage_, display_, keys_, sound_, laps_},
      fitting_(display_.changed.connect([this] { fit_screen(); })),
      last_frame_(machine.clock.seconds()) {
    display_.set_screen(machine.host.screen());
    fit_screen();
}

void Application::go_on() {
    const double now = services_.clock.seconds();
    const double passed = std::min(now - last_frame_, longest_step);
    last_frame_ = now;

    take_input();
    services_.http.poll();
    services_.web_sockets.poll();
    services_.scheduler.run();
    fit_words();

    if (Scene* scene = stage_.current()) scene->update(passed);
    ui_.update(passed);
    stage_.end_frame();
    sound_.update(passed);
}

bool Application::hurry() {
    if (stage_.hurries) go_on();
    return stage_.hurries;
}

bool Application::frame() {
    go_on();
    for (const auto& picture : services_.stage.take_rehearsals()) draw(*picture);
    compose();
    const bool still = services_.host.keeps_picture() && !outdated_ && list_.repeats(drawn_) &&
                       list_.texture_revisions() == drawn_revisions_;
    if (!still && services_.host.is_seen()) {
        draw(list_);
        std::swap(list_, drawn_);
        drawn_revisions_ = drawn_.texture_revisions();
        outdated_ = false;
        services_.host.present();
    }
    services_.scheduler.frame_drawn();
    return !stage_.closed();
}

void Application::take_input() {
    display_.set_screen(services_.host.screen());
    for (const HostEvent& event : services_.host.take_events())
        std::visit([this](const auto& what) { take(what); }, event);
    ui_.tell_host();
}

Image Application::picture() {
    compose();
    draw(list_);
    return canvas_.read_back(display_.screen().width, display_.screen().height);
}

void Application::take(const HostNotice& notice) {
    outdated_ = true;
    if (notice == HostNotice::context_lost) canvas_.context_lost();
    if (notice == HostNotice::unfocused || notice == HostNotice::paused) let_go();
    if (notice == HostNotice::paused) sound_.set_paused(true);
    if (notice == HostNotice::resumed) sound_.set_paused(false);
    if (notice == HostNotice::close_wanted) stage_.want_close();
    if (notice == HostNotice::ended) stage_.close();
    if (Scene* scene = stage_.current()) scene->notice(notice);
}

void Application::take(const InputEvent& physical) {
    InputEvent event = physical;
    std::visit(
        [this](auto& what) {
            if constexpr (requires { what.position; }) what.position = what.position / display_.scale();
        },
        event);
    if (auto* touch = std::get_if<TouchEvent>(&event); touch && is_nobodys(*touch)) return;
    if (const auto* key = std::get_if<KeyEvent>(&event)) keys_.note(*key);
    if (const auto* mouse = std::get_if<PointerEvent>(&physical)) {
        const bool drags = mouse->phase == Phase::press || (mouse->phase == Phase::move && dragging_);
        dragging_ = drags ? std::optional(mouse->position) : std::nullopt;
    }
    ui_.notice(event);
    hand_out(event);
    if (const auto* touch = std::get_if<TouchEvent>(&event)) point_by(*touch);
}

// Whoever taps a window away may tap once more, and doesn't mean what lay below. A finger that stays counts after that.
bool Application::is_nobodys(TouchEvent& touch) {
    if (touch.phase == Phase::press) {
        late_fingers_.erase(touch.index);
        if (!ui_.has_just_closed(touch.position)) return false;
        late_fingers_[touch.index] = touch.position;
        return true;
    }
    const auto late = late_fingers_.find(touch.index);
    if (late == late_fingers_.end()) return false;
    const bool stays = touch.phase == Phase::move;
    if (stays && ui_.has_just_closed(late->second)) return true;
    late_fingers_.erase(late);
    touch.phase = Phase::press;
    return !stays;
}

// What can be clicked can be tapped: the first finger on the screen is the pointer too.
void Application::point_by(const TouchEvent& touch) {
    if (touch.phase == Phase::press && !pointing_finger_) pointing_finger_ = touch.index;
    if (pointing_finger_ != touch.index) return;
    if (touch.phase == Phase::release || touch.phase == Phase::cancel) pointing_finger_.reset();
    hand_out(PointerEvent{.phase = touch.phase,
                          .button = touch.phase == Phase::move ? 0 : 1,
                          .position = touch.position,
                          .clicks = 1,
                          .from_touch = true});
}

void Application::hand_out(const InputEvent& event) {
    if (Scene* scene = stage_.current(); scene && scene->early_input(event)) return;
    const bool used = ui_.input(event);
    // A key that is let go is news for the scene in any case: a field may have taken the keyboard meanwhile.
    const auto* key = std::get_if<KeyEvent>(&event);
    if (used && !(key && !key->pressed)) return;
    if (Scene* scene = stage_.current()) scene->input(event);
}

// Nobody tells us of keys and buttons that are let go while another window has them.
void Application::let_go() {
    for (const Key key : keys_.all()) take(InputEvent(KeyEvent{.key = key}));
    if (dragging_) take(InputEvent(PointerEvent{.phase = Phase::cancel, .position = *dragging_}));
}

void Application::fit_screen() {
    outdated_ = true;
    Font::set_screen_scale(display_.scale() * display_.detail());
    ui_.set_view({display_.size(), display_.scale(), display_.safe_area(), display_.keyboard_height()});
    fit_words();
}

void Application::fit_words() {
    if (std::exchange(measured_revision_, Font::revision()) == Font::revision()) return;
    ui_.root().each([](Control& control) { control.remeasure(); });
}

void Application::compose() {
    list_.clear();
    Painter painter(list_);
    if (Scene* scene = stage_.current()) scene->draw(painter);
    ui_.draw(painter);
}

// What the window shows is the last one before the host presents it.
void Application::draw(const DrawList& list) {
    canvas_.draw(list, display_.size(), display_.screen().width, display_.screen().height, Color::rgb(0),
                 display_.detail());
    outdated_ = true;
}

}  // namespace engine
