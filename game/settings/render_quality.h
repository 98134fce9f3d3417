#pragma once
// Large screens cost time: the game can draw fewer pixels than the window has, and show them larger. The player
// chooses on each device; "auto" does it where it is hardly seen.
#include "engine/app/display.h"
#include "engine/files/files.h"

namespace game {

class RenderQuality {
public:
    RenderQuality(engine::Display& display, engine::UserFiles& files);

    static constexpr std::string_view choices[] = {"auto", "100", "75", "50"};  // percent
    int selected() const { return selected_; }
    void choose(int choice);  // holds for this run even if it can't be saved

private:
    void apply();
    double automatic() const;

    engine::Display& display_;
    engine::UserFiles& files_;
    int selected_ = 0;
    engine::Connection resized_;
};

}  // namespace game
