// Contact sheets: an enemy in all it does, as the game shows it, on the colour of the meadow.
#include "art/core/files.h"
#include "art/mobs/mobs.h"

namespace art::mobs {

void draw_sheet(Tray& tray, const Mob& mob) {
    const View view = View::read(tray.json(view_file));
    const Sprite room = draw(mob, mob.clips.front().frames.front(), 0, view);  // all pictures have this size
    std::size_t columns = 0;
    for (const Clip& c : mob.clips) columns = std::max(columns, c.frames.size());
    const int across = static_cast<int>(columns), down = static_cast<int>(mob.clips.size());
    Picture sheet((across * 2 + 8) * room.width, down * room.height, opaque(hex_of(paint(meadow, 2))));
    const auto put = [&](const Pose& pose, int facing, int column, int row) {
        stamp(sheet, coloured(crowned(mob, pose, facing, view)), column * room.width, row * room.height);
    };
    for (int row = 0; row < down; row++) {
        const Clip& c = mob.clips[static_cast<std::size_t>(row)];
        int column = 0;
        for (const int facing : {0, 7})
            for (std::size_t i = 0; i < columns; i++, column++)
                if (i < c.frames.size()) put(c.frames[i], facing, column, row);
        for (int facing = 0; facing < 8; facing++) put(c.frames[c.frames.size() / 2], facing, column++, row);
    }
    tray.write("mob-" + mob.profile + ".png", png(sheet));
}

}  // namespace art::mobs
