// Small wooden and glassy taps; what opens goes up, what closes goes down.
#include "art/sound/cues.h"
#include "art/sound/parts.h"

namespace sound {
namespace {

Mono tap(int note, double bright, double seconds) {
    Mono m = struck(hertz(note), seconds,
                    {{1, 0.8, seconds}, {2.76, 0.25 * bright, seconds * 0.5}, {5.4, 0.08 * bright, seconds * 0.25}});
    soften_ends(m, 0.002, 0.015);
    return m;
}
Mono two(int first, int second, double apart, double bright = 0.7) {
    Mono m = tap(first, bright, 0.09);
    add(m, tap(second, bright, 0.14), 1, apart);
    return m;
}

Mono hover(int) { return tap(86, 0.3, 0.045); }
Mono press(int) { return tap(74, 1, 0.08); }
Mono toggle_on(int) { return two(74, 81, 0.055); }
Mono toggle_off(int) { return two(81, 74, 0.055); }
Mono menu_select(int) { return two(76, 78, 0.04); }
Mono tab_select(int) { return tap(78, 0.8, 0.09); }
Mono gameplay_press(int) { return scrape(0.012, 1400, 0.8, 5, 0.001); }  // with each blow: it has no pitch
Mono gameplay_hover(int) { return tap(81, 0.2, 0.04); }
Mono confirm(int) {
    Mono m = two(74, 78, 0.06);
    add(m, tap(81, 0.7, 0.2), 1, 0.12);
    return m;
}
Mono back(int) { return two(76, 69, 0.055, 0.5); }
Mono open(int) { return two(69, 76, 0.05, 0.5); }
Mono refuse(int) { return phrase(round_bass, {{0, 57, 0.9}, {0.10, 54, 0.9}}, 0.05); }

}  // namespace

std::vector<Cue> interface() {
    return {{"hover", -42, 1, hover},
            {"press", -34, 1, press},
            {"toggle_on", -33, 1, toggle_on},
            {"toggle_off", -33, 1, toggle_off},
            {"menu_select", -33, 1, menu_select},
            {"tab_select", -34, 1, tab_select},
            {"gameplay_press", -45, 1, gameplay_press, 0, 200},  // a turn of the view follows its button
            {"gameplay_hover", -43, 1, gameplay_hover},
            {"confirm", -31, 1, confirm},
            {"back", -33, 1, back},
            {"open", -33, 1, open},
            {"refuse", -31, 1, refuse}};
}

}  // namespace sound
