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
}

// All five below each other, as large as they are painted.
void add_gallery_sheets(Bakery& sheets) {
    sheets.add({"gallery/all", {}, [](Tray& tray) {
                    const View view = View::read(tray.json(view_file));
                    Picture all(gallery::screen_width, gallery::screen_height * static_cast<int>(std::size(scenes)));
                    int y = 0;
                    for (const Scene& scene : scenes) {
                        stamp(all, gallery::reduced(scene.paint(view), 256), 0, y);
                        y += gallery::screen_height;
                    }
                    tray.write("gallery/all.png", png(all));
                }});
}

}  // namespace art
