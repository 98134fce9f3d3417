#pragma once
// Plays the game as a person would, for tests and play scripts:
//     player.press(Key::w); player.wait(2); player.click("Bag"); player.picture("bag.png");
// Points are logical pixels. Time is the player's to move: a frame is a sixtieth of a second of the game's clock,
// at once, or in step with the real clock where a real server answers. What can't be done is told to `complain`, and
// the play goes on: a test notes a failure, a script ends.
#include <filesystem>
#include <functional>
#include <map>

#include "engine/app/application.h"
#include "engine/base/output.h"
#include "engine/host/frame_pace.h"

namespace engine {

class Player {
public:
    enum class Pace { at_once, real_time };

    Player(Application& application, ManualClock& clock, Pace pace = Pace::at_once);

    std::function<void(const std::string& problem)> complain;
    std::function<void()> before_frame;  // for what has to keep in step with the game

    void press(Key key);  // and hold it, until release()
    void release(Key key);
    void tap(Key key) { press(key), release(key); }
    void type(std::string_view utf8);

    void point(Vec2 at);
    void click(Vec2 at, int button = 1);
    void click(std::string_view control);  // by its text or accessible name
    void double_click(std::string_view control);
    void drag(Vec2 from, Vec2 to, double seconds = 0.3);
    void wheel(Vec2 at, double steps);  // positive: towards the end

    void touch(int finger, Vec2 at);
    void slide(int finger, Vec2 to, double seconds = 0.3);
    void lift(int finger);
    void touch(std::string_view control);  // and lift again

    void frame();
    void wait(double seconds);
    bool wait_until(const std::function<bool()>& holds, double at_most = 10);  // false, without complaint: never held
    void wait_for(std::string_view text, double at_most = 30);
    void wait_for_line(std::string_view start, double at_most = 30);  // of output since the last one waited for

    bool sees(std::string_view text) const;
    std::string screen_text() const;  // all texts that are shown, one a line
    Image picture();
    void picture(const std::filesystem::path& file);

    Screen screen() const { return services_.host.screen(); }
    void set_screen(const Screen& screen);
    void resize(int width, int height);
    void close_window();                                       // by its cross; the game may ask first
    void choose_next_file(const std::filesystem::path& file);  // when the game asks for one

    bool game_ended() const { return ended_; }

private:
    void send(const InputEvent& event);  // logical; a frame takes it in
    std::optional<Vec2> find(std::string_view control);
    void glide(Vec2 from, Vec2 to, double seconds, const std::function<void(Vec2)>& step);

    Application& application_;
    Services& services_;
    ManualClock& clock_;
    Pace pace_;
    FramePace real_pace_;
    SystemClock real_clock_;
    double real_last_ = 0;
    Connection listening_;
    std::vector<std::string> lines_;  // printed and not yet waited for
    std::map<int, Vec2> fingers_;     // on the screen
    bool ended_ = false;
};

}  // namespace engine
