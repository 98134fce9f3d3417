// The training room as the game puts it together, with the dummy in all its moods, and what stands beside the road.
#include "art/core/files.h"
#include "art/side/dojo.h"
#include "art/side/street.h"

namespace art::beside {

void draw_sheet(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    Picture dojo(room_width, room_height);
    // Turns the alpha of each pixel into a percentage for blend: 255 gives 100, 128 gives 50.
    const auto lay = [&](const Picture& from, int left, int top) {
        for (int y = 0; y < from.height; y++)
            for (int x = 0; x < from.width; x++)
                blend(dojo, left + x, top + y, from.at(x, y), static_cast<int>(from.at(x, y) >> 24) * 100 / 255);
    };
    const Picture boards = paint_boards();
    // The boards repeat sideways, so two copies side by side make the floor. Boards, mat and room
    // must come in this order, because the room's lower part is a see-through mirror image that
    // belongs on top of them.
    lay(boards, 0, floor_row), lay(boards, boards.width, floor_row);
    const Stand mat = paint_mat();
    lay(mat.art, 576 - mat.foot_x, 282 - mat.foot_y);
    lay(paint_room(view), 0, 0);
    int x = 576;
    // Stands the still man and the four poses of a blow 70 pixels apart, from 576 to 856, by their
    // feet and not their edges, so the leaning can be compared. The mat lies under the first.
    for (const Stand& d :
         {dummy(view, 0, false), dummy(view, swings[0].wobble, true), dummy(view, swings[1].wobble, true),
          dummy(view, swings[2].wobble, false), dummy(view, swings[3].wobble, false)}) {
        stamp(dojo, d.art, x - d.foot_x, 282 - d.foot_y);
        x += 70;
    }
    Picture twice(2 * dojo.width, 2 * dojo.height);
    stamp(twice, dojo, 0, 0, 2);
    tray.write("side-dojo.png", png(twice));

    Picture street(1900, 1000, flat(night, 2));
    int left = 8;
    // Sets a picture at the current left edge and moves that on by its width and a gap of 8.
    // Setting left back to 8 starts a new row; the heights are chosen by hand, so a taller picture
    // needs them moved.
    const auto add = [&](const Picture& p, int top) {
        stamp(street, p, left, top);
        left += p.width + 8;
    };
    // Every second kind is enough here, with fronts by night and sides at dusk, so that both hours
    // are seen.
    for (int kind = 0; kind < house_kinds; kind += 2)
        add(paint_house(kind, true, Hour::night).art, 8), add(paint_house(kind, false, Hour::dusk).art, 8);
    for (int kind = 0; kind < sign_kinds; kind++) add(paint_sign(kind).art, 8);
    left = 8, add(paint_gate().art, 420);
    for (int who = 0; who < watchers; who++) add(draw_watcher(who, who % 2, view).art, 420);
    for (int age = 0; age < smoke_ages; age++) add(draw_smoke(age).art, 420);
    left = 8;
    for (const std::string& name : prop_names()) add(draw_prop(name, 20, view).art, 560);
    left = 8, add(paint_shore(Hour::dusk), 700);
    left = 8, add(paint_shore(Hour::night), 840);
    tray.write("side-street.png", png(street));
}

}  // namespace art::beside
