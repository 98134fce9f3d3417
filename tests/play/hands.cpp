/*
 * Turns what a guest does into lines of text for a node process, which works the browser. The
 * constructor starts it, each action sends one line through say(), and the destructor closes the
 * pipe and waits for it to end. Nothing comes back, so callers learn of results elsewhere.
 */
#include "tests/play/hands.h"

namespace test {
namespace {

using engine::Key;

// As browsers call them.
const std::map<Key, std::string_view> names = {
    {Key::w, "w KeyW"},
    {Key::a, "a KeyA"},
    {Key::s, "s KeyS"},
    {Key::d, "d KeyD"},
    {Key::e, "e KeyE"},
    {Key::r, "r KeyR"},
    {Key::b, "b KeyB"},
    {Key::v, "v KeyV"},
    {Key::enter, "Enter Enter"},
    {Key::escape, "Escape Escape"},
    {Key::left_shift, "Shift ShiftLeft"},
};
// In points of the page of 1280 × 720; at another size the click would miss.
constexpr engine::Vec2 health_potion{62, 256};

}  // namespace

BrowserHands::BrowserHands(const std::string& url) : steps_(::popen(("node tests/web/hands.mjs " + url).c_str(), "w")) {
    if (!steps_) throw std::runtime_error("node doesn't start");
}
BrowserHands::~BrowserHands() { ::pclose(steps_); }

void BrowserHands::say(const std::string& step) {
    std::fputs((step + "\n").c_str(), steps_);
    // Without this a step would lie in the buffer and reach the browser late.
    std::fflush(steps_);
}

// A key absent from the table above throws.
void BrowserHands::press(Key key) { say(fmt::format("press {}", names.at(key))); }
void BrowserHands::release(Key key) { say(fmt::format("release {}", names.at(key))); }
void BrowserHands::drink() { click(health_potion); }
void BrowserHands::click(engine::Vec2 at) { say(fmt::format("click {} {}", at.x, at.y)); }
void BrowserHands::type(std::string_view text) { say(fmt::format("type {}", text)); }
void BrowserHands::picture(const std::filesystem::path& file) { say("picture " + file.string()); }

}  // namespace test
