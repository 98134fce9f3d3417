// What stands in the training room.
#include "art/core/numbers.h"
#include "art/side/dojo.h"

namespace art::beside {
namespace {

using place::Model;

constexpr Material wood{earth, 1, Finish::satin}, dark_wood{earth, 0}, pale_wood{earth, 2, Finish::satin},
    iron{night, 1}, rope{ember, 0}, straw{earth, 2, Finish::satin}, plate{neon, 0}, hide{cloth, 2},
    red{ember, 1, Finish::satin}, steel{stone, 2, Finish::metal}, glow{gold, 2, Finish::glow}, pot{night, 2};

// The wooden man: post, arms, head with a plate for a face, straw where blows land.
void wooden_man(Model& m) {
    // The heights here must fit one another: straw from 0.56 to 1.06 around the post, ropes
    // between, arms at 0.70 and 1.13, and a head around 1.50 whose underside, at 1.25, hides the
    // top of the post at 1.35.
    m.box({0, 0.05, 0}, {0.36, 0.05, 0.24}, dark_wood, 0.03);
    m.part().limb({0, 0.05, 0}, {0, 1.35, 0}, 0.085, 0.08, wood);
    m.part().limb({0, 0.56, 0}, {0, 1.06, 0}, 0.165, 0.19, straw, 0);
    m.solids.paint();
    for (const double y : {0.64, 0.84, 0.98}) m.box({0, y, 0}, {0.5, 0.018, 0.5}, rope, 0);
    m.solids.join();
    m.part().limb({-0.38, 1.13, 0.08}, {0.38, 1.13, 0.08}, 0.065, 0.065, pale_wood);
    m.part().limb({-0.33, 0.70, 0.12}, {0.33, 0.70, 0.12}, 0.055, 0.055, pale_wood);
    for (const double s : {-1.0, 1.0}) m.streak({s * 0.29, 1.0, 0.1}, {s * 0.29, 1.25, 0.1}, 0.05, red);
    m.part().ball({0, 1.50, 0}, {0.26, 0.25, 0.24}, pale_wood);
    m.solids.paint();
    m.ball({-0.06, 1.47, 0.26}, {0.19, 0.14, 0.2}, plate);
    // The eyes lie 0.075 to either side of -0.06, which is the middle of the plate, so the face
    // looks a little aside. Move plate and eyes together.
    for (const double x : {-0.135, 0.015}) m.box({x, 1.475, 0.3}, {0.024, 0.055, 0.3}, {neon, 2, Finish::glow}, 0);
    m.box({0, 1.645, 0}, {0.5, 0.035, 0.5}, red, 0);  // a head band with a loose end
    m.solids.join();
    m.part().limb({0.23, 1.62, 0.02}, {0.38, 1.46, -0.02}, 0.035, 0.02, red);
}
// Two legs on either side stand 0.2 apart on the floor and meet under the drum. The hide is a
// smaller ball pushed forward: it reaches 0.2 + 0.2 = 0.4, just past the red body's 0.36, so it
// shows as a round face with a red rim.
void drum(Model& m) {
    for (const double s : {-1.0, 1.0}) {
        m.part().limb({s * 0.42, 0, 0.1}, {s * 0.3, 0.5, 0}, 0.05, 0.05, dark_wood);
        m.part().limb({s * 0.42, 0, -0.1}, {s * 0.3, 0.5, 0}, 0.05, 0.05, dark_wood);
    }
    m.part().ball({0, 0.82, 0}, {0.5, 0.5, 0.36}, red);
    m.part().ball({0, 0.82, 0.2}, {0.4, 0.4, 0.2}, hide);
    // Three strokes a third of a turn apart run from radius 0.17 in to 0.05 and turn 50 degrees on
    // the way, which makes a swirl. At depth 0.42 they lie just before the hide.
    for (int i = 0; i < 3; i++)
        m.streak({0.17 * sine(i * 120), 0.82 + 0.17 * cosine(i * 120), 0.42},
                 {0.05 * sine(i * 120 + 50), 0.82 + 0.05 * cosine(i * 120 + 50), 0.42}, 0.055, {neon, 1});
}
void rack(Model& m) {
    for (const double s : {-1.0, 1.0}) m.part().box({s * 0.62, 0.55, 0}, {0.05, 0.55, 0.07}, dark_wood, 0.02);
    m.part().box({0, 0.05, 0.05}, {0.75, 0.05, 0.16}, dark_wood, 0.02);
    // The three bars hang 0.28 apart at depth 0.12, before the posts, which reach 0.07. The two
    // blades below and above share their left end, where the coloured grips cover the first 0.3 or
    // so.
    m.part().limb({-0.8, 0.42, 0.12}, {0.8, 0.42, 0.12}, 0.035, 0.03, pale_wood);
    m.part()
        .limb({-0.8, 0.70, 0.12}, {0.72, 0.70, 0.12}, 0.028, 0.022, steel)
        .streak({-0.8, 0.70, 0.14}, {-0.5, 0.70, 0.14}, 0.06, {violet, 1});
    m.part()
        .limb({-0.8, 0.98, 0.12}, {0.72, 0.98, 0.12}, 0.03, 0.024, {neon, 2, Finish::glow})
        .streak({-0.8, 0.98, 0.14}, {-0.52, 0.98, 0.14}, 0.06, rope);
}
void paper_lantern(Model& m) {
    m.limb({0, 0.44, 0}, {0, 0.8, 0}, 0.02, 0.02, dark_wood);
    m.part().ball({0, 0.22, 0}, {0.19, 0.24, 0.19}, glow);
    for (const double y : {0.08, 0.22, 0.36}) m.streak({-0.3, y, 0.1}, {0.3, y, 0.1}, 0.012, {gold, 1});
    m.part().box({0, 0.44, 0}, {0.1, 0.03, 0.1}, dark_wood, 0);
    m.part().box({0, 0.0, 0}, {0.1, 0.03, 0.1}, dark_wood, 0);
    // Height zero is the lower lid, not the ground: this tassel hangs down to -0.16, so a lantern
    // needs room beneath it.
    m.part().limb({0, 0, 0}, {0, -0.16, 0}, 0.025, 0.015, red);
}
void bonsai(Model& m) {
    m.box({0, 0.34, 0}, {0.36, 0.03, 0.2}, dark_wood, 0.02);
    for (const double s : {-1.0, 1.0}) m.part().box({s * 0.28, 0.16, 0}, {0.03, 0.16, 0.12}, dark_wood);
    m.part().box({0, 0.45, 0}, {0.2, 0.08, 0.12}, pot, 0.03);
    m.part().limb({0, 0.5, 0}, {0.1, 0.72, 0}, 0.045, 0.035, wood);
    // Starts where the limb before it ends, so that the trunk bends without a break; the first
    // puff then sits over its tip and the second beside the bend.
    m.part().limb({0.1, 0.72, 0}, {-0.12, 0.9, 0}, 0.035, 0.025, wood);
    m.puff(sakura, {-0.16, 0.96, 0}, {0.2, 0.13, 0.16});
    m.puff(sakura, {0.2, 0.82, 0.04}, {0.17, 0.11, 0.14});
}

}  // namespace

const place::Thing& dojo_thing(std::string_view id) {
    // Built at the first call and kept to the end of the program, so the references handed out
    // stay good.
    static const std::vector<place::Thing> all{{"dummy", "", wooden_man, {}},
                                               {"drum", "", drum, {}},
                                               {"rack", "", rack, {}},
                                               {"paper-lantern", "", paper_lantern, {}},
                                               {"bonsai", "", bonsai, {}}};
    for (const place::Thing& t : all)
        if (t.id == id) return t;
    // An id that is not in the list goes on to the things of the world, so an id listed here hides
    // one of the same name there.
    return place::thing(std::string(id));
}

// Bakes the upright man and copies him row by row, pushing a row further aside the higher it lies
// above the foot. A negative wobble leans him to the left. The foot itself stays on its spot, so
// the pictures of one blow can follow each other without a jump.
Stand dummy(const View& view, int wobble, bool hit) {
    const Stand still = bake(dojo_thing("dummy"), view);
    // Margin on both sides for the lean. With wobble 9 it is 10: the picture grows by 20 and the
    // foot moves right by 10.
    const int room = std::abs(wobble) + 1;
    Stand out{Picture(still.art.width + 2 * room, still.art.height), still.foot_x + room, still.foot_y};
    for (int y = 0; y < still.art.height; y++) {
        // The top row moves by the full wobble, the foot's row by nothing: for wobble 9 they start
        // at 19 and 10. Rows below the foot lean slightly the other way, within the margin. foot_y
        // divides, so it must not be zero.
        const int aside = room + whole(static_cast<double>(wobble) * (still.foot_y - y) / still.foot_y);
        for (int x = 0; x < still.art.width; x++) out.art.set(x + aside, y, still.art.at(x, y));
    }
    if (!hit) return out;
    std::map<Colour, Colour> shining;  // all its wood turns to light
    // Tone 0 is left out, so the darkest wood keeps its colour. Tone 1 of either ramp becomes gold
    // 2, tone 2 becomes gold 3. A cell is looked up once by its exact old colour, so a lightened
    // one is not lightened again.
    for (const Ramp ramp : {earth, gold})
        for (int t = 1; t < tones; t++) shining[flat(ramp, t)] = flat(gold, t > 1 ? t + 1 : 2);
    for (Colour& c : out.art.cells)
        if (const auto light = shining.find(c); light != shining.end()) c = light->second;
    return out;
}

}  // namespace art::beside
