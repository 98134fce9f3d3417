#include "art/jobs.h"

#include "art/core/files.h"
#include "art/gallery/loops.h"
#include "art/gallery/pictures.h"
#include "art/gallery/reduce.h"
#include "art/gallery/stage.h"

namespace art {
namespace {

using Painting = Picture (*)(const View&, int frame);

// The game knows a picture by the place it shows. Each set has all five, at moments of its own.
constexpr std::size_t count = 5;
constexpr const char* places[count] = {"breakfast", "classroom", "carnival", "duo-dungeon", "party-dungeon"};
struct Set {
    const char* folder;
    Painting pictures[count];
};
constexpr Set sets[] = {
    {"login-art-regeneration-v1",
     {gallery::dough, gallery::drawing_lesson, gallery::carousel, gallery::runaway, gallery::crown_thieves}},
    {"login-art-regeneration-v2",
     {gallery::breakfast, gallery::classroom, gallery::carnival, gallery::duo_dungeon, gallery::party_dungeon}},
    {"slice-of-life-art-v1",
     {gallery::midnight, gallery::night_school, gallery::morning_after, gallery::marshmallows, gallery::bath_day}},
};

// Calls visit(set/place, how it is painted).
void each_picture(const std::function<void(const std::string&, Painting)>& visit) {
    for (const Set& set : sets)
        for (std::size_t i = 0; i < count; i++) visit(std::string(set.folder) + "/" + places[i], set.pictures[i]);
}

// In colours that they share.
std::vector<Picture> frames(Painting paint_frame, const View& view) {
    using namespace gallery;
    Picture all(screen_width, screen_height * frame_count);
    for (int i = 0; i < frame_count; i++) stamp(all, paint_frame(view, i), 0, i * screen_height);
    all = reduced(all, 256);
    std::vector<Picture> out(frame_count, Picture(screen_width, screen_height));
    for (int i = 0; i < frame_count; i++)
        std::copy_n(all.cells.begin() + i * static_cast<long>(out[0].cells.size()), out[0].cells.size(),
                    out[static_cast<std::size_t>(i)].cells.begin());
    return out;
}

void bake_picture(const std::string& name, Painting paint_frame, Tray& tray) {
    const std::vector<Picture> all = frames(paint_frame, View::read(tray.json(view_file)));
    const std::vector<gallery::Loop> loops = gallery::loops(all);
    engine::Json moving = engine::Json::array();
    for (const gallery::Loop& loop : loops)
        moving.push_back({{"place", {loop.x, loop.y, loop.width, loop.height}}, {"frames", loop.frames}});
    tray.write("ports/" + name + "-v1.png.bin", png(all[0]));
    tray.write("ports/" + name + "-loops-v1.png.bin", png(gallery::loop_sheet(all, loops)));
    tray.write_json("ports/" + name + "-loops-v1.json", {{"loops", moving}});
}

}  // namespace

void add_gallery_jobs(Bakery& files) {
    each_picture([&](const std::string& name, Painting paint_frame) {
        files.add({"gallery/" + name, {}, [=](Tray& tray) { bake_picture(name, paint_frame, tray); }});
    });
    files.add({"gallery/name", {}, [](Tray& tray) {
                   tray.write("ports/startup-login-v1/name-v1.png", png(gallery::name()));
               }});
    files.add({"gallery/walkers", {}, [](Tray& tray) {
                   tray.write("ports/startup-login-v1/walkers-v1.png",
                              png(gallery::walkers(View::read(tray.json(view_file)))));
               }});
    files.add({"gallery/page", {}, [](Tray& tray) {
                   tray.write("page/look.css", gallery::page_look(View::read(tray.json(view_file))));
               }});
}

// As the start screen shows them.
void add_gallery_sheets(Bakery& sheets) {
    each_picture([&](const std::string& name, Painting paint_frame) {
        sheets.add({"gallery/" + name, {}, [=](Tray& tray) {
                        Picture large(gallery::screen_width * 2, gallery::screen_height * 2);
                        stamp(large, gallery::reduced(paint_frame(View::read(tray.json(view_file)), 0), 256), 0, 0, 2);
                        tray.write("gallery/" + name + ".png", png(large));
                    }});
    });
}

}  // namespace art
