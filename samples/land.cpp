// Draws the starting area by day and by night, from all sides and in several sizes, without a window:
//     land PICTURES [BAKED]
#include <fmt/core.h>

#include <filesystem>
#include <fstream>

#include "engine/canvas/canvas.h"
#include "engine/host/egl_context.h"
#include "samples/land_scene.h"

namespace {

struct Moment {
    const char* name;
    int quarter;
    bool night;
    int width, height;
};

// The scene is the same for all entries, so they differ in quarter, night and size alone. The name
// becomes the file name and must be unique, or a later picture replaces an earlier one.
constexpr Moment moments[] = {
    {"day", 0, false, 1280, 720},       {"night", 0, true, 1280, 720},     {"day-east", 1, false, 1280, 720},
    {"day-south", 2, false, 1280, 720}, {"day-west", 3, false, 1280, 720}, {"phone", 0, false, 390, 720},
    {"large", 0, false, 2560, 1440},
};

// Returns 0, or 1 after printing the reason. The comma runs the print first and then yields the 1.
int draw_pictures(const std::filesystem::path& folder, const std::filesystem::path& baked) {
    const engine::FolderPackage package({baked, "data"});
    const auto scene = samples::LandScene::load(package);
    if (!scene) return fmt::print(stderr, "{}\n", scene.error()), 1;
    const auto context = engine::EglContext::create(1280, 720);
    if (!context) return fmt::print(stderr, "{}\n", context.error()), 1;
    // The canvas comes after the context because drawing needs one, and being declared later it is
    // also destroyed first.
    engine::Canvas canvas;
    engine::DrawList list;
    samples::LandScene& land = **scene;
    land.invite(3);
    std::filesystem::create_directories(folder);
    for (const Moment& m : moments) {
        if (const auto sized = (*context)->resize(m.width, m.height); !sized)
            return fmt::print(stderr, "{}\n", sized.error()), 1;
        // Quarter and night are set on every pass, so nothing of the previous moment stays behind.
        land.navigation.quarter = m.quarter;
        land.landscape->lighting().set_night(m.night);
        // The scene carries on from one moment to the next, so its time adds up, and reordering
        // the moments can change the pictures.
        land.update(1.1);
        list.clear();
        land.draw(engine::Painter(list), engine::Vec2(m.width, m.height));
        canvas.draw(list, engine::Vec2(m.width, m.height), m.width, m.height, engine::Color::rgb(0));
        const engine::Bytes png = engine::encode_png(canvas.read_back(m.width, m.height));
        std::ofstream file(folder / (std::string(m.name) + ".png"), std::ios::binary);
        file.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    }
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) return fmt::print(stderr, "land PICTURES [BAKED]\n"), 2;
    // The default is found from the program's own path: build/land looks in build/../baked.
    const std::filesystem::path built = std::filesystem::path(arguments[0]).parent_path() / "../baked";
    return draw_pictures(arguments[1], count > 2 ? std::filesystem::path(arguments[2]) : built);
}
