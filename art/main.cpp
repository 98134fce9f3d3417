// bake --data data --out DIR: makes every file that the game reads and nobody writes by hand.
// bake --data data --out DIR --sheet DIR2: also draws contact sheets, to look at.
#include <fmt/format.h>

#include <chrono>
#include <fstream>
#include <iostream>
#include <sstream>
#include <thread>

#include "art/core/bakery.h"
#include "art/jobs.h"
#include "engine/base/digest.h"

namespace {

// The build notes the digest of each compiled folder beside the program, so that a change of one folder bakes only its
// own files again, and those of the folders built on it.
std::map<std::string, std::string> code_digests(const std::filesystem::path& program) {
    std::ifstream notes(program.string() + ".code");
    std::map<std::string, std::string> code, out;
    for (std::string digest, library; notes >> digest && std::getline(notes >> std::ws, library);)
        code[std::filesystem::path(library).stem().string().substr(3)] = digest;

    std::istringstream modules(BUILT_ON);  // "art_club art_rooms,…": each comes after what it is built on
    for (std::string line; std::getline(modules, line, ',');) {
        std::istringstream words(line);
        std::string module, other;
        words >> module;
        std::string all = code[module];
        while (words >> other) all += code[other];
        out[module.substr(4)] = code[module] = engine::sha256_hex(all);
    }
    return out;
}

int report(std::string_view what, const art::Bakery::Outcome& outcome) {
    for (const std::string& problem : outcome.problems) fmt::print(stderr, "bake: {}\n", problem);
    fmt::print("{}: {} baked, {} unchanged\n", what, outcome.baked, outcome.unchanged);
    return outcome.problems.empty() ? 0 : 1;
}

}  // namespace

int main(int argc, char** argv) {
    std::map<std::string, std::string> given;
    for (int i = 1; i + 1 < argc; i += 2) given[argv[i]] = argv[i + 1];
    if (argc % 2 == 0 || !given.contains("--data") || !given.contains("--out")) {
        std::cerr << "usage: bake --data DIR --out DIR [--sheet DIR]\n";
        return 2;
    }
    const auto start = std::chrono::steady_clock::now();
    art::Bakery::Place place{.from = {given["--data"]},
                             .to = given["--out"],
                             .code = code_digests(argv[0]),
                             .threads = std::thread::hardware_concurrency()};
    art::Bakery files;
    art::add_jobs(files);
    int failed = report("files", files.bake(place));
    if (given.contains("--sheet") && !failed) {
        place.from = {given["--out"], given["--data"]};
        place.to = given["--sheet"];
        art::Bakery sheets;
        art::add_sheets(sheets);
        failed = report("sheets", sheets.bake(place));
    }
    fmt::print("{:.1f} s\n", std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    return failed;
}
