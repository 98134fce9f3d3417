/*
 * Turns the command line into an Options value, or into an error that says what is wrong with it.
 * Switches stand alone, while the other options take the argument that follows. Once the loop is
 * through, combinations are checked, and then the folders nobody named get their defaults, the
 * player's own from the environment.
 */
#include "game/options.h"

#include <cstdlib>

namespace game {
namespace {

// An unset variable becomes an empty path, which isn't absolute. So XDG_DATA_HOME counts only with
// an absolute path in it, and otherwise HOME decides: with HOME=/home/me the result is
// /home/me/.local/share/brackenfold.
std::filesystem::path players_folder() {
    const auto variable = [](const char* name) {
        return std::filesystem::path(std::getenv(name) ? std::getenv(name) : "");
    };
    const auto data = variable("XDG_DATA_HOME");
    return (data.is_absolute() ? data : variable("HOME") / ".local/share") / "brackenfold";
}

}  // namespace

const char* Options::usage() {
    return "brackenfold [--url URL] [--trust FILE] [--package DIR]… [--user DIR] [--build NAME] [--script FILE "
           "[--headless] [--pictures DIR] [--sound FILE]] [--gearing-capture]\n"
           "  --url       the server, for example https://localhost:7443\n"
           "  --trust     a certificate (PEM) to trust besides the system's own\n"
           "  --package   the game's files; several folders are seen as one\n"
           "  --user      the player's own files\n"
           "  --build     an earlier build of the game; a wrong name lists them all\n"
           "  --script    plays the steps in a file and ends; docs/play-scripts.md tells which there are\n"
           "  --headless  without a window\n"
           "  --pictures  where the script's pictures go\n"
           "  --sound     where it is written what the script hears without a window, as WAV\n"
           "  --gearing-capture  takes a picture of each deed in the training room, and ends\n";
}

engine::Result<Options> Options::read(int count, const char* const* arguments) {
    Options options;
    // Starts at 1 because arguments[0] is the program's own path, which the default packages need
    // below.
    for (int i = 1; i < count; ++i) {
        const std::string_view name = arguments[i];
        if (name == "--help") {
            options.help = true;
            continue;
        }
        if (name == "--headless") {
            options.headless = true;
            continue;
        }
        if (name == "--gearing-capture") {
            options.gearing_capture = true;
            continue;
        }
        // The value is fetched before the name is known to be right, so an unknown name at the
        // very end also lands here. That is why the message names both causes.
        const char* value = ++i < count ? arguments[i] : nullptr;
        if (!value) return engine::Error{"no such option, or its value is missing: " + std::string(name)};
        // --package collects its values in order; for the others a later value replaces the
        // earlier one.
        if (name == "--url")
            options.url = value;
        else if (name == "--trust")
            options.trust = value;
        else if (name == "--package")
            options.packages.emplace_back(value);
        else if (name == "--user")
            options.user = value;
        else if (name == "--build")
            options.build = value;
        else if (name == "--script")
            options.script = value;
        else if (name == "--pictures")
            options.pictures = value;
        else if (name == "--sound")
            options.sound = value;
        else
            return engine::Error{"no such option: " + std::string(name)};
    }
    if (options.headless && options.script.empty() && !options.gearing_capture)
        return engine::Error{"without a window, a --script has to play"};
    if (!options.sound.empty() && !options.headless)
        return engine::Error{"--sound writes what is heard without a window: add --headless"};
    // For a program at /opt/game/bin/brackenfold the first is /opt/game/bin/../baked; "data"
    // counts from the working directory.
    if (options.packages.empty())  // as the build lays them out
        options.packages = {std::filesystem::path(arguments[0]).parent_path() / "../baked", "data"};
    if (options.user.empty()) options.user = players_folder();
    return options;
}

}  // namespace game
