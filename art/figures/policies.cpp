#include "art/figures/policies.h"

#include "art/figures/families.h"
#include "art/figures/packages.h"
#include "art/figures/rules.h"

namespace art {
namespace {

using engine::Json;

constexpr const char* item_catalog = "inventory-dor119.json";

// The bits of all armour whose kind begins with this.
std::int64_t mask_of(const Json& kinds, const std::string& start) {
    std::int64_t mask = 0;
    for (const auto& kind : kinds.items())
        if (kind.key().starts_with(start)) mask |= engine::integer_or(kind.value(), "bit", 0);
    return mask;
}

Json piece_pin(Tray& tray, const std::string& path) {
    const std::string bytes = tray.read(path);
    std::uint32_t raw = 0;  // a gzip stream ends with the length of what it holds
    for (int i = 0; i < 4; i++)
        raw = raw << 8 | static_cast<std::uint8_t>(bytes.at(bytes.size() - 1 - static_cast<std::size_t>(i)));
    Json pin = tray.pin(path);
    pin["codec"] = "compact-item-v1";
    pin["rawBytes"] = raw;
    return pin;
}

// How much of the body each piece of the metal set hides, over all facings of the figure at rest.
void write_coverage(Tray& tray, const View& view, const Json& kinds) {
    Json regions = Json::object(), required = Json::array();
    const Pose rest = stance("blade").clips.front().frames.front().pose;
    for (const Wearable& piece : pieces()) {
        if (!piece.cut.starts_with("metal_")) continue;
        int hidden = 0;
        for (int facing = 0; facing < 8; facing++) {
            const Sprite flesh = draw(body(), rest, facing, view), metal = draw(piece, rest, facing, view);
            for (int y = 0; y < metal.height; y++)
                for (int x = 0; x < metal.width; x++)
                    hidden += metal.at(x, y).solid() &&
                              flesh.get(x - metal.foot_x + flesh.foot_x, y - metal.foot_y + flesh.foot_y).solid();
        }
        const std::string region = engine::text_or(kinds.at(piece.cut), "slot");
        if (hidden == 0) tray.fail(piece.cut + " hides nothing of the body");
        regions[region] = {{"vertices", hidden}};
        required.push_back(region);
    }
    const std::string measured = paths::folder + "regions-v1.json";
    tray.write_json(measured, {{"regions", regions}});
    tray.write_json(paths::folder + "coverage-v1.json",
                    {{"reference", {{"path", measured}, {"sha256", tray.written(measured)}}},
                     {"fullSet", {{"requiredCoveredRegions", required}}}});
}

constexpr int page_budget = 16 << 20;  // decoded bytes of what one figure shows at a time, without its pieces

int page_bytes(const Json& package, const char* facing) {
    int sum = 0;
    for (const Json& page : package.at("pages").at(facing)) sum += page.at("rgba8Bytes").get<int>();
    return sum;
}

void check_budget(Tray& tray, const std::string& family, const Json& layers) {
    for (const char* facing : facings) {
        int sum = 0;
        for (const auto& layer : layers.items())
            sum +=
                page_bytes(tray.json(paths::folder + "layers/" + layer.value().get<std::string>() + ".json"), facing);
        if (sum > page_budget) tray.fail(family + "/" + facing + " needs more than its budget of pages");
    }
}

void check_catalog(Tray& tray, const Json& kinds) {
    for (const auto& kind : kinds.items()) {
        if (engine::integer_or(kind.value(), "bit", 0) == 0) continue;
        const bool drawn =
            std::any_of(pieces().begin(), pieces().end(), [&](const Wearable& w) { return w.cut == kind.key(); });
        if (!drawn) tray.fail("the catalog has the armour " + kind.key() + ", but nothing draws it");
    }
}

Json gearing_policy(Tray& tray, const Json& kinds) {
    Json packages = Json::object(), all = Json::object();
    auto layer = [&](const std::string& kind, const std::string& stance) {
        const std::string name = kind + "-" + stance;
        if (!packages.contains(name)) packages[name] = tray.pin(paths::layer(kind, stance));
        return name;
    };
    for (const Family& f : families()) {
        Json layers = {{"base", layer("body", f.stance)}, {"armor", layer("verdant", f.stance)}};
        if (!f.weapon.empty()) layers["weapon"] = layer(f.weapon, f.stance);
        if (!f.back.empty()) layers["back"] = layer(f.back, f.stance);
        if (!f.mount.empty()) layers["mount"] = layer(f.mount, f.stance);
        check_budget(tray, f.name, layers);
        all[f.name] = {{"layers", layers}, {"metalArmor", layer("metal", f.stance)}};
    }
    const std::string coverage = paths::folder + "coverage-v1.json";
    return {
        {"schema", "brackenfold.sprite-gearing-policy.v1"},
        {"packages", packages},
        {"families", all},
        {"facings", facings},
        {"armors",
         {{"none", {{"mask", 0}}},
          {"verdant_set", {{"mask", mask_of(kinds, "verdant_")}}},
          {"metal_set",
           {{"mask", mask_of(kinds, "metal_")}, {"coverage", coverage}, {"coverageSha256", tray.written(coverage)}}}}},
        {"weapons",
         {{"none", {{"family", "unarmed"}}},
          {"tamrik", {{"family", "tamrik"}}},
          {"lightsaber", {{"family", "lightsaber"}}},
          {"pixel_blaster", {{"family", "pixel_blaster"}}}}},
        {"composition", {{"canvas", {canvas_width, canvas_height}}}},
        {"pixelStyle",
         {{"internalDepthThresholdMeters", ink_step / (16.0 * 48)},
          {"depthRangeMeters", depth_range},
          {"internalColorThreshold", 0.2},
          {"internalLineColorMix", 0.5}}},
        {"resources", {{"maxDecodedAtlasBytes", page_budget}}},
        {"jump", {{"sourceRates", {{"jump_start", 1.0}, {"jump_loop", 1.0}, {"jump_land", 1.0}}}}},
        {"independentEquipmentFamilies", Json::array()}};
}

Json item(Tray& tray, const Json& kinds, const std::string& kind, const std::vector<Family>& worn_in) {
    Json packages = Json::object();
    for (const Family& f : worn_in) packages[f.name] = piece_pin(tray, paths::piece(kind, f.stance));
    const Json* known = engine::find(kinds, kind);
    return {{"bit", known ? engine::integer_or(*known, "bit", 0) : 0}, {"packages", packages}};
}

Json items(Tray& tray, const Json& kinds, const std::vector<Wearable>& list) {
    Json out = Json::object();
    for (const Wearable& piece : list)
        for (const Colourway& colour : piece.colours) out[colour.kind] = item(tray, kinds, colour.kind, families());
    return out;
}

}  // namespace

void write_wearer(Tray& tray) {
    const Build b;
    tray.write_json(paths::model, {{"bonesInPixels",
                                    {{"leg", b.leg},
                                     {"waist", b.waist},
                                     {"chest", b.chest},
                                     {"shoulder", b.shoulder},
                                     {"hip", b.hip},
                                     {"head", b.head},
                                     {"arm", b.arm}}}});
    tray.write_json(paths::recipe, {{"view", tray.pin(view_file)},
                                    {"model", {{"path", paths::model}, {"sha256", tray.written(paths::model)}}}});
    const View view = View::read(tray.json(view_file));
    for (const Stance& s : stances())
        for (const std::string& what : broken_rules(s, view)) tray.fail(what);
    Json motion = Json::object(), speeds = Json::object();
    for (const Stance& s : stances())
        for (const Clip& clip : s.clips)
            motion[s.name][clip.name] = {{"source", clip.source}, {"seconds", clip.duration}};
    for (const Clip& clip : gaits(Hold::free))
        if (clip.name != "idle")
            speeds[clip.name] =
                (clip.name == "run" ? run_step : walk_step) * cycle_frames / view.pixels_per_metre / clip.duration;
    tray.write_json(paths::motion, {{"clips", motion}, {"metresPerSecond", speeds}});
    tray.write_json("ports/attack-motion-tuning-v1/playback-policy-v1.json", {{"gaitReferenceSpeeds", speeds}});
}

void write_policies(Tray& tray) {
    const Json kinds = tray.json(item_catalog).at("kinds");
    check_catalog(tray, kinds);
    write_coverage(tray, View::read(tray.json(view_file)), kinds);
    const std::string gearing = paths::flow + "equipment-policy-v2.json", worn = paths::flow + "item-policy-v3.json";
    tray.write_json(gearing, gearing_policy(tray, kinds));
    tray.write_json(worn, {{"maxPieces", 15},
                           {"maxCombinedSide", 4096},
                           {"maxActiveDecodedBytes", 48 << 20},
                           {"items", items(tray, kinds, pieces())}});
    tray.write_json("ports/equipment-healing-v1/items-v2.json", {{"items", items(tray, kinds, healing_pieces())}});

    Json held = Json::object();
    for (const Prop& prop : props()) held[prop.thing.cut] = item(tray, kinds, prop.thing.cut, {family(prop.family)});
    tray.write_json("ports/server-demo-party-v1/items-v1.json", {{"items", held}});

    auto own = [&](const std::string& path) { return Json{{"path", path}, {"sha256", tray.written(path)}}; };
    const Json recipe = tray.json(paths::recipe);
    tray.write_json(paths::flow + "registry-v2.json", {{"equippedPolicy", own(gearing)},
                                                       {"itemPolicy", own(worn)},
                                                       {"wearerRecipe", tray.pin(paths::recipe)},
                                                       {"motion", tray.pin(paths::motion)},
                                                       {"modelIdentity", recipe.at("model").at("sha256")},
                                                       {"entries", Json::object()}});
    tray.write_json("ports/gear-cards-eight-v1/registry-v1.json", {{"equippedPolicy", own(gearing)},
                                                                   {"wearerRecipe", tray.pin(paths::recipe)},
                                                                   {"modelIdentity", recipe.at("model").at("sha256")},
                                                                   {"entries", Json::object()}});
}

}  // namespace art
