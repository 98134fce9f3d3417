#include "art/sound/cues.h"
#include "art/sound/parts.h"

namespace sound {
namespace {

Mono pickup(int v) { return phrase(marimba, {{0, v ? 76 : 74, 0.8}, {0.065, v ? 83 : 81, 1}}, 0.2); }
Mono equip(int v) {  // cloth, then a clasp
    Mono m = scrape(0.12, 1300 + 100 * v, 0.7, 101 + v, 0.03);
    Mono clasp = struck(1050 + 60 * v, 0.12, {{1, 0.5, 0.08}, {2.4, 0.3, 0.05}});
    soften_ends(clasp, 0.001, 0.02);
    add(m, clasp, 0.35, 0.10);
    add(m, thump(220, 120, 0.07), 0.4, 0.10);
    return m;
}
Mono unequip(int v) {
    Mono clasp = struck(820 + 50 * v, 0.1, {{1, 0.5, 0.07}, {2.4, 0.3, 0.04}});
    soften_ends(clasp, 0.001, 0.02);
    Mono m = scrape(0.16, 1000, 0.7, 103 + v, 0.05);
    add(m, clasp, 0.3);
    return m;
}
Mono chat(int) { return phrase(marimba, {{0, 81, 0.7}, {0.09, 78, 0.9}}, 0.15); }
Mono chat_send(int) {  // off it flies
    Mono m = whoosh(0.18, 600, 2400, 99, 2.5);
    add(m, phrase(marimba, {{0.06, 86, 0.5}}, 0.05), 1.2);
    return m;
}
Mono low_resource(int) {
    Mono m = phrase(round_bass, {{0, 64, 0.9}, {0.11, 64, 0.9}}, 0.05);
    add(m, phrase(marimba, {{0, 76, 0.4}, {0.11, 76, 0.4}}, 0.05), 0.5);
    return m;
}
Mono heal(int) {
    Mono m = phrase(harp, {{0, 69, 0.6}, {0.05, 74, 0.65}, {0.10, 78, 0.7}, {0.15, 81, 0.8}, {0.21, 86, 0.7}}, 0.4);
    add(m, whoosh(0.5, 700, 1700, 107, 2), 0.12);
    return in_room(m, 0.7, 0.3);
}
Mono mana(int) {
    Mono m = phrase(bell, {{0, 76, 0.6}, {0.07, 83, 0.6}, {0.14, 81, 0.5}, {0.21, 88, 0.5}}, 0.2);
    return in_room(m, 0.8, 0.3);
}
Mono level_up(int) {  // the theme itself
    Mono m = phrase(reed, {{0, 69, 0.8}, {0.12, 74, 0.85}, {0.24, 76, 0.9}, {0.36, 81, 1}}, 0.16);
    add(m, phrase(harp, {{0.36, 57}, {0.36, 62}, {0.38, 66}, {0.40, 69}, {0.42, 74}}, 1.1), 0.7);
    add(m, phrase(music_box, {{0.60, 90, 0.6}, {0.72, 88, 0.6}, {0.84, 86, 0.8}}, 0.6), 0.6);
    return in_room(m, 1.2, 0.35);
}

Mono door_open(int) {  // glass that slides: a latch, air, a soft stop
    Mono m = scrape(0.03, 900, 1, 109, 0.002);
    add(m, whoosh(0.42, 350, 950, 113, 0.8), 0.9, 0.03);
    add(m, thump(110, 65, 0.12), 0.5, 0.40);
    return in_room(m, 0.5, 0.2);
}
Mono door_close(int) {
    Mono m = whoosh(0.36, 800, 380, 127, 0.8);
    add(m, thump(130, 58, 0.18), 0.8, 0.30);
    add(m, scrape(0.03, 700, 1, 131, 0.002), 0.5, 0.31);
    return in_room(m, 0.4, 0.2);
}
Mono elevator(int) {  // two chimes, and the cabin settles
    Mono m = phrase(bell, {{0, 78, 0.8}, {0.32, 74, 0.9}}, 0.5);
    add(m, thump(70, 48, 0.4), 0.5, 0.1);
    return in_room(m, 0.9, 0.3);
}

Mono race_count(int) { return phrase(reed, {{0, 69}}, 0.14); }
Mono race_start(int) { return in_room(phrase(reed, {{0, 81}, {0, 74, 0.7}, {0, 69, 0.7}}, 0.5), 0.5, 0.25); }
Mono race_lap(int) { return in_room(phrase(reed, {{0, 74, 0.8}, {0.09, 81}}, 0.12), 0.4, 0.2); }
Mono race_finish(int) {
    Mono m = phrase(reed,
                    {{0, 69, 0.8},
                     {0.10, 74, 0.85},
                     {0.20, 76, 0.9},
                     {0.30, 81},
                     {0.52, 78, 0.9},
                     {0.64, 81},
                     {0.64, 74, 0.7},
                     {0.64, 69, 0.7}},
                    0.14);
    add(m, phrase(brass, {{0.64, 62, 0.7}, {0.64, 66, 0.6}}, 0.5), 0.5);
    add(m, wash({440, 1, 1, 0.5, 3}), 0.10, 0.64);
    return in_room(m, 0.9, 0.3);
}

}  // namespace

std::vector<Cue> things() {
    return {{"pickup", -28, 2, pickup, 2, 400},
            {"equip", -29, 2, equip, 2},
            {"unequip", -30, 2, unequip, 2},
            {"chat", -31, 1, chat, 3, 250},
            {"chat-send", -32, 1, chat_send, 3},
            {"low-resource", -29, 1, low_resource, 3, 400},
            {"heal", -26, 1, heal, 3},
            {"mana", -27, 1, mana, 3},
            {"level-up", -22, 1, level_up, 4},
            {"door-open", -29, 1, door_open, 1},
            {"door-close", -28, 1, door_close, 1},
            {"elevator", -28, 1, elevator, 1},
            {"race-count", -26, 1, race_count, 4},
            {"race-start", -23, 1, race_start, 4},
            {"race-lap", -25, 1, race_lap, 4},
            {"race-finish", -22, 1, race_finish, 4}};
}

}  // namespace sound
