#include "engine/host/desktop_host.h"

#include <SDL.h>
#include <fmt/format.h>
#include <wctype.h>

#include <algorithm>
#include <csignal>

#include "engine/host/file_dialog.h"
#include "engine/host/safe_link.h"

namespace engine {
namespace {

Error failure(std::string_view what) { return {fmt::format("{}: {}", what, SDL_GetError())}; }

int pointer_button(int sdl_button) {
    switch (sdl_button) {
        case SDL_BUTTON_LEFT:
            return 1;
        case SDL_BUTTON_RIGHT:
            return 2;
        case SDL_BUTTON_MIDDLE:
            return 3;
        default:
            return sdl_button;
    }
}

constexpr char place_file[] = "window.json";
constexpr std::uint64_t settled = 500;  // ms

std::vector<Rect> rooms() {
    std::vector<Rect> rooms;
    SDL_Rect room;
    for (int display = 0; SDL_GetDisplayUsableBounds(display, &room) == 0; ++display)
        rooms.push_back({double(room.x), double(room.y), double(room.w), double(room.h)});
    return rooms;
}

bool opened = false;

}  // namespace

Result<std::unique_ptr<DesktopHost>> DesktopHost::open(const std::string& title, UserFiles* kept) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // the application makes pointers from fingers itself
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");   // the click that wakes the window counts
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");  // the game may ask first
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland");  // without a display SDL would play on where nobody sees it
    opened = true;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return failure("no display answers");
    // The terminal that it was started from closes: the game ends in order, but goes on under nohup.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    std::unique_ptr<DesktopHost> host(new DesktopHost);
    int x = SDL_WINDOWPOS_CENTERED, y = x, width = 1280, height = 720;
    Uint32 state = 0;
    if (kept) {
        const Result<Json> last = kept->read_json(place_file);
        host->kept_ = kept;
        host->place_ = (last ? WindowPlace::read(*last) : WindowPlace()).fitted(rooms());
        const Rect& area = host->place_.area;
        x = int(area.x), y = int(area.y), width = int(area.width), height = int(area.height);
        if (host->place_.maximised) state |= SDL_WINDOW_MAXIMIZED;
        if (host->place_.full_screen) state |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    }
    host->window_ = SDL_CreateWindow(title.c_str(), x, y, width, height,
                                     state | SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!host->window_) return failure("no window can be opened");
    host->context_ = SDL_GL_CreateContext(host->window_);
    if (!host->context_) return failure("the graphics driver has no OpenGL ES 3");
    SDL_SetWindowMinimumSize(host->window_, 320, 240);
    SDL_GL_SetSwapInterval(1);
    SDL_StopTextInput();
    host->measure();
    return host;
}

