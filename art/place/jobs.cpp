#include "art/jobs.h"

#include <fmt/format.h>

#include "art/core/atlas.h"
#include "art/core/files.h"
#include "art/place/area.h"
#include "art/place/ground.h"
#include "art/place/growth.h"
#include "art/place/marks.h"
#include "art/place/models.h"
#include "art/place/scenery.h"
#include "art/place/shadows.h"
#include "art/place/sheet.h"
#include "art/place/sky.h"
#include "art/place/tower.h"
#include "art/place/ways.h"

namespace art {
namespace place {
namespace {

using engine::Json;

Json rect(const Cell& c) { return {c.x, c.y, c.width, c.height}; }

// ---- the world atlas: ground tiles and what stands on them

void bake_atlas(Tray& tray) {
    if (props().size() != 12) tray.fail("the world atlas holds exactly 12 everyday kinds, besides the landmarks");
    const std::string folder = "ports/compact-scenery-base-v1/";
    std::vector<const Thing*> things;
    for (const auto* kind : {&props(), &landmarks()})
        for (const Thing& t : *kind) things.push_back(&t);
    Json manifest =
        write_scenery(tray, folder + "world-atlas-v1.png", folder + "world-depth-v1.png", paint_ground().tiles, things);
    manifest["frameCount"] = props().size();
    for (const Thing& t : trees()) {  // they have a page of their own
        manifest["decoration"].push_back(t.id);
        manifest["labels"][t.id] = t.label;
        things.push_back(&t);
    }
    for (const Thing* t : things)
        if (t->body.height > 0) manifest["bodies"][t->id] = {t->body.half_x, t->body.height, t->body.half_z};
    tray.write_json(folder + "world-atlas-v1.json", manifest);
}

// All that can stand on the map, small and in the catalog's order: for those who choose among them. Of tall things the
// upper part is enough.
void bake_palette(Tray& tray) {
    constexpr int side = 16;
    const View camera = View::read(tray.json(view_file));
    std::vector<Picture> pictures;
    for (const auto* kind : {&props(), &landmarks(), &trees()})
        for (Thing t : *kind) {
            t.word.clear();  // too large for these
            View view = camera;
            Picture& picture = pictures.emplace_back();
            for (const bool measured : {false, true}) {
                if (measured) view.pixels_per_metre *= (side - 1.0) / std::max(picture.width, picture.height * 2 / 3);
                picture = bake(t, 0, view).front().colours;
            }
        }
    Picture page(side * static_cast<int>(pictures.size()), side);
    for (std::size_t i = 0; i < pictures.size(); i++) {
        const Picture& p = pictures[i];
        const int left = static_cast<int>(i) * side + (side - std::min(side, p.width)) / 2,
                  top = (side - std::min(side, p.height)) / 2;
        for (int y = 0; y < std::min(side, p.height); y++)
            for (int x = 0; x < std::min(side, p.width); x++) page.at(left + x, top + y) = p.at(x, y);
    }
    tray.write("ports/pixel-landscape-v1/palette-v1.png", png(page));
}

// ---- trees: one page for all, the same from every side, and their shadows

void bake_trees(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    const std::string page = "ports/sakura-environment-v1/assets/trees-atlas-v1.png.bin";
    std::vector<Sprite> sprites;
    std::vector<Cell> sizes;
    for (const Thing& t : trees()) {
        Model m(0, view);
        t.build(m);
        sprites.push_back(bake(m, view));
        sizes.push_back({0, 0, sprites.back().width, sprites.back().height});
    }
    const Layout layout = pack(sizes);
    Picture picture(layout.width, layout.height);
    Json frames = Json::object();
    for (std::size_t i = 0; i < sprites.size(); i++) {
        stamp(picture, coloured(sprites[i]), layout.cells[i].x, layout.cells[i].y);
        frames[trees()[i].id + "/0"] = {{"rect", rect(layout.cells[i])},
                                        {"pivot", {sprites[i].foot_x, sprites[i].foot_y}}};
    }
    tray.write(page, png(picture));
    tray.write_json("ports/sakura-environment-v1/tree-atlas-v1.json", Json{{"frames", frames}});
}

void bake_shadows(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    const std::string folder = "ports/baked-tree-shadows-v1/";
    Json frames = Json::array();
    for (const Thing& t : trees())
        for (int turn = 0; turn < 4; turn++) {
            Model m(turn, view);
            t.build(m);
            const ShadowMask mask = shadow_of(m, view);
            const std::string image = t.id + "-" + std::to_string(turn) + ".png";
            tray.write(folder + image, png(mask.picture));
            frames.push_back({{"id", t.id},
                              {"turn", turn},
                              {"image", image},
                              {"worldXZRect", {mask.x, mask.z, mask.width, mask.depth}}});
        }
    tray.write_json(folder + "manifest-v1.json", Json{{"schema", "brackenfold.baked-tree-shadow.v1"},
                                                      {"sunDirection", {mask_sun[0], mask_sun[1], mask_sun[2]}},
                                                      {"frames", frames}});
}

// ---- the map and the meadow around it

std::string cell_key(int x, int z) { return std::to_string(x) + ":" + std::to_string(z); }

Json empty_map(Tray& tray) {
    return {{"schema", "brackenfold.pixel-map.v1"},
            {"id", "map/android-pixel-start-v1"},
            {"viewSha256", tray.digest(view_file)},
            {"size", {map_width, map_depth}},
            {"tileMeters", 1},
            {"groundY", 0},
            {"revision", 0},
            {"ground", Json::array()},
            {"walkable", Json::array()},
            {"decorations", Json::object()},
            {"corners", Json::object()}};
}

void bake_map(Tray& tray) {
    const Ground ground = paint_ground();
    Json map = empty_map(tray);
    for (const int tile : ground.cells) {
        map["ground"].push_back(ground.tiles[static_cast<std::size_t>(tile)].id);
        map["walkable"].push_back(true);
    }
    for (const Placement& p : designed()) {
        if (is_paved(p.x + 0.5, p.z + 0.5)) tray.fail(p.asset + " stands in the way");
        map["decorations"][cell_key(p.x, p.z)] = {{"x", p.x}, {"z", p.z}, {"asset", p.asset}, {"turn", p.turn}};
    }
    map["minimapMarkers"] = Json::array({{{"x", axis_x}, {"z", wall_z}, {"kind", "portal"}}});
    tray.write_json("ports/pixel-landscape-v1/starting-map-v3.json", map);
}

// A passage with two bends, to try out corners that turn the view.
void bake_hallway(Tray& tray) {
    Json map = empty_map(tray);
    for (int z = 0; z < map_depth; z++)
        for (int x = 0; x < map_width; x++) {
            const bool along = x >= 2 && x <= 20 && z >= 7 && z <= 9, up = x >= 18 && x <= 20 && z >= 2 && z <= 9;
            const bool back = x >= 10 && x <= 20 && z >= 2 && z <= 4;
            map["ground"].push_back(along || up || back ? "ground-2" : "ground-3");
            map["walkable"].push_back(along || up || back);
        }
    for (const auto& [x, z, target, before] : {std::array{19, 8, 1, 0}, std::array{19, 3, 2, 1}})
        map["corners"][cell_key(x, z)] = {
            {"x", x}, {"z", z}, {"targetView", target}, {"returnView", before}, {"depth", true}};
    tray.write_json("ports/pixel-landscape-v1/hallway-map-v2.json", map);
}

// Whatever can be run against stays off the ways, and off the club's ground, where it wouldn't be drawn.
void check_ways(Tray& tray) {
    const Json club = tray.json("ports/city-entrances-v1/policy-v1.json").at("clubFrontage").at("floraClearLocal");
    for (const auto& list : {designed(), scattered()})
        for (const Placement& p : list) {
            const double in_x = p.x + 0.5 - club.at(0).get<double>(), in_z = p.z + 0.5 - club.at(1).get<double>();
            if (in_x > 0 && in_z > 0 && in_x < club.at(2).get<double>() && in_z < club.at(3).get<double>())
                tray.fail(fmt::format("{} at {}, {} stands on the club's ground", p.asset, p.x, p.z));
            const Body& body = thing(p.asset).body;
            if (body.height == 0) continue;
            double gap = 1e9;
            for (const double u : {-1.0, 0.0, 1.0})
                for (const double v : {-1.0, 0.0, 1.0})
                    gap = std::min(gap, away_from_ways(p.x + 0.5 + u * body.half_x, p.z + 0.5 + v * body.half_z));
            if (gap < way_width / 2 - 0.01)
                tray.fail(fmt::format("{} at {}, {} leaves a way only {:.2f} m on its side", p.asset, p.x, p.z, gap));
        }
}

void bake_ways(Tray& tray) {
    check_ways(tray);
    const Grid<std::uint8_t> tones = paint_ways();
    Picture out(tones.width, tones.height);
    for (std::size_t i = 0; i < out.cells.size(); i++)  // as grey: the number of the tone
        out.cells[i] = opaque(tones.cells[i] * 0x010101u);
    tray.write("ports/pixel-landscape-v1/ways-v1.png", png(out));
}

// One chunk holds the whole meadow: it is small, and so no tree ever pops into sight.
void bake_meadow(Tray& tray) {
    const std::string folder = "ports/pixel-landscape-v1/heightfield-start-v1/";
    const double x0 = server_x + meadow_left, z0 = server_z + meadow_far;
    const Json bounds = {x0, 0, z0, x0 + meadow_side, 8, z0 + meadow_side};
    Json props = Json::array(), surfaces = Json::array();
    for (const Placement& p : scattered())
        props.push_back({{"id", "meadow-" + std::to_string(props.size())},
                         {"asset", p.asset},
                         {"turn", p.turn},
                         {"cell", {p.x - meadow_left, p.z - meadow_far}}});
    for (int z = meadow_far; z < meadow_far + meadow_side; z++)
        for (int x = meadow_left; x < meadow_left + meadow_side; x++)
            surfaces.push_back(is_paved(x + 0.5, z + 0.5) && z >= 0 && z < map_depth ? "ground-2"
                               : away_from_ways(x + 0.5, z + 0.5) < 0.9              ? "ground-1"
                                                                                     : "ground-0");
    tray.write_json(folder + "meadow.json", Json{{"bounds", bounds},
                                                 {"cellMeters", 1},
                                                 {"cells", {meadow_side, meadow_side}},
                                                 {"props", props},
                                                 {"surfaces", surfaces}});
    tray.write_json(folder + "manifest-v1.json", Json{{"schema", "brackenfold.heightfield-world.v1"},
                                                      {"view", std::string("client/") + view_file},
                                                      {"viewSha256", tray.digest(view_file)},
                                                      {"runtime", {{"maxResidentChunks", 9}}},
                                                      {"chunks",
                                                       {{{"id", "meadow"},
                                                         {"file", "meadow.json"},
                                                         {"sha256", tray.written(folder + "meadow.json")},
                                                         {"bounds", bounds}}}}});
}

// ---- what is only looked at

void bake_surroundings(Tray& tray) {
    tray.write("ports/subtle-sky-v1/atlas-v1.png", png(paint_sky()));
    tray.write("ports/cyber-city-sky-v1/city-atlas-v1.png", png(paint_city()));
    tray.write("ports/cyber-city-sky-v1/evening-v1.png", png(paint_evening_city()));
    const Json camera = tray.json("ports/pixel-horizon-camera-v1/policy-v1.json");
    const auto colour = [&](const char* key) {
        return static_cast<std::uint32_t>(std::stoul(camera.at(key).get<std::string>().substr(1), nullptr, 16));
    };
    tray.write("ports/cyber-city-sky-v1/woods-v1.png", png(paint_woods(colour("dayGround"), colour("nightGround"))));
    tray.write("ports/sakura-environment-v1/assets/grass-atlas-v1.png.bin", png(paint_tufts()));
    tray.write("ports/sakura-environment-v1/assets/petals-atlas-v1.png.bin", png(paint_petals()));
}

void bake_tower(Tray& tray) {
    const std::string folder = "ports/exterior-architecture-v1/elevations-v2/";
    const Facade front = paint_front(), side = paint_side();
    tray.write(folder + "front.png", png(front.picture));
    tray.write(folder + "side.png", png(side.picture));
    Json frames = Json::array();
    for (int turn = 0; turn < 4; turn++) {  // a quarter turn to the left from one side to the next
        const Axes axes = yaw(90 * turn);
        const Facade& f = turn == 0 ? front : side;
        auto vector = [](Vec3 v) { return Json{whole(v.x), whole(v.y), whole(v.z)}; };
        Json ledges = Json::array();
        for (const Facade::Ledge& ledge : f.ledges) ledges.push_back({ledge.from, ledge.to, ledge.height});
        frames.push_back({{"turn", turn},
                          {"normal", vector(axes.z)},
                          {"right", vector(axes.x)},
                          {"uMin", -f.half_width},
                          {"uMax", f.half_width},
                          {"top", f.height},
                          {"bottom", 0},
                          {"ledges", ledges},
                          {"file", folder + (turn == 0 ? "front.png" : "side.png")}});
    }
    tray.write_json(folder + "facades-v1.json", Json{{"frames", frames}});
}

// ---- documents written by hand that lack what only the baker knows; what is baked hides the file in data/

void bake_camera(Tray& tray) {
    const std::string path = "ports/pixel-horizon-camera-v1/policy-v1.json";
    Json camera = tray.json(path);
    const std::string bake_view = camera.at("bakeView");
    if (tray.json(bake_view).at("pitchDegrees") != camera.at("pitchDegreesAboveGround"))
        tray.fail("camera and view lean differently");
    // The ground is drawn up to 20 m from the focus; its edge must have vanished in the fog.
    const View view = View::read(tray.json(bake_view));
    if (camera.at("fogEndMeters").get<double>() > camera.at("focalMeters").get<double>() + 20 * view.cos_pitch)
        tray.fail("the fog ends behind the edge of the ground");
    camera["bakeViewSha256"] = tray.digest(bake_view);
    tray.write_json(path, camera);
}

// Wherever a lantern stands, there is a light; those of the square come first.
void bake_lights(Tray& tray) {
    const std::string path = "ports/pose-lighting-v1/scene-v2.json";
    Json scene = tray.json(path), points = Json::array();
    const Json& lamps = scene.at("lamps");
    std::vector<Placement> all = designed();
    for (const Placement& p : scattered()) all.push_back(p);
    std::stable_sort(all.begin(), all.end(), [](const Placement& a, const Placement& b) {
        auto away = [](const Placement& p) { return std::fabs(p.x + 0.5 - axis_x) + std::fabs(p.z + 0.5 - flower_z); };
        return away(a) < away(b);
    });
    for (const Placement& p : all) {
        if (!lamps.contains(p.asset)) continue;
        Json light = {{"id", p.asset + "-" + std::to_string(points.size())}};
        light.update(lamps.at(p.asset));
        light["position"] = {p.x + 0.5, light.at("height"), p.z + 0.5};
        light.erase("height");
        points.push_back(light);
    }
    const Json& sun = scene.at("sun").at("direction");
    const Vec3 way{sun.at(0).get<double>(), sun.at(1).get<double>(), sun.at(2).get<double>()};
    if (way.y > -0.2 || std::fabs(way.length() - 1) > 0.001)
        tray.fail("the sun must shine down, its direction one long");
    if (points.size() < scene.at("limits").at("maxPointLights").get<std::size_t>())
        tray.fail("too few lanterns for the lights");
    scene["points"] = points;
    scene["viewSha256"] = tray.digest(scene.at("view"));
    tray.write_json(path, scene);
}

// Whatever stands on the meadow is in the way, and whoever jumps that high stands on it, but on no house. What is as
// wide as deep is round, so that one slides past it.
void bake_hulls(Tray& tray) {
    const std::string path = "ports/king-slime-v1/physical-v1.json";
    Json physical = tray.json(path);
    const Json tower = tray.json("ports/exterior-facade-v1/exterior-runtime-v1.json").at("outsidePlacement");
    physical["hulls"].push_back({{"id", "tower"},
                                 {"x", tower.at(0).get<double>() + server_x},
                                 {"z", tower.at(1).get<double>() + server_z},
                                 {"yaw", 0},
                                 {"halfWidth", tower_width / 2},
                                 {"halfLength", tower_depth / 2},
                                 {"bottom", 0},
                                 {"top", tower_height}});
    auto add = [&](const Placement& p, const std::string& id) {
        const Body& body = thing(p.asset).body;
        if (body.height == 0) return;
        physical["hulls"].push_back({{"id", id},
                                     {"x", p.x + 0.5 + server_x},
                                     {"z", p.z + 0.5 + server_z},
                                     {"yaw", 0},
                                     {"halfWidth", p.turn % 2 ? body.half_z : body.half_x},
                                     {"halfLength", p.turn % 2 ? body.half_x : body.half_z},
                                     {"bottom", 0},
                                     {"top", body.height},
                                     {"round", body.half_x == body.half_z},
                                     {"support", true}});
    };
    for (const Placement& p : designed()) add(p, "map-" + std::to_string(p.x) + "-" + std::to_string(p.z));
    int number = 0;
    for (const Placement& p : scattered()) add(p, "meadow-" + std::to_string(number++));
    tray.write_json(path, physical);
}

}  // namespace
}  // namespace place

void add_place_jobs(Bakery& files) {
    files.add({"place/atlas", {}, place::bake_atlas});
    files.add({"place/palette", {}, place::bake_palette});
    files.add({"place/trees", {}, place::bake_trees});
    files.add({"place/shadows", {}, place::bake_shadows});
    files.add({"place/map", {}, place::bake_map});
    files.add({"place/hallway", {}, place::bake_hallway});
    files.add({"place/meadow", {}, place::bake_meadow});
    files.add({"place/ways", {"club/building"}, place::bake_ways});
    files.add({"place/surroundings", {}, place::bake_surroundings});
    files.add({"place/tower", {}, place::bake_tower});
    files.add({"place/camera", {}, place::bake_camera});
    files.add({"place/lights", {}, place::bake_lights});
    files.add({"place/hulls", {}, place::bake_hulls});
}

void add_place_sheets(Bakery& sheets) { sheets.add({"place/things", {}, place::draw_sheet}); }

}  // namespace art
