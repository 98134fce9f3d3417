#include "art/interface/icons.h"

#include <algorithm>

#include "art/core/atlas.h"
#include "art/core/files.h"
#include "art/interface/colours.h"
#include "art/interface/interface.h"
#include "art/interface/pixel_font.h"
#include "art/mobs/mobs.h"
#include "engine/base/check.h"

namespace art {
namespace {

const std::string folder = "ports/ui-icon-parity-v2/";

// The side menu's entries, by their ids.
constexpr std::pair<const char*, const char*> menu_icons[] = {
    {"1", "controls"},  {"2", "previous"},   {"3", "equip"},     {"4", "strike"},  {"5", "inventory"},
    {"6", "reconnect"}, {"7", "pickup"},     {"8", "mount"},     {"9", "chat"},    {"10", "character"},
    {"11", "moon"},     {"12", "race"},      {"13", "camera"},   {"14", "map"},    {"16", "skills"},
    {"25", "radio"},    {"26", "playlists"}, {"30", "graphics"}, {"990", "sound"}, {"991", "inventory"},
    {"992", "logout"},  {"993", "party"}};

// What stands for a piece of equipment, and for a slot that waits for one.
constexpr std::pair<const char*, const char*> thing_icons[] = {
    {"head", "steel_helm"},       {"chest", "steel_plate"},  {"shirt", "leaf_tunic"},
    {"hands", "steel_gauntlets"}, {"legs", "leaf_trousers"}, {"feet", "leaf_boots"},
    {"weapon", "blade"},          {"back", "wings"},         {"mount_saddle", "saddle"}};

// Icons of several sizes on one page. `regions` holds the middle size; the others stand under `sizes`, so that a button
// can take the one that fits it in whole pixels.
class Page {
public:
    void add(std::string role, int size, Picture picture) {
        icons_.push_back({std::move(role), size, std::move(picture)});
    }

