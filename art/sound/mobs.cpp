// Whoever closes his eyes knows who is angry, and how long there is to step aside: every warning rises until it lands.
#include "art/sound/cues.h"
#include "art/sound/parts.h"

namespace sound {
namespace {

const Throat green{Form::triangle, 62, 620, 0.05, 1.2, 11};    // a round little wobble
const Throat blossom{Form::triangle, 74, 1150, 0.55, 0.2, 6};  // more breath than voice
const Throat horn{Form::pulse, 52, 1250, 0.1, 0.5, 27};        // stubborn, through the nose
const Throat ember{Form::saw, 45, 520, 1.8, 1.5, 33};          // hoarse, it crackles
const Throat king{Form::saw, 38, 330, 0.1, 0.4, 9};
const Throat foreman{Form::thin, 45, 1050, 0.2, 0.9, 31};  // speaks into a helmet

// Steps that climb, grow and come closer together until the time is up.
std::vector<Syllable> climb(int steps, double seconds, double from, double to) {
    std::vector<Syllable> words;
    auto when = [&](int step) {
        const double left = 1 - static_cast<double>(step) / steps;
        return seconds * (1 - left * std::sqrt(left));
    };
    for (int i = 0; i < steps; ++i) {
        const double part = static_cast<double>(i) / (steps - 1), note = mix(from, to, part);
        words.push_back(
            {when(i), (when(i + 1) - when(i)) * 0.92, note - 1, note + 2, 0.5 + 0.5 * part, 0.45 + 0.55 * part});
    }
    return words;
}
// Heard at once, strongest at the very end.
Mono grow(Mono m, double from = 0.4) {
    for (std::size_t i = 0; i < m.size(); ++i) {
        const double part = static_cast<double>(i) / m.size();
        m[i] *= static_cast<float>(from + (1 - from) * part * part);
    }
    soften_ends(m, 0.01, 0.02);
    return m;
}
Mono crackle(double seconds, int count, double hertz, unsigned seed) {
    Mono m(samples(seconds));
    Chance chance(seed);
    for (int i = 0; i < count; ++i) {
        const double at = (0.5 + 0.5 * chance()) * (seconds - 0.03), pitch = hertz * (1 + 0.4 * chance());
        add(m, scrape(0.012, pitch, 2, seed + i, 0.001), 0.6 + 0.4 * chance(), at);
    }
    return m;
}
Mono bubble(double from, double to, double seconds) {
    Mono m = glide(from, to, seconds, seconds);
    shape(m, {0.008, seconds, 0.1, 0.03}, seconds * 0.8);
    return m;
}
Mono drum_roll(int strokes, double seconds, double from, double to) {
    Mono m;
    for (const Syllable& s : climb(strokes, seconds, 0, 1)) {
        const double higher = 2 + s.from;  // an octave in all
        add(m, thump(from * higher, to * higher, 0.11), s.force, s.at);
    }
    m.resize(samples(seconds));
    return m;
}

Mono green_notice(int) { return say(green, {{0, 0.10, 0, 2}, {0.13, 0.17, 3, 10}}, 1); }
Mono green_warn(int) { return grow(say(green, {{0, 0.85, -5, 14}}, 2)); }
Mono green_hurt(int v) { return say(green, {{0, 0.13, 11.0 + v, 3}}, 3); }
Mono green_death(int) {
    Mono m = say(green, {{0, 0.16, 9, 7}, {0.17, 0.36, 6, -9, 0.7}}, 4);
    add(m, bubble(260, 620, 0.07), 0.5, 0.5);
    return m;
}

Mono blossom_notice(int) { return say(blossom, {{0, 0.07, 5, 5}, {0.09, 0.07, 5, 5}, {0.18, 0.2, 7, 3}}, 11); }
Mono blossom_warn(int) {  // draws breath after breath
    Mono m = say(blossom, climb(6, 1.05, -7, 9), 12);
    return m;
}
Mono blossom_hurt(int v) { return say(blossom, {{0, 0.05, 8, 12}, {0.06, 0.11, 12.0 - v, 7}}, 13); }
Mono blossom_death(int) {  // a sigh, and petals
    Mono m = say(blossom, {{0, 0.55, 7, -5, 0.6}}, 14);
    add(m, phrase(music_box, {{0.2, 90, 0.4}, {0.32, 86, 0.4}, {0.44, 81, 0.4}}, 0.1), 0.25);
    return m;
}

Mono horn_notice(int) { return say(horn, {{0, 0.09, -2, 0}, {0.12, 0.22, 5, 1}}, 21); }
Mono horn_warn(int) {  // scrapes the ground, each time sooner
    const auto steps = climb(4, 0.9, -3, 9);
    Mono m = say(horn, steps, 22);
    for (const Syllable& s : steps) add(m, scrape(0.07, 1900, 0.7, 23, 0.01), 0.5 * s.force, s.at);
    m.resize(samples(0.9));
    return m;
}
Mono horn_hurt(int v) { return say(horn, {{0, 0.06, 6, 6}, {0.07, 0.13, 3.0 + v, -3}}, 24); }
Mono horn_death(int) {
    return say(horn, {{0, 0.12, 7, 6}, {0.15, 0.12, 4, 3, 0.9, 0.85}, {0.31, 0.4, 1, -10, 0.5, 0.8}}, 25);
}

Mono ember_notice(int) {
    Mono m = say(ember, {{0, 0.36, -3, 7}}, 31);
    add(m, crackle(0.4, 10, 2600, 32), 0.35);
    return m;
}
Mono ember_warn(int) {  // a flame that is fed
    Mono m = say(ember, {{0, 1.1, -5, 14}}, 33), fire = hiss(1.1, 34);
    sweep(fire, Filter::band, 350, 2400, 1.1, 1.2);
    add(m, fire, 1.5);
    add(m, crackle(1.1, 34, 2900, 35), 0.9);
    return grow(m);
}
Mono ember_hurt(int v) {
    Mono m = say(ember, {{0, 0.16, 12.0 + v, 2}}, 36), flare = hiss(0.26, 37 + v);
    sweep(flare, Filter::band, 3000, 900, 0.24, 1.5);
    shape(flare, {0.004, 0.3, 0, 0.05}, 0.24);
    add(m, flare, 1.6, 0.02);
    return m;
}
Mono ember_death(int) {  // put out
    Mono m = say(ember, {{0, 0.3, 9, -6}}, 38), steam = hiss(0.6, 39);
    sweep(steam, Filter::band, 3400, 1300, 0.6, 1.2);
    shape(steam, {0.05, 0.6, 0, 0.1}, 0.55);
    add(m, steam, 0.8, 0.16);
    return m;
}

Mono slime_hop(int v) { return bubble(150 + 9 * v, 330 + 20 * v, 0.13); }
Mono slime_spawn(int) {
    Mono m = bubble(120, 260, 0.16);
    add(m, bubble(200, 420, 0.16), 0.8, 0.11);
    return m;
}
Mono slime_strike(int v) {  // all of it comes down at once
    Mono m = thump(200 + 15 * v, 62, 0.2), splash = hiss(0.3, 91 + v);
    sweep(splash, Filter::band, 2100, 420, 0.25, 1.1);
    shape(splash, {0.003, 0.28, 0, 0.05}, 0.28);
    add(m, splash, 0.9);
    for (int i = 0; i < 3; ++i) add(m, bubble(380 + 130 * i, 700 + 160 * i, 0.05), 0.3, 0.12 + 0.06 * i);
    return m;
}
Mono slime_death(int) {
    Mono m = bubble(420, 110, 0.25);
    add(m, phrase(marimba, {{0.12, 74, 0.4}, {0.19, 81, 0.35}}, 0.1), 0.4);
    return m;
}
Mono mob_death(int v) {  // puff, and three bubbles up
    Mono m = scrape(0.22, 700, 0.5, 89 + v, 0.006);
    add(m, thump(210, 60, 0.2), 0.8);
    add(m, phrase(marimba, {{0.07, 69 + v, 0.5}, {0.13, 74 + v, 0.5}, {0.19, 81 + v, 0.4}}, 0.1), 0.45);
    return m;
}
Mono slam(int v) {  // what weighs a ton lands
    Mono m = thump(120 - 8 * v, 38, 0.55);
    add(m, thump(420 - 30 * v, 110, 0.16), 0.7);  // all that a phone has of it
    add(m, scrape(0.35, 620, 0.5, 93 + v, 0.003), 2.2);
    add(m, crackle(0.5, 14, 900, 95 + v), 0.4, 0.08);
    return in_room(m, 0.8, 0.35);
}

Mono crown(double hertz, double seconds) {
    Mono m =
        struck(hertz, seconds,
               {{1, 0.5, seconds}, {1.47, 0.4, seconds * 0.8}, {2.09, 0.3, seconds * 0.6}, {2.9, 0.2, seconds * 0.4}});
    soften_ends(m, 0.004, 0.05);
    return m;
}
Mono king_notice(int) {
    Mono m = say(king, {{0, 0.2, 5, 9}, {0.3, 0.7, 15, 3}}, 51);
    add(m, thump(75, 42, 0.5), 0.7, 0.3);
    add(m, crown(1320, 0.5), 0.2, 0.3);
    return in_room(m, 0.9, 0.3);
}
Mono king_gel_spit(int) {  // fills his cheeks: high and wet
    Mono m(samples(1.15));
    for (const Syllable& s : climb(11, 1.15, 0, 19))
        add(m, bubble(hertz(57 + s.from), hertz(64 + s.to), s.seconds), s.force, s.at);
    add(m, say(king, {{0, 1.15, 10, 19, 0.3}}, 52), 0.25);
    m.resize(samples(1.15));
    return m;
}
Mono king_crown_crush(int) {  // a deep groan over drums: he gathers all his weight
    Mono m = say(king, {{0, 1.35, -2, 12}}, 53);
    add(m, say(king, {{0, 1.35, -9, 5}}, 54), 0.8);
    m = grow(m);
    add(m, drum_roll(9, 1.35, 130, 52), 2);
    return m;
}
Mono king_royal_feast(int) {  // mint means in: a friendly chord that chews, eight mouthfuls long
    Mono m(samples(5));
    for (int bite = 0; bite < 8; ++bite) {
        const double at = 0.625 * bite, up = bite % 4 == 3 ? 2 : 0;
        add(m, say(king, {{at, 0.28, 12 + up, 12 + up}, {at + 0.3, 0.26, 12 + up, 11 + up, 0.4, 0.6}}, 55), 0.7);
        add(m, say(king, {{at, 0.5, 19 + up, 19 + up, 0.7}}, 56), 0.4);
        add(m, phrase(bell, {{at, 74 + 12 * (bite % 2), 0.5}, {at + 0.31, 81, 0.4}}, 0.2), 0.28);
    }
    m.resize(samples(5));
    return m;
}
Mono king_hurt(int v) {
    Mono m = say(king, {{0, 0.24, 9.0 - v, 1}}, 57);
    add(m, crown(1500 + 130 * v, 0.25), 0.14);
    return m;
}
Mono king_death(int) {  // the voice sinks, the crown rolls away
    Mono m = say(king, {{0, 0.4, 10, 7}, {0.45, 1.3, 6, -12, 0.8}}, 58);
    for (const Syllable& s : climb(8, 1.2, 0, 1))
        add(m, crown(1250 + 60 * s.from, 0.14), 0.16 * (1.3 - s.force), 1.0 + s.at);
    add(m, thump(80, 36, 0.7), 0.9, 1.6);
    return in_room(m, 1.2, 0.35);
}

Mono iron(double hertz, double seconds) {
    Mono m =
        struck(hertz, seconds,
               {{1, 0.6, seconds}, {1.58, 0.5, seconds * 0.7}, {2.24, 0.4, seconds * 0.5}, {3.6, 0.2, seconds * 0.25}});
    soften_ends(m, 0.001, 0.04);
    return m;
}
Mono steam(double seconds, double from, double to, unsigned seed) {
    Mono m = hiss(seconds, seed);
    sweep(m, Filter::band, from, to, seconds, 2.2);
    soften_ends(m, 0.03, 0.05);
    return m;
}
Mono foreman_notice(int) {
    Mono m;
    for (double at : {0.0, 0.21, 0.42}) add(m, iron(310, 0.3), 1, at);
    add(m, thump(85, 40, 0.4), 1, 0.42);
    add(m, say(foreman, {{0.66, 0.45, 4, -3}}, 61), 0.6);
    add(m, steam(0.6, 3200, 1800, 62), 0.5, 0.55);
    return in_room(m, 0.8, 0.3);
}
Mono foreman_press(int) {  // a ratchet, tooth by tooth
    Mono m = grow(say(foreman, {{0, 0.9, -4, 8}}, 63));
    scale(m, 0.4);
    for (const Syllable& s : climb(8, 0.9, 0, 12)) {
        add(m, iron(hertz(61 + s.from), 0.1), s.force, s.at);
        add(m, thump(150, 70, 0.07), 0.9 * s.force, s.at);
    }
    m.resize(samples(0.9));
    return m;
}
Mono foreman_shockwave(int) {  // a boiler before it gives: a whistle over rumbling
    Mono m = steam(1.5, 700, 3300, 64);
    Mono whistle = say({Form::triangle, 69, 1500, 0.2, 0.35, 13}, {{0, 1.5, -7, 14}}, 65);
    add(m, whistle, 0.45);
    m = grow(m, 0.25);
    add(m, drum_roll(20, 1.5, 80, 46), 0.9);
    return m;
}
Mono foreman_hurt(int v) {
    Mono m = say(foreman, {{0, 0.2, 7.0 - v, 1}}, 66);
    scale(m, 0.35);
    add(m, iron(350 + 40 * v, 0.3), 1.2);
    add(m, thump(140, 60, 0.15), 0.8);
    return m;
}
Mono foreman_death(int) {  // the works stand still
    Mono m = say(foreman, {{0, 1.5, 8, -12, 0.7}}, 67);
    scale(m, 0.4);
    add(m, steam(1.0, 3300, 900, 68), 0.5, 0.6);
    for (int i = 0; i < 6; ++i) add(m, iron(330 - 22 * i, 0.25), 1.2 - 0.1 * i, 0.03 * i * i + 0.1 * i);
    add(m, thump(90, 36, 0.7), 1, 1.45);
    return in_room(m, 1.0, 0.35);
}

}  // namespace

std::vector<Cue> mobs() {
    return {{"slime-hop", -34, 2, slime_hop, 0, 400},
            {"slime-spawn", -30, 1, slime_spawn, 1},
            {"slime-strike", -26, 2, slime_strike, 2, 100},
            {"slime-death", -27, 1, slime_death, 3},
            {"mob-death", -25, 2, mob_death, 3},
            {"slam", -22, 2, slam, 4},
            {"green-notice", -30, 1, green_notice, 1, 400},
            {"green-warn", -26, 1, green_warn, 4},
            {"green-hurt", -30, 3, green_hurt, 1, 250},
            {"green-death", -28, 1, green_death, 3},
            {"blossom-notice", -30, 1, blossom_notice, 1, 400},
            {"blossom-warn", -26, 1, blossom_warn, 4},
            {"blossom-hurt", -30, 3, blossom_hurt, 1, 250},
            {"blossom-death", -28, 1, blossom_death, 3},
            {"horn-notice", -30, 1, horn_notice, 1, 400},
            {"horn-warn", -26, 1, horn_warn, 4},
            {"horn-hurt", -30, 3, horn_hurt, 1, 250},
            {"horn-death", -28, 1, horn_death, 3},
            {"ember-notice", -30, 1, ember_notice, 1, 400},
            {"ember-warn", -26, 1, ember_warn, 4},
            {"ember-hurt", -30, 3, ember_hurt, 1, 250},
            {"ember-death", -28, 1, ember_death, 3},
            {"king-notice", -23, 1, king_notice, 3},
            {"king-gel-spit", -24, 1, king_gel_spit, 4},
            {"king-crown-crush", -21, 1, king_crown_crush, 4},
            {"king-royal-feast", -26, 1, king_royal_feast, 4},
            {"king-hurt", -26, 2, king_hurt, 1, 600},
            {"king-death", -22, 1, king_death, 4},
            {"foreman-notice", -24, 1, foreman_notice, 3},
            {"foreman-press", -21, 1, foreman_press, 4},
            {"foreman-shockwave", -21, 1, foreman_shockwave, 4},
            {"foreman-hurt", -26, 2, foreman_hurt, 1, 600},
            {"foreman-death", -22, 1, foreman_death, 4}};
}

}  // namespace sound
