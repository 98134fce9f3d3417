#include "art/jobs.h"

#include "art/core/files.h"
#include "art/side/dojo.h"

namespace art {
namespace side {
namespace {

using engine::Json;

const std::string training = "ports/sprite-training-v1/";

// All in pixels of the 640 × 360 picture.
void bake_dojo(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    place::StandPage page;
    Json swing = Json::array();
    const std::size_t mat = page.add(paint_mat()), still = page.add(dummy(view, 0, false));
    std::vector<std::size_t> blow;
    for (const Swing& s : swings) blow.push_back(page.add(dummy(view, s.wobble, s.hit)));
    const std::vector<Json> frames = page.write(tray, training + "things.png");
    for (std::size_t i = 0; i < blow.size(); i++) {
        swing.push_back(frames[blow[i]]);
        swing.back()["seconds"] = swings[i].starts;
    }
    tray.write(training + "room.png", png(paint_room(view)));
    tray.write(training + "boards.png", png(paint_boards()));
    tray.write_json(training + "room-v1.json", Json{{"room", training + "room.png"},
                                                    {"boards", training + "boards.png"},
                                                    {"floorRow", floor_row},
                                                    {"things", training + "things.png"},
                                                    {"mat", frames[mat]},
                                                    {"dummy", {{"still", frames[still]}, {"blow", swing}}}});
}

}  // namespace
}  // namespace side

void add_side_jobs(Bakery& files) { files.add({"side/dojo", {}, side::bake_dojo}); }

void add_side_sheets(Bakery& sheets) { sheets.add({"side/sheet", {}, side::draw_sheet}); }

}  // namespace art
