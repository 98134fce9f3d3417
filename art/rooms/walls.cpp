// Panels of wall, three metres wide.
#include "art/rooms/pieces.h"

namespace art::rooms {

// Works in units of the radius, so it looks alike at any size; beyond the radius the wall stays as
// it was.
void paint_flower(Board& b, double x, double y, double radius, Colour ground) {
    b.each([&](double u, double v, Colour before) {
        const double p = (u - x) / radius, q = (v - y) / radius, d = std::sqrt(p * p + q * q);
        if (d > 1) return before;
        Colour c = ground;
        if (d > 0.86 && d < 0.96) c = lit(neon, 2);
        // Petals point to 90, 162, 234, 306 and 18 degrees. For each, along is how far the point
        // lies out on its axis, and side how far off it.
        for (int k = 0; k < 5; k++) {
            const double s = cosine(k * 72 + 90), t = sine(k * 72 + 90), along = p * s + q * t,
                         side = std::fabs(q * s - p * t);
            // An ellipse from 0.08 to 0.76 along the axis. The second condition cuts a notch into
            // its tip: on the axis the petal ends at 0.66, at side 0.1 only at 0.75.
            const double a = (along - 0.42) / 0.34, e = side / 0.23, edge = std::sqrt(a * a + e * e);
            if (edge < 1 && along < 0.66 + side * 0.9) c = lit(sakura, edge > 0.8 ? 2 : along > 0.5 ? 4 : 3);
        }
        // The heart comes last, so that it covers the inner ends of the petals.
        return d < 0.1 ? lit(gold, 3) : c;
    });
}

namespace {

constexpr double texel = Board::texel;

// Two colours with a rail between, a skirting, and a ledge that glows where the wall is cut.
void wall(Board& b, Colour upper, Colour lower, double rail, Colour trim, Colour glow) {
    b.rect(0, 0, 3, 3.3, upper);
    b.rect(0, 0, 3, rail, lower);
    b.rect(0, rail, 3, 2 * texel, trim);
    b.rect(0, 0, 3, 0.17, flat(night, 1));
    b.rect(0, 3.3 - 0.25, 3, 0.25, flat(night, 1));
    b.rect(0, 3.3 - 3 * texel, 3, 3 * texel, glow);
}
// ---------------------------------------------------------------- lobby
constexpr double hall_rail = 0.95;
void hall(Board& b) {
    wall(b, flat(night, 3), flat(earth, 2), hall_rail, flat(gold, 2), lit(neon, 3));
    // Boards half a metre wide: a dark groove and, one texel to its right, a light edge that makes
    // it look cut in.
    for (int i = 0; i < 6; i++) b.rect(i * 0.5, 0.17, texel, hall_rail - 0.17, flat(earth, 1));
    for (int i = 0; i < 6; i++) b.rect(i * 0.5 + texel, 0.17, texel, hall_rail - 0.17, flat(earth, 3));
    // A seam at the left edge only; the right one is drawn by the next panel, so that joints
    // aren't double.
    b.rect(0, hall_rail + 2 * texel, texel, 2.05, flat(night, 2));
}
void hall_lamp(Board& b) {
    hall(b);
    // Light in two steps, the wider and dimmer one first. Both must come before the lamp, or they
    // would cover it.
    b.disc(1.5, 2.2, 1.05, 0.8, 0xff515580);  // what it throws on the wall
    b.disc(1.5, 2.28, 0.6, 0.5, 0xff7b6f83);
    b.rect(1.5 - 0.19, 1.98, 0.38, 0.6, flat(night, 0));
    b.rect(1.5 - 0.15, 2.02, 0.3, 0.52, lit(gold, 3)), b.rect(1.5 - 0.15, 2.2, 0.3, 0.22, lit(gold, 4));
}
// Frosted glass; whatever grows outside shows as a shadow, and by night the lights of the city behind it.
struct Outside {
    Colour air, bright_air, bough, blossom, hill, far_hill;
};
constexpr Outside by_day{lit(neon, 3), lit(neon, 4), lit(sakura, 2), lit(sakura, 3), lit(neon, 1), lit(neon, 2)},
    by_night{lit(night, 2), lit(violet, 1), lit(violet, 2), lit(violet, 3), lit(night, 0), lit(night, 1)};

// x, y, w and h are those of the pane; the frame reaches 0.13 further on each side, so a caller
// must leave that much wall around it.
void glass(Board& b, double x, double y, double w, double h, int seed, const Outside& seen) {
    b.rect(x - 0.13, y - 0.13, w + 0.26, h + 0.26, flat(night, 1));
    b.rect(x, y, w, h, seen.air);
    b.each([&](double u, double v, Colour before) {
        if (u < x || v < y || u >= x + w || v >= y + h) return before;
        // Where noise gives 0.5, a pane from 1.2 that is 1.6 high has its near hill up to 1.725
        // and its boughs from 2.35.
        const double hill = y + 0.35 + 0.35 * noise(u * 1.3, 0, seed),
                     bough = y + h - 0.15 - 0.6 * noise(u * 1.7, 3, seed);
        // The order of these tests is what lies in front: boughs, near hill, far hill, then air,
        // which brightens above 0.55 of the height. Noise at a much finer scale frays the lower
        // edge of the boughs.
        if (v > bough + 0.12 * noise(u * 9, v * 9, seed)) return v > bough + 0.22 ? seen.blossom : seen.bough;
        if (v < hill) return seen.hill;
        if (v < hill + 0.5 * noise(u * 2.1, 9, seed + 1)) return seen.far_hill;
        return v > y + h * 0.55 ? seen.bright_air : before;
    });
    // The sill goes on last and covers the frame's lower edge.
    b.rect(x - 0.13, y - 0.2, w + 0.26, 0.09, flat(stone, 4));
}
// A panel holds a plain function that takes just a board, so the view outside is a template
// argument instead of a second parameter. The objects it refers to must therefore have static
// storage, as by_day and by_night do.
template <const Outside& seen>
void hall_window(Board& b) {
    hall(b);
    glass(b, 0.35, 1.2, 2.3, 1.6, 5, seen);
    // The bars stand in front of the view, so they have to follow the glass.
    for (const double x : {1.12, 1.84}) b.rect(x, 1.2, 2 * texel, 1.6, flat(night, 1));
}
// Layers from back to front: surround, stone frame, dark shaft, doors. The leaves span 0.72 to
// 1.48 and 1.52 to 2.28, and the shaft left visible between them is the slit where they meet.
void lift(Board& b, int floor, Colour metal, Colour shine, Colour dark) {
    b.rect(0.42, 0, 2.16, 2.75, flat(night, 0));
    b.rect(0.5, 0, 2.0, 2.67, flat(stone, 3)), b.rect(0.5, 0, 0.08, 2.67, flat(stone, 4));
    b.rect(0.66, 0, 1.68, 2.5, flat(night, 0));
    b.rect(0.72, 0, 0.76, 2.44, metal), b.rect(1.52, 0, 0.76, 2.44, metal);
    for (const double x : {0.72, 1.52}) {
        b.rect(x, 0, 2 * texel, 2.44, shine), b.rect(x + 0.76 - texel, 0, texel, 2.44, dark);
        b.frame(x + 0.17, 0.35, 0.42, 1.75, texel, dark);
        b.rect(x + 0.25, 1.5, 0.26, 0.52, shine);
    }
    b.rect(0.98, 2.72, 1.04, 0.42, flat(night, 0));
    // One digit and the closing zero, so the floor has to be from 0 to 9.
    const char digit[2] = {static_cast<char>('0' + floor), 0};
    b.write(1.2, 2.81, digit, lit(neon, 4));
    // An arrow pointing up: rows of 7, 5, 3 and 1 texels, each moved in by one.
    for (int i = 0; i < 4; i++) b.rect(1.6 + i * texel, 2.83 + i * texel, (7 - 2 * i) * texel, texel, lit(neon, 3));
    b.rect(2.68, 1.05, 0.2, 0.42, flat(night, 0));
    b.rect(2.74, 1.3, 0.09, 0.09, lit(neon, 3)), b.rect(2.74, 1.12, 0.09, 0.09, lit(gold, 3));
}
// Paints only the lift, so the room's own wall has to be painted first. The callers give floors 1
// to 5, from hall to hut.
void golden_lift(Board& b, int floor) { lift(b, floor, flat(gold, 2), flat(gold, 3), flat(gold, 1)); }
void hall_lift(Board& b) { hall(b), golden_lift(b, 1); }

void hall_sign(Board& b) {
    hall(b);
    // A lighter patch behind the flower, wider than its radius of 0.98, so that it seems to shine
    // on the wall.
    b.disc(1.5, 1.95, 1.42, 1.1, 0xff4a5a85);
    paint_flower(b, 1.5, 1.95, 0.98, flat(night, 0));
}
void hall_clock(Board& b) {  // always five to lunch
    hall(b);
    b.disc(1.5, 2.05, 0.72, 0.72, flat(night, 0)), b.disc(1.5, 2.05, 0.64, 0.64, flat(gold, 2));
    b.disc(1.5, 2.05, 0.55, 0.55, lit(cloth, 4));
    // Twelve marks; those at the quarters, where i divides by three, are darker.
    for (int i = 0; i < 12; i++) {
        const double x = 1.5 + 0.46 * cosine(i * 30), y = 2.05 + 0.46 * sine(i * 30);
        b.rect(x - texel, y - texel, 2 * texel, 2 * texel, flat(night, i % 3 ? 3 : 0));
    }
    // The long hand goes up 0.04 and left 0.022 a step, about 29 degrees before the top, which is
    // five minutes. The short one is thicker and red, and being painted later lies over it.
    for (int i = 0; i < 8; i++) b.rect(1.5 - i * 0.022, 2.05 + i * 0.04, 2 * texel, 2 * texel, flat(night, 0));
    for (int i = 0; i < 6; i++) b.rect(1.5 - i * 0.012, 2.05 + i * 0.035, 3 * texel, 2 * texel, flat(ember, 2));
}
// Those who founded the company; one of them got in by mistake.
void portrait(Board& b, double x, Ramp ground, int who) {
    b.rect(x, 1.35, 0.95, 1.3, flat(gold, 1)),
        b.rect(x + texel, 1.35 + texel, 0.95 - 2 * texel, 1.3 - 2 * texel, flat(gold, 2));
    b.rect(x + 0.12, 1.47, 0.71, 1.06, flat(ground, 1)), b.rect(x + 0.12, 2.0, 0.71, 0.53, flat(ground, 2));
    const double middle = x + 0.475;
    if (who == 0) {  // square, with an aerial
        b.rect(middle - 0.24, 1.47, 0.48, 0.34, flat(ember, 2)),
            b.rect(middle - 0.21, 1.78, 0.42, 0.36, flat(stone, 4));
        b.rect(middle - 0.15, 1.88, 0.3, 0.17, flat(night, 0)),
            b.rect(middle - texel / 2, 2.14, texel, 0.17, flat(stone, 1));
        for (const double eye : {-0.1, 0.06}) b.rect(middle + eye, 1.93, texel, 2 * texel, lit(neon, 3));
    } else if (who == 1) {  // a cat, in a collar
        b.disc(middle, 1.52, 0.27, 0.24, flat(night, 2)), b.disc(middle, 1.93, 0.22, 0.2, flat(gold, 3));
        // Ears from four rows, each a texel narrower than the one below, centred 0.13 to either
        // side of the middle.
        for (const int side : {-1, 1})
            for (int i = 0; i < 4; i++)
                b.rect(middle + side * 0.13 - (4 - i) * texel / 2, 2.06 + i * texel, (4 - i) * texel, texel,
                       flat(gold, 2));
        for (const double eye : {-0.1, 0.06}) b.rect(middle + eye, 1.93, texel, 2 * texel, flat(night, 0));
        b.rect(middle - 0.2, 1.7, 0.4, texel, flat(ember, 2)),
            b.rect(middle - texel / 2, 1.86, texel, texel, flat(sakura, 2));
    } else {
        b.disc(middle, 1.68, 0.29, 0.26, flat(leaf, 2)), b.disc(middle - 0.05, 1.76, 0.2, 0.16, flat(leaf, 3));
        for (const double eye : {-0.13, 0.05}) b.rect(middle + eye, 1.66, 2 * texel, 3 * texel, flat(night, 0));
    }
}
void hall_founders(Board& b) { hall(b), portrait(b, 0.35, violet, 0), portrait(b, 1.7, neon, 1); }
void hall_slime(Board& b) { hall(b), portrait(b, 1.02, sakura, 2); }
void hall_notes(Board& b) {  // what is on in the house
    hall(b);
    b.rect(0.3, 1.25, 2.4, 1.5, flat(earth, 1)), b.rect(0.38, 1.33, 2.24, 1.34, flat(earth, 3));
    constexpr Ramp paper[5] = {cloth, sakura, gold, neon, cloth};
    // Sheets 0.34 wide at a spacing of 0.42, so they never overlap; the last ends at 2.5, before
    // the board's edge at 2.62. Height, length and writing vary with chance.
    for (int i = 0; i < 5; i++) {
        const double x = 0.48 + i * 0.42, y = 1.45 + 0.35 * chance(i, 3), tall = 0.45 + 0.2 * chance(i, 5);
        b.rect(x, y, 0.34, tall, flat(paper[i], 3 + i % 2)),
            b.rect(x + 0.15, y + tall - texel, 2 * texel, 2 * texel, flat(ember, 2));
        for (int line = 0; line < 4; line++)
            b.rect(x + texel, y + 0.06 + line * 0.09, 0.16 + 0.1 * chance(i, line), texel, flat(night, 3));
    }
}

// ---------------------------------------------------------------- canteen
void kitchen(Board& b) {
    wall(b, flat(earth, 4), flat(neon, 1), 1.1, flat(cloth, 4), lit(gold, 3));
    // Four rows of 0.235 fill the wall from the skirting up to 1.11. Twelve tiles to a panel is an
    // even number, so the chequer runs on unbroken into the next one.
    for (int j = 0; j < 4; j++)
        for (int i = 0; i < 12; i++) {
            b.rect(i * 0.25, 0.17 + j * 0.235, 0.25, 0.235, (i + j) % 2 ? flat(neon, 1) : 0xff18788f);
            b.rect(i * 0.25, 0.17 + j * 0.235, texel, 0.235, flat(neon, 0));
        }
    // The seam ends at 3.05, exactly where the dark band under the ledge begins.
    b.rect(0, 1.18, texel, 1.87, flat(earth, 3));
}
void kitchen_lift(Board& b) { kitchen(b), golden_lift(b, 2); }
void kitchen_menu(Board& b) {
    kitchen(b);
    b.rect(0.25, 1.4, 2.5, 1.45, flat(earth, 1)), b.rect(0.35, 1.5, 2.3, 1.25, flat(night, 0));
    b.write(0.5, 2.38, "TODAY", flat(sakura, 3));
    // Four dishes of differing length, each with its price in a straight column at 1.6.
    for (int i = 0; i < 4; i++) {
        b.rect(0.5, 2.12 - i * 0.16, 0.9 - 0.2 * chance(i, 4), 2 * texel, flat(cloth, 3));
        b.rect(1.6, 2.12 - i * 0.16, 0.2, 2 * texel, flat(gold, 3));
    }
    b.disc(2.22, 1.88, 0.3, 0.2, flat(cloth, 4)), b.disc(2.22, 1.98, 0.24, 0.13, flat(gold, 3));
    b.rect(2.08, 2.2, texel, 0.25, flat(cloth, 2)), b.rect(2.25, 2.24, texel, 0.3, flat(cloth, 2));
}
void kitchen_hatch(Board& b) {  // the cook's side, full of steam and pans
    kitchen(b);
    b.rect(0.2, 1.2, 2.6, 1.6, flat(earth, 1)), b.rect(0.3, 1.3, 2.4, 1.4, lit(gold, 2));
    b.rect(0.3, 2.1, 2.4, 0.6, lit(gold, 3)), b.rect(0.3, 2.42, 2.4, 0.08, flat(earth, 1));
    // Pans hang from the bar at 2.42, their handles 0.22 long; copper-red and grey ones take
    // turns.
    for (int i = 0; i < 5; i++) {
        const double x = 0.55 + i * 0.47;
        b.rect(x, 2.2, texel, 0.22, flat(earth, 0)),
            b.disc(x, 2.12, 0.15, 0.13, flat(i % 2 ? ember : stone, i % 2 ? 1 : 1));
    }
    b.rect(0.5, 1.3, 0.65, 0.4, flat(stone, 2)), b.rect(0.5, 1.62, 0.65, 0.08, flat(stone, 4));
    b.rect(1.6, 1.3, 0.8, 0.3, flat(stone, 1)), b.rect(1.6, 1.54, 0.8, 0.08, flat(stone, 3));
}
// Made like the hall's window, but with another seed, so that the hills outside aren't the same
// ones.
template <const Outside& seen>
void kitchen_window(Board& b) {
    kitchen(b);
    glass(b, 0.45, 1.45, 2.1, 1.3, 11, seen);
    b.rect(1.46, 1.45, 2 * texel, 1.3, flat(night, 1));
}
void kitchen_shelf(Board& b) {  // jars, plates, and one cup that is missing
    kitchen(b);
    constexpr Ramp jar[5] = {ember, gold, leaf, sakura, violet};
    for (int j = 0; j < 3; j++) {
        const double y = 1.45 + j * 0.5;
        b.rect(0.3, y - 0.08, 2.4, 0.08, flat(earth, 1)), b.rect(0.3, y - texel, 2.4, texel, flat(earth, 2));
        for (int i = 0; i < 8; i++) {
            const double x = 0.4 + i * 0.29;
            // Leaves the sixth place on the middle shelf empty. That shelf holds the cups and
            // plates; the other two hold jars.
            if (i == 5 && j == 1) continue;
            if (j == 1) {
                b.disc(x + 0.09, y + 0.13, 0.12, 0.13, flat(neon, 3)),
                    b.disc(x + 0.09, y + 0.13, 0.07, 0.08, flat(cloth, 4));
                continue;
            }
            // Adding the shelf's number shifts the colours, so that the same jar doesn't stand
            // right above its like.
            b.rect(x, y, 0.19, 0.24, flat(jar[(i + j) % 5], 2)),
                b.rect(x, y, 2 * texel, 0.24, flat(jar[(i + j) % 5], 3));
            b.rect(x, y + 0.24, 0.19, 2 * texel, flat(cloth, 3));
        }
    }
}
void kitchen_fish(Board& b) {  // painted by the cook
    kitchen(b);
    b.rect(0.45, 1.45, 2.1, 1.3, flat(earth, 1)), b.rect(0.55, 1.55, 1.9, 1.1, flat(neon, 1));
    for (int i = 0; i < 3; i++) b.rect(0.7 + i * 0.55, 1.68 + 0.3 * i, 0.4, texel, flat(neon, 2));
    b.disc(1.42, 2.1, 0.52, 0.3, flat(ember, 3)), b.disc(1.36, 2.05, 0.4, 0.18, flat(gold, 3));
    // The tail: strips that grow by 0.09 and stay centred on 2.1, from nothing at the body to 0.54
    // at the end.
    for (int i = 0; i < 7; i++) b.rect(1.88 + i * texel, 2.1 - i * 0.045, texel, i * 0.09, flat(ember, 2));
    b.disc(1.13, 2.17, 0.07, 0.07, flat(cloth, 4)), b.disc(1.12, 2.17, 0.035, 0.035, flat(night, 0));
    for (int i = 0; i < 3; i++) b.rect(1.35 + i * 0.14, 2.0, texel, 0.22, flat(ember, 2));
}

// ---------------------------------------------------------------- server hall
void vault(Board& b) {
    // Both halves have one colour, so that the trim at 0.5 is all that parts them.
    wall(b, flat(night, 2), flat(night, 2), 0.5, flat(night, 3), lit(neon, 2));
    b.rect(0, 0.17, texel, 2.88, flat(night, 1)), b.rect(1.5, 0.6, texel, 2.45, flat(night, 1));
    // Pipes come after the seams because they run in front of them; the lighter texel near the
    // upper edge makes each look round.
    b.rect(0, 2.62, 3, 0.1, flat(night, 1)), b.rect(0, 2.7, 3, texel, flat(night, 3));  // a pipe
    b.rect(0, 2.45, 3, 0.1, flat(violet, 1)), b.rect(0, 2.53, 3, texel, flat(violet, 2));
}
void vault_lift(Board& b) { vault(b), golden_lift(b, 3); }
void vault_screen(Board& b) {
    vault(b);
    b.rect(0.2, 0.9, 2.6, 1.5, flat(night, 0)), b.rect(0.3, 1.0, 2.4, 1.3, lit(neon, 0));
    // Bars 0.1 wide every 0.155, the last ending at 2.535, inside the screen's 2.7. Each gets a
    // bright cap on top of its height.
    for (int i = 0; i < 14; i++) {
        const double h = 0.15 + 0.75 * noise(i * 0.5, 1, 8);
        b.rect(0.42 + i * 0.155, 1.1, 0.1, h, lit(neon, 2)),
            b.rect(0.42 + i * 0.155, 1.1 + h, 0.1, 2 * texel, lit(neon, 4));
    }
    b.rect(0.42, 2.14, 0.7, 2 * texel, lit(sakura, 3));
}
void vault_fan(Board& b) {
    vault(b);
    b.disc(1.5, 1.5, 0.82, 0.82, flat(night, 0));
    b.each([](double u, double v, Colour before) {
        const double p = u - 1.5, q = v - 1.5, d = std::sqrt(p * p + q * q);
        // Outside the blades the dark ring stays as painted; within 0.15 is the hub. This also
        // keeps the middle out of the comparison with d below.
        if (d > 0.74 || d < 0.15) return d <= 0.15 ? flat(stone, 3) : before;
        for (int k = 0; k < 5; k++) {
            // a / d is the cosine of the angle to the blade's axis: above 0.86 is within some 31
            // degrees of it, above 0.96 within 16, the lighter ridge. The axis turns by 55 degrees
            // for each metre outward, which bends the blades.
            const double a = p * cosine(k * 72 + d * 55) + q * sine(k * 72 + d * 55);
            if (a > d * 0.86) return a > d * 0.96 ? flat(night, 4) : flat(night, 3);
        }
        return lit(neon, 0);
    });
}
void vault_tubes(Board& b) {  // thoughts on their way up
    vault(b);
    constexpr Ramp glow[3] = {neon, violet, sakura};
    for (int i = 0; i < 3; i++) {
        const double x = 0.55 + i * 0.75;
        b.rect(x - 0.08, 0.3, 0.56, 2.1, flat(night, 0)), b.rect(x, 0.38, 0.4, 1.94, lit(glow[i], 0));
        b.rect(x + 0.08, 0.38, 0.1, 1.94, lit(glow[i], 1));
        // Bubbles keep 0.12 to 0.28 from the left of a tube 0.4 wide, so with their radius of 0.06
        // they never touch the glass at the sides. The last number given to chance keeps height
        // and place independent.
        for (int k = 0; k < 6; k++) {
            const double y = 0.45 + 1.7 * chance(i, k, 3);
            b.disc(x + 0.12 + 0.16 * chance(i, k, 4), y, 0.06, 0.08, lit(glow[i], k % 2 ? 3 : 2));
        }
    }
}
void vault_plan(Board& b) {  // the house cut open, all its floors alight
    vault(b);
    b.rect(0.5, 0.8, 2.0, 1.75, flat(night, 0)), b.rect(0.58, 0.88, 1.84, 1.59, lit(night, 1));
    // The lowest floor is 1.5 wide and the four above it 0.8, one every 0.28. The third, this
    // hall's own by the number on its lift, has rose lights instead of gold.
    for (int i = 0; i < 5; i++) {
        const double wide = i == 0 ? 1.5 : 0.8, y = 0.98 + i * 0.28;
        b.frame(1.5 - wide / 2, y, wide, 0.25, texel, lit(neon, 2));
        for (int k = 0; k < 3; k++)
            b.rect(1.26 + k * 0.18, y + 0.08, 2 * texel, 2 * texel, lit(i == 2 ? sakura : gold, 3));
    }
}

// ---------------------------------------------------------------- observatory
void dome(Board& b) {
    wall(b, flat(violet, 0), flat(violet, 1), 0.8, flat(gold, 2), lit(violet, 3));
    // In two pieces, so that the seam doesn't cut through the golden rail at 0.8.
    b.rect(0, 0.17, texel, 0.63, flat(violet, 0)), b.rect(0, 0.9, texel, 2.1, 0xff221840);
}
void dome_lift(Board& b) { dome(b), golden_lift(b, 4); }
// A star is set only on pixels that shine, which the sky does and the frame does not. So the sky
// must be there first, and bars that cross it have to come after.
void stars(Board& b, double x, double y, double w, double h, int seed) {
    for (int i = 0; i < 46; i++) {
        const double u = x + w * chance(i, seed, 1), v = y + h * chance(i, seed, 2);
        // Every ninth is large, about two texels across; the rest light up only within half a
        // texel of their place.
        const bool large = i % 9 == 0;
        const Colour c = i % 5 == 0 ? lit(gold, 3) : i % 7 == 0 ? lit(sakura, 3) : lit(cloth, large ? 4 : 2);
        b.each([&](double p, double q, Colour before) {
            const double a = std::fabs(p - u), e = std::fabs(q - v);
            return (before & 0xff000000) == shining && a < texel && e < texel &&
                           (large || (a < texel / 2 && e < texel / 2))
                       ? c
                       : before;
        });
    }
}
void dome_window(Board& b) {  // one half of a wide arch; the other is its mirror
    dome(b);
    b.each([](double u, double v, Colour before) {
        // An ellipse around 1.5 whose upper half is 1.45 high. Below 1.5 the height counts as
        // nothing, so the sides run straight down to 0.95.
        const double a = (u - 1.5) / 1.42, e = v < 1.5 ? 0 : (v - 1.5) / 1.45, d = std::sqrt(a * a + e * e);
        if (v < 0.95 || d > 1) return before;
        // The golden frame is the outermost 0.07 of the shape and its foot up to 1.02. At u 1.5, v
        // 2.9 gives d 0.966, which is frame.
        if (d > 0.93 || v < 1.02) return flat(gold, 1);
        // Coordinates are mixed so that the clouds drift at a slant; two thresholds make them
        // violet in two strengths over the night.
        const double glow = noise(u * 0.9 + v * 0.5, v * 1.6 - u * 0.6, 4);
        return glow > 0.66 ? lit(violet, 2) : glow > 0.5 ? lit(violet, 1) : lit(night, v > 1.7 ? 0 : 1);
    });
    stars(b, 0.1, 1.0, 2.8, 1.95, 3);
    b.rect(1.46, 1.0, 2 * texel, 1.95, flat(gold, 1));
}
void dome_chart(Board& b) {
    dome(b);
    b.rect(0.5, 1.05, 2.0, 1.7, flat(earth, 1)), b.rect(0.58, 1.13, 1.84, 1.54, flat(earth, 4));
    // Orbits at 0.2, 0.4 and 0.6 from the middle. The bodies below are placed on them: the blue
    // one is 0.4 out, the red one 0.403 and the violet one 0.61.
    for (int i = 1; i < 4; i++)
        b.each([&](double u, double v, Colour before) {
            const double p = u - 1.5, q = v - 1.9, d = std::sqrt(p * p + q * q);
            return std::fabs(d - i * 0.2) < texel / 2 ? flat(earth, 2) : before;
        });
    b.disc(1.5, 1.9, 0.1, 0.1, flat(gold, 2)), b.disc(1.9, 1.9, 0.07, 0.07, flat(neon, 1));
    b.disc(1.3, 1.55, 0.08, 0.08, flat(ember, 2)), b.disc(1.15, 2.4, 0.09, 0.09, flat(violet, 2));
}
void dome_slime(Board& b) {  // a constellation that no book knows
    dome_window(b);
    constexpr double star[9][2] = {{0.75, 1.35}, {0.8, 1.75},  {1.1, 2.1},   {1.5, 2.22}, {1.9, 2.1},
                                   {2.2, 1.75},  {2.25, 1.35}, {1.25, 1.65}, {1.75, 1.65}};
    // Closes the outline along the bottom, from the first star to the seventh.
    b.rect(0.75, 1.35, 1.5, texel, lit(gold, 1));
    // Links the first seven stars in their order by dots a twentieth of the way apart. The last
    // two are the eyes and stay unlinked.
    for (int i = 0; i < 6; i++)
        for (double t = 0; t < 1; t += 0.05)
            b.rect(mix(star[i][0], star[i + 1][0], t), mix(star[i][1], star[i + 1][1], t), texel, texel, lit(gold, 1));
    for (const auto& [x, y] : star) b.rect(x - texel, y - texel, 3 * texel, 3 * texel, lit(gold, 4));
}

// ---------------------------------------------------------------- roof garden
// Houses far below the roof, hazy like the city behind them; what is seen between them is the colour beyond.
struct HouseRow {
    double wide, low, high;
    Colour wall, edge, pane, garden;
    double lit;  // so many of its windows
};
using Houses = std::array<HouseRow, 2>;
constexpr Houses day_houses{{{0.6, 2.2, 3.15, 0xfe9fb1df, 0xfeb4c3e8, 0xfec6d2ef, 0xfee3a9c4, 0.5},
                             {0.75, 1.0, 2.3, 0xfe8fa6d8, 0xfea6b8e2, 0xfef3d9b0, 0xfe7fae9c, 0.5}}},
    night_houses{{{0.6, 2.2, 3.15, 0xfe3f3f80, 0xfe50508f, 0xfeb998ec, 0xfe5c4688, 0.4},
                  {0.75, 1.0, 2.3, 0xfe2b3268, 0xfe394079, 0xfeffd98a, 0xfe2f4a70, 0.4}}};

template <int seed, const Houses& rows>
void roofs(Board& b) {
    // Starts from an empty picture of the same size, so that whatever isn't a house lets the
    // colour beyond through.
    b.art = Picture(b.art.width, b.art.height);
    for (int k = 0; k < 2; k++)
        for (double x = 0; x < 2.9; x += rows[k].wide) {
            const int i = whole(x / rows[k].wide);
            // Seed and indices are the same by day and by night, so both pictures have the same
            // houses.
            const double top = mix(rows[k].low, rows[k].high, chance(i, seed, k)), wide = rows[k].wide;
            b.rect(x, 0, wide, top, rows[k].wall), b.rect(x, top - texel, wide, 2 * texel, rows[k].edge);
            b.rect(x, 0, texel, top, rows[k].edge);
            if (chance(i, seed, k + 2) > 0.6) b.rect(x + 0.2, top, 0.2, 0.12, rows[k].wall);  // a tank
            if (chance(i, seed, k + 4) > 0.7) b.rect(x + 0.08, top + texel, wide - 0.16, 2 * texel, rows[k].garden);
            // Three rows of three windows, in whole-number division: n 7 is the third row, second
            // column, 0.42 lower and 0.17 to the right of the first. A share of 0.4 lights those
            // whose chance is above 0.6; windows at 0.1 or lower are left out.
            for (int n = 0; n < 9; n++)
                if (const double y = top - 0.25 - n / 3 * 0.21; y > 0.1 && chance(i, n, seed + k) > 1 - rows[k].lit)
                    b.rect(x + 0.13 + n % 3 * 0.17, y, 2 * texel, 2 * texel, rows[k].pane);
        }
}
void railing(Board& b) {
    // Cleared first, so that one sees through between the bars.
    b.art = Picture(b.art.width, b.art.height);
    for (int i = 0; i < 8; i++) b.rect(i * 0.375 + 0.15, 0.1, 2 * texel, 0.85, flat(cloth, 1));
    b.rect(0, 0.1, 3, 2 * texel, flat(cloth, 1));
    b.rect(0, 0.95, 3, 0.09, flat(cloth, 3)), b.rect(0, 0.95, 3, texel, flat(cloth, 1));
    // The thick post stands at the left end only; the next panel brings the one at the right.
    b.rect(0, 0, 0.12, 1.1, flat(cloth, 3)), b.rect(0.08, 0, texel, 1.1, flat(cloth, 1));
}
void hall_door(Board& b) {  // the way out
    hall(b);
    b.rect(0.3, 0, 2.4, 2.85, flat(night, 1)), b.rect(0.4, 0, 2.2, 2.75, flat(stone, 4));
    b.rect(0.6, 0, 1.8, 2.55, lit(gold, 3)), b.rect(0.6, 1.5, 1.8, 1.05, lit(gold, 4)),
        b.rect(1.46, 0, 2 * texel, 2.55, flat(night, 1));
    // Handles to either side of the bar where the two wings meet.
    for (const double x : {1.2, 1.68}) b.rect(x, 0.9, 2 * texel, 0.5, flat(gold, 1));
}
void hut(Board& b) {
    wall(b, flat(stone, 2), flat(stone, 1), 0.5, flat(stone, 3), lit(gold, 3));
    // Grooves every 0.3, from 0.7 up to 2.8, between the trim and the dark band.
    for (int i = 0; i < 8; i++) b.rect(0, 0.7 + i * 0.3, 3, texel, flat(stone, 1));
}
void hut_lift(Board& b) { hut(b), golden_lift(b, 5); }

}  // namespace

// A plan finds panels here by name, so a new painter needs its row before a floor can use it;
// among equal names the first would win. Plans keep pointers into this list, which is built once,
// on the first call, and must not change afterwards. A name can't contain spaces, since lines are
// read word by word, nor be "|" or "-", which have their own meaning there.
const std::vector<Panel>& panels() {
    static const std::vector<Panel> all = {{"hall", hall},
                                           {"hall-lamp", hall_lamp},
                                           {"hall-window", hall_window<by_day>, false, hall_window<by_night>},
                                           {"hall-sign", hall_sign},
                                           {"hall-lift", hall_lift},
                                           {"hall-door", hall_door},
                                           {"hall-clock", hall_clock},
                                           {"hall-founders", hall_founders},
                                           {"hall-slime", hall_slime},
                                           {"hall-notes", hall_notes},
                                           {"kitchen-shelf", kitchen_shelf},
                                           {"kitchen-fish", kitchen_fish},
                                           {"vault-tubes", vault_tubes},
                                           {"vault-plan", vault_plan},
                                           {"dome-slime", dome_slime},
                                           {"kitchen", kitchen},
                                           {"kitchen-menu", kitchen_menu},
                                           {"kitchen-hatch", kitchen_hatch},
                                           {"kitchen-window", kitchen_window<by_day>, false, kitchen_window<by_night>},
                                           {"kitchen-lift", kitchen_lift},
                                           {"vault", vault},
                                           {"vault-screen", vault_screen},
                                           {"vault-fan", vault_fan},
                                           {"vault-lift", vault_lift},
                                           {"dome", dome},
                                           {"dome-window", dome_window},
                                           {"dome-chart", dome_chart},
                                           {"dome-lift", dome_lift},
                                           {"hut", hut},
                                           {"hut-lift", hut_lift},
                                           {"railing", railing, true},
                                           {"roofs", roofs<3, day_houses>, false, roofs<3, night_houses>},
                                           {"roofs-2", roofs<8, day_houses>, false, roofs<8, night_houses>}};
    return all;
}

}  // namespace art::rooms
