#include "game/boot/build.h"

namespace game {

Build Build::behind_welcome() const {
    Build build = *this;
    build.policy = "ports/slice-of-life-art-v1/policy-v3.json";
    build.art = "ports/slice-of-life-art-v1/";
    build.floating_terminal = build.slender_terminal = true;
    return build;
}

engine::Result<Build> Build::choose(const engine::Package& package, std::string_view name) {
    if (name.empty()) return Build{};
    const std::string file = "builds.json";
    const auto json = package.read_json(file);
    if (!json) return engine::Error{json.error()};
    const engine::JsonReader read(*json, file);
    std::string names;
    for (const engine::JsonReader& row : read["builds"].items())
        for (const std::string& each : row["names"].texts()) {
            names += " " + each;
            if (each != name) continue;
            const engine::JsonReader kind = read["kinds"][row["kind"].text()], afterimages = read["afterimages"];
            return read.done(Build{
                .policy = kind["policy"].text(),
                .art = row["art"].text(),
                .without = row["without"].texts(),
                .loads_at_start = kind["loadsAtStart"].boolean(),
                .entry_overlay = kind["entryOverlay"].boolean(),
                .floating_terminal = kind["floatingTerminal"].boolean(),
                .slender_terminal = kind["slenderTerminal"].boolean(),
                .afterimages = afterimages.has(name) ? static_cast<int>(afterimages[name].integer()) : 0,
                .looks_first = std::ranges::count(read["looksFirst"].texts(), name) > 0,
            });
        }
    return engine::Error{"no build has the name " + std::string(name) + "; there are" + names};
}

}  // namespace game
