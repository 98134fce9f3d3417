// Props, watchers and smoke of a race.
#include "art/core/numbers.h"
#include "art/figures/drawing.h"
#include "art/figures/motion.h"
#include "art/side/street.h"

namespace art::beside {
namespace {

using place::Model;

constexpr Material iron{night, 1}, steel{stone, 1}, teal{neon, 2, Finish::glow}, pink{sakura, 2, Finish::glow},
    warm{gold, 2, Finish::glow}, board{night, 0};

void lamp(Model& m, int side) {
    m.box({0, 0.1, 0}, {0.2, 0.1, 0.2}, steel, 0.04);
    m.part().limb({0, 0.15, 0}, {0, 3.3, 0}, 0.08, 0.065, iron);
    m.part().limb({0, 3.3, 0}, {side * 0.8, 3.6, 0}, 0.065, 0.06, iron);
    m.part().box({side * 0.95, 3.46, 0.12}, {0.38, 0.1, 0.2}, warm, 0.02);
    m.part().box({0, 2.3, 0}, {0.11, 0.09, 0.11}, teal, 0);
}
void lamp_left(Model& m) { lamp(m, 1); }
void lamp_right(Model& m) { lamp(m, -1); }

void arrows(Model& m, int side) {
    for (const int x : {-1, 1}) m.part().limb({x * 0.9, 0, 0}, {x * 0.9, 0.8, 0}, 0.06, 0.06, iron);
    m.part().box({0, 1.1, 0}, {1.3, 0.5, 0.07}, board, 0.03);
    for (int i = 0; i < 3; i++) {
        const double x = (i - 1) * 0.76 - side * 0.14;
        m.streak({x, 1.48, 0.08}, {x + side * 0.35, 1.1, 0.08}, 0.11, i == 1 ? pink : teal)
            .streak({x + side * 0.35, 1.1, 0.08}, {x, 0.72, 0.08}, 0.11, i == 1 ? pink : teal);
    }
}
void arrows_left(Model& m) { arrows(m, -1); }
void arrows_right(Model& m) { arrows(m, 1); }

void buoy(Model& m) {
    m.ball({0, 0.3, 0}, {0.55, 0.45, 0.55}, {ember, 1, Finish::satin});
    m.part().limb({0, 0.6, 0}, {0, 1.5, 0}, 0.1, 0.07, steel);
    m.part().ball({0, 1.75, 0}, {0.26, 0.26, 0.26}, teal);
}

// A disc of light on a post with the flower of the meadow.
void flower(Model& m) {
    m.limb({0, 0, 0}, {0, 3.1, 0}, 0.14, 0.1, iron);
    m.part().ball({0, 4.4, 0}, {1.45, 1.45, 0.16}, {neon, 1, Finish::glow});
    m.part().ball({0, 4.4, 0.12}, {1.22, 1.22, 0.14}, board);
    m.part();
    for (int i = 0; i < 5; i++)
        m.ball({0.62 * sine(i * 72), 4.4 + 0.62 * cosine(i * 72), 0.36}, {0.4, 0.4, 0.12}, pink);
    m.part().ball({0, 4.4, 0.6}, {0.2, 0.2, 0.1}, warm);
}

const std::vector<place::Thing>& race_things() {
    static const std::vector<place::Thing> all{{"lamp-left", "", lamp_left, {}},
                                               {"lamp-right", "", lamp_right, {}},
                                               {"arrows-left", "", arrows_left, {}},
                                               {"arrows-right", "", arrows_right, {}},
                                               {"buoy", "", buoy, {}},
                                               {"flower", "", flower, {}}};
    return all;
}

Sprite dressed(const std::vector<std::string>& worn, const Pose& pose, int facing, const View& view) {
    std::vector<Sprite> layers{draw(body(), pose, facing, view)};
    for (const std::string& kind : worn)
        for (const Wearable& piece : pieces())
            for (const Colourway& colour : piece.colours)
                if (colour.kind == kind) {
                    layers.push_back(draw(piece, pose, facing, view));
                    dye(layers.back(), colour.dyes);
                }
    return art::dressed(layers);
}

Stand trimmed(const Sprite& s) {
    int x0 = s.width, y0 = s.height, x1 = 0, y1 = 0;
    for (int y = 0; y < s.height; y++)
        for (int x = 0; x < s.width; x++)
            if (s.at(x, y).solid())
                x0 = std::min(x0, x), x1 = std::max(x1, x + 1), y0 = std::min(y0, y), y1 = std::max(y1, y + 1);
    const Picture all = coloured(s);
    Stand out{Picture(x1 - x0, y1 - y0), s.foot_x - x0, s.foot_y - y0};
    for (int y = y0; y < y1; y++)
        for (int x = x0; x < x1; x++) out.art.at(x - x0, y - y0) = all.at(x, y);
    return out;
}

}  // namespace

const std::vector<std::string>& prop_names() {
    static const std::vector<std::string> all{
        "sakura-large", "sakura-medium", "sakura-small", "sakura-bush",  "bush", "rock",  "bench-cat",
        "lamp-left",    "lamp-right",    "arrows-left",  "arrows-right", "buoy", "flower"};
    return all;
}

Stand draw_prop(const std::string& name, double pixels_per_metre, const View& view) {
    const View low = low_view(view, pixels_per_metre);
    for (const place::Thing& t : race_things())
        if (t.id == name) return bake(t, low);
    return bake(place::thing(name), low);
}

Stand draw_watcher(int who, bool left, const View& view) {
    static const std::vector<std::string> looks[]{
        {"skin_tan", "hair_ponytail_red", "dress_gold", "sneakers_white"},
        {"hair_short_black", "hoodie_teal", "jeans_white", "sneakers_red"},
        {"skin_deep", "hair_buns_pink", "jacket_grey", "jeans_blue", "sneakers_white"},
        {"hair_bob_pink", "dress_blue", "sneakers_white", "scarf_gold"}};
    Pose pose;  // one arm waves, or both are thrown up
    pose.hand = {{{-7, who < 4 ? 13.0 : -13.0, 3}, {8, 13, 3}}};
    pose.root.y = who % 2;
    return trimmed(dressed(looks[who % 4], pose, left ? 1 : 7, view));
}

Stand draw_smoke(int age) {
    const double grown = 4 + 3.2 * age;
    const int r = static_cast<int>(grown * 2) + 2;
    Stand out{Picture(2 * r + 1, 2 * r + 1), r, r + static_cast<int>(grown * 0.6)};
    const Colour greys[3] = {flat(night, 4), flat(cloth, 1), flat(cloth, 2)};
    for (int t = 0; t < 3 - (age > 2); t++)
        for (int k = 0; k < 5; k++) {
            const double a = k * 72 + 60 * chance(age + 5, k), far = k ? grown * 0.62 : 0,
                         size = grown * (0.78 - 0.2 * t) * (k ? 0.62 : 1);
            const double cx = r + sine(a) * far - t * grown * 0.16, cy = r + cosine(a) * far * 0.6 - t * grown * 0.2;
            for (int y = 0; y < out.art.height; y++)
                for (int x = 0; x < out.art.width; x++)
                    if ((x - cx) * (x - cx) + (y - cy) * (y - cy) < size * size) out.art.at(x, y) = greys[t];
        }
    return out;
}

Stand reduced(const Stand& f, int eighths) {
    if (eighths >= 8) return f;
    const int left = (f.foot_x * eighths + 7) / 8, up = (f.foot_y * eighths + 7) / 8;
    Stand out{
        Picture(left + (f.art.width - f.foot_x) * eighths / 8 + 1, up + (f.art.height - f.foot_y) * eighths / 8 + 1),
        left, up};
    for (int y = 0; y < out.art.height; y++)
        for (int x = 0; x < out.art.width; x++) {
            std::map<Colour, int> votes;
            const int u0 = (x - left) * 8 + f.foot_x * eighths, v0 = (y - up) * 8 + f.foot_y * eighths;
            for (int v = v0; v < v0 + 8; v++)
                for (int u = u0; u < u0 + 8; u++) votes[u < 0 || v < 0 ? 0 : f.art.get(u / eighths, v / eighths)]++;
            const auto most =
                std::max_element(votes.begin(), votes.end(), [](auto a, auto b) { return a.second < b.second; });
            out.art.at(x, y) = votes[0] > 34 ? 0 : most->first ? most->first : std::next(votes.begin())->first;
        }
    return out;
}

}  // namespace art::beside
