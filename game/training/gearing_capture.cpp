/*
 * Loads the training room into a running application and takes its picture in a row of held deeds.
 * It runs the frames itself: until the load has ended, then for the new scene to settle, and once
 * after each room.hold(), so that the picture shows the deed just set.
 */
#include "game/training/gearing_capture.h"

#include <fstream>

#include "game/training/training_room.h"

namespace game {
namespace {

constexpr int frames_to_settle = 8;

struct Shot {
    const char* name;
    Practice::Deed deed;
    double seconds;  // since the press
};
constexpr Shot shots[] = {{"idle", Practice::Deed::rest, 0},
                          {"combat", Practice::Deed::guard, 0},
                          {"strike", Practice::Deed::strike, 0.12},
                          {"pulse", Practice::Deed::pulse, 0.4},
                          {"bankai", Practice::Deed::burst, 0.65}};

}  // namespace

engine::Result<void> capture_gearing(engine::Application& application, const std::filesystem::path& folder) {
    engine::Stage& stage = application.services().stage;
    const auto load = stage.load(scenes::training);
    while (load->status() == engine::SceneLoad::Status::loading) application.frame();
    if (load->status() == engine::SceneLoad::Status::failed) return engine::Error{load->problem()};
    stage.show(load->take());
    // A scene of another type under this name would throw std::bad_cast.
    auto& room = dynamic_cast<TrainingRoom&>(*stage.current());
    for (int i = 0; i < frames_to_settle; ++i) application.frame();

    std::error_code failed;
    // A folder that can't be made shows below, when the first file can't be opened.
    std::filesystem::create_directories(folder, failed);
    for (const Shot& shot : shots) {
        room.hold(shot.deed, shot.seconds);
        application.frame();
        const auto file = folder / fmt::format("room-{}-v1.png", shot.name);
        const engine::Bytes png = engine::encode_png(application.picture());
        std::ofstream out(file, std::ios::binary);
        out.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
        // Flushing before the check brings out a full disk as well as a file that didn't open.
        // Pictures written before it stay.
        if (!out.flush()) return engine::Error{"can't write " + file.string()};
    }
    return {};
}

}  // namespace game
