// What one sees of each floor when the lift opens: a wall, the ground, and the two or three things that make the place.
// The elevator shows them beside its buttons.
#include "art/core/numbers.h"
#include "art/rooms/floor.h"

namespace art::rooms {
namespace {

constexpr int width = 74, height = 30, ground = 8;  // pixels; places count from the lower left

// Later shapes cover earlier ones, so the wall fills the whole board first and the floor then
// hides its lowest eight rows. The skirting takes the floor's top row, y 7, and the panelling
// rises from 8 to 14.
void room(Board& b, Colour wall, Colour panelling, Colour floor, Colour skirting) {
    b.rect(0, 0, width, height, wall), b.rect(0, ground, width, 6, panelling);
    b.rect(0, 0, width, ground, floor), b.rect(0, ground - 1, width, 1, skirting);
}
// The smaller second disc leaves a dark rim one pixel wide, and the highlight sits up and to the
// left.
void bush(Board& b, double x, double y, Ramp ramp) {
    b.disc(x, y, 5, 5, flat(ramp, 0)), b.disc(x, y, 4, 4, flat(ramp, 2)), b.disc(x - 1, y + 1, 2.4, 2.4, flat(ramp, 3));
}

void lobby(Board& b) {  // golden doors between dark windows
    room(b, flat(night, 3), flat(night, 2), flat(stone, 3), flat(stone, 4));
    b.rect(0, 23, width, 1, flat(neon, 2));
    b.rect(27, ground, 20, 14, flat(night, 0)), b.rect(28, ground, 18, 13, flat(gold, 3));
    b.rect(28, 19, 18, 2, flat(gold, 4)), b.rect(36, ground, 2, 13, flat(gold, 1));
    for (const int x : {6, 17, 51, 62}) {
        b.rect(x, 14, 7, 7, flat(night, 0)), b.rect(x + 1, 15, 5, 5, flat(neon, 1));
        b.rect(x + 4, 18, 1, 1, flat(neon, 3)), b.rect(x + 3, 17, 1, 1, flat(neon, 3));
    }
    bush(b, 10, 11, leaf), bush(b, 64, 11, leaf);
    // The carpet narrows by a pixel on each side at y 5 and ends at 7, so the skirting still shows
    // between it and the doors.
    b.rect(30, 0, 14, 5, flat(sakura, 2)), b.rect(31, 5, 12, 2, flat(sakura, 2));
}

void canteen(Board& b) {  // lamps, a counter, fruit
    room(b, flat(earth, 4), flat(earth, 3), flat(earth, 2), flat(earth, 1));
    b.rect(6, 15, 22, 10, flat(night, 1)), b.rect(8, 22, 10, 1, flat(cloth, 4));
    b.rect(8, 19, 15, 1, flat(cloth, 2)), b.rect(8, 17, 7, 1, flat(sakura, 3));
    for (const int x : {38, 52, 66})
        b.rect(x, 26, 1, 4, flat(night, 0)), b.rect(x - 2, 24, 5, 2, flat(gold, 3)),
            b.rect(x - 1, 23, 3, 1, flat(gold, 4));
    b.rect(31, 6, 40, 8, flat(neon, 2)), b.rect(31, 9, 40, 1, flat(neon, 1)), b.rect(30, 14, 42, 2, flat(cloth, 4));
    // The counter top covers y 14 and 15, so the fruit starts at 16 to stand on it. The highlight
    // takes the left half of the top row.
    for (const auto& [x, ramp] : {std::pair{34, ember}, {39, ember}, {46, gold}, {51, leaf}, {60, sakura}})
        b.rect(x, 16, 4, 3, flat(ramp, 2)), b.rect(x, 18, 2, 1, flat(ramp, 3));
    b.rect(8, 9, 14, 2, flat(earth, 1)), b.rect(14, 4, 2, 5, flat(earth, 0));
}

void server_hall(Board& b) {  // racks that blink
    room(b, flat(night, 0), flat(night, 0), flat(night, 1), flat(neon, 1));
    for (int i = 0; i < 6; i++) {
        // Six racks at a step of 12 just fit: the last starts at 63 and its dark case ends at 73,
        // one pixel short of the edge.
        const int x = 3 + i * 12;
        b.rect(x - 1, 6, 11, 21, flat(night, 0)), b.rect(x, 7, 9, 19, flat(night, i % 2 ? 2 : 3));
        b.rect(x, 25, 9, 1, flat(night, 4));
        for (int k = 0; k < 6; k++) {
            const int y = 23 - k * 3;
            b.rect(x + 1, y, 4, 1, flat(night, 0));
            b.rect(x + 6, y, 1, 1, chance(i, k) > 0.7 ? flat(sakura, 3) : flat(neon, 3));
            b.rect(x + 7, y, 1, 1, flat(neon, chance(i, k, 3) > 0.5 ? 2 : 0));
        }
    }
    for (int x = 0; x < width; x += 12) b.rect(x, 4, 9, 1, flat(neon, 1));
}

void observatory(Board& b) {  // a window full of night, and a telescope
    room(b, flat(violet, 0), flat(night, 1), flat(night, 2), flat(violet, 1));
    // The window reaches down to y -4, so it covers the floor that room has just painted.
    b.disc(37, 13, 17, 17, flat(neon, 1)), b.disc(37, 13, 15.6, 15.6, flat(night, 0));
    for (int i = 0; i < 26; i++) {
        const int x = 22 + static_cast<int>(30 * chance(i, 1)), y = 9 + static_cast<int>(19 * chance(i, 2));
        // Places are drawn from a rectangle, and this keeps the stars inside the round pane, whose
        // squared radius is about 243. A star at 22, 9 gives 225 + 16 = 241 and is dropped.
        if ((x - 37) * (x - 37) + (y - 13) * (y - 13) < 220)
            b.rect(x, y, 1, 1, i % 4 ? flat(violet, 3) : flat(cloth, 4));
    }
    // A disc in the colour of the glass covers most of the gold one and leaves a crescent open to
    // the upper left.
    b.disc(46, 22, 3.2, 3.2, flat(gold, 4)), b.disc(44.4, 23, 2.6, 2.6, flat(night, 0));
    // The floor and its skirting are painted again to cut off the lower part of the window. The
    // telescope must come after this, as its stand is on the floor.
    b.rect(0, 0, width, ground, flat(night, 2)), b.rect(0, ground - 1, width, 1, flat(violet, 1));
    // Halving i as a whole number lifts the tube one pixel for every two across. Steps 11 to 13
    // are gold, and steps 0, 5 and 10 are lighter bands.
    for (int i = 0; i < 14; i++)
        b.rect(26 + i, 8 + i / 2, 2, 4, i > 10 ? flat(gold, 3) : flat(stone, i % 5 == 0 ? 4 : 3));
    b.rect(32, 5, 2, 5, flat(stone, 1)), b.rect(29, 4, 8, 1, flat(stone, 1));
}

void roof_garden(Board& b) {  // open sky, the city below, trees in tubs
    b.rect(0, 0, width, height, flat(night, 4)), b.rect(0, 0, width, 21, flat(cloth, 2)),
        b.rect(0, 0, width, 14, flat(sakura, 4));
    for (int i = 0; i < 12; i++) b.rect(i * 7 - 2, ground, 6, 4 + 12 * chance(i, 7), flat(cloth, i % 2));
    b.rect(0, 10, width, 1, flat(cloth, 4)), b.rect(0, 0, width, ground, flat(leaf, 2)),
        b.rect(0, ground - 1, width, 1, flat(leaf, 3));
    for (const int x : {12, 60}) {
        // The trunk begins at 8 and the tub reaches up to 9, so the tub is painted last to hide
        // the foot.
        b.rect(x - 1, 8, 2, 7, flat(earth, 1)), bush(b, x, 18, sakura), bush(b, x + 4, 16, sakura);
        b.rect(x - 4, 5, 9, 4, flat(earth, 2));
    }
    b.rect(28, 9, 18, 2, flat(earth, 3)), b.rect(30, 6, 2, 3, flat(earth, 1)), b.rect(42, 6, 2, 3, flat(earth, 1));
}

}  // namespace

// The floor is matched as text against the ids in the table. An id that is not there paints
// nothing, and the board is returned as it was made.
Picture paint_lift_view(std::string_view floor) {
    constexpr std::pair<std::string_view, void (*)(Board&)> views[] = {
        {"1", lobby}, {"2", canteen}, {"3", server_hall}, {"4", observatory}, {"5", roof_garden}};
    Board board(width, height, 0, 1);
    for (const auto& [id, paint] : views)
        if (id == floor) paint(board);
    return board.art;
}

}  // namespace art::rooms
