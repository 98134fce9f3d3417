// Swings tell the weapon, hits tell what was struck. A hit is always the heavier of the two: it has the low end.
#include "art/sound/cues.h"
#include "art/sound/parts.h"

namespace sound {
namespace {

// What makes the variants of a blow differ: five pitches, none of which lies beside the one before.
double turn(int variant) {
    static constexpr double turns[] = {1, 1.09, 0.93, 1.16, 0.87};
    return turns[variant % 5];
}

// Cloth that beats in the wind of a quick arm or leg.
Mono flap(Mono m, double beats) {
    for (std::size_t i = 0; i < m.size(); ++i)
        m[i] *= static_cast<float>(0.15 + 0.85 * std::abs(sine(beats / 2 * i / m.size())));
    return m;
}
Mono punch(int v) {
    Mono m = flap(whoosh(0.15, 240, 620 + 60 * v, 41 + v, 1.1), 3);
    add(m, scrape(0.035, 1500 + 150 * v, 0.8, 44 + v, 0.003), 0.5, 0.085);  // the sleeve stops
    return m;
}
Mono kick_swing(int v) {
    Mono m = flap(whoosh(0.30, 150, 420 + 50 * v, 47 + v, 1.0), 7);
    add(m, whoosh(0.16, 300, 1100, 49 + v), 0.35, 0.12);
    return m;
}

// An edge that sings: steel has no clean harmonics.
Mono steel(double hertz, double seconds, double rise) {
    Mono m = struck(
        hertz, seconds * 1.3,
        {{1, 0.5, seconds}, {1.51, 0.45, seconds * 0.8}, {2.27, 0.3, seconds * 0.6}, {3.41, 0.16, seconds * 0.4}});
    soften_ends(m, rise, 0.05);
    return m;
}
Mono swing(int v) {
    Mono m = whoosh(0.19, 900, 2600 * turn(v), 53 + v, 1.4);
    add(m, steel(1480 * turn(v + 2), 0.16, 0.03), 0.7, 0.05);
    return m;
}
Mono blaster(int v) {  // a cork, a soft breath, and the round thing on its way
    Mono m = glide(330 + 30 * v, 820 + 60 * v, 0.05, 0.055);
    shape(m, {0.002, 0.09, 0, 0.02}, 0.05);
    add(m, thump(210, 85, 0.12), 0.8);
    Mono away = glide(620 + 40 * v, 240, 0.30, 0.26);
    shape(away, {0.02, 0.24, 0, 0.05}, 0.25);
    add(m, away, 0.22, 0.045);
    add(m, scrape(0.14, 1100, 0.7, 77 + v, 0.008), 0.35, 0.01);
    return m;
}

// What is heard of a hit on a small speaker, which has nothing below 300 Hz.
Mono knock(double hertz) {
    Mono m = struck(hertz, 0.12, {{1, 0.9, 0.075}, {1.58, 0.55, 0.05}, {2.71, 0.3, 0.03}});
    soften_ends(m, 0.0005, 0.02);
    return m;
}
Mono body_hit(int v) {  // a padded thud
    Mono m = thump(300 * turn(v), 88, 0.16);
    scale(m, 0.6);
    add(m, knock(360 * turn(v)), 0.55);
    add(m, scrape(0.075, 950 + 90 * v, 0.7, 73 + v, 0.001), 2.4);
    add(m, scrape(0.012, 3000, 0.7, 173 + v, 0.0005));
    soften_ends(m, 0.0005, 0.02);
    return m;
}
Mono blade_hit(int v) {  // the same weight behind an edge
    Mono m = thump(320 * turn(v), 92, 0.15);
    scale(m, 0.6);
    add(m, knock(440 * turn(v)), 0.55);
    add(m, scrape(0.014, 4200 + 250 * v, 0.7, 79 + v, 0.0005), 2);
    add(m, scrape(0.10, 1500 + 110 * v, 0.7, 82 + v, 0.002), 2.4);
    add(m, steel(1180 * turn(v), 0.2, 0.002), 0.25);
    return m;
}
// Struck things; they sound with body-hit or blade-hit.
Mono slime_hit(int v) {  // wet and round: in, and out again
    Mono m = glide(620 + 40 * v, 210, 0.09, 0.10);
    Mono back = glide(220, 560 + 45 * v, 0.16, 0.15);
    shape(back, {0.02, 0.20, 0.1, 0.04}, 0.13);
    soften_ends(m, 0.002, 0.02);
    add(m, back, 0.8, 0.085);
    Mono splash = hiss(0.16, 97 + v);
    sweep(splash, Filter::band, 700, 2400 + 200 * v, 0.15, 2);
    shape(splash, {0.006, 0.2, 0, 0.04}, 0.15);
    add(m, splash, 3.5, 0.01);
    return m;
}
Mono wood_hit(int v) {  // the dummy: a post, straw around it, and a creak as it swings back
    Mono m = thump(150, 75, 0.14);
    Mono post = struck(212 + 16 * v, 0.2, {{1, 0.9, 0.13}, {2.62, 0.6, 0.07}, {4.9, 0.3, 0.035}});
    soften_ends(post, 0.001, 0.03);
    add(m, post, 0.9);
    add(m, scrape(0.09, 1700, 0.6, 86 + v, 0.006), 0.5, 0.005);
    for (int i = 0; i < 4; ++i) add(m, scrape(0.018, 620 + 60 * i, 5, 88 + v + i, 0.003), 0.7, 0.16 + 0.028 * i);
    return m;
}

Mono bankai(int) {  // the theme's two fourths, faster and faster, into an open chord
    Mono m = phrase(reed, {{0, 57, 0.7}, {0.11, 62, 0.8}, {0.20, 64, 0.9}, {0.28, 69, 1}, {0.28, 74, 0.6}}, 0.35);
    add(m, phrase(bell, {{0.28, 81, 0.6}, {0.34, 86, 0.4}}, 0.4), 0.5);
    Mono rise = riser({440, 0.34, 1, 0.5, 5});
    add(m, rise, 0.5);
    add(m, thump(120, 45, 0.5), 0.9, 0.28);
    return in_room(m, 0.9, 0.3);
}
Mono power_down(int) {
    Mono m = phrase(reed, {{0, 69, 0.9}, {0.12, 64, 0.8}, {0.25, 62, 0.7}, {0.40, 57, 0.6}}, 0.22);
    add(m, whoosh(0.6, 250, 900, 83), 0.4);
    return in_room(m, 0.6, 0.25);
}

Mono hurt(int v) {  // two soft steps down, no scream
    Mono m = phrase(reed, {{0, 62 - v, 1}, {0.07, 57 - v, 0.8}}, 0.08);
    filter(m, Filter::low, 1800, 0.7);
    add(m, thump(170, 70, 0.14), 0.9);
    return m;
}
Mono death(int) {
    Mono m = phrase(keys, {{0, 69}, {0.22, 65, 0.9}, {0.46, 64, 0.8}, {0.74, 62, 0.9}, {0.74, 50, 0.8}}, 0.7);
    add(m, thump(90, 45, 0.5), 0.6, 0.74);
    return in_room(m, 1.2, 0.4);
}
Mono respawn(int) {
    Mono m = phrase(
        harp, {{0, 57, 0.7}, {0.08, 62, 0.75}, {0.16, 64, 0.8}, {0.24, 69, 0.9}, {0.32, 74, 1}, {0.40, 78, 0.8}}, 0.5);
    add(m, phrase(music_box, {{0.48, 81, 0.6}}, 0.4));
    return in_room(m, 1.0, 0.35);
}

}  // namespace

std::vector<Cue> fights() {
    return {{"punch", -30, 3, punch, 1},
            {"kick", -29, 2, kick_swing, 1},
            {"swing", -30, 5, swing, 1},
            {"blaster", -28, 2, blaster, 1},
            {"body-hit", -26, 5, body_hit, 2, 60},
            {"blade-hit", -26, 5, blade_hit, 2, 60},
            {"slime-hit", -34, 3, slime_hit, 2, 60},
            {"wood-hit", -26, 2, wood_hit, 2, 60},
            {"bankai", -22, 1, bankai, 4},
            {"power-down", -25, 1, power_down, 4},
            {"hurt", -25, 2, hurt, 3, 120},
            {"death", -23, 1, death, 4},
            {"respawn", -24, 1, respawn, 4}};
}

}  // namespace sound
