#pragma once
// Short news above the fight, below the King's banner; gone after a few seconds. The newest takes the place of the
// last.
#include <map>

#include "engine/ui/label.h"
#include "game/ui/design_theme.h"
#include "game/ui/hud_layer.h"

namespace game {

class Toasts {
public:
    Toasts(engine::Ui& ui, const DesignTheme& theme);
    void show(std::string text);
    void add(std::string text);             // once the last one has been read
    void take_back(std::string_view text);  // what has come true
    void remind(std::string text);  // why a key does nothing: not over news, nor again while one goes on pressing it
    // News waits while a window lies over its place, or `covered`: something else does.
    void update(double dt, bool covered = false);
    void lay_out(const HudSpace& space);

private:
    bool lies_under_window() const;

    engine::Ui& ui_;
    HudLayer layer_;
    engine::Control& pane_;
    engine::Label& text_;
    double left_ = 0;   // seconds
    double fresh_ = 0;  // seconds until it is no news any more, seen or not
    std::string next_;
    std::string reminder_;  // the last one
    double seconds_ = 0;
    std::map<std::string, double> quiet_until_;  // when each reminder may come again
};

}  // namespace game
