#pragma once
// The game between the machine and the current scene, one frame() at a time. Whoever runs it decides how often:
// a loop on the desktop, the browser's page, or a test.
#include "engine/app/services.h"
#include "engine/app/stage.h"
#include "engine/canvas/canvas.h"
#include "engine/ui/ui.h"

namespace engine {

class Application {
public:
    explicit Application(const Machine& machine, ThemeRef theme = {});

    Services& services() { return services_; }
    bool frame();  // false: the program ends
    // Between frames, while this gives true: whoever waits for the network doesn't wait for pictures, too.
    bool hurry();
    // Also between frames, for a browser that lets us open keyboards and links only while it tells of a click.
    void take_input();
    Image picture();  // of the window as it is now, in physical pixels
    const FrameCost& cost() const { return canvas_.last_cost(); }

private:
    void go_on();  // all of a frame but its picture
    void take(const HostNotice& notice);
    void take(const InputEvent& physical);
    bool is_nobodys(TouchEvent& touch);
    void point_by(const TouchEvent& touch);
    void hand_out(const InputEvent& event);
    void let_go();  // of all that is held down
    void fit_screen();
    void fit_words();  // where letters have other widths now
    void compose();    // the draw list of this frame
    void draw(const DrawList& list);

    Display display_;
    HeldKeys keys_;
    Sound sound_;
    Stage stage_;
    Ui ui_;
    Canvas canvas_;
    DrawList list_, drawn_;
    std::uint64_t drawn_revisions_ = 0, measured_revision_ = 0;
    Laps laps_;
    bool outdated_ = true;  // the window may have lost its picture
    Services services_;
    Connection fitting_;

    double last_frame_;
    std::optional<int> pointing_finger_;
    std::map<int, Vec2> late_fingers_;  // where they came down
    std::optional<Vec2> dragging_;      // where the mouse is with a button down, in physical pixels
};

}  // namespace engine
