#include "art/place/sheet.h"

#include "art/core/files.h"
#include "art/place/ground.h"
#include "art/place/models.h"

namespace art::place {
namespace {

// Fills rows from the left, everything in a row standing on one line.
class Rows {
public:
    explicit Rows(int width) : width_(width) {}

    void add(Picture picture, int zoom) {
        if (x_ + picture.width * zoom + gap > width_) wrap();
        row_.push_back({std::move(picture), zoom, x_});
        x_ += row_.back().picture.width * zoom + gap;
        height_ = std::max(height_, row_.back().picture.height * zoom);
    }
    void wrap() {
        for (Placed& p : row_) {
            p.y = y_ + height_ - p.picture.height * p.zoom;
            placed_.push_back(std::move(p));
        }
        row_.clear();
        y_ += height_ + gap, x_ = gap, height_ = 0;
    }
    Picture draw() {
        wrap();
        Picture out(width_, y_, opaque(hex_of(paint(meadow, 2))));
        for (const Placed& p : placed_) stamp(out, p.picture, p.x, p.y, p.zoom);
        for (std::uint32_t& c : out.cells) c |= 0xff000000;
        return out;
    }

private:
    static constexpr int gap = 12;
    struct Placed {
        Picture picture;
        int zoom, x, y = 0;
    };
    int width_, x_ = gap, y_ = gap, height_ = 0;
    std::vector<Placed> row_, placed_;
};

}  // namespace

void draw_sheet(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    Rows rows(1800);
    for (const int zoom : {1, 3}) {
        for (const auto* kind : {&trees(), &props()})
            for (const Thing& t : *kind)
                for (int turn = 0; turn < (kind == &trees() ? 1 : 4); turn++) {
                    Model m(turn, view);
                    t.build(m);
                    rows.add(coloured(bake(m, view), m), zoom);
                }
        rows.wrap();
    }
    const Ground ground = paint_ground();
    Picture map(map_width * tile_texels, map_depth * tile_texels);
    for (std::size_t i = 0; i < ground.cells.size(); i++)
        stamp(map, ground.tiles[static_cast<std::size_t>(ground.cells[i])].levels[0],
              static_cast<int>(i) % map_width * tile_texels, static_cast<int>(i) / map_width * tile_texels);
    rows.add(std::move(map), 1);
    tray.write("place-things.png", png(rows.draw()));
}

}  // namespace art::place
