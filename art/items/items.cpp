#include "art/items/items.h"

#include "art/core/atlas.h"
#include "art/core/files.h"
#include "art/core/fit.h"
#include "art/figures/drawing.h"
#include "art/figures/families.h"
#include "art/figures/motion.h"
#include "art/interface/icons.h"

namespace art::items {
namespace {

using engine::Json;

struct Item {
    std::string kind;
    Sculpt solids;
    std::vector<Dye> dyes = {};
};

// Weapons, flasks, stones and some armour have models of their own, which lie the way a hand would lay them down.
struct Modelled {
    std::string kind, model;
    std::vector<Dye> dyes = {};
};
const std::vector<Modelled>& modelled() {
    static const std::vector<Modelled> all{{"tamrik", "blade"},
                                           {"dual_tamrik", "two_blades"},
                                           {"lightsaber", "light_sword"},
                                           {"pixel_blaster", "ray_pistol"},
                                           {"white_levitation_wings", "wings"},
                                           {"metal_gauntlets", "steel_gauntlets"},
                                           {"stone_ember", "keepsake"},
                                           {"stone_brook", "keepsake", {{ember, neon}}},
                                           {"stone_moss", "keepsake", {{ember, leaf}}},
                                           {"stone_gale", "keepsake", {{ember, violet}}}};
    return all;
}

bool has_model(const std::string& kind) {
    const auto& all = modelled();
    return std::any_of(all.begin(), all.end(), [&](const Modelled& m) { return m.kind == kind; });
}
bool can_be_owned(const std::string& kind) { return !kind.starts_with("skin_") && !kind.starts_with("hair_"); }

// All else is taken off a figure, turned a little, so that it shows two sides.
void add_worn(std::vector<Item>& all, const Wearable& thing, const std::string& stance_name, const View& view) {
    const Pose& rest = stance(stance_name).clips.front().frames.front().pose;
    for (const Colourway& colour : thing.colours)
        if (can_be_owned(colour.kind) && !has_model(colour.kind))
            all.push_back({colour.kind, sewn(thing, rest, 45, view), colour.dyes});
}

std::vector<Item> everything(const View& view) {
    std::vector<Item> all;
    for (const Modelled& thing : modelled())
        for (const ItemModel& model : item_models())
            if (model.name == thing.model) all.push_back({thing.kind, model.model(), thing.dyes});
    for (const ItemModel& potion : flasks()) all.push_back({std::string(potion.name), potion.model()});
    for (const Wearable& piece : pieces()) add_worn(all, piece, "hands", view);
    for (const Wearable& piece : healing_pieces()) add_worn(all, piece, "hands", view);
    for (const Prop& prop : props()) add_worn(all, prop.thing, family(prop.family).stance, view);
    add_worn(all, gear("futuristic_cycle"), "cycle", view);
    return all;
}

Picture picture(const Item& item, const View& view, int width, int height) {
    Sprite sprite = fitted(item.solids, view, width, height);
    dye(sprite, item.dyes);
    return coloured(sprite);
}

struct Atlas {
    Picture picture;
    std::vector<Cell> cells;
};
Atlas laid_out(const std::vector<Picture>& pictures) {
    std::vector<Cell> sizes;
    for (const Picture& p : pictures) sizes.push_back({0, 0, p.width, p.height});
    const Layout layout = pack(sizes, 512);
    Atlas out{Picture(layout.width, layout.height), layout.cells};
    for (std::size_t i = 0; i < pictures.size(); i++) stamp(out.picture, pictures[i], out.cells[i].x, out.cells[i].y);
    return out;
}

Json rect(const Cell& c) { return {c.x, c.y, c.width, c.height}; }

constexpr int tile = 28;                          // as a tile of the bag shows it
constexpr int card_width = 22, card_height = 28;  // what a card on the ground has room for
constexpr int card_margin = 1;

}  // namespace

void bake_thumbnails(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    const std::vector<Item> all = everything(view);
    std::vector<Picture> pictures;
    for (const Item& item : all) pictures.push_back(picture(item, view, tile, tile));
    const Atlas atlas = laid_out(pictures);
    Json items = Json::object();
    for (std::size_t i = 0; i < all.size(); i++) items[all[i].kind] = rect(atlas.cells[i]);
    const std::string path = "ports/gear-cards-eight-v1/thumbnails-v1";
    tray.write(path + ".png", png(atlas.picture));
    tray.write_json(path + ".json", {{"atlas", {{"path", path + ".png"}}}, {"items", std::move(items)}});
}

// Every fragment has exactly the size that a card gives it, so no pixel is ever scaled.
void bake_loot(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    const std::vector<Item> all = everything(view);
    std::vector<Picture> pictures;
    for (const Item& item : all) {
        Picture framed(card_width, card_height);
        const int width = card_width - 2 * card_margin;
        stamp(framed, picture(item, view, width, width + 4), card_margin, 2);
        pictures.push_back(std::move(framed));
    }
    const Atlas atlas = laid_out(pictures);
    Json items = Json::object(), fragments = Json::array();
    for (std::size_t i = 0; i < all.size(); i++) {
        items[all[i].kind] = {{{"fragment", i}, {"pivot", {card_width / 2, card_height}}}};
        fragments.push_back({{"rect", rect(atlas.cells[i])}});
    }
    const std::string path = "ports/sakura-loot-v1/loot-package-v1", recipe = "ports/sakura-loot-v1/recipe-v1.json";
    tray.write_json(recipe, {{"view", tray.pin(view_file)}, {"frame", {card_width, card_height}}});
    tray.write(path + ".png", png(atlas.picture));
    tray.write_json(path + ".json", {{"recipe", recipe},
                                     {"recipeSha256", tray.written(recipe)},
                                     {"viewSha256", tray.digest(view_file)},
                                     {"atlas",
                                      {{"path", path + ".png"},
                                       {"width", atlas.picture.width},
                                       {"height", atlas.picture.height},
                                       {"rgbaSha256", pixels_digest(atlas.picture)}}},
                                     {"items", std::move(items)},
                                     {"fragments", std::move(fragments)}});
}

// Each item as on a card and as in the bag.
void bake_cards(Tray& tray) {
    const std::string path = "ports/gear-cards-eight-v1/card-policy-v4.json";
    Json policy = tray.json(path);
    policy["statSource"] = tray.pin(policy.at("statSource").at("path"));
    tray.write_json(path, policy);
}

void draw_sheet(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    const std::vector<Item> all = everything(view);
    constexpr int columns = 8, cell = 60, row = 32, zoom = 3;
    const int rows = (static_cast<int>(all.size()) + columns - 1) / columns;
    Picture sheet(columns * cell * zoom, rows * row * zoom, opaque(hex_of(paint(night, 1))));
    for (int i = 0; i < static_cast<int>(all.size()); i++) {
        const Item& item = all[static_cast<std::size_t>(i)];
        const int x = i % columns * cell + 2, y = i / columns * row + 2;
        stamp(sheet, picture(item, view, card_width - 2, card_width + 2), x * zoom, y * zoom, zoom);
        stamp(sheet, picture(item, view, tile, tile), (x + card_width + 4) * zoom, y * zoom, zoom);
    }
    tray.write("items.png", png(sheet));
}

}  // namespace art::items
