// Wall, floor and mat of the training room. A city night stands in its windows.
#include "art/side/dojo.h"

#include "art/core/numbers.h"

namespace art::beside {
namespace {

constexpr int bay = 64;  // pixels from post to post
// A pane starts 6 pixels into its bay and ends 6 before the next: 64 - 52 = 12. paint_tree and the
// frames in paint_wall repeat these edges as plain numbers, so they must change together.
constexpr int pane_top = 65, pane_width = 52, pane_height = 106;
// Rows of the whole room, not of the picture of the boards. The gaps grow from 14 to 39, which
// makes the floor come nearer.
constexpr int seams[] = {224, 238, 261, 292, 331};  // rows where boards end
constexpr int board_width = 48, boards = 16;
constexpr double slant = 84.0 / 242;  // the boards lean toward the viewer

// Bays 2, 3, 7, 8, 12 and so on. paint_wall and paint_tree must both ask here, or a tree would
// show its blossom on paper.
bool is_paper(int i) { return i % 5 == 2 || i % 5 == 3; }  // the others are windows

void rect(Picture& p, int x, int y, int w, int h, std::uint32_t rgb) { p.fill(x, y, w, h, opaque(rgb)); }

// Lit from behind, on a lattice.
void paint_paper(Picture& p, int left) {
    for (int y = 0; y < pane_height; y++)
        for (int x = 0; x < pane_width; x++) {
            const bool lath = x % 13 == 12 || y % 18 == 0;
            p.set(left + x, pane_top + y, opaque(lath ? 0x273c4c : y < 68 ? 0x66709a : 0x56608a));
        }
}

void paint_window(Picture& p, int left, const Picture& shore) {
    constexpr std::uint32_t sky[5] = {0x111934, 0x1a2350, 0x2a2d62, 0x43397a, 0x5d4688};
    for (int y = pane_top; y < pane_top + pane_height; y++)
        for (int x = left; x < left + pane_width; x++) {
            // The 0.16 goes to every other pixel and mixes two bands in a chequered pattern where
            // they meet: rows 82 to 84 hold both the first and the second.
            const int band = std::min(4, static_cast<int>((y - 63) / 22.0 + ((x + y) % 2 ? 0.0 : 0.16)));
            // x counts across the whole room, so the windows show parts of one continuous shore,
            // which wraps around at its own width.
            const Colour far = shore.get((x + 988) % shore.width, y - 36);
            p.set(x, y, opaque(y >= 164 ? 0x1a2f45 : far >> 24 ? far : sky[band]));
        }
}

void paint_moon(Picture& p, int x, int y) {
    // The inner disc sits up and to the left, so the rim is nearly 3 pixels wide at the lower
    // right and vanishes opposite.
    disc(p, x, y, 10, 0xd9cdee), disc(p, x - 1, y - 1, 8.6, flat(cloth, 4));
    disc(p, x - 4, y - 3, 1.6, 0xeee3ee), disc(p, x + 2, y + 2, 2, 0xeee3ee);
}

// Blossom outside; on paper only its shadow falls.
void paint_tree(Picture& p, const Stand& tree, int at) {
    constexpr double dusk[3] = {0.785, 0.463, 0.59};  // of blue, green and red
    for (int j = 0; j < tree.art.height; j++)
        for (int i = 0; i < tree.art.width; i++) {
            const Colour c = tree.art.at(i, j);
            // The foot stands on row 184, below the last pane row, 170, so the wall hides the
            // bottom of the trunk.
            const int x = at - tree.foot_x + i, y = 184 - tree.foot_y + j;
            if (!(c >> 24) || x < 0 || x % bay < 6 || x % bay >= 58 || y < pane_top || y >= pane_top + pane_height)
                continue;
            if (!is_paper(x / bay)) {
                Colour dark = 0;
                for (int k = 0; k < 3; k++) dark |= static_cast<Colour>(whole((c >> 8 * k & 255) * dusk[k])) << 8 * k;
                p.set(x, y, opaque(dark));
            } else if ((x + y) % 2 || tree.art.get(i - 2, j - 2)) {
                blend(p, x, y, flat(night, 3), 45);
            }
        }
}

void paint_wall(Picture& p, const View& view) {
    const Picture shore = paint_shore(Hour::night);
    rect(p, 0, 0, room_width, floor_row, 0x0b1325), rect(p, 0, 50, room_width, floor_row - 50, 0x182b3c);
    for (int x = 0, i = 0; x < room_width; x += bay, i++) {
        rect(p, x + 4, 63, 56, 110, 0x122132);
        is_paper(i) ? paint_paper(p, x + 6) : paint_window(p, x + 6, shore);
        if (i == 9) paint_moon(p, x + 24, 83);
    }
    // Baked once for all five places. The trees come after the panes they are drawn on and before
    // the frames, which have to cover them.
    const Stand tree = bake(place::thing("sakura-large"), low_view(view, 32));
    for (const int x : {96, 288, 492, 737, 905}) paint_tree(p, tree, x);

    const Colour beam = flat(earth, 0), lighter = flat(earth, 1);
    for (int x = 0; x < room_width; x += bay) {
        rect(p, x + 6, 65, 52, 1, 0x273c4c), rect(p, x + 6, 170, 52, 1, 0x273c4c);
        rect(p, x + 6, 65, 1, 106, 0x273c4c), rect(p, x + 57, 65, 1, 106, 0x273c4c);
        rect(p, x + 32, 65, 1, 106, 0x375467);
        // Each bay draws half a post at both ends; two neighbours make one of 8 pixels around
        // their border.
        rect(p, x, 63, 4, 110, beam), rect(p, x + 60, 63, 4, 110, beam), rect(p, x + 61, 63, 1, 110, lighter);
    }
    rect(p, 0, 50, room_width, 9, beam), rect(p, 0, 51, room_width, 2, lighter);
    rect(p, 0, 59, room_width, 4, 0x122132);
    rect(p, 0, 174, room_width, 39, 0x1b333d), rect(p, 0, 177, room_width, 1, 0x62ad9d);
    for (int x = 0; x < room_width; x += 32) {
        rect(p, x, 53, 5, 6, lighter), rect(p, x, 53, 5, 1, flat(earth, 2));
        rect(p, x, 180, 1, 33, 0x16293a);
    }
    const Stand lamp = bake(dojo_thing("paper-lantern"), view);
    for (int x = 0; x < room_width; x += 2 * bay) {
        // The glows overlap, so the inner one adds up to about 13.5 percent.
        for (const double r : {34.0, 23.0}) disc(p, x, 84, r, flat(gold, 3), 7);
        stamp(p, lamp.art, x - lamp.foot_x, 95 - lamp.foot_y);
    }
}

// With its shadow, and upside down in the polished floor.
void put(Picture& p, const Stand& thing, int x, int y) {
    // j counts rows down from the foot while the art is read upwards from it. The reflection fades
    // from 20 percent to nothing at j = 100, where blend returns at once. It comes first, so that
    // shadow and thing lie over it.
    for (int j = 0; j < thing.foot_y; j++)
        for (int i = 0; i < thing.art.width; i++)
            if (const Colour c = thing.art.at(i, thing.foot_y - 1 - j); c >> 24)
                blend(p, x - thing.foot_x + i, y + j, c, 20 - j / 5);
    const double half = thing.art.width / 2.0;
    for (int j = -6; j <= 6; j++)
        for (int i = -whole(half); i <= whole(half); i++)
            if (i * i / (half * half) + j * j / 36.0 < 1 && y + j >= floor_row) blend(p, x + i, y + j, 0x07111b, 45);
    stamp(p, thing.art, x - thing.foot_x, y - thing.foot_y);
}

// The flower of the meadow: five notched petals.
bool on_petal(double u, double v) {
    for (int k = 0; k < 5; k++) {
        const double c = cosine(k * 72 + 18), s = sine(k * 72 + 18);
        // Turns the point into the petal's own axes, where the petal is a unit circle. Its middle
        // lies 1.35 * 31 = 42 pixels out, so it runs from about 11 to 73 and clears both the heart
        // and the rings of the mat. The notch takes 3 pixels either side of the axis from about 59
        // outwards.
        const double along = (u * c - v * s) / 31 - 1.35, across = (u * s + v * c) / 19;
        if (along * along + across * across < 1 && !(std::fabs(across) < 0.16 && along > 0.55)) return true;
    }
    return false;
}

}  // namespace

// The order matters: the floor mirrors the finished wall, then the furniture is put in with
// reflections of its own, and the lamplight falls over it all. The boards are not drawn here;
// paint_boards makes them as a separate picture.
Picture paint_room(const View& view) {
    Picture p(room_width, room_height);
    paint_wall(p, view);
    for (int y = floor_row; y < room_height; y++)  // the wall in the floor
        for (int x = 0; x < room_width; x++) {
            // Six rows of wall go into five of floor: 10 rows down shows the wall 12 rows above
            // its lowest. Pairs of rows shift by -1, 0 and 1 in turn. from stays above the floor,
            // so the mirror never reads what it has just written.
            const int from = floor_row - 1 - (y - floor_row) * 6 / 5, ripple = y / 2 % 3 - 1;
            if (from >= 0) blend(p, x, y, p.at(std::clamp(x + ripple, 0, room_width - 1), from), 12);
        }
    rect(p, 0, 215, room_width, 1, 0x79c6b0), rect(p, 0, 216, room_width, 1, 0x3f6f74);
    struct Place {
        const char* thing;
        int x;
    };
    for (const Place& f : {Place{"rack", 92},
                           {"bonsai", 196},
                           {"bench-cat", 418},
                           {"rack", 644},
                           {"drum", 716},
                           {"bonsai", 786},
                           {"bench-cat", 900}})
        put(p, bake(dojo_thing(f.thing), view), f.x, 226);
    for (const double r : {120.0, 84.0})  // under the lamps
        for (int y = 217; y < room_height; y++)
            for (int x = 392; x <= 692; x++)
                if ((x - 538) * (x - 538) + 4 * (y - 282) * (y - 282) < r * r) blend(p, x, y, flat(gold, 3), 5);
    return p;
}

Picture paint_boards() {
    constexpr std::uint32_t wood[3] = {0x223141, 0x26384a, 0x1f2d3e}, joint = 0x354759;
    Picture p(board_width * boards, room_height - floor_row);
    for (int j = 0; j < p.height; j++)
        for (int x = 0; x < p.width; x++) {
            const int y = j + floor_row;
            const auto row = std::count_if(std::begin(seams), std::end(seams), [&](int s) { return y >= s; });
            // Joints move left going down, 42 pixels in 121 rows. Adding the width keeps the
            // remainder from going negative above row 215, and wrapping at 16 whole boards lets
            // the picture repeat sideways without a break.
            const int along = whole(x + (y - 215) * slant + p.width) % p.width, board = along / board_width;
            const bool seam =
                along % board_width == 0 || std::find(std::begin(seams), std::end(seams), y) != std::end(seams);
            // The draw may depend only on board and row, or the pixels of one board would differ.
            // The second draw splits what the first leaves over.
            const int kind = chance(board, static_cast<int>(row), 5) < 0.5   ? 0
                             : chance(board, static_cast<int>(row), 6) < 0.5 ? 1
                                                                             : 2;
            p.at(x, j) = opaque(seam ? joint : wood[kind]);
        }
    return p;
}

Stand paint_mat() {
    constexpr int half = 94;
    Stand out{Picture(2 * half, half), half, half / 2};
    for (int y = 0; y < half; y++)
        for (int x = 0; x < 2 * half; x++) {
            // v is doubled, so a circle in u and v becomes an ellipse twice as wide as high. The
            // half pixels measure from pixel centres and keep both sides alike.
            const double u = x + 0.5 - half, v = 2 * (y + 0.5 - half / 2.0), d = std::sqrt(u * u + v * v);
            if (d > half) continue;
            // The rings are tested first, then the petals, then the heart within 9 pixels. None of
            // the layers is solid, so what lies beneath the mat shows through.
            if (d > 90 || (d > 83 && d < 85))
                blend(out.art, x, y, flat(neon, 2), 75);
            else if (on_petal(u, v))
                blend(out.art, x, y, flat(sakura, 1), 62);
            else
                blend(out.art, x, y, d < 9 ? flat(gold, 2) : flat(night, 2), 70);
        }
    return out;
}

}  // namespace art::beside
