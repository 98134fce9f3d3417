/*
 * Adds two jobs that turn the tower's description and the words about its rooms into files for the
 * game. Both go through `each_floor`, which reads the plan of each floor and hands it on.
 * `bake_floors` writes a page, a document and a lift view per floor, and at the end the faces of
 * all pieces in one file. `bake_solids` gathers all floors in one `Solids` before it writes.
 */
#include "art/jobs.h"

#include "art/core/files.h"
#include "art/rooms/floor.h"
#include "art/rooms/physical.h"

namespace art {
namespace rooms {
namespace {

using engine::Json;

const std::string folder = "ports/exterior-facade-v1/",
                  tower_file = "ports/exterior-facade-v1/exterior-runtime-v1.json",
                  rooms_file = "ports/exterior-facade-v1/rooms-v1.json", interior = "android-tamrik-interior-v1";

// Every floor that the tower has, with its lines in words.
void each_floor(Tray& tray, const std::function<void(const Json& floor, const Plan&)>& visit) {
    // The tower decides which floors exist and in what order. One without an entry in the rooms
    // file is reported and not visited; an entry without a floor is passed over. The plan is a
    // temporary that ends with the visit, so a visitor must not keep a reference to it.
    const Json tower = tray.json(tower_file), rooms = tray.json(rooms_file);
    for (const Json& floor : tower.at("floors")) {
        const std::string id = floor.at("id");
        if (rooms.contains(id))
            visit(floor, Plan::read(tray, id, rooms.at(id)));
        else
            tray.fail("nothing is said of floor " + id);
    }
}

void bake_floors(Tray& tray) {
    const Json tower = tray.json(tower_file);
    const View view = View::read(tray.json(view_file));
    Json surfaces = Json::object();
    each_floor(tray, [&](const Json& about, const Plan& plan) {
        const std::string id = about.at("id");
        const Floor floor(id, about.at("height"), plan, view);
        Json document = {{"areas", {{interior, tower.at("areas").at(interior)}}},
                         {"visualOrigins", {{interior, tower.at("visualOrigins").at(interior)}}},
                         {"floors", tower.at("floors")},
                         {"beyond", plan.beyond},
                         {"above", plan.above}};
        // Adds prototypes and placements to the document, so it has to come before the document is
        // saved.
        floor.write(tray, folder + "floor-" + id + ".png", document);
        tray.write_json(folder + "floor-" + id + ".json", document);
        tray.write(folder + "lift-view-" + id + ".png", png(paint_lift_view(id)));
        for (const auto& [name, piece] : floor.prototypes()) {
            // A piece found on several floors is written anew for each, and the last one stays.
            // Pieces of one name must therefore have the same faces on all floors.
            Json& faces = surfaces[name] = Json::array();
            for (const Face& face : piece.faces) {
                Json points = Json::array();
                for (const Vec3 p : face.points) points.push_back({p.x, p.y, p.z});
                faces.push_back({{"frame", face.frame},
                                 {"points", points},
                                 {"normal", {face.normal.x, face.normal.y, face.normal.z}}});
            }
        }
    });
    // Saved after the loop, as the faces of all floors share this file.
    tray.write_json("ports/tamrik-pixel-instance-v1/surfaces-v1.json", {{"prototypes", surfaces}});
}

void bake_solids(Tray& tray) {
    const Json tower = tray.json(tower_file);
    // Floors are added relative to one origin, that of the interior area.
    Solids solids(tower.at("areas").at(interior).at("origin"));
    each_floor(tray, [&](const Json& floor, const Plan& plan) { solids.add(floor, plan); });
    tray.write_json("ports/solid-world-v1/tamrik-physical-v1.json", solids.document());
}

}  // namespace
}  // namespace rooms

void add_room_jobs(Bakery& files) {
    files.add({"rooms/floors", {}, rooms::bake_floors});
    files.add({"rooms/solids", {}, rooms::bake_solids});
}

}  // namespace art
