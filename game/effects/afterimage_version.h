#pragma once
// What the first ten builds with light behind a strike did otherwise than all later ones.

namespace game {

struct AfterimageVersion {
    bool weapons = true;     // leave traces of their own; else a blow reaches as far as it would with any
    bool sharp = true;       // bands end in a point; else they keep some of their width
    bool only_short = true;  // blows that hit for long leave none
    bool from_floor = true;  // heights count from the floor one is on, and another one clears all
    bool cuts = true;        // what an attack covers ends at the camera; else corners behind it are drawn far below
    bool hulls = true;       // light whose sides cross on the screen fills the hull of its corners
    bool checks = true;      // ground whose sides cross isn't filled

    static constexpr AfterimageVersion of(int number) {
        return {number > 10, number > 1, number > 2, number > 2, number > 3, number > 8, number > 9};
    }
};

}  // namespace game
