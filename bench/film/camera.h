#pragma once
// Strips: pictures of the running game at equal distances, side by side on one sheet.
#include <filesystem>

#include "engine/app/player.h"

namespace film {

class Camera {
public:
    engine::Rect part;  // of the window, in physical pixels; empty: all of it
    int columns = 8;

    void strip(engine::Player& player, const std::filesystem::path& file, int pictures, double seconds_apart) const;

private:
    engine::Image shoot(engine::Player& player) const;
};

}  // namespace film