DesktopHost::~DesktopHost() {
    if (moved_at_) keep_place();
    for (SDL_Cursor* cursor : cursors_)
        if (cursor) SDL_FreeCursor(cursor);
    if (context_) SDL_GL_DeleteContext(context_);
    if (window_) SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

std::vector<HostEvent> DesktopHost::take_events() {
    // An input method hands on a key that it has no use for before it writes what it has composed: such keys, and
    // their letters, wait for that.
    std::vector<SDL_Event> early;
    const auto take_early = [&] {
        for (const SDL_Event& event : std::exchange(early, {})) take(event);
    };
    bool after_key = false;
    for (SDL_Event event; SDL_PollEvent(&event);) {
        const bool pressed = event.type == SDL_KEYDOWN, typed = event.type == SDL_TEXTINPUT;
        const bool follows = pressed || event.type == SDL_KEYUP || (typed && after_key);
        after_key = pressed;
        if (early.empty() ? pressed && composing_ : follows) {
            early.push_back(event);
            continue;
        }
        take(event);
        if (typed) take_early();
    }
    take_early();
    if (moved_at_ && SDL_GetTicks64() - *moved_at_ > settled) keep_place();
    return std::exchange(events_, {});
}

void DesktopHost::present() { SDL_GL_SwapWindow(window_); }

bool DesktopHost::is_seen() const { return !(SDL_GetWindowFlags(window_) & SDL_WINDOW_MINIMIZED); }

void DesktopHost::take(const SDL_Event& event) {
    const double density = pixels_per_point();
    const auto place = [&](double x, double y) { return Vec2(x, y) * density; };
    switch (event.type) {
        case SDL_QUIT:  // a signal, or the end of the session
            push(HostNotice::ended);
            break;
        case SDL_WINDOWEVENT:
            take_window_event(event.window.event);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP: {
            const SDL_Keysym& key = event.key.keysym;
            const bool pressed = event.type == SDL_KEYDOWN;
            if (key.scancode == SDL_SCANCODE_F11) {
                if (pressed && !event.key.repeat) toggle_full_screen();
                break;
            }
            const bool keypad_enter = key.scancode == SDL_SCANCODE_KP_ENTER;
            push(KeyEvent{.key = keypad_enter ? Key::enter : static_cast<Key>(key.scancode),  // both count as USB does
                          .pressed = pressed,
                          .repeated = event.key.repeat != 0,
                          .shift = (key.mod & KMOD_SHIFT) != 0,
                          .control = (key.mod & (KMOD_CTRL | KMOD_GUI)) != 0,
                          .alt = (key.mod & KMOD_ALT) != 0});
            break;
        }
        case SDL_KEYMAPCHANGED:
            ++screen_.keyboard;
            break;
        case SDL_TEXTINPUT:
            push(TextEvent{event.text.text});
            break;
        case SDL_TEXTEDITING:
            push_composed(event.edit.text);
            break;
        case SDL_TEXTEDITING_EXT:  // what is too long for the other
            push_composed(event.editExt.text);
            SDL_free(event.editExt.text);
            break;
        case SDL_MOUSEMOTION:
            push(PointerEvent{.phase = Phase::move, .position = place(event.motion.x, event.motion.y)});
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            push(PointerEvent{.phase = event.type == SDL_MOUSEBUTTONDOWN ? Phase::press : Phase::release,
                              .button = pointer_button(event.button.button),
                              .position = place(event.button.x, event.button.y),
                              .clicks = event.button.clicks});
            break;
        case SDL_MOUSEWHEEL:
            push(WheelEvent{.position = place(event.wheel.mouseX, event.wheel.mouseY),
                            .steps = {event.wheel.preciseX, -event.wheel.preciseY}});
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            take_finger(event);
            break;
        default:
            break;
    }
}

void DesktopHost::take_window_event(int what) {
    switch (what) {
        case SDL_WINDOWEVENT_MOVED:
        case SDL_WINDOWEVENT_MAXIMIZED:
        case SDL_WINDOWEVENT_RESTORED:
            moved_at_ = SDL_GetTicks64();
            break;
        case SDL_WINDOWEVENT_EXPOSED:  // what was covered has to be drawn again
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            moved_at_ = SDL_GetTicks64();
            measure();
            push(HostNotice::resized);
            break;
        case SDL_WINDOWEVENT_CLOSE:
            push(HostNotice::close_wanted);
            break;
        case SDL_WINDOWEVENT_DISPLAY_CHANGED:
            measure();
            break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            push(HostNotice::focused);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            push(HostNotice::unfocused);
            break;
        default:
            break;
    }
}

void DesktopHost::take_finger(const SDL_Event& event) {
    const SDL_TouchFingerEvent& finger = event.tfinger;
    const Vec2 size(screen_.width, screen_.height);
    const Phase phase = event.type == SDL_FINGERDOWN ? Phase::press
                        : event.type == SDL_FINGERUP ? Phase::release
                                                     : Phase::move;
    push(TouchEvent{.phase = phase,
                    .index = finger_index(finger.fingerId, phase == Phase::release),
                    .position = {finger.x * size.x, finger.y * size.y}});
}

// The system's numbers may be anything; ours are the lowest free ones.
int DesktopHost::finger_index(std::int64_t id, bool lifted) {
    auto found = std::find(fingers_.begin(), fingers_.end(), id);
    if (found == fingers_.end()) found = std::find(fingers_.begin(), fingers_.end(), std::nullopt);
    if (found == fingers_.end()) found = fingers_.insert(fingers_.end(), id);
    *found = lifted ? std::nullopt : std::optional(id);
    return static_cast<int>(found - fingers_.begin());
}

void DesktopHost::measure() {
    SDL_GL_GetDrawableSize(window_, &screen_.width, &screen_.height);
    float dots = 0;
    const int display = std::max(0, SDL_GetWindowDisplayIndex(window_));
    if (SDL_GetDisplayDPI(display, &dots, nullptr, nullptr) == 0 && dots > 0) screen_.dots_per_inch = dots;
}

void DesktopHost::keep_place() {
    moved_at_.reset();
    const Uint32 state = SDL_GetWindowFlags(window_);
    if (!kept_ || state & SDL_WINDOW_MINIMIZED) return;
    WindowPlace now = place_;
    now.full_screen = state & SDL_WINDOW_FULLSCREEN;
    if (!now.full_screen) now.maximised = state & SDL_WINDOW_MAXIMIZED;
    if (!now.full_screen && !now.maximised) {
        int x = 0, y = 0, width = 0, height = 0, left = 0, top = 0;
        SDL_GetWindowPosition(window_, &x, &y);
        SDL_GetWindowSize(window_, &width, &height);
        SDL_GetWindowBordersSize(window_, &top, &left, nullptr, nullptr);  // where there are none it leaves the 0
        now.area = {double(x - left), double(y - top), double(width), double(height)};
    }
    if (std::exchange(place_, now) == now) return;
    static_cast<void>(kept_->write_json(place_file, now.write()));  // on a full disk it opens as before
}

double DesktopHost::pixels_per_point() const {
    int width = 0;
    SDL_GetWindowSize(window_, &width, nullptr);
    return width > 0 ? static_cast<double>(screen_.width) / width : 1;
}

void DesktopHost::toggle_full_screen() {
    const bool full = SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    SDL_SetWindowFullscreen(window_, full ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void DesktopHost::set_cursor(Cursor cursor) {
    constexpr SDL_SystemCursor system[] = {SDL_SYSTEM_CURSOR_ARROW, SDL_SYSTEM_CURSOR_HAND, SDL_SYSTEM_CURSOR_IBEAM};
    const auto index = static_cast<std::size_t>(cursor);
    if (!cursors_[index]) cursors_[index] = SDL_CreateSystemCursor(system[index]);
    SDL_SetCursor(cursors_[index]);
}

void DesktopHost::push_composed(const char* text) {
    composing_ = *text;
    push(TextEvent{text, true});
}

void DesktopHost::type_into(TextKind, const Rect& field, const Written& text, bool opens) {
    if (composing_ && text.composed_from == text.composed_to) {  // the player went on elsewhere in the text
        SDL_ClearComposition();
        composing_ = false;
    }
    if (!opens && field == typed_into_) return;
    typed_into_ = field;
    const double density = pixels_per_point();
    const SDL_Rect place{static_cast<int>(field.x / density), static_cast<int>(field.y / density),
                         static_cast<int>(field.width / density), static_cast<int>(field.height / density)};
    SDL_SetTextInputRect(&place);  // where an input method shows its choices
    if (opens) SDL_StartTextInput();
}

void DesktopHost::end_typing() {
    composing_ = false;
    SDL_StopTextInput();
}

std::string DesktopHost::printed_on(Key key) const {
    constexpr SDL_Keycode dotless = 0x131, dotted = 0x130;  // keyboards with an ı have an İ
    static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    const SDL_Keycode small = SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(key));
    if (small <= SDLK_SPACE || small & SDLK_SCANCODE_MASK) return {};
    if (small == SDLK_i && SDL_GetScancodeFromKey(dotless) != SDL_SCANCODE_UNKNOWN) return SDL_GetKeyName(dotted);
    return SDL_GetKeyName(letters ? static_cast<SDL_Keycode>(towupper_l(small, letters)) : small);
}

std::string DesktopHost::clipboard() {
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void DesktopHost::set_clipboard(std::string text) { SDL_SetClipboardText(text.c_str()); }

std::string DesktopHost::platform() const { return SDL_GetPlatform(); }

bool DesktopHost::open_link(std::string_view url) {
    return is_safe_link(url) && SDL_OpenURL(std::string(url).c_str()) == 0;
}

std::unique_ptr<FileChoice> DesktopHost::open_file_dialog(const FileWish& wish) { return FileDialog::open(wish); }

Result<void> DesktopHost::set_screen(const Screen& screen) {
    const double density = pixels_per_point();
    SDL_SetWindowSize(window_, static_cast<int>(screen.width / density), static_cast<int>(screen.height / density));
    screen_ = screen;
    measure();
    return {};
}

}  // namespace engine

// Graphics drivers and desktop libraries never free all they take, and the leak sanitizer would blame the game.
extern "C" int __lsan_is_turned_off();
extern "C" int __lsan_is_turned_off() { return engine::opened; }
