// What stands on the stage and beside the dance floor.
#include "art/club/club.h"
#include "art/core/numbers.h"
#include "art/rooms/pieces.h"

namespace art::club {
namespace {

using place::Model;

constexpr Material iron{night, 0}, slate{night, 1}, steel{stone, 1, Finish::satin}, pink_light{sakura, 1, Finish::glow},
    teal_light{neon, 1, Finish::glow}, gold_light{gold, 2, Finish::glow}, wood{earth, 1, Finish::satin};

// Sofas and palms come from where the tower's do.
constexpr char sofa[] = "sofa", coffee_table[] = "coffee-table", palm[] = "palm";
// The piece's name is a template argument, so each instance has the same signature as the builders
// below. Such an argument must point at an object with static storage, hence the arrays above and
// no literals.
template <const char* name>
void from_tower(Model& m, int) {
    rooms::find(rooms::things(), name)->build(m);
}

// Boxes are given by their middle and half their size: 0.75 up with a half height of 0.75 stands
// on the floor at 0.
void booth(Model& m, int state) {
    m.part().box({0, 0.75, 0}, {3.4, 0.75, 0.7}, slate, 0.05);
    m.part().box({0, 1.54, 0}, {3.6, 0.08, 0.85}, {night, 2}, 0.02);
    // The state goes into the draw, so these bars are what differs between the booth's three
    // states. At 0.73, with 0.03 to either side, they lie right on the front, which ends at 0.70.
    for (int i = 0; i < 13; i++)
        m.part().box({i * 0.5 - 3, 0.75, 0.73}, {0.16, 0.16 + 0.44 * chance(i, 9 + state), 0.03},
                     i % 3 ? teal_light : pink_light, 0);
    // Steps of 3 through five colours meet each before one returns: 0, 3, 1, 4, 2. The state is
    // left out of the draw, so the records stay put while the bars move.
    for (int i = 0; i < 22; i++)  // records, on the side of whoever plays them
        m.part().box({i * 0.28 - 2.95, 0.62 + 0.05 * chance(i, 3), -0.72}, {0.1, 0.42, 0.04},
                     {std::array{ember, violet, neon, gold, sakura}[static_cast<std::size_t>(i * 3 % 5)], 1}, 0);
    for (const int x : {-1, 1}) {  // the turntables
        m.part().box({x * 2.1, 1.68, 0.1}, {0.85, 0.07, 0.6}, steel, 0.02);
        m.part().ball({x * 2.1, 1.77, 0.1}, {0.55, 0.05, 0.5}, iron),
            m.part().ball({x * 2.1, 1.82, 0.1}, {0.2, 0.03, 0.18}, x < 0 ? teal_light : pink_light);
    }
}
// A tube of light in which bubbles rise.
void lava_lamp(Model& m, int) {
    m.part().drum({0, 0, 0}, {0, 0.3, 0}, 0.42, 0.34, iron).drum({0, 2.5, 0}, {0, 2.75, 0}, 0.32, 0.2, iron);
    m.part().drum({0, 0.3, 0}, {0, 2.5, 0}, 0.3, 0.3, {violet, 1, Finish::glow});
    m.tint();
    const Material bubble{sakura, 2, Finish::glow};
    // Each triple is an offset, a height and a radius, not a point. A bubble is two balls, one
    // reaching through the tube along z and one along x: 0.5 is more than the tube's radius of
    // 0.3. Offset plus radius must stay below that 0.3, as in 0.1 + 0.16 = 0.26.
    for (const Vec3 b : {Vec3{0.1, 0.5, 0.16}, {-0.12, 1.0, 0.13}, {0.08, 1.5, 0.17}, {-0.08, 2.1, 0.12}})
        m.ball({b.x, b.y, 0}, {b.z, b.z * 1.3, 0.5}, bubble).ball({0, b.y, b.x}, {0.5, b.z * 1.3, b.z}, bubble);
    m.join();
}

// An old game in its cabinet, its picture toward whoever plays.
template <Ramp shell, Ramp picture>
void arcade(Model& m, int) {
    const Material side{shell, 1, Finish::satin}, screen{picture, 1, Finish::glow}, spark{gold, 2, Finish::glow};
    m.part().box({0, 0.45, 0}, {0.45, 0.45, 0.42}, side, 0.03);
    m.part().box({0, 1.42, -0.12}, {0.45, 0.56, 0.3}, side, 0.03);
    m.part().box({0, 0.98, 0.22}, {0.45, 0.05, 0.28}, iron, 0.01);
    // Each layer ends farther forward than the one behind, which would hide it otherwise: cabinet
    // 0.18, frame 0.21, screen 0.24.
    m.part().box({0, 1.4, 0.19}, {0.36, 0.34, 0.02}, iron, 0),
        m.part().box({0, 1.4, 0.22}, {0.3, 0.28, 0.02}, screen, 0);
    m.tint();
    // Four blocks come down in steps of 0.08 while x runs through its three places and starts
    // over; the fifth is the gold one, in the middle at 1.54 - 4 * 0.08 = 1.22.
    for (int i = 0; i < 5; i++)
        m.box({(i % 3 - 1) * 0.17, 1.54 - i * 0.08, 0.24}, {0.045, 0.03, 0.05}, i == 4 ? spark : teal_light, 0);
    m.join();
    m.part().box({0, 1.88, 0.22}, {0.42, 0.09, 0.04}, {shell, 2, Finish::glow}, 0.01);
    m.part().box({0, 1.1, -0.43}, {0.34, 0.7, 0.01}, iron, 0);  // its back lets warm air out
    for (int i = 0; i < 5; i++) m.part().box({0, 1.3 + i * 0.1, -0.45}, {0.24, 0.025, 0.01}, {night, 2}, 0);
    m.part().ball({0, 0.7, -0.45}, {0.07, 0.07, 0.02}, teal_light);
    m.part()
        .limb({-0.2, 1.03, 0.3}, {-0.2, 1.16, 0.3}, 0.02, 0.02, steel)
        .ball({-0.2, 1.18, 0.3}, {0.05, 0.05, 0.05}, {ember, 2});
    for (int i = 0; i < 2; i++)
        m.part().ball({0.08 + i * 0.16, 1.04, 0.32}, {0.05, 0.03, 0.05}, i ? teal_light : pink_light);
}

void air_hockey(Model& m, int) {
    for (const int x : {-1, 1}) m.part().box({x * 0.8, 0.35, 0}, {0.12, 0.35, 0.45}, iron, 0.02);
    m.part().box({0, 0.78, 0}, {1.2, 0.1, 0.7}, {violet, 1, Finish::satin}, 0.04);
    m.part().box({0, 0.88, 0}, {1.08, 0.02, 0.58}, {neon, 1, Finish::glow}, 0);
    m.tint().box({0, 0.9, 0}, {0.03, 0.1, 0.6}, pink_light, 0).join();
    for (const int x : {-1, 1})
        m.part().limb({x * 0.7, 0.92, x * 0.2}, {x * 0.7, 1.0, x * 0.2}, 0.1, 0.05, {x < 0 ? ember : gold, 2});
    m.part().ball({0.2, 0.92, -0.15}, {0.06, 0.02, 0.06}, iron);
}

void speaker(Model& m, int state) {
    m.part().box({0, 2.2, 0}, {1.15, 2.2, 0.8}, slate, 0.06);
    const double beat = 0.07 * state;  // how far the cones stand out
    // States 0, 1 and 2 give a beat of 0, 0.07 and 0.14. The inner cone moves by all of it and the
    // outer by half, so the inner stays in front. At its widest the outer has 0.6 + 0.14 = 0.74,
    // still inside the surround of 0.85.
    for (const double y : {1.05, 2.85}) {
        m.part().ball({0, y, 0.8}, {0.85, 0.85, 0.12}, {night, 2, Finish::satin}),
            m.part().ball({0, y, 0.9 + beat / 2}, {0.6 + beat, 0.6 + beat, 0.1}, iron);
        m.part().ball({0, y, 0.98 + beat}, {0.22 + beat, 0.22 + beat, 0.08}, y < 2 ? pink_light : teal_light);
    }
    m.part().box({0, 2.2, -0.8}, {0.9, 1.9, 0.03}, iron, 0.02);  // its back, where cables end
    for (int i = 0; i < 7; i++) m.part().box({0, 2.1 + i * 0.28, -0.84}, {0.7, 0.05, 0.02}, {night, 2}, 0);
    for (const int x : {-1, 1})
        m.part().ball({x * 0.35, 0.9, -0.84}, {0.12, 0.12, 0.05}, x < 0 ? pink_light : teal_light);
    m.part().ball({0, 4.0, 0.8}, {0.3, 0.22, 0.1}, iron),
        m.part().box({0, 4.37, 0.8}, {1.1, 0.04, 0.03}, teal_light, 0);
}
void bar(Model& m, int) {
    constexpr Ramp drinks[5] = {neon, sakura, gold, violet, leaf};
    m.part().box({0, 1.25, -1.3}, {2.3, 1.25, 0.16}, slate, 0.02);
    m.part().box({0, 1.3, -1.47}, {2.1, 1.05, 0.02}, {violet, 0, Finish::satin}, 0);  // seen from behind
    // The dark disc lies 0.02 farther out than the glowing one and is 0.1 smaller, which leaves a
    // ring of light.
    for (const double x : {-1.4, 0.0, 1.4}) {
        m.part().ball({x, 1.5, -1.5}, {0.3, 0.3, 0.03}, x == 0 ? pink_light : teal_light);
        m.part().ball({x, 1.5, -1.52}, {0.2, 0.2, 0.03}, {violet, 0, Finish::satin});
    }
    for (const double y : {1.35, 1.95}) {
        m.part().box({0, y, -1.08}, {2.15, 0.035, 0.12}, gold_light, 0);
        for (int i = 0; i < 12; i++) {
            const double x = i * 0.35 - 1.93, tall = 0.2 + 0.12 * chance(i, whole(y * 10));
            // A step of 3 goes through all five colours before one comes back; the shelf's height
            // only sets where it starts.
            const Material bottle{drinks[(i * 3 + whole(y * 7)) % 5], 2, Finish::satin};
            m.part()
                .limb({x, y + 0.11, -1.06}, {x, y + tall, -1.06}, 0.065, 0.05, bottle)
                .limb({x, y + tall, -1.06}, {x, y + tall + 0.12, -1.06}, 0.025, 0.025, bottle);
        }
    }
    m.part().box({0, 0.5, 0}, {2.4, 0.5, 0.32}, {violet, 0, Finish::satin}, 0.03),
        m.part().box({0, 1.03, 0.02}, {2.5, 0.04, 0.42}, wood, 0.01);
    for (const double y : {0.16, 0.86})
        m.part().box({0, y, 0.33}, {2.4, 0.03, 0.02}, y < 0.5 ? pink_light : teal_light, 0);
    // Whoever mixes them.
    m.part().ball({0.5, 1.55, -0.6}, {0.36, 0.32, 0.32}, {cloth, 1, Finish::satin}),
        m.part().ball({0.5, 1.57, -0.36}, {0.25, 0.17, 0.12}, iron);
    for (const int x : {-1, 1})
        m.part().box({0.5 + x * 0.1, 1.58, -0.24}, {0.035, 0.06, 0.02}, {neon, 2, Finish::glow}, 0),
            m.part().ball({0.5 + x * 0.37, 1.55, -0.6}, {0.07, 0.11, 0.11}, {sakura, 1, Finish::satin});
    m.part().box({0.5, 1.2, -0.45}, {0.12, 0.05, 0.05}, {ember, 1}, 0.02);
    m.part().box({0, 2.85, -1.25}, {1.1, 0.3, 0.05}, slate, 0.04);  // a glass of light
    // Each bar is 0.06 lower than the last, exactly its own full height, so the four touch; losing
    // 0.05 at either end each time, they narrow into a bowl.
    for (int i = 0; i < 4; i++)
        m.part().box({-0.6, 2.98 - i * 0.06, -1.18}, {0.2 - i * 0.05, 0.03, 0.02}, pink_light, 0);
    m.part().box({-0.6, 2.72, -1.18}, {0.02, 0.07, 0.02}, pink_light, 0),
        m.part().box({-0.6, 2.64, -1.18}, {0.12, 0.02, 0.02}, pink_light, 0);
    for (int i = 0; i < 3; i++) m.part().box({0.0 + i * 0.4, 2.84, -1.18}, {0.12, 0.13, 0.02}, teal_light, 0);
    for (int i = 0; i < 3; i++) {
        const double x = i * 1.4 - 1.6;
        m.part().limb({x, 1.08, 0.1}, {x, 1.17, 0.1}, 0.015, 0.015, steel),
            m.part().limb({x, 1.2, 0.1}, {x, 1.3, 0.1}, 0.04, 0.09, {drinks[i], 2, Finish::glow});
    }
}
void high_table(Model& m, int) {
    m.part().ball({0, 0.04, 0}, {0.26, 0.05, 0.26}, iron).limb({0, 0.05, 0}, {0, 0.95, 0}, 0.035, 0.035, steel);
    m.part().ball({0, 1.0, 0}, {0.42, 0.05, 0.42}, {violet, 2, Finish::satin}),
        m.part().ball({0, 1.12, 0}, {0.08, 0.1, 0.08}, pink_light);
}

std::vector<Prop> furnished() {
    // The number after the builder is its count of states. Only booth and speaker read the state,
    // so a builder that begins to use it needs a higher count here. The contact sheet leaves
    // speakers out by id, so a new name for one changes that sheet.
    std::vector<Prop> all{{"booth", booth, 3, {0, stage_height, -29.4}},
                          {"speaker-west", speaker, 3, {-8.4, stage_height, -25.4}},
                          {"speaker-east", speaker, 3, {8.4, stage_height, -25.4}},
                          {"speaker-far-west", speaker, 3, {-11.4, stage_height, -26}},
                          {"speaker-far-east", speaker, 3, {11.4, stage_height, -26}},
                          {"bar", bar, 1, {10.2, 0, 0.2}},
                          {"table-west", high_table, 1, {-9.2, 0, 3.6}},
                          {"table-east", high_table, 1, {8.2, 0, 4.4}},
                          {"lamp-1", lava_lamp, 1, {-13.4, 0, 12.2}},
                          {"lamp-2", lava_lamp, 1, {13.4, 0, 12.2}},
                          {"lamp-3", lava_lamp, 1, {-16.4, 0, -17.4}},
                          {"lamp-4", lava_lamp, 1, {16.4, 0, -17.4}},
                          {"arcade-1", arcade<sakura, violet>, 1, {-15.6, 0, 18}},
                          {"arcade-2", arcade<neon, night>, 1, {-14.2, 0, 18}},
                          {"arcade-3", arcade<gold, violet>, 1, {-12.8, 0, 18}},
                          {"air-hockey", air_hockey, 1, {18.5, 0, 18}}};
    int number = 0;
    for (const Seat& seat : seats) {  // a sofa that looks across the way in, a table before it, a palm behind
        // way points from the sofa to its table. For a seat with x below door_x it is 1: the sofa
        // goes to x - 0.8 and the table to x + 0.9. Otherwise x and the sofa's turn are mirrored,
        // while the palm keeps its -2.6 in z.
        const int way = seat.x < door_x ? 1 : -1;
        const std::string end = "-" + std::to_string(++number);
        all.push_back({"sofa" + end, from_tower<sofa>, 1, {seat.x - way * 0.8, 0, seat.z}, way});
        all.push_back({"coffee-table" + end, from_tower<coffee_table>, 1, {seat.x + way * 0.9, 0, seat.z}});
        all.push_back({"palm" + end, from_tower<palm>, 1, {seat.x - way * 0.9, 0, seat.z - 2.6}});
    }
    return all;
}

}  // namespace

// Built once, at the first call, even if several threads come at the same time; the reference
// stays good until the program ends.
const std::vector<Prop>& props() {
    static const std::vector<Prop> all = furnished();
    return all;
}

Stand draw(const Prop& prop, int state, int side, const View& view) {
    // The model counts quarter turns and a side is an eighth, hence the half: side 3 with turn 1
    // is 2.5 quarters, or 225 degrees. Dividing by a whole 2 would lose the odd sides.
    Model model(side / 2.0 + prop.turn, view);
    prop.build(model, state);
    const Sprite s = place::bake(model, view);
    return {in_the_dark(place::coloured(s, model.solids)), s.foot_x, s.foot_y};
}

// Works on its own copy and changes colours only, never the size, so a foot point found before
// still holds.
Picture in_the_dark(Picture picture) {
    for (Colour& c : picture.cells) c = place::dipped(c, {86, 80, 100});
    return picture;
}

}  // namespace art::club
