#include "engine/web/web_host.h"

#include <emscripten.h>
#include <emscripten/html5.h>

#include <cstring>
#include <map>

#include "engine/base/browser.h"
#include "engine/base/check.h"
#include "engine/host/safe_link.h"

namespace engine {
namespace {

Key key_of(std::string_view code) {  // "KeyW", "Digit1", "ArrowLeft"
    static const std::map<std::string_view, Key> named = {{"Enter", Key::enter},
                                                          {"Escape", Key::escape},
                                                          {"Backspace", Key::backspace},
                                                          {"Tab", Key::tab},
                                                          {"Space", Key::space},
                                                          {"Minus", Key::minus},
                                                          {"Equal", Key::equals},
                                                          {"BracketLeft", Key::left_bracket},
                                                          {"BracketRight", Key::right_bracket},
                                                          {"Backslash", Key::backslash},
                                                          {"Semicolon", Key::semicolon},
                                                          {"Quote", Key::apostrophe},
                                                          {"Backquote", Key::grave},
                                                          {"Comma", Key::comma},
                                                          {"Period", Key::period},
                                                          {"Slash", Key::slash},
                                                          {"CapsLock", Key::caps_lock},
                                                          {"Insert", Key::insert},
                                                          {"Home", Key::home},
                                                          {"PageUp", Key::page_up},
                                                          {"Delete", Key::del},
                                                          {"End", Key::end},
                                                          {"PageDown", Key::page_down},
                                                          {"ArrowRight", Key::right},
                                                          {"ArrowLeft", Key::left},
                                                          {"ArrowDown", Key::down},
                                                          {"ArrowUp", Key::up},
                                                          {"ControlLeft", Key::left_control},
                                                          {"ShiftLeft", Key::left_shift},
                                                          {"AltLeft", Key::left_alt},
                                                          {"MetaLeft", Key::left_meta},
                                                          {"ControlRight", Key::right_control},
                                                          {"ShiftRight", Key::right_shift},
                                                          {"AltRight", Key::right_alt},
                                                          {"MetaRight", Key::right_meta}};
    auto counted = [](Key first, int steps) { return static_cast<Key>(static_cast<int>(first) + steps); };
    if (code.size() == 4 && code.starts_with("Key")) return counted(Key::a, code[3] - 'A');
    if (code.size() == 6 && code.starts_with("Digit"))
        return code[5] == '0' ? Key::n0 : counted(Key::n1, code[5] - '1');
    if (code.starts_with("F"))  // or "Fn", which is none of ours
        if (const int number = std::atoi(code.data() + 1); number >= 1 && number <= 12)
            return counted(Key::f1, number - 1);
    auto found = named.find(code);
    return found == named.end() ? Key::none : found->second;
}

double pixel_ratio() { return emscripten_get_device_pixel_ratio(); }
Vec2 physical(double x, double y) { return Vec2{x, y} * pixel_ratio(); }

// What the page's own field leaves to the game: to send, to leave, to go on to another.
bool leads_on(Key key) {
    return key == Key::enter || key == Key::escape || key == Key::tab || key == Key::up || key == Key::down;
}

EM_BOOL on_key(int type, const EmscriptenKeyboardEvent* event, void* host) {
    constexpr unsigned long of_input_method = 229;  // also the Enter that confirms a word
    if (event->keyCode == of_input_method) return false;
    Key key = key_of(event->code);
    if (key == Key::none) key = key_of(event->key);  // on-screen keyboards have no places, and keypads others
    const bool pressed = type == EMSCRIPTEN_EVENT_KEYDOWN;
    if (key == Key::none || (pressed && browser_typing() && !leads_on(key))) return false;
    const bool control = event->ctrlKey || event->metaKey, function = key >= Key::f1 && key <= Key::f12;
    static_cast<WebHost*>(host)->act(
        KeyEvent{key, pressed, event->repeat != 0, event->shiftKey != 0, control, event->altKey != 0});
    return !control && !function;  // what would scroll, search or leave the page must not happen
}

EM_BOOL on_mouse(int type, const EmscriptenMouseEvent* event, void* host) {
    static constexpr int buttons[] = {1, 3, 2, 0, 0};
    PointerEvent pointer;
    pointer.position = physical(event->targetX, event->targetY);
    if (type == EMSCRIPTEN_EVENT_MOUSEMOVE) return static_cast<WebHost*>(host)->push(InputEvent(pointer)), false;
    const bool pressed = type == EMSCRIPTEN_EVENT_MOUSEDOWN;
    pointer.phase = pressed ? Phase::press : Phase::release;
    pointer.button = event->button < 5 ? buttons[event->button] : 0;
    if (pointer.button != 0) static_cast<WebHost*>(host)->act(pointer);
    return pressed && browser_typing();  // a click takes the keyboard from the page's field only where the game does
}

EM_BOOL on_wheel(int, const EmscriptenWheelEvent* event, void* host) {
    double step = event->deltaMode == DOM_DELTA_PIXEL ? 100 : event->deltaMode == DOM_DELTA_LINE ? 3 : 1;
    static_cast<WebHost*>(host)->push(InputEvent(WheelEvent{physical(event->mouse.targetX, event->mouse.targetY),
                                                            {event->deltaX / step, event->deltaY / step}}));
    return true;
}

EM_BOOL on_touch(int type, const EmscriptenTouchEvent* event, void* host) {
    Phase phase = type == EMSCRIPTEN_EVENT_TOUCHSTART  ? Phase::press
                  : type == EMSCRIPTEN_EVENT_TOUCHMOVE ? Phase::move
                  : type == EMSCRIPTEN_EVENT_TOUCHEND  ? Phase::release
                                                       : Phase::cancel;
    for (int i = 0; i < event->numTouches; ++i) {
        const EmscriptenTouchPoint& touch = event->touches[i];
        if (!touch.isChanged) continue;
        const TouchEvent moved{phase, static_cast<int>(touch.identifier), physical(touch.targetX, touch.targetY)};
        if (phase == Phase::move)
            static_cast<WebHost*>(host)->push(InputEvent(moved));
        else
            static_cast<WebHost*>(host)->act(moved);
    }
    return true;  // no second, mouse-like event from the browser
}

EM_BOOL on_focus(int type, const EmscriptenFocusEvent*, void* host) {
    static_cast<WebHost*>(host)->push(type == EMSCRIPTEN_EVENT_FOCUS ? HostNotice::focused : HostNotice::unfocused);
    return false;
}

EM_BOOL on_visibility(int, const EmscriptenVisibilityChangeEvent* event, void* host) {
    static_cast<WebHost*>(host)->push(event->hidden ? HostNotice::unfocused : HostNotice::focused);
    // A hidden page gets no frames, but the world must not take its player for lost.
    emscripten_set_main_loop_timing(event->hidden ? EM_TIMING_SETTIMEOUT : EM_TIMING_RAF, event->hidden ? 500 : 1);
    emscripten_pause_main_loop();
    emscripten_resume_main_loop();
    return false;
}

EM_BOOL on_context(int type, const void*, void* host) {
    if (type == EMSCRIPTEN_EVENT_WEBGLCONTEXTRESTORED) static_cast<WebHost*>(host)->push(HostNotice::context_lost);
    return true;  // asks the browser to restore it
}

}  // namespace

class WebHost::BrowserPage final : public Page {
public:
    bool has(std::string_view object) const override { return browser_has(std::string(object).c_str()); }
    Json call(std::string_view function, const Json& arguments) override {
        return *parse_json(*taken(browser_call(std::string(function).c_str(), write_json(arguments).c_str())));
    }
    Json get(std::string_view property) const override {
        return *parse_json(*taken(browser_get(std::string(property).c_str())));
    }
    void set(std::string_view property, const Json& value) override {
        browser_set(std::string(property).c_str(), write_json(value).c_str());
    }
    void listen(std::string_view event, std::function<void()> listener) override {
        if (!listeners_.contains(event)) browser_listen(std::string(event).c_str());
        listeners_[std::string(event)].push_back(std::move(listener));
    }
    void poll() {
        while (auto event = taken(browser_heard()))
            for (auto& listener : listeners_[*event]) listener();
    }

private:
    std::map<std::string, std::vector<std::function<void()>>, std::less<>> listeners_;
};

WebHost::WebHost(std::string canvas) : canvas_(std::move(canvas)), page_(std::make_unique<BrowserPage>()) {
    measure();
    EmscriptenWebGLContextAttributes wanted;
    emscripten_webgl_init_context_attributes(&wanted);
    wanted.majorVersion = 2;
    wanted.alpha = wanted.depth = wanted.antialias = false;
    context_ = static_cast<int>(emscripten_webgl_create_context(canvas_.c_str(), &wanted));
    check(context_ > 0, "this browser offers no WebGL 2");
    emscripten_webgl_make_context_current(context_);

    const char* target = canvas_.c_str();
    // Last of all, so that the page can keep the keys of its own fields.
    emscripten_set_keydown_callback(EMSCRIPTEN_EVENT_TARGET_WINDOW, this, false, on_key);
    emscripten_set_keyup_callback(EMSCRIPTEN_EVENT_TARGET_WINDOW, this, false, on_key);
    emscripten_set_mousedown_callback(target, this, false, on_mouse);
    emscripten_set_mouseup_callback(EMSCRIPTEN_EVENT_TARGET_WINDOW, this, false, on_mouse);
    emscripten_set_mousemove_callback(target, this, false, on_mouse);
    emscripten_set_wheel_callback(target, this, false, on_wheel);
    emscripten_set_touchstart_callback(target, this, false, on_touch);
    emscripten_set_touchmove_callback(target, this, false, on_touch);
    emscripten_set_touchend_callback(target, this, false, on_touch);
    emscripten_set_touchcancel_callback(target, this, false, on_touch);
    emscripten_set_focus_callback(EMSCRIPTEN_EVENT_TARGET_WINDOW, this, false, on_focus);
    emscripten_set_blur_callback(EMSCRIPTEN_EVENT_TARGET_WINDOW, this, false, on_focus);
    emscripten_set_visibilitychange_callback(this, false, on_visibility);
    emscripten_set_webglcontextlost_callback(target, this, false, on_context);
    emscripten_set_webglcontextrestored_callback(target, this, false, on_context);
}

WebHost::~WebHost() {
    emscripten_html5_remove_all_event_listeners();
    emscripten_webgl_destroy_context(context_);
}

Page* WebHost::page() { return page_.get(); }

void WebHost::read_keys() {
    const auto told = taken(browser_keys());
    if (!told) return;
    printed_.clear();
    const Json keys = *parse_json(*told);
    for (const Json& key : keys) printed_[key_of(key[0].get<std::string>())] = key[1].get<std::string>();
    ++screen_.keyboard;
}

void WebHost::measure() {
    const auto told = taken(browser_screen());
    if (!told) return;
    const Json now = *parse_json(*told);
    double ratio = number_or(now, "scale", 1);
    auto inset = [&](std::size_t side) { return now["insets"][side].get<double>() * ratio; };
    Screen screen;
    screen.width = static_cast<int>(number_or(now, "width", 0) * ratio + 0.5);
    screen.height = static_cast<int>(number_or(now, "height", 0) * ratio + 0.5);
    screen.dots_per_inch = 96 * ratio;
    screen.touch = bool_or(now, "touch", false);
    screen.safe_area = {inset(0), inset(1), inset(2), inset(3)};
    screen.keyboard_height = number_or(now, "keyboard", 0) * ratio;
    screen.keyboard = screen_.keyboard;
    if (screen == screen_) return;
    screen_ = screen;
    emscripten_set_canvas_element_size(canvas_.c_str(), screen_.width, screen_.height);
    push(HostNotice::resized);
}

void WebHost::take_written() {
    const auto now = taken(browser_written());
    if (!now) return;
    const Json field = *parse_json(*now);
    const auto at = [](const Json& bytes) { return bytes.get<std::size_t>(); };
    written_ = {field["text"], at(field["caret"]), at(field["anchor"]), at(field["composed"][0]),
                at(field["composed"][1])};
    push(InputEvent(written_));
}

void WebHost::act(const InputEvent& event) {
    take_written();  // what was written before comes before
    push(event);
    if (const auto* key = std::get_if<KeyEvent>(&event)) {
        held_.note(*key);
        // On a Mac nobody tells of keys that are let go while Command is down.
        if (!key->pressed && (key->key == Key::left_meta || key->key == Key::right_meta))
            for (const Key held : held_.all()) act(KeyEvent{.key = held});
    }
    if (on_act) on_act();
}

std::vector<HostEvent> WebHost::take_events() {
    measure();
    read_keys();
    take_written();
    page_->poll();
    return std::exchange(events_, {});
}

void WebHost::set_cursor(Cursor cursor) {
    browser_set("document.body.style.cursor", cursor == Cursor::hand   ? "\"pointer\""
                                              : cursor == Cursor::text ? "\"text\""
                                                                       : "\"default\"");
}

void WebHost::type_into(TextKind kind, const Rect& field, const Written& text, bool opens) {
    const char* name = kind == TextKind::email      ? "email"
                       : kind == TextKind::password ? "password"
                       : kind == TextKind::number   ? "numeric"
                       : kind == TextKind::lines    ? "lines"
                                                    : "text";
    if (opens || field != typed_into_) browser_type(name, field.x, field.y, field.width, field.height, opens);
    typed_into_ = field;
    if (!opens && text == written_) return;
    written_ = text;
    browser_write(text.text.c_str(), static_cast<int>(text.caret), static_cast<int>(text.anchor));
}

void WebHost::end_typing() { browser_end_typing(); }

std::string WebHost::clipboard() { return *taken(browser_clipboard()); }
void WebHost::set_clipboard(std::string text) { browser_set_clipboard(text.c_str()); }

bool WebHost::open_link(std::string_view url) { return is_safe_link(url) && browser_open(std::string(url).c_str()); }

}  // namespace engine
