#include "art/jobs.h"

#include "art/core/files.h"
#include "art/gallery/loops.h"
#include "art/gallery/pictures.h"
#include "art/gallery/reduce.h"
#include "art/gallery/stage.h"

namespace art {
namespace {

struct Scene {
    const char* name;
    Picture (*paint)(const View&, int frame);
};
constexpr Scene scenes[] = {{"breakfast", gallery::breakfast},
                            {"classroom", gallery::classroom},
                            {"carnival", gallery::carnival},
                            {"duo-dungeon", gallery::duo_dungeon},
                            {"party-dungeon", gallery::party_dungeon}};
// The start screen and the screens between two places look into their own folders.
constexpr const char* folders[] = {"ports/login-art-regeneration-v2/", "ports/slice-of-life-art-v1/"};

// In colours that they share.
std::vector<Picture> frames(const Scene& scene, const View& view) {
    using namespace gallery;
    Picture all(screen_width, screen_height * frame_count);
    for (int i = 0; i < frame_count; i++) stamp(all, scene.paint(view, i), 0, i * screen_height);
    all = reduced(all, 256);
    std::vector<Picture> out(frame_count, Picture(screen_width, screen_height));
    for (int i = 0; i < frame_count; i++)
        std::copy_n(all.cells.begin() + i * static_cast<long>(out[0].cells.size()), out[0].cells.size(),
                    out[static_cast<std::size_t>(i)].cells.begin());
    return out;
}

void bake_scene(const Scene& scene, Tray& tray) {
    const std::vector<Picture> all = frames(scene, View::read(tray.json(view_file)));
    const std::vector<gallery::Loop> loops = gallery::loops(all);
    engine::Json places = engine::Json::array();
    for (const gallery::Loop& loop : loops)
        places.push_back({{"place", {loop.x, loop.y, loop.width, loop.height}}, {"frames", loop.frames}});
    const std::string picture = png(all[0]), sheet = png(gallery::loop_sheet(all, loops));
    for (const char* folder : folders) {
        const std::string name = folder + std::string(scene.name);
        tray.write(name + "-v1.png.bin", picture);
        tray.write(name + "-loops-v1.png.bin", sheet);
        tray.write_json(name + "-loops-v1.json", {{"loops", places}});
    }
}

}  // namespace

void add_gallery_jobs(Bakery& files) {
    for (const Scene& scene : scenes)
        files.add({std::string("gallery/") + scene.name, {}, [scene](Tray& tray) { bake_scene(scene, tray); }});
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
    for (const Scene& scene : scenes)
        sheets.add({std::string("gallery/") + scene.name, {}, [scene](Tray& tray) {
                        Picture large(gallery::screen_width * 2, gallery::screen_height * 2);
                        stamp(large, gallery::reduced(scene.paint(View::read(tray.json(view_file)), 0), 256), 0, 0, 2);
                        tray.write(std::string("gallery/") + scene.name + ".png", png(large));
                    }});
}

}  // namespace art
