/*
 * Paints the training room and writes the document that tells where its pictures lie, and enters
 * the jobs of both side games in the bakery's lists. The mat and the dummy's poses share one page:
 * adding a stand gives a number, and writing the page gives the frames that these numbers look up.
 * So the page must be written after the last stand is added and before the document is put
 * together.
 */
#include "art/jobs.h"

#include "art/core/files.h"
#include "art/side/dojo.h"
#include "art/side/jobs.h"

namespace art {
namespace beside {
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
    // blow was filled from swings in the same order, so entry i of both belongs to one pose and
    // its time can be added here.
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
}  // namespace beside

void add_side_jobs(Bakery& files) {
    files.add({"side/dojo", {}, beside::bake_dojo});
    files.add({"side/course", {}, beside::bake_course});
    files.add({"side/street", {}, beside::bake_street});
    files.add({"side/sprites", {}, beside::bake_sprites});
    // Names the two jobs whose documents it pins, since pinning them before they are baked would
    // hold on to old ones.
    files.add({"side/definition", {"side/course", "side/street"}, beside::bake_definition});
}

void add_side_sheets(Bakery& sheets) { sheets.add({"side/sheet", {}, beside::draw_sheet}); }

}  // namespace art
