/*
 * Reads the scene and the atlas from the package, then the six pictures they name, and picks the
 * sprite size that fits a wanted scale. Faults in the documents are noted with refuse() while
 * reading goes on; load() asks sound() once both are read and only then fetches textures. thing()
 * and figure() choose by index from lists that run from the largest size to the smallest.
 */
#include "game/racing/race_scenery.h"

#include "engine/canvas/shipped_pictures.h"

namespace game {

using engine::Error;
using engine::JsonReader;
using engine::Rect;

namespace {

constexpr char scene_file[] = "ports/pixel-racing-v1/scene-v1.json",
               atlas_file[] = "ports/pixel-racing-v1/atlas-v1.json";

std::vector<Rect> rects(const JsonReader& list) {
    std::vector<Rect> all;
    for (const JsonReader& rect : list.items()) all.push_back(rect.rect());
    return all;
}

void read_street(const JsonReader& json, RaceScenery& scenery) {
    const std::string left = json["banks"]["left"].text(), right = json["banks"]["right"].text();
    if (left.size() != right.size()) json["banks"].refuse("are of different length");
    // One letter a node on each side: left "gc" and right "qq" give g and q at node 0, c and q at
    // node 1.
    for (std::size_t i = 0; i < std::min(left.size(), right.size()); ++i) scenery.banks.push_back({left[i], right[i]});
    scenery.quay = json["quay"].number();
    scenery.things.resize(scenery.banks.size());
    for (const JsonReader& thing : json["things"].items()) {
        // A negative number turns into a huge one here, so the one comparison below catches both
        // ends.
        const auto node = static_cast<std::size_t>(thing["node"].integer());
        if (node >= scenery.things.size())
            thing["node"].refuse("is none");
        else
            scenery.things[node].push_back({thing["asset"].text(), thing["at"].vec2()});
    }
    const JsonReader walls = json["walls"];
    // Needed before the houses, whose kind is checked against these lists.
    scenery.fronts = rects(walls["fronts"]), scenery.sides = rects(walls["sides"]),
    scenery.signs = rects(walls["signs"]);
    scenery.gate = walls["gate"].rect();
    for (const JsonReader& house : json["houses"].items()) {
        scenery.houses.push_back({.corner = house["corner"].vec2(),
                                  .along = house["along"].vec2(),
                                  .away = house["away"].vec2(),
                                  .height = house["height"].number(),
                                  .kind = static_cast<std::size_t>(house["kind"].integer()),
                                  .sign = house["sign"].boolean()});
        // One kind has to fit both the fronts and the sides, so the shorter list sets the limit.
        if (scenery.houses.back().kind >= std::min(scenery.fronts.size(), scenery.sides.size()))
            house["kind"].refuse("has no picture");
    }
    if (scenery.signs.empty()) walls["signs"].refuse("is empty");
}

}  // namespace

engine::Result<RaceScenery> RaceScenery::load(const engine::Package& package) {
    engine::Documents documents(package);
    RaceScenery scenery;
    std::array<std::string, 6> files;
    documents.read(scene_file, [&](const JsonReader& json) {
        read_street(json, scenery);
        const JsonReader dusk = json["hours"]["dusk"], night = json["hours"]["night"];
        // This replaces the whole array, so the scene has to be read before the atlas fills 4 and
        // 5.
        files = {dusk["walls"].text(), night["walls"].text(), dusk["shore"].text(), night["shore"].text(), {}, {}};
    });
    documents.read(atlas_file, [&](const JsonReader& json) {
        files[4] = json["textures"]["dusk"].text(), files[5] = json["textures"]["night"].text();
        for (const JsonReader& size : json["pixelsPerMeter"].items()) scenery.pixels_a_meter.push_back(size.number());
        for (const JsonReader& frame : json["frames"].members()) {  // "lamp-left/3", the largest first
            const std::string& key = frame.key();
            std::vector<Frame>& sizes = scenery.frames[key.substr(0, key.find('/'))];
            // The third size has to be "lamp-left/2", after /0 and /1. A key without a slash
            // leaves an empty text to compare and is refused too.
            if (key.substr(std::min(key.find('/'), key.size() - 1) + 1) != std::to_string(sizes.size()))
                frame.refuse("isn't the next size");
            sizes.push_back({frame["rect"].rect(), frame["pivot"].vec2()});
        }
    });
    if (!documents.sound()) return documents.done(std::move(scenery));

    std::array<engine::TextureRef, 6> textures;
    for (std::size_t i = 0; i < files.size(); ++i) {
        const auto read = engine::read_texture(package, files[i]);
        if (!read) return Error{read.error()};
        textures[i] = *read;
    }
    // Index 0 is dusk and 1 is night, as in Hour.
    scenery.walls = {textures[0], textures[1]};
    scenery.shores = {textures[2], textures[3]};
    scenery.sprites = {textures[4], textures[5]};
    return scenery;
}

// Takes the first size no more than 12% above the wanted one, or the last if all are larger. With
// steps of 64, 32 and 16 and 30 wanted, the limit is 33.6, so 32 is taken.
const RaceScenery::Frame* RaceScenery::thing(std::string_view asset, double wanted) const {
    const auto found = frames.find(asset);
    if (found == frames.end()) return nullptr;
    const std::vector<Frame>& sizes = found->second;
    std::size_t size = 0;
    while (size + 1 < std::min(sizes.size(), pixels_a_meter.size()) && pixels_a_meter[size] > wanted * 1.12) ++size;
    return &sizes[size];
}

const RaceScenery::Frame* RaceScenery::figure(std::string_view asset, int eighths) const {
    const auto found = frames.find(asset);
    if (found == frames.end()) return nullptr;
    // Eight eighths give index 0, five give 3 and one gives 7; where fewer sizes exist, the last
    // one stands in.
    const auto smaller = static_cast<std::size_t>(8 - std::clamp(eighths, 1, 8));
    return &found->second[std::min(smaller, found->second.size() - 1)];
}

}  // namespace game