    engine::Json write(Tray& tray, const std::string& name) const {
        std::vector<Cell> cells;
        for (const Entry& icon : icons_) cells.push_back({0, 0, icon.size, icon.size});
        const Layout layout = pack(cells, 256);
        Picture page(layout.width, layout.height);
        engine::Json manifest = {{"regions", engine::Json::object()}, {"sizes", engine::Json::object()}};
        for (std::size_t i = 0; i < icons_.size(); i++) {
            const Entry& icon = icons_[i];
            const Cell& cell = layout.cells[i];
            stamp(page, icon.picture, cell.x, cell.y);
            engine::Json& regions =
                icon.size == icon_sizes[1] ? manifest["regions"] : manifest["sizes"][std::to_string(icon.size)];
            regions[icon.role] = {cell.x, cell.y, cell.width, cell.height};
        }
        tray.write(folder + name + ".png", png(page));
        return manifest;
    }

private:
    struct Entry {
        std::string role;
        int size;
        Picture picture;
    };
    std::vector<Entry> icons_;
};

const ItemModel& item_model(std::string_view name) {
    const auto models = item_models();
    const auto found = std::find_if(models.begin(), models.end(), [&](const ItemModel& m) { return m.name == name; });
    engine::check(found != models.end(), "every slot shows a thing that has a model");
    return *found;
}

// It sits on the ribbon of the sign-in, and looks who is coming.
constexpr int curious_slime_size = 40;
Picture curious_slime(const View& view) {
    const mobs::Mob& slime = mobs::mob("green");
    const Picture drawn = coloured(mobs::draw(slime, {}, 1, view));
    int left = drawn.width, right = 0, foot = 0;
    for (int y = 0; y < drawn.height; y++)
        for (int x = 0; x < drawn.width; x++)
            if (drawn.at(x, y)) left = std::min(left, x), right = std::max(right, x), foot = y;
    Picture out(curious_slime_size, curious_slime_size);
    stamp(out, drawn, (out.width - left - right) / 2, out.height - 1 - foot);
    return out;
}

}  // namespace

Picture icon(std::string_view role, int size) {
    for (const IconDrawing& drawing : icon_drawings()) {
        if (drawing.role != role) continue;
        Pen pen(size);
        drawing.draw(pen);
        const Grid<Paint> painted = pen.done();
        Picture out(size, size);
        for (std::size_t i = 0; i < out.cells.size(); i++)
            if (painted.cells[i] != clear) out.cells[i] = opaque(hex_of(painted.cells[i]));
        return out;
    }
    engine::check(false, "every role that is asked for is drawn");
    return {};
}

void bake_icons(Tray& tray) {
    Page page;
    for (const IconDrawing& drawing : icon_drawings())
        for (int size : icon_sizes) page.add(std::string(drawing.role), size, icon(drawing.role, size));
    engine::Json manifest = page.write(tray, "icons-v1");
    for (auto [id, role] : menu_icons) {
        if (!manifest["regions"].contains(role)) tray.fail(std::string("no icon for menu entry ") + id);
        manifest["menuIds"][id] = role;
    }
    tray.write_json(folder + "icons-v1.json", manifest);
}

void bake_equipment_icons(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    Page page;
    for (auto [role, thing] : thing_icons)
        for (int size : icon_sizes) page.add(role, size, item(item_model(thing), view, size));
    for (const ItemModel& potion : flasks())
        for (int size : icon_sizes) page.add(std::string(potion.name), size, item(potion, view, size));
    page.add("slime", curious_slime_size, curious_slime(view));
    tray.write_json(folder + "equipment-icons-v1.json", page.write(tray, "equipment-icons-v1"));
}

// The game cuts these out of a large picture, always at the same places.
void bake_cut_icons(Tray& tray) {
    Picture party(1200, 1140);
    struct Place {
        int x, y, width, height;
    };
    const auto put = [&party](const Place& place, const Picture& drawn) {
        const int zoom = std::min(place.width / drawn.width, place.height / drawn.height);
        stamp(party, drawn, place.x + (place.width - drawn.width * zoom) / 2,
              place.y + (place.height - drawn.height * zoom) / 2, zoom);
    };
    // The King wears his crown at an eighth of its size here, which is its own size again.
    put({132, 184, 424, 328}, coloured(mobs::crown(View::read(tray.json(view_file)))));
    put({668, 176, 500, 352}, icon("provoke", 32));
    put({122, 720, 444, 408}, icon("mend", 32));
    put({674, 720, 488, 416}, icon("break", 32));
    tray.write("ports/king-slime-v1/icons-v1.png.bin", png(party));
}

// The skill bar shows Strike as the weapon in hand.
void bake_skill_icons(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    constexpr std::pair<const char*, const char*> weapons[] = {
        {"tamrik", "blade"}, {"lightsaber", "light_sword"}, {"pixel_blaster", "ray_pistol"}};
    for (auto [weapon, thing] : weapons)
        tray.write(std::string("ports/weapon-strike-icon-v2/") + weapon + "-v1.png",
                   png(item(item_model(thing), view, 24)));
}

// Each icon at its three sizes, then the things at 24, 32 and 64; all at 2:1, as on the screen.
void draw_icon_sheet(Tray& tray) {
    constexpr int cell = 94, columns = 7, thing_width = 109, things_a_row = 6;
    const View view = View::read(tray.json(view_file));
    const auto drawings = icon_drawings();
    std::vector<ItemModel> models(item_models().begin(), item_models().end());
    models.insert(models.end(), flasks().begin(), flasks().end());
    const int rows = (static_cast<int>(drawings.size()) + columns - 1) / columns;
    const int thing_rows = (static_cast<int>(models.size()) + things_a_row - 1) / things_a_row;
    Picture out(cell * columns, rows * 48 + thing_rows * 84, look::paper);
    for (int i = 0; i < static_cast<int>(drawings.size()); i++) {
        const int x = i % columns * cell, y = i / columns * 48;
        if ((i % columns + i / columns) % 2) out.fill(x, y, cell, 48, look::raised);
        const std::string_view role = drawings[static_cast<std::size_t>(i)].role;
        for (auto [size, dx] : {std::pair{16, 5}, {24, 25}, {32, 55}})
            stamp(out, icon(role, size), x + dx, y + 35 - size);
        write(out, pixel_font("text"), x + 4, y + 45, role, look::soft);
    }
    for (int i = 0; i < static_cast<int>(models.size()); i++) {
        const int x = i % things_a_row * thing_width, y = rows * 48 + i / things_a_row * 84;
        if ((i + i / things_a_row) % 2) out.fill(x, y, thing_width + 1, 84, look::raised);
        const ItemModel& model = models[static_cast<std::size_t>(i)];
        for (auto [size, dx, dy] : {std::tuple{64, 3, 3}, {32, 72, 3}, {24, 76, 40}})
            stamp(out, item(model, view, size), x + dx, y + dy);
        write(out, pixel_font("text"), x + 4, y + 80, model.name, look::soft);
    }
    Picture doubled(out.width * 2, out.height * 2);
    stamp(doubled, out, 0, 0, 2);
    tray.write("interface/icons.png", png(doubled));
}

}  // namespace art
