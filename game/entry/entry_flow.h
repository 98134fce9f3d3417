#pragma once
// Covers the screen from the wish to enter the world until the own character stands in it: a bar that only moves
// forward, then a way on if something fails. Later it tells of a connection that recovers by itself, and leads back to
// the sign-in. It lives as long as the program; boot, connection and world drive it.
#include "engine/app/services.h"
#include "engine/ui/slider.h"
#include "engine/ui/window.h"
#include "game/entry/connected_scene.h"
#include "game/entry/farewell.h"
#include "game/ui/interface.h"

namespace game {

class EntryFlow {
public:
    enum class Opening { start, welcome };  // the latter after a way between scenes that led nowhere

    // `show_opening` replaces the current scene; a page around the game is reloaded instead.
    EntryFlow(engine::Services& services, const Interface& interface, std::function<void(Opening)> show_opening);

    void begin();
    void step(double value, const std::string& message);  // percent; nothing while not active
    void error(const std::string& message);
    void cancel();  // the attempt ended before there was a world, and whoever made it tells the player

    void bind_world(EnteredWorld& world);  // at the end of its start-up
    // The last picture on the way to a world that has bound, and what is written over it: they stay until the character
    // stands there.
    void keep(engine::Owned<engine::Layer> picture, engine::Owned<engine::Layer> words = {});
    void world_left();

    void retry_entry();
    void return_to_login(Opening opening = Opening::start);  // the world is gone when this returns
    void leave_world();  // the same at the end of the frame, for those who live in the world
    // Leaves the current scene for another, which gets the connection.
    void hand_over(std::string scene, std::unique_ptr<WorldConnection> connection);
    void set_logging_out(bool logging_out) { logging_out_ = logging_out; }
    void logout_failed();

    Farewell farewell;  // before a log-out, and before the window closes

    bool active() const { return active_; }  // then no input may reach the character
    bool failed() const { return failed_; }
    double percent() const { return percent_; }

private:
    void lay_out();
    void offer(bool retry, bool back);
    void tell_page(const char* function, const engine::Json& arguments);
    void show_banner(std::string text);
    void hide_cover();

    void status_changed(const std::string& message);
    void recover();
    void check_ready_later();
    void check_ready();

    engine::Task<> time_out();
    void start_timer();
    void stop_timer();

    engine::Services& services_;
    const Interface& interface_;
    std::function<void(Opening)> show_opening_;

    bool active_ = false, failed_ = false, entered_world_ = false, logging_out_ = false;
    double percent_ = 0;
    double began_at_ = 0;  // the running attempt
    EnteredWorld* world_ = nullptr;
    engine::Connections heard_;  // from its connection

    engine::Owned<engine::Layer> cover_, notices_, picture_, words_;
    engine::Panel* panel_;
    engine::Label *detail_, *banner_text_;
    engine::Panel* banner_;
    engine::ProgressBar* bar_;
    engine::Button *retry_, *back_;
    engine::Connection resized_;

    engine::Epoch timer_;  // moves on when the running time-out no longer counts
    engine::Tasks tasks_;
};

}  // namespace game
