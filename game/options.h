#pragma once
// What the native program is told on its command line.
#include <filesystem>
#include <vector>

#include "engine/base/result.h"

namespace game {

struct Options {
    std::string url;                              // --url: the server
    std::string trust;                            // --trust: a certificate to trust besides the system's own
    std::string build;                            // --build: an earlier build's name; empty: the newest
    std::filesystem::path script;                 // --script: steps to play instead of a person
    std::filesystem::path pictures = ".";         // --pictures: where the script's pictures go
    std::filesystem::path sound;                  // --sound: a WAV file of what the script hears; empty: none
    std::vector<std::filesystem::path> packages;  // --package: the shipped files; the first folder that has one wins
    std::filesystem::path user;                   // --user: the player's own files
    bool gearing_capture = false;                 // --gearing-capture: pictures of the training room, and nothing else
    bool headless = false;                        // --headless: no window, for scripts
    bool help = false;

    static engine::Result<Options> read(int count, const char* const* arguments);
    static const char* usage();
};

}  // namespace game
