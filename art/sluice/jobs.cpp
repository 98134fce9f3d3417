#include "art/jobs.h"

#include <fmt/format.h>

#include "art/core/atlas.h"
#include "art/core/files.h"
#include "art/place/scenery.h"
#include "art/sluice/sluice.h"

namespace art {
namespace sluice {
namespace {

using engine::Json;

const std::string folder = "ports/slime-dungeon-v1/", policy_file = "ports/slime-dungeon-v1/policy-v2.json";

Plan plan_of(Tray& tray) { return Plan::read(tray.json(policy_file)); }

void bake_scenery(Tray& tray) {
    const place::Ground floor = paint_floor(plan_of(tray));
    std::vector<const place::Thing*> kinds;
    for (const Placement& p : furniture(plan_of(tray)))
        if (std::find(kinds.begin(), kinds.end(), &thing(p.asset)) == kinds.end()) kinds.push_back(&thing(p.asset));
    Json manifest = write_scenery(tray, folder + "scenery-v1.png", folder + "scenery-depth-v1.png", floor.tiles, kinds);
    manifest["trees"] = {"sakura-bush", "sluice-pillar", "sluice-sakura"};
    tray.write_json(folder + "scenery-v1.json", manifest);
    tray.write_json(folder + "ground-v1.json", Json{{"area", {left, far, width, depth}},
                                                    {"tiles", floor.cells},
                                                    {"mist", fmt::format("#{:06x}", mist)},
                                                    {"vault", "#0f1f28"},
                                                    {"farThings", "#9e99c7"}});
}

// The furniture joins the policy that the world and the game both read.
void bake_policy(Tray& tray) {
    Json policy = tray.json(policy_file);
    std::map<std::string, int> count;
    for (const Placement& p : furniture(plan_of(tray))) {
        const place::Body& body = thing(p.asset).body;
        policy["props"].push_back({{"id", p.asset + "-" + std::to_string(++count[p.asset])},
                                   {"asset", p.asset},
                                   {"x", p.x},
                                   {"z", p.z},
                                   {"halfWidth", body.half_x},
                                   {"halfLength", body.half_z},
                                   {"height", body.height}});
    }
    tray.write_json(policy_file, policy);
}

// A vault without sun, always lit as by night: what falls from above throws soft shadows, and lamps do the rest.
void bake_light(Tray& tray) {
    Json points = Json::array();
    const auto add = [&](const Placement& p, double before, const char* colour, double energy, double range) {
        points.push_back({{"id", p.asset + "-" + std::to_string(points.size())},
                          {"position", {p.x, 0.5, p.z + before}},
                          {"color", colour},
                          {"energy", energy},
                          {"rangeMeters", range},
                          {"shadowOpacity", 0.2}});
    };
    for (const Placement& p : furniture(plan_of(tray))) {
        if (p.asset == "lantern-low") add(p, 0, "#ff7618", 0.5, 4.6);
        if (p.asset == "sluice-boiler") add(p, 1.2, "#ff5a1e", 0.4, 3.4);  // its fire
    }
    const Json above = {{"id", "vault"},
                        {"direction", {0.5, -0.74, -0.45}},
                        {"color", "#ffffff"},
                        {"energy", 0.3},
                        {"shadowOpacity", 0.45}};
    tray.write_json(folder + "light-v1.json",
                    Json{{"view", view_file},
                         {"viewSha256", tray.digest(view_file)},
                         {"sun", above},
                         {"ambient", {{"color", "#f6f4ff"}, {"energy", 1.0}}},
                         {"night", {{"ambientColor", "#f6f4ff"}, {"ambientEnergy", 1.0}, {"sunEnergy", 0.3}}},
                         {"points", points},
                         {"limits", tray.json("ports/pose-lighting-v1/scene-v2.json").at("limits")}});
}

void bake_walls(Tray& tray) {
    const Walls walls = build_walls(plan_of(tray));
    Json faces = Json::array();
    for (const Face& f : walls.faces) {
        Json corners = Json::array();
        for (const Vec3 c : f.corners) corners.push_back({c.x, c.y, c.z});
        faces.push_back({{"corners", corners}, {"source", {f.x, f.y, f.width, f.height}}});
    }
    tray.write(folder + "walls-v1.png", png(walls.page));
    tray.write_json(folder + "walls-v1.json", Json{{"texture", folder + "walls-v1.png"}, {"faces", faces}});
}

void bake_gate(Tray& tray) {
    const std::vector<Bar> bars = paint_bars();
    std::vector<Cell> sizes;
    for (const Bar& b : bars) sizes.push_back({0, 0, b.picture.width, b.picture.height});
    const Layout layout = pack(sizes);
    Picture page(layout.width, layout.height);
    Json clips = Json::object(), places = Json::array();
    for (const auto& [name, duration, loop] :
         {std::tuple{"shut", 1.28, true}, std::tuple{"opening", 1.4, false}, std::tuple{"open", 1.0, true}})
        clips[name] = {{"duration", duration}, {"loop", loop}, {"frames", Json::array()}};
    for (std::size_t i = 0; i < bars.size(); i++) {
        const Cell& c = layout.cells[i];
        stamp(page, bars[i].picture, c.x, c.y);
        clips[bars[i].clip]["frames"].push_back({{"sampleSeconds", bars[i].starts},
                                                 {"rect", {c.x, c.y, c.width, c.height}},
                                                 {"pivot", {bars[i].foot_x + 0.5, bars[i].foot_y}}});
    }
    for (int x = -12; x <= 12; x += 2) places.push_back(x);
    tray.write(folder + "gate-v1.png", png(page));
    tray.write_json(folder + "gate-v1.json",
                    Json{{"texture", folder + "gate-v1.png"}, {"clips", clips}, {"bars", places}, {"delay", 0.05}});
}

void bake_surroundings(Tray& tray) {
    tray.write(folder + "dam-v1.png", png(paint_dam(View::read(tray.json(view_file)))));
    tray.write(folder + "entrance-v1.png", png(paint_entrance()));
}

}  // namespace
}  // namespace sluice

void add_sluice_jobs(Bakery& files) {
    files.add({"sluice/scenery", {}, sluice::bake_scenery});
    files.add({"sluice/policy", {}, sluice::bake_policy});
    files.add({"sluice/light", {}, sluice::bake_light});
    files.add({"sluice/walls", {}, sluice::bake_walls});
    files.add({"sluice/gate", {}, sluice::bake_gate});
    files.add({"sluice/surroundings", {}, sluice::bake_surroundings});
}

void add_sluice_sheets(Bakery& sheets) { sheets.add({"sluice/sheet", {}, sluice::draw_sheet}); }

}  // namespace art
