// Contact sheets: every clip in all facings, on the colour of the meadow, to look at before and after each change.
#include "art/core/files.h"
#include "art/figures/drawing.h"
#include "art/figures/motion.h"
#include "art/jobs.h"

namespace art {
namespace {

struct Look {
    std::string name, stance;
    std::vector<std::string> pieces, gear;
};

Picture ground(int width, int height) { return Picture(width, height, opaque(hex_of(paint(meadow, 3)))); }

Sprite figure(const Look& look, const Pose& pose, int facing, const View& view) {
    std::vector<Sprite> layers{draw(body(), pose, facing, view)};
    for (const Wearable& w : pieces())
        if (std::find(look.pieces.begin(), look.pieces.end(), w.cut) != look.pieces.end())
            layers.push_back(draw(w, pose, facing, view));
    for (const std::string& kind : look.gear) layers.push_back(draw(gear(kind), pose, facing, view));
    return dressed(layers);
}

void put(Picture& sheet, const Sprite& s, int x, int y, int zoom) {
    const int r = 15;
    for (int j = -r; j <= r; j++)
        for (int i = -r; i <= r; i++)
            if (i * i + j * j * 4 < r * r)
                sheet.fill(x + (i + 2) * zoom, y + j * zoom, zoom, zoom, opaque(hex_of(paint(meadow, 2))));
    stamp(sheet, coloured(s), x - s.foot_x * zoom, y - s.foot_y * zoom, zoom);
}

void clips(Tray& tray, const Look& look, int zoom) {
    const View view = View::read(tray.json(view_file));
    const Stance& s = stance(look.stance);
    const int cell = 84, row = 100;
    std::vector<const Pose*> poses;
    for (const Clip& c : s.clips)
        for (const Still& still : c.frames) poses.push_back(&still.pose);
    Picture sheet = ground(static_cast<int>(poses.size()) * cell * zoom, 8 * row * zoom);
    for (int f = 0; f < 8; f++)
        for (std::size_t i = 0; i < poses.size(); i++)
            put(sheet, figure(look, *poses[i], f, view), (static_cast<int>(i) * cell + cell / 2) * zoom, (f * row + 84) * zoom, zoom);
    tray.write("clips-" + look.name + ".png", png(sheet));
}

}  // namespace

void add_figure_sheets(Bakery& sheets) {
    const Look newcomer{"newcomer", "blade", {"verdant_coat", "verdant_top", "verdant_trousers", "verdant_boots"}, {"tamrik"}};
    sheets.add({"figures/newcomer", {}, [=](Tray& tray) { clips(tray, newcomer, 1); }});
}

}  // namespace art
