#pragma once
// The machine around the game: a desktop window, a browser page, or nothing but memory in a test.
#include <functional>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/result.h"
#include "engine/host/file_choice.h"
#include "engine/host/input.h"

namespace engine {

struct Insets {
    double left = 0, top = 0, right = 0, bottom = 0;
    friend bool operator==(const Insets&, const Insets&) = default;
};

struct Screen {  // physical pixels
    int width = 1280, height = 720;
    double dots_per_inch = 96;
    bool touch = false;          // fingers are the main way of pointing
    Insets safe_area;            // what notches and bars cover
    double keyboard_height = 0;  // of an on-screen keyboard
    int keyboard = 0;            // another number once other letters are printed on its keys
    friend bool operator==(const Screen&, const Screen&) = default;
};

// close_wanted: the player closes the window, and can be asked. ended: the system ends the program, and nobody can.
enum class HostNotice { resized, focused, unfocused, paused, resumed, context_lost, close_wanted, ended };
using HostEvent = std::variant<HostNotice, InputEvent>;  // input positions in physical pixels

enum class Cursor { arrow, hand, text };
enum class TextKind { none, plain, lines, email, password, number };  // none: nobody can write there

// The page around the browser build. Values travel as JSON, never as script text.
class Page {
public:
    virtual ~Page() = default;
    virtual bool has(std::string_view object) const = 0;
    virtual Json call(std::string_view function, const Json& arguments) = 0;  // "BrackenfoldBoot.stage"; null if absent
    virtual Json get(std::string_view property) const = 0;
    virtual void set(std::string_view property, const Json& value) = 0;
    virtual void listen(std::string_view event, std::function<void()> listener) = 0;  // window events, for good
};

class Host {
public:
    virtual ~Host() = default;
    virtual const Screen& screen() const = 0;
    virtual std::vector<HostEvent> take_events() = 0;
    virtual void present() = 0;
    virtual bool keeps_picture() const { return false; }  // true: a frame like the last one needn't be drawn
    virtual bool is_seen() const { return true; }         // false: no frame need be

    virtual void set_cursor(Cursor) {}
    // Somebody writes in this field, given in physical pixels: told in each frame. `opens`: they have just turned to
    // it, so a keyboard may appear on the screen. Only then: who puts it away wants the room.
    virtual void type_into(TextKind, const Rect&, const Written&, bool /*opens*/) {}
    virtual void end_typing() {}
    // What the player reads on this key, in capitals. Empty: nobody knows, or it is no letter.
    virtual std::string printed_on(Key) const { return {}; }
    virtual std::string clipboard() = 0;
    virtual void set_clipboard(std::string text) = 0;
    virtual bool open_link(std::string_view url) = 0;  // false: nothing took it
    virtual Page* page() { return nullptr; }
    virtual std::string platform() const { return {}; }              // as the system calls itself: "Linux", "Android"
    std::unique_ptr<FileChoice> choose_file(const FileWish& wish) {  // null: there is no dialog for that
        if (next_file_.empty()) return open_file_dialog(wish);
        return std::make_unique<GivenFile>(std::exchange(next_file_, {}));
    }

    // For tests and play scripts: an event as if it came from outside, and another screen, as far as it can be had.
    virtual void push(HostEvent event) = 0;
    virtual Result<void> set_screen(const Screen& screen) = 0;
    void choose_next(std::filesystem::path file) { next_file_ = std::move(file); }  // in place of the player

protected:
    virtual std::unique_ptr<FileChoice> open_file_dialog(const FileWish&) { return nullptr; }

private:
    std::filesystem::path next_file_;
};

}  // namespace engine
