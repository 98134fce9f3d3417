// Contact sheets, to look at before and after each change: people side by side, and every clip in all facings, on the
// colour of the meadow. They are put together as the game does it.
#include "art/core/files.h"
#include "art/figures/drawing.h"
#include "art/figures/motion.h"
#include "art/jobs.h"

namespace art {
namespace {

struct Look {
    std::string name, stance;
    std::vector<std::string> kinds;  // pieces by kind, gear by cut
};

const std::vector<Look>& cast() {
    static const std::vector<std::string> green{"verdant_coat", "verdant_top", "verdant_trousers", "verdant_boots"};
    static const std::vector<std::string> steel{"metal_helmet", "metal_cuirass", "metal_gauntlets", "metal_greaves"};
    auto with = [](std::vector<std::string> all, const std::vector<std::string>& more) {
        all.insert(all.end(), more.begin(), more.end());
        return all;
    };
    static const std::vector<Look> all{
        {"newcomer", "blade", with(green, {"hair_short_brown", "tamrik"})},
        {"knight", "blade", with(steel, {"bankai_tamrik"})},
        {"street",
         "hands",
         {"skin_deep", "hair_curls_black", "hoodie_gold", "jeans_blue", "sneakers_white", "headphones"}},
        {"duelist",
         "blade",
         {"hair_ponytail_silver", "jacket_blue", "jeans_white", "verdant_boots", "scarf_red", "lightsaber"}},
        {"pilot", "gun", {"skin_tan", "hair_bob_teal", "jacket_red", "jeans_brown", "sneakers_white", "pixel_blaster"}},
        {"angel", "flight", {"hair_buns_blond", "dress_pink", "sneakers_white", "white_levitation_wings"}},
        {"rider",
         "cycle",
         {"skin_tan", "hair_long_violet", "jacket_grey", "jeans_blue", "verdant_boots", "futuristic_cycle"}},
        {"ranger", "hands", with(green, {"skin_tan", "hair_ponytail_red"})},
        {"student", "hands", {"hair_bob_black", "dress_blue", "sneakers_red", "scarf_gold", "fone"}},
        {"skater",
         "hands",
         {"skin_deep", "hair_short_black", "cap_green", "hoodie_violet", "jeans_brown", "sneakers_red", "laptop"}},
        {"baker", "hands", {"hair_long_blond", "dress_gold", "sneakers_white", "herb_satchel"}},
        {"plain", "hands", {}}};
    return all;
}

std::vector<Wearable> everything_worn() {
    std::vector<Wearable> all = pieces();
    for (const Wearable& piece : healing_pieces()) all.push_back(piece);
    for (const Prop& prop : props()) all.push_back(prop.thing);
    return all;
}

Sprite figure(const Look& look, const Pose& pose, int facing, const View& view) {
    static const std::vector<Wearable> wardrobe = everything_worn();
    std::vector<Sprite> layers{draw(body(), pose, facing, view)};
    for (const std::string& kind : look.kinds) {
        const std::size_t before = layers.size();
        for (const Wearable& piece : wardrobe)
            for (const Colourway& colour : piece.colours)
                if (colour.kind == kind) {
                    layers.push_back(draw(piece, pose, facing, view));
                    dye(layers.back(), colour.dyes);
                }
        if (layers.size() == before) layers.push_back(draw(gear(kind), pose, facing, view));
    }
    return dressed(layers);
}

Picture ground(int width, int height) { return Picture(width, height, opaque(hex_of(paint(meadow, 3)))); }

void put(Picture& sheet, const Sprite& s, int x, int y, int zoom) {
    const int r = 15;
    for (int j = -r; j <= r; j++)
        for (int i = -r; i <= r; i++)
            if (i * i + j * j * 4 < r * r)
                sheet.fill(x + (i + 2) * zoom, y + j * zoom, zoom, zoom, opaque(hex_of(paint(meadow, 2))));
    stamp(sheet, coloured(s), x - s.foot_x * zoom, y - s.foot_y * zoom, zoom);
}

// Everybody at rest in all facings, three times as large, and once as large below.
void people(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    const int cell = 76, row = 104, count = static_cast<int>(cast().size());
    Picture large = ground(8 * cell * 3, count * row * 3), small = ground(count * cell, 8 * row);
    for (int i = 0; i < count; i++)
        for (int f = 0; f < 8; f++) {
            const Look& look = cast()[static_cast<std::size_t>(i)];
            const Sprite s = figure(look, stance(look.stance).clips.front().frames.front().pose, f, view);
            put(large, s, (f * cell + cell / 2) * 3, (i * row + 86) * 3, 3);
            put(small, s, i * cell + cell / 2, f * row + 86, 1);
        }
    tray.write("people-large.png", png(large));
    tray.write("people.png", png(small));
}

void clips(Tray& tray, const Look& look) {
    const View view = View::read(tray.json(view_file));
    const int cell = 90, row = 104;
    std::vector<const Pose*> poses;
    for (const Clip& c : stance(look.stance).clips)
        for (const Still& still : c.frames) poses.push_back(&still.pose);
    Picture sheet = ground(static_cast<int>(poses.size()) * cell, 8 * row);
    for (int f = 0; f < 8; f++)
        for (std::size_t i = 0; i < poses.size(); i++)
            put(sheet, figure(look, *poses[i], f, view), static_cast<int>(i) * cell + cell / 2, f * row + 86, 1);
    tray.write("clips-" + look.name + ".png", png(sheet));
}

}  // namespace

void add_figure_sheets(Bakery& sheets) {
    sheets.add({"figures/people", {}, people});
    for (const Look& look : cast())
        sheets.add({"figures/clips-" + look.name, {}, [&look](Tray& tray) { clips(tray, look); }});
}

}  // namespace art
