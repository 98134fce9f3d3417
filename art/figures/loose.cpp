// Every item by itself, as cards on the ground show it.
#include "art/core/atlas.h"
#include "art/core/files.h"
#include "art/figures/families.h"
#include "art/figures/packages.h"
#include "art/figures/policies.h"

namespace art {
namespace {

using engine::Json;

constexpr int front_right = 1;  // turned a little, so that things show two sides

bool can_lie_about(const std::string& kind) { return !kind.starts_with("skin_") && !kind.starts_with("hair_"); }

// What each family holds, carries or rides, with the stance that shows it best.
std::vector<std::pair<Wearable, std::string>> things() {
    std::vector<std::pair<Wearable, std::string>> all;
    for (const Wearable& piece : pieces()) all.emplace_back(piece, "hands");
    for (const Wearable& piece : healing_pieces()) all.emplace_back(piece, "hands");
    for (const Prop& prop : props()) all.emplace_back(prop.thing, family(prop.family).stance);
    for (const char* cut : {"tamrik", "lightsaber", "pixel_blaster", "white_levitation_wings"})
        all.emplace_back(gear(cut), "blade");
    all.emplace_back(gear("futuristic_cycle"), "cycle");
    return all;
}

}  // namespace

void write_loose_items(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    std::vector<Picture> pictures;
    std::vector<Cell> sizes;
    Json items = Json::object();
    for (const auto& [thing, stance_name] : things()) {
        const Pose& rest = stance(stance_name).clips.front().frames.front().pose;
        const Sprite plain = draw(thing, rest, front_right, view);
        for (const Colour& colour : thing.colours) {
            if (!can_lie_about(colour.kind)) continue;
            Sprite dyed = plain;
            dye(dyed, colour.dyes);
            const Picture picture = coloured(trimmed(inked(dyed)).cell);
            items[colour.kind] = {{{"fragment", pictures.size()}, {"pivot", {picture.width / 2, picture.height}}}};
            sizes.push_back({0, 0, picture.width, picture.height});
            pictures.push_back(picture);
        }
    }

    const Layout layout = pack(sizes);
    Picture atlas(layout.width, layout.height);
    Json fragments = Json::array();
    for (std::size_t i = 0; i < pictures.size(); i++) {
        const Cell& at = layout.cells[i];
        stamp(atlas, pictures[i], at.x, at.y);
        fragments.push_back({{"rect", {at.x, at.y, at.width, at.height}}});
    }
    const std::string image = paths::folder + "loose-items-v1.png", package = paths::folder + "loose-items-v1.json";
    tray.write(image, png(atlas));
    tray.write_json(
        package,
        {{"recipe", paths::recipe},
         {"recipeSha256", tray.digest(paths::recipe)},
         {"viewSha256", tray.digest(view_file)},
         {"atlas",
          {{"path", image}, {"width", atlas.width}, {"height", atlas.height}, {"rgbaSha256", pixels_digest(atlas)}}},
         {"fragments", std::move(fragments)},
         {"items", std::move(items)}});
    tray.write_json(paths::loose,
                    {{"loose", {{"path", package}, {"sha256", tray.written(package)}}}, {"equipped", Json::array()}});
}

}  // namespace art
