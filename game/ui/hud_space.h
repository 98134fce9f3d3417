#pragma once
// The glass over the world: a canvas whose shorter side measures about 720 on every screen, and two of whose pixels are
// whole ones there, so that what is drawn in steps of two is even. What the hands use lies at the lower corners, within
// their reach also on very wide screens; everything else keeps to the edges.
#include <array>
#include <optional>

#include "game/ui/design_theme.h"

namespace game {

struct HudSpace {
    engine::Vec2 size;         // logical pixels
    double scale = 1;          // the display's pixels to one of them
    engine::Insets safe_area;  // what notches and bars cover, logical pixels
    bool touch = false;
    double finger = 48;      // the least that a finger meets, logical pixels
    double letters = 18;     // size of what is read
    double plate_scale = 1;  // of the player's plate: small screens show it larger
    bool editing = false;    // a game master paints the land: what steers and fights isn't shown

    static HudSpace of(const engine::Display& display, const DesignTheme& theme);
    bool upright() const { return size.x < size.y; }
    double small_letters() const { return touch && finger > 72 ? 24 : 16; }  // of low capitals, on cells

    double menu_top = 216;             // where the map ends, and what stands under it
    engine::Rect menu_button() const;  // there

    // Under the left thumb.
    engine::Vec2 stick_center() const;
    double stick_radius() const;

    // Under the right thumb: two rows of cells, columns 0 and 1 for skills, 2 for dash and jump, and above them the
    // strip that turns the view.
    static constexpr double gap = 8;
    double cell_size() const;
    engine::Rect cell(int column, int row) const;
    engine::Rect turn_strip() const;

    // The player's plate at the upper left, and what is at hand: below it, or for upright phones near the right thumb.
    engine::Rect plate() const;
    struct Quick {
        std::array<engine::Rect, 2> potions;
        engine::Rect bag, mount;
    };
    Quick quick() const;
    double hands_top() const;  // of an upright screen: above is nothing that a hand uses

    // In the middle above the fight, on upright screens below plate and map: the banner of the King, and below it news.
    // Friends beside the plate leave narrow screens no room there: then both lie below them.
    engine::Rect friends;            // what they cover; mostly nothing
    std::optional<double> map_left;  // where there is one
    static constexpr double widest_banner = 560;
    bool friends_in_way() const;
    engine::Rect middle() const;  // so much room there is for both, without a height
    double banner_top() const;
    double news_top() const { return banner_top() + (touch ? 97 : 78); }

private:
    double hand_inset(double safe) const;  // from the edge of the screen
};

}  // namespace game
