#include "art/jobs.h"

#include "art/core/files.h"
#include "art/gallery/pictures.h"
#include "art/gallery/reduce.h"
#include "art/gallery/stage.h"

namespace art {
namespace {

struct Scene {
    const char* name;
    Picture (*paint)(const View&);
};
constexpr Scene scenes[] = {{"breakfast", gallery::breakfast},
                            {"classroom", gallery::classroom},
                            {"carnival", gallery::carnival},
                            {"duo-dungeon", gallery::duo_dungeon},
                            {"party-dungeon", gallery::party_dungeon}};
// The start screen and the screens between two places look into their own folders.
constexpr const char* folders[] = {"ports/login-art-regeneration-v2/", "ports/slice-of-life-art-v1/"};

}  // namespace

void add_gallery_jobs(Bakery& files) {
    for (const Scene& scene : scenes)
        files.add({std::string("gallery/") + scene.name, {}, [scene](Tray& tray) {
                       const std::string file =
                           png(gallery::reduced(scene.paint(View::read(tray.json(view_file))), 256));
                       for (const char* folder : folders)
                           tray.write(folder + std::string(scene.name) + "-v1.png.bin", file);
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
                        stamp(large, gallery::reduced(scene.paint(View::read(tray.json(view_file))), 256), 0, 0, 2);
                        tray.write(std::string("gallery/") + scene.name + ".png", png(large));
                    }});
}

}  // namespace art
