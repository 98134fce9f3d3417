// Opens the pages in a window, or with a folder as argument writes a picture of each.
#include <fmt/core.h>

#include <filesystem>

#include "engine/app/player.h"
#include "engine/base/clock.h"
#include "engine/host/desktop_host.h"
#include "engine/host/headless_host.h"
#include "engine/net/scripted.h"
#include "samples/views.h"

namespace {

using namespace engine;

// The pages need nothing from the network or the player's files.
struct Surroundings {
    // Keeps references only, so the host and the clock must be declared before this and outlive
    // it.
    explicit Surroundings(Host& with, const Clock& time) : host(with), clock(time) {}
    Host& host;
    const Clock& clock;
    Random random{1};
    Scheduler scheduler{clock};
    FolderPackage package{{BAKED_DATA, MODEL_DATA, "data"}};
    FolderUserFiles files{std::filesystem::temp_directory_path() / "samples"};
    ScriptedHttp http{scheduler};
    ScriptedWebSockets sockets;
    SilentSpeaker speaker;
    // Members are built in the order they are declared. The application takes the others, so it
    // stands last and is also the first to go.
    Application application{{clock, random, scheduler, package, files, http, sockets, host, speaker}, samples::theme()};
};

// Time comes from a manual clock shared with the player, so the pictures don't depend on how fast
// the machine runs.
int draw_pictures(const std::filesystem::path& folder) {
    const auto host = HeadlessHost::create();
    if (!host) return fmt::print(stderr, "{}\n", host.error()), 1;
    ManualClock clock;
    Surroundings around(**host, clock);
    Player player(around.application, clock);
    player.complain = [](const std::string& problem) { fmt::print(stderr, "{}\n", problem); };
    const std::vector<samples::Page> more = samples::views(around.package);
    samples::show_gallery(around.application.services().ui, more);
    std::filesystem::create_directories(folder);
    for (const std::vector<samples::Page>* list : {&samples::pages(), &more})
        for (const samples::Page& page : *list) {
            // A page's name is both the text to click and the name of its file, so it has to suit
            // both uses and be unique across the two lists.
            player.click(page.name);
            // Moves the pointer off the button just clicked before the picture is taken.
            player.point({1270, 710});
            player.wait(0.1);
            player.picture(folder / (page.name + ".png"));
        }
    // Returns to the page that has the two buttons. Each opened window is closed with escape, so
    // the next click doesn't meet it.
    player.click("Windows");
    for (const char* opened : {"Question", "Menu"}) {
        player.click(opened);
        player.wait(0.1);
        player.picture(folder / (std::string(opened) + ".png"));
        player.tap(Key::escape);
    }
    return 0;
}

// Host and clock are declared before the surroundings that refer to them. The loop ends when a
// frame returns false.
int show() {
    const auto host = DesktopHost::open("Samples");
    if (!host) return fmt::print(stderr, "{}\n", host.error()), 1;
    const SystemClock clock;
    Surroundings around(**host, clock);
    const std::vector<samples::Page> more = samples::views(around.package);
    samples::show_gallery(around.application.services().ui, more);
    FramePace pace;
    while (around.application.frame()) pace.wait();
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) return show();
    // Anything that starts with a dash prints the usage; any other first argument is taken as the
    // folder.
    if (arguments[1][0] != '-') return draw_pictures(arguments[1]);
    fmt::print("samples [FOLDER]: opens the pages, or writes a picture of each into the folder.\n");
    return 0;
}
