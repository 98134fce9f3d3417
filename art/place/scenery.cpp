#include "art/place/scenery.h"

#include <fmt/format.h>

#include "art/core/atlas.h"
#include "art/core/depth.h"
#include "art/core/files.h"

namespace art::place {
namespace {

using engine::Json;

constexpr double prop_distance = 6.9;  // metres from the camera to a prop's foot, as those who light props take it

constexpr double low = 1.5;  // metres: what is higher can hide somebody

// Which pictures show a thing from one side.
struct Side {
    std::string frame;
    double seconds;
    std::vector<std::size_t> pictures;
};

Json rect(const Cell& c) { return {c.x, c.y, c.width, c.height}; }

}  // namespace

Json write_scenery(Tray& tray, const std::string& colour_page, const std::string& depth_page,
                   const std::vector<GroundTile>& tiles, const std::vector<const Thing*>& things) {
    const View view = View::read(tray.json(view_file));
    Json frames = Json::object(), ground_ids = Json::array(), ids = Json::array(), fading = Json::array(),
         labels = Json::object(), colours = Json::object(), levels = Json::array();

    // The tiles lie in one block, and again at half and at a quarter of the size beside it.
    constexpr int columns = 16;
    const int rows = (static_cast<int>(tiles.size()) + columns - 1) / columns, block = columns * tile_texels;
    const Cell blocks[3] = {{0, 0, block, rows * tile_texels},
                            {block, 0, block / 2, rows * tile_texels / 2},
                            {block, rows * tile_texels / 2, block / 4, rows * tile_texels / 4}};
    for (const Cell& b : blocks) levels.push_back(rect(b));

    std::vector<Side> sides;
    std::vector<Baked> pictures;
    std::vector<Cell> sizes;
    for (const Thing* t : things)
        for (int turn = 0; turn < 4; turn++) {
            Side& side = sides.emplace_back(Side{t->id + "/" + std::to_string(turn), t->seconds, {}});
            for (Baked& b : bake(*t, turn, view)) {  // a lantern looks the same from all sides: one cell
                std::size_t same = 0;
                const auto like = [&](const Baked& other) {
                    return other.sprite == b.sprite && other.colours.cells == b.colours.cells;
                };
                while (same < pictures.size() && !like(pictures[same])) same++;
                side.pictures.push_back(same);
                if (same < pictures.size()) continue;
                sizes.push_back({0, 0, b.sprite.width, b.sprite.height});
                pictures.push_back(std::move(b));
            }
        }
    const Layout layout = pack_by_height(sizes, block + block / 2);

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
    for (std::size_t i = 0; i < pictures.size(); i++)
        stamp(colour, pictures[i].colours, layout.cells[i].x, top + layout.cells[i].y);
    for (const Side& side : sides) {
        const auto cell = [&](std::size_t picture) {
            Cell c = layout.cells[picture];
            return c.y += top, c;
        };
        const Cell first = cell(side.pictures.front());
        Sprite s = pictures[side.pictures.front()].sprite;  // its shadow stays as it is
        settle(s, 0);
        stamp(depth, depths(s, prop_distance, view), first.x, first.y);
        Json& frame = frames[side.frame] = {{"rect", rect(first)}, {"pivot", {s.foot_x, s.foot_y}}};
        if (side.pictures.size() == 1) continue;
        frame["seconds"] = side.seconds;
        for (std::size_t i = 1; i < side.pictures.size(); i++) {
            const Cell c = cell(side.pictures[i]);
            frame["next"].push_back({c.x, c.y});
        }
    }
    for (const Thing* t : things) {
        ids.push_back(t->id);
        labels[t->id] = t->label;
        if (t->body.height > low) fading.push_back(t->id);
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
            {"fading", fading},
            {"labels", labels},
            {"frames", frames}};
}

}  // namespace art::place
