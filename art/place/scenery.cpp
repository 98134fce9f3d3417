#include "art/place/scenery.h"

#include <fmt/format.h>

#include "art/core/atlas.h"
#include "art/core/depth.h"
#include "art/core/files.h"

namespace art::place {
namespace {

using engine::Json;

constexpr double prop_distance = 6.9;  // metres from the camera to a prop's foot, as those who light props take it

struct Turned {
    std::string frame;
    Sprite sprite;
    Picture colours;
};

Json rect(const Cell& c) { return {c.x, c.y, c.width, c.height}; }

}  // namespace

Json write_scenery(Tray& tray, const std::string& colour_page, const std::string& depth_page,
                   const std::vector<GroundTile>& tiles, const std::vector<const Thing*>& things) {
    const View view = View::read(tray.json(view_file));
    Json frames = Json::object(), ground_ids = Json::array(), ids = Json::array(), labels = Json::object(),
         colours = Json::object(), levels = Json::array();

    // The tiles lie in one block, and again at half and at a quarter of the size beside it.
    constexpr int columns = 16;
    const int rows = (static_cast<int>(tiles.size()) + columns - 1) / columns, block = columns * tile_texels;
    const Cell blocks[3] = {{0, 0, block, rows * tile_texels},
                            {block, 0, block / 2, rows * tile_texels / 2},
                            {block, rows * tile_texels / 2, block / 4, rows * tile_texels / 4}};
    for (const Cell& b : blocks) levels.push_back(rect(b));

    std::vector<Turned> turned;
    std::vector<Cell> sizes;
    for (const Thing* t : things)
        for (int turn = 0; turn < 4; turn++) {
            Model m(turn, view);
            t->build(m);
            const Sprite s = bake(m, view);
            turned.push_back({t->id + "/" + std::to_string(turn), s, coloured(s, m)});
        }
    std::vector<std::size_t> cell_of(turned.size());
    for (std::size_t i = 0; i < turned.size(); i++) {  // a lantern looks the same from all sides: one cell
        std::size_t same = 0;
        while (same < i && !(turned[same].sprite == turned[i].sprite)) same++;
        cell_of[i] = same < i ? cell_of[same] : sizes.size();
        if (same == i) sizes.push_back({0, 0, turned[i].sprite.width, turned[i].sprite.height});
    }
    const Layout layout = pack(sizes, block + block / 2);

    const int top = blocks[0].height;
    Picture colour(std::max(block + block / 2, layout.width), top + layout.height),
        depth(colour.width, colour.height, opaque(0));
    for (std::size_t i = 0; i < tiles.size(); i++) {
        const GroundTile& t = tiles[i];
        const int column = static_cast<int>(i) % columns, row = static_cast<int>(i) / columns;
        for (int level = 0; level < 3; level++) {
            const int side = tile_texels >> level;
            stamp(colour, t.levels[level], blocks[level].x + column * side, blocks[level].y + row * side);
        }
        frames[t.id + "/0"] = {{"rect", {column * tile_texels, row * tile_texels, tile_texels, tile_texels}},
                               {"pivot", {0, 0}}};
        ground_ids.push_back(t.id);
        labels[t.id] = t.label;
        colours[t.id] = fmt::format("#{:06x}", t.average);
    }
    for (std::size_t i = 0; i < turned.size(); i++) {
        const Sprite& s = turned[i].sprite;
        Cell c = layout.cells[cell_of[i]];
        c.y += top;
        stamp(colour, turned[i].colours, c.x, c.y);
        stamp(depth, depths(s, prop_distance, view), c.x, c.y);
        frames[turned[i].frame] = {{"rect", rect(c)}, {"pivot", {s.foot_x, s.foot_y}}};
    }
    for (const Thing* t : things) {
        ids.push_back(t->id);
        labels[t->id] = t->label;
    }
    tray.write(colour_page, png(colour));
    tray.write(depth_page, png(depth));
    return {{"schema", "brackenfold.pixel-world-compact-atlas.v1"},
            {"view", view_file},
            {"viewSha256", tray.digest(view_file)},
            {"texture", colour_page},
            {"size", {colour.width, colour.height}},
            {"decodedRgbaSha256", pixels_digest(colour)},
            {"depthTexture", depth_page},
            {"depthDecodedRgbaSha256", pixels_digest(depth)},
            {"groundLevels", levels},
            {"ground", ground_ids},
            {"groundColors", colours},
            {"decoration", ids},
            {"labels", labels},
            {"frames", frames}};
}

}  // namespace art::place
