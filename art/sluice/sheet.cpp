#include "art/core/files.h"
#include "art/sluice/sluice.h"

namespace art::sluice {

// The floor with everything on it from above, a quarter of its size; things from all four sides; walls, bars, dam.
void draw_sheet(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    const Plan plan = Plan::read(tray.json("ports/slime-dungeon-v1/policy-v2.json"));
    const place::Ground floor = paint_floor(plan);
    constexpr int side = place::tile_texels / 4;
    Picture map(width * place::tile_texels / 2, depth * place::tile_texels / 2);
    for (std::size_t i = 0; i < floor.cells.size(); i++)
        stamp(map, floor.tiles[static_cast<std::size_t>(floor.cells[i])].levels[1],
              static_cast<int>(i) % width * side * 2, static_cast<int>(i) / width * side * 2);
    for (const Placement& p : furniture(plan)) {
        const place::Body& b = thing(p.asset).body;
        const auto at = [](double metres) { return whole(metres * side * 2); };
        map.fill(at(p.x - b.half_x - left), at(p.z - b.half_z - far), at(2 * b.half_x), at(2 * b.half_z),
                 opaque(b.height > 1.2 ? 0xc8405f : 0xdfa13c));
    }
    for (std::uint32_t& c : map.cells) c |= 0xff000000;
    tray.write("sluice-floor.png", png(map));

    Picture shelf(2400, 3000, opaque(0x3f5550));
    int x = 10, y = 10, row = 0;
    const auto add = [&](const Picture& p, int zoom) {
        if (x + p.width * zoom > shelf.width) x = 10, y += row + 10, row = 0;
        stamp(shelf, p, x, y, zoom);
        x += p.width * zoom + 10, row = std::max(row, p.height * zoom);
    };
    for (const place::Thing& t : things())
        for (int turn = 0; turn < 4; turn++)
            for (const place::Baked& b : bake(t, turn, view)) add(b.colours, 1);
    add(build_walls(plan).page, 2);
    for (const Bar& b : paint_bars()) add(b.picture, 1);
    add(paint_entrance(), 2);
    add(paint_dam(view), 2);
    for (std::uint32_t& c : shelf.cells) c |= 0xff000000;
    tray.write("sluice-things.png", png(shelf));
}

}  // namespace art::sluice
