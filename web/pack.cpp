// pack OUT FOLDER…: the shipped package as one file, for the browser. The first folder that has a file gives it.
#include <cstdio>
#include <fstream>

#include "engine/files/pack.h"

int main(int count, char** arguments) {
    if (count < 3) {
        std::fputs("usage: pack OUT FOLDER...\n", stderr);
        return 2;
    }
    auto pack = engine::pack_folders({arguments + 2, arguments + count});
    if (!pack) {
        std::fprintf(stderr, "pack: %s\n", pack.error().c_str());
        return 1;
    }
    std::ofstream out(arguments[1], std::ios::binary | std::ios::trunc);
    out.write(reinterpret_cast<const char*>(pack->data()), static_cast<std::streamsize>(pack->size()));
    out.close();
    if (!out) {
        std::fprintf(stderr, "pack: %s can't be written\n", arguments[1]);
        return 1;
    }
    std::printf("%s: %.1f MB\n", arguments[1], static_cast<double>(pack->size()) / 1e6);
}
