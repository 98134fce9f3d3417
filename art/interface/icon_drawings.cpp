// Every icon of the interface, by role. Plain controls are cream; things have their own colour. More than four parts
// don't read at 16 pixels.
#include "art/interface/icons.h"

namespace art {
namespace {

using Points = Pen::Points;

const Points shirt = {{4, 2}, {12, 2}, {15, 5}, {13, 8}, {12, 8}, {12, 14}, {4, 14}, {4, 8}, {3, 8}, {1, 5}};
const Points burst = {{8, 0},  {10, 5}, {14, 2}, {11, 6}, {16, 8}, {11, 10}, {14, 14}, {10, 11},
                      {8, 16}, {6, 11}, {2, 14}, {5, 10}, {0, 8},  {5, 6},   {2, 2},   {6, 5}};
const Points star = {{8, 3}, {9, 6}, {13, 6}, {10, 9}, {11, 13}, {8, 11}, {5, 13}, {6, 9}, {3, 6}, {7, 6}};

Pen& cloud(Pen& p) {
    return p.part(cloth, 3).oval(1, 5, 8, 12).oval(4, 1, 12, 10).oval(8, 5, 15, 12).box(4, 7, 12, 12);
}

// ---------------------------------------------------------------- plain controls
void menu(Pen& p) { p.part(cloth, 4).line({{3, 4}, {13, 4}}).line({{3, 8}, {13, 8}}).line({{3, 12}, {13, 12}}); }
void close(Pen& p) { p.part(cloth, 4).line({{4, 4}, {12, 12}}).line({{12, 4}, {4, 12}}); }
void confirm(Pen& p) { p.part(leaf, 3).line({{3, 8}, {6.5, 11.5}, {13, 5}}); }
void previous(Pen& p) { p.part(cloth, 4).line({{10, 3}, {5, 8}, {10, 13}}); }
void next(Pen& p) { p.part(cloth, 4).line({{6, 3}, {11, 8}, {6, 13}}); }
void add(Pen& p) { p.part(cloth, 4).line({{8, 3}, {8, 13}}).line({{3, 8}, {13, 8}}); }
void refresh(Pen& p) {
    p.part(cloth, 4).ring(8, 8, 6).cut().poly({{8, 8}, {16, 8}, {16, 0}}).join().poly({{14, 1}, {14, 7}, {8, 7}});
}
void reconnect(Pen& p) {
    p.part(neon, 2).line({{8, 10}, {8, 14}});
    p.part(gold, 3).box(4, 1, 6, 7).box(10, 1, 12, 7);
    p.part(cloth, 4).box(2, 5, 14, 12, 2);
    p.part(neon, 3).bare().poly({{9, 6}, {6, 9}, {8, 9}, {7, 11}, {10, 8}, {8, 8}});
}
void search(Pen& p) {
    p.part(earth, 3).line({{10, 10}, {13, 13}});
    p.part(cloth, 4).oval(1, 1, 11, 11);
    p.part(neon, 3).bare().oval(3, 3, 9, 9);
    p.part(neon, 4).bare().box(4, 5, 6, 6);
}
void settings(Pen& p) {
    p.part(cloth, 3)
        .line({{8, 2}, {8, 14}})
        .line({{2, 8}, {14, 8}})
        .line({{4, 4}, {12, 12}})
        .line({{12, 4}, {4, 12}})
        .oval(3, 3, 13, 13)
        .cut()
        .oval(6, 6, 10, 10);
}
void controls(Pen& p) {
    p.part(cloth, 3).box(2, 4, 14, 11, 2).oval(1, 5, 7, 14).oval(9, 5, 15, 14);
    p.part(night, 2).bare().box(3, 7, 7, 9).box(4, 6, 6, 10);
    p.part(ember, 2).bare().box(11, 6, 13, 8);
    p.part(neon, 2).bare().box(9, 8, 11, 10);
}
void help(Pen& p) {
    p.part(neon, 1).oval(1, 1, 15, 15);
    p.part(cloth, 4).bare().box(5, 4, 7, 6).box(6, 3, 10, 5).box(9, 4, 11, 7).box(7, 7, 10, 8).box(7, 7, 9, 10);
    p.part(cloth, 4).bare().box(7, 11, 9, 13);
}
void info(Pen& p) {
    p.part(neon, 1).oval(1, 1, 15, 15);
    p.part(cloth, 4).bare().box(7, 4, 9, 6).box(7, 7, 9, 12);
}
void lock(Pen& p) {
    p.part(stone, 4).ring(8, 6, 4).line({{5, 6}, {5, 9}}).line({{11, 6}, {11, 9}});
    p.part(gold, 2).box(2, 7, 14, 15, 1);
    p.part(gold, 0).bare().box(7, 9, 9, 13);
}
void upload(Pen& p) {
    cloud(p);
    p.part(neon, 2).line({{8, 9}, {8, 14}}).poly({{4, 10}, {8, 6}, {12, 10}});
}
void download(Pen& p) {
    cloud(p);
    p.part(gold, 3).line({{8, 6}, {8, 11}}).poly({{4, 11}, {12, 11}, {8, 15}});
}
void edit(Pen& p) {
    p.part(gold, 3).poly({{3, 9}, {10, 2}, {14, 6}, {7, 13}});
    p.part(sakura, 3).poly({{10, 2}, {11, 1}, {13, 1}, {15, 3}, {15, 5}, {14, 6}});
    p.part(cloth, 4).poly({{3, 9}, {7, 13}, {1, 15}});
    p.part(night, 1).bare().poly({{1, 15}, {2, 12}, {4, 14}});
}

// ---------------------------------------------------------------- sound and sight
void sound(Pen& p) {
    p.part(cloth, 4).poly({{1, 5}, {4, 5}, {8, 1}, {8, 15}, {4, 11}, {1, 11}});
    p.part(neon, 3).ring(7, 8, 4, 1, 1, 0).ring(7, 8, 7, 1, 1, 0);
}
void music(Pen& p) {
    p.part(sakura, 3)
        .poly({{5, 3}, {14, 1}, {14, 4}, {5, 6}})
        .line({{6, 4}, {6, 12}}, 1.5)
        .line({{13, 3}, {13, 10}}, 1.5)
        .oval(2, 10, 7, 14)
        .oval(9, 8, 14, 12);
}
void radio(Pen& p) {
    p.part(stone, 4).line({{4, 5}, {12, 2}}, 1);
    p.part(ember, 2).box(1, 5, 15, 14, 1);
    p.part(cloth, 4).bare().oval(3, 7, 8, 12);
    p.part(night, 1).bare().oval(4, 8, 7, 11);
    p.part(gold, 3).bare().box(9, 7, 13, 9);
    p.part(ember, 4).bare().box(9, 10, 13, 11);
}
void playlists(Pen& p) {
    p.part(cloth, 4).line({{2, 4}, {8, 4}}).line({{2, 8}, {7, 8}}).line({{2, 12}, {5, 12}});
    p.part(sakura, 3).line({{12, 3}, {12, 12}}).line({{12, 3}, {14, 5}}).oval(8, 10, 13, 14);
}
void camera(Pen& p) {
    p.part(stone, 3).box(5, 2, 11, 6, 1);
    p.part(stone, 3).box(1, 4, 15, 14, 1);
    p.part(cloth, 4).oval(4, 5, 12, 13);
    p.part(neon, 2).bare().oval(5, 6, 11, 12);
    p.part(neon, 4).bare().box(6, 8, 8, 9);
    p.part(gold, 3).bare().box(13, 6, 14, 7);
}
void graphics(Pen& p) {
    p.part(stone, 3).box(5, 11, 11, 15);
    p.part(cloth, 4).box(1, 1, 15, 12, 1);
    p.part(neon, 3).bare().box(2, 2, 14, 11);
    p.part(gold, 3).bare().oval(9, 3, 13, 7);
    p.part(leaf, 2).bare().poly({{2, 11}, {2, 8}, {5, 6}, {10, 11}});
    p.part(leaf, 3).bare().poly({{6, 11}, {10, 8}, {14, 10}, {14, 11}});
}
void moon(Pen& p) {
    p.part(gold, 3).oval(2, 1, 15, 14).cut().oval(6, -1, 17, 10);
    p.part(cloth, 4).bare().box(10, 4, 12, 6).box(13, 8, 14, 9);
}

// ---------------------------------------------------------------- people and places
void character(Pen& p) {
    p.part(neon, 2).oval(2, 9, 14, 21).cut().box(0, 15, 16, 22);
    p.part(cloth, 4).oval(4, 1, 12, 9);
}
void party(Pen& p) {
    p.part(neon, 2).oval(2, 1, 8, 7).box(1, 8, 9, 14, 2);
    p.part(sakura, 3).oval(8, 3, 14, 9).box(7, 10, 15, 15, 2);
}
void chat(Pen& p) {
    p.part(cloth, 4).box(1, 2, 15, 11, 2).poly({{3, 10}, {3, 15}, {8, 10}});
    p.part(sakura, 2).bare().box(4, 6, 6, 8).box(7, 6, 9, 8).box(10, 6, 12, 8);
}
void quest(Pen& p) {
    p.part(gold, 3).poly({{5, 1}, {11, 1}, {10, 10}, {6, 10}});
    p.part(gold, 3).box(6, 11, 10, 15, 1);
}
void quest_done(Pen& p) { p.part(gold, 3).poly({{1, 8}, {4, 5}, {7, 8}, {12, 2}, {15, 5}, {7, 14}}); }
void map(Pen& p) {
    p.part(cloth, 4).flat().poly({{1, 4}, {6, 2}, {10, 4}, {15, 2}, {15, 12}, {10, 14}, {6, 12}, {1, 14}});
    p.part(cloth, 2).bare().poly({{6, 2}, {10, 4}, {10, 14}, {6, 12}});
    p.part(leaf, 3).bare().poly({{1, 9}, {6, 7}, {6, 12}, {1, 14}});
    p.part(ember, 2).oval(9, 3, 14, 8).poly({{10, 7}, {13, 7}, {12, 10}, {11, 10}});
}
void race(Pen& p) {
    p.part(earth, 3).line({{3, 2}, {3, 15}});
    p.part(cloth, 4).flat().box(4, 2, 15, 11);
    p.part(night, 1).bare().box(4, 2, 7, 5).box(10, 2, 13, 5).box(7, 5, 10, 8).box(13, 5, 15, 8).box(4, 8, 7, 11);
    p.part(night, 1).bare().box(10, 8, 13, 11);
}
void steer_left(Pen& p) {
    p.part(cloth, 4).poly({{10.5, 2.5}, {4, 8}, {10.5, 13.5}, {10.5, 9.6}, {13, 9.6}, {13, 6.4}, {10.5, 6.4}});
}
void steer_right(Pen& p) {
    p.part(cloth, 4).poly({{5.5, 2.5}, {12, 8}, {5.5, 13.5}, {5.5, 9.6}, {3, 9.6}, {3, 6.4}, {5.5, 6.4}});
}
void go(Pen& p) {
    for (const double y : {2.5, 8.0})
        p.part(neon, 3).poly({{8, y}, {13, y + 5}, {10.5, y + 5}, {8, y + 2.6}, {5.5, y + 5}, {3, y + 5}});
}
void brake(Pen& p) { p.part(ember, 3).oval(2.5, 2.5, 13.5, 13.5).part(cloth, 4).bare().box(5, 7, 11, 9); }
void drift(Pen& p) { p.part(violet, 3).ring(3, 13, 9.5, 2, 1, -1).part(sakura, 3).ring(3, 13, 4.8, 2, 1, -1); }
void logout(Pen& p) {
    p.part(earth, 2).box(1, 1, 9, 15);
    p.part(night, 1).bare().box(3, 3, 9, 13);
    p.part(cloth, 4).line({{6, 8}, {12, 8}}).poly({{10, 4}, {15, 8}, {10, 12}});
}
void mail(Pen& p) {
    p.part(cloth, 4).box(1, 3, 15, 14, 1);
    p.part(cloth, 2).bare().line({{2, 4}, {8, 9}, {14, 4}}, 1);
    p.part(ember, 2).oval(6, 7, 10, 11);
}
void wallet(Pen& p) {
    p.part(leaf, 3).box(3, 2, 13, 8);
    p.part(earth, 2).box(1, 4, 15, 14, 1);
    p.part(earth, 3).box(9, 7, 15, 11, 1);
    p.part(gold, 3).bare().box(11, 8, 13, 10);
}

// ---------------------------------------------------------------- things to carry
void inventory(Pen& p) {
    p.part(earth, 1).ring(8, 4, 3, 1);
    p.part(earth, 2).box(2, 4, 14, 15, 2);
    p.part(earth, 3).box(2, 4, 14, 9, 2);
    p.part(gold, 3).box(7, 7, 9, 11);
}
void equip(Pen& p) {
    p.part(neon, 2).poly(shirt).cut().oval(6, 0, 10, 5);
    p.part(gold, 3).bare().box(4, 10, 12, 12);
}
void unequip(Pen& p) {
    p.part(stone, 3).poly(shirt).cut().oval(6, 0, 10, 5);
    p.part(ember, 3).box(7, 9, 15, 12);
}
void use(Pen& p) {  // points aside: a single finger upwards would be rude
    p.part(skin, 3).box(7, 4, 15, 7, 1).box(4, 4, 11, 13, 2).box(5, 1, 8, 6, 1);
    p.part(skin, 2).bare().box(8, 8, 11, 9).box(8, 10, 11, 11);
    p.part(neon, 2).box(1, 4, 5, 13);
}
void pickup(Pen& p) {
    p.part(leaf, 2).oval(1, 11, 15, 15);
    p.part(gold, 3).line({{8, 5}, {8, 12}}).poly({{3, 6}, {13, 6}, {8, 1}});
}
void drop(Pen& p) {
    p.part(leaf, 2).oval(1, 11, 15, 15);
    p.part(gold, 3).line({{8, 2}, {8, 7}}).poly({{3, 6}, {13, 6}, {8, 12}});
}
void destroy(Pen& p) {
    p.part(stone, 3).poly({{3, 5}, {13, 5}, {12, 15}, {4, 15}});
    p.part(stone, 3).box(6, 1, 10, 4);
    p.part(stone, 4).box(1, 3, 15, 6, 1);
    p.part(stone, 1).bare().box(6, 8, 7, 13).box(9, 8, 10, 13);
}
void mount(Pen& p) {
    p.part(sakura, 2).poly({{9, 1}, {12, 2}, {15, 7}, {15, 13}, {11, 13}, {9, 6}});
    p.part(cloth, 3).poly(
        {{9, 1}, {9, 4}, {12, 7}, {13, 15}, {5, 15}, {8, 10}, {4, 12}, {1, 11}, {1, 8}, {5, 4}, {7, 3}});
    p.part(night, 0).bare().box(6, 6, 7, 8);
}

// ---------------------------------------------------------------- skills
void skills(Pen& p) {
    p.part(cloth, 4).box(3, 2, 15, 14);
    p.part(violet, 2).box(1, 1, 14, 14, 1);
    p.part(gold, 3).bare().poly(star);
}
void target(Pen& p) {
    p.part(ember, 2).oval(1, 1, 15, 15);
    p.part(cloth, 4).bare().oval(3, 3, 13, 13);
    p.part(ember, 2).bare().oval(5, 5, 11, 11);
    p.part(gold, 3).bare().oval(7, 7, 9, 9);
}
void jump(Pen& p) {
    p.part(neon, 3).line({{3, 8}, {8, 3}, {13, 8}});
    p.part(neon, 2).line({{4, 12}, {8, 8}, {12, 12}});
    p.part(leaf, 2).oval(3, 13, 13, 15);
}
void dash(Pen& p) {
    p.part(neon, 3).line({{8, 3}, {13, 8}, {8, 13}});
    p.part(neon, 2).line({{4, 4}, {8, 8}, {4, 12}});
    p.part(cloth, 4).line({{1, 6}, {3, 6}}, 1).line({{1, 10}, {3, 10}}, 1);
}
void strike(Pen& p) {
    p.part(earth, 2).line({{2, 13}, {5, 10}});
    p.part(cloth, 4).poly({{5, 9}, {13, 1}, {15, 1}, {15, 3}, {7, 11}});
    p.part(gold, 2).line({{3, 7}, {9, 13}}, 1.5);
}
void kick(Pen& p) {
    p.part(gold, 3).poly({{13, 3}, {13, 7}, {16, 6}, {14, 9}, {16, 12}, {13, 11}, {12, 15}, {10, 11}, {10, 7}});
    p.part(earth, 2).poly({{2, 2}, {7, 2}, {7, 6}, {11, 7}, {12, 10}, {2, 10}});
    p.part(cloth, 4).box(1, 1, 8, 4, 1);
    p.part(night, 2).box(2, 10, 12, 12);
}
void guard(Pen& p) {
    p.part(cloth, 3).poly({{2, 3}, {8, 1}, {14, 3}, {14, 8}, {12, 12}, {8, 15}, {4, 12}, {2, 8}});
    p.part(neon, 1).bare().poly({{4, 4}, {8, 3}, {12, 4}, {12, 8}, {10, 11}, {8, 13}, {6, 11}, {4, 8}});
    p.part(sakura, 3).bare().oval(6, 5, 10, 9);
}
void pulse(Pen& p) {
    p.part(violet, 3).ring(8, 8, 7, 1.4, 0.85, 0).ring(8, 8, 7, 1.4, -0.85, 0);
    p.part(violet, 3).ring(8, 8, 4.4, 1, 0.85, 0).ring(8, 8, 4.4, 1, -0.85, 0);
    p.part(neon, 3).oval(6, 6, 10, 10);
}
void bankai(Pen& p) {
    p.part(gold, 2).poly(burst);
    p.part(ember, 3).bare().oval(4, 4, 12, 12);
    p.part(gold, 4).bare().oval(6, 6, 10, 10);
}
void lightning(Pen& p) { p.part(gold, 3).poly({{8, 1}, {3, 9}, {7, 9}, {5, 15}, {13, 6}, {9, 6}, {12, 1}}); }
void crown(Pen& p) {
    p.part(gold, 2).poly({{1, 4}, {5, 8}, {8, 2}, {11, 8}, {15, 4}, {13, 14}, {3, 14}});
    p.part(ember, 2).bare().box(7, 10, 9, 12);
    p.part(neon, 3).bare().box(4, 10, 5, 12).box(11, 10, 12, 12);
}
void provoke(Pen& p) {
    p.part(ember, 2).box(1, 1, 15, 12, 2).poly({{3, 11}, {3, 16}, {8, 11}});
    p.part(cloth, 4).bare().box(4, 3, 7, 8).box(4, 9, 7, 11).box(9, 3, 12, 8).box(9, 9, 12, 11);
}
void mend(Pen& p) {
    p.part(sakura, 3).oval(1, 2, 9, 10).oval(7, 2, 15, 10).poly({{2, 8}, {14, 8}, {8, 15}});
    p.part(cloth, 4).bare().box(7, 4, 9, 11).box(5, 6, 11, 9);
}
void shatter(Pen& p) {
    p.part(stone, 4).poly({{2, 2}, {9, 1}, {6, 6}, {9, 8}, {7, 14}, {4, 11}, {2, 7}});
    p.part(stone, 3).poly({{11, 2}, {14, 3}, {14, 9}, {12, 13}, {9, 15}, {11, 8}, {8, 6}});
}

// ---------------------------------------------------------------- what is worn elsewhere than the armour
void hair(Pen& p) {
    p.part(earth, 2).oval(2, 1, 14, 12).box(2, 6, 5, 14, 1).box(11, 6, 14, 14, 1);
    p.part(skin, 3).bare().box(5, 7, 11, 13, 1);
    p.part(earth, 2).bare().box(5, 6, 8, 9);
    p.part(night, 2).bare().box(6, 9, 7, 11).box(9, 9, 10, 11);
}
void ears(Pen& p) {
    p.part(stone, 3).oval(2, 1, 14, 15).cut().oval(4, 3, 12, 15).box(0, 9, 16, 16);
    p.part(neon, 2).box(1, 7, 5, 14, 1).box(11, 7, 15, 14, 1);
}
void neck(Pen& p) {
    p.part(ember, 2).box(9, 7, 13, 15);
    p.part(ember, 3).oval(1, 3, 15, 10).cut().oval(4, 3, 12, 6);
    p.part(ember, 4).bare().box(9, 13, 13, 14);
}
void belt(Pen& p) {
    p.part(earth, 3).line({{3, 6}, {8, 1}, {13, 6}}, 1);
    p.part(earth, 2).box(2, 6, 14, 14, 2);
    p.part(earth, 3).box(2, 6, 14, 10, 1);
    p.part(gold, 3).bare().box(7, 9, 9, 11);
}

// ---------------------------------------------------------------- tools
void undo(Pen& p) {
    p.part(cloth, 4).line({{5, 5}, {11, 5}, {13, 7}, {13, 10}, {11, 12}, {6, 12}}).poly({{1, 5}, {6, 1}, {6, 10}});
}
void redo(Pen& p) {
    p.part(cloth, 4).line({{11, 5}, {5, 5}, {3, 7}, {3, 10}, {5, 12}, {10, 12}}).poly({{15, 5}, {10, 1}, {10, 10}});
}
void ground(Pen& p) {
    p.part(leaf, 3).poly({{8, 2}, {15, 6}, {8, 10}, {1, 6}});
    p.part(earth, 2).flat().poly({{1, 7}, {8, 11}, {8, 15}, {1, 11}});
    p.part(earth, 1).flat().poly({{15, 7}, {8, 11}, {8, 15}, {15, 11}});
}
void scenery(Pen& p) {
    p.part(earth, 2).box(7, 9, 10, 15);
    p.part(sakura, 3).oval(1, 3, 9, 11).oval(7, 3, 15, 11).oval(4, 1, 12, 8);
}
void erase(Pen& p) {
    p.part(sakura, 3).poly({{9, 2}, {14, 7}, {10, 11}, {5, 6}});
    p.part(cloth, 4).poly({{5, 6}, {10, 11}, {7, 14}, {4, 14}, {1, 11}});
}
void pan(Pen& p) {
    p.part(cloth, 4)
        .box(7, 2, 9, 14)
        .box(2, 7, 14, 9)
        .poly({{8, 0}, {11, 4}, {5, 4}})
        .poly({{8, 16}, {11, 12}, {5, 12}});
    p.poly({{0, 8}, {4, 5}, {4, 11}}).poly({{16, 8}, {12, 5}, {12, 11}});
}
void corner(Pen& p) {
    p.part(violet, 3).line({{3, 13}, {3, 4}, {12, 4}}).poly({{10, 0}, {15, 4}, {10, 8}});
    p.part(gold, 3).box(7, 9, 12, 14);
}
void rotate(Pen& p) {
    p.part(cloth, 4).ring(8, 9, 5, 2, 0, 1).ring(8, 9, 5, 2, -1, 0).ring(8, 9, 5, 2, 0, -1);
    p.poly({{8, 0}, {14, 4}, {8, 8}});
}
void play_on(Pen& p) { p.part(cloth, 4).poly({{4, 2}, {14, 8}, {4, 14}}); }
void pause(Pen& p) { p.part(cloth, 4).box(3, 3, 7, 13).box(9, 3, 13, 13); }
void replay(Pen& p) { p.part(cloth, 4).box(2, 3, 4, 13).poly({{14, 2}, {14, 14}, {5, 8}}); }
void home(Pen& p) {
    p.part(cloth, 4).box(4, 7, 12, 14);
    p.part(sakura, 2).poly({{8, 1}, {15, 8}, {1, 8}});
    p.part(night, 1).bare().box(7, 10, 9, 14);
}
void up(Pen& p) { p.part(cloth, 4).poly({{8, 4}, {14, 11}, {2, 11}}); }
void down(Pen& p) { p.part(cloth, 4).poly({{8, 12}, {14, 5}, {2, 5}}); }

constexpr IconDrawing drawings[] = {{"menu", menu},
                                    {"close", close},
                                    {"confirm", confirm},
                                    {"previous", previous},
                                    {"next", next},
                                    {"add", add},
                                    {"refresh", refresh},
                                    {"reconnect", reconnect},
                                    {"search", search},
                                    {"settings", settings},
                                    {"controls", controls},
                                    {"help", help},
                                    {"info", info},
                                    {"lock", lock},
                                    {"upload", upload},
                                    {"download", download},
                                    {"edit", edit},
                                    {"sound", sound},
                                    {"music", music},
                                    {"radio", radio},
                                    {"playlists", playlists},
                                    {"camera", camera},
                                    {"graphics", graphics},
                                    {"moon", moon},
                                    {"character", character},
                                    {"party", party},
                                    {"chat", chat},
                                    {"quest", quest},
                                    {"quest_done", quest_done},
                                    {"map", map},
                                    {"race", race},
                                    {"steer_left", steer_left},
                                    {"steer_right", steer_right},
                                    {"go", go},
                                    {"brake", brake},
                                    {"drift", drift},
                                    {"logout", logout},
                                    {"mail", mail},
                                    {"wallet", wallet},
                                    {"inventory", inventory},
                                    {"equip", equip},
                                    {"unequip", unequip},
                                    {"use", use},
                                    {"pickup", pickup},
                                    {"drop", drop},
                                    {"destroy", destroy},
                                    {"mount", mount},
                                    {"skills", skills},
                                    {"target", target},
                                    {"jump", jump},
                                    {"dash", dash},
                                    {"strike", strike},
                                    {"kick", kick},
                                    {"guard", guard},
                                    {"pulse", pulse},
                                    {"bankai", bankai},
                                    {"lightning", lightning},
                                    {"hair", hair},
                                    {"ears", ears},
                                    {"neck", neck},
                                    {"belt", belt},
                                    {"crown", crown},
                                    {"provoke", provoke},
                                    {"mend", mend},
                                    {"break", shatter},
                                    {"undo", undo},
                                    {"redo", redo},
                                    {"ground", ground},
                                    {"scenery", scenery},
                                    {"erase", erase},
                                    {"pan", pan},
                                    {"corner", corner},
                                    {"rotate", rotate},
                                    {"play", play_on},
                                    {"pause", pause},
                                    {"replay", replay},
                                    {"home", home},
                                    {"up", up},
                                    {"down", down}};

}  // namespace

std::span<const IconDrawing> icon_drawings() { return drawings; }

}  // namespace art
