#include "game/boot/build.h"

namespace game {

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
            const engine::JsonReader kind = read["kinds"][row["kind"].text()];
            return read.done(Build{
                .policy = kind["policy"].text(),
                .art = row["art"].text(),
                .without = row["without"].texts(),
                .loads_at_start = kind["loadsAtStart"].boolean(),
                .entry_overlay = kind["entryOverlay"].boolean(),
                .floating_terminal = kind["floatingTerminal"].boolean(),
            });
        }
    return engine::Error{"no build has the name " + std::string(name) + "; there are" + names};
}

}  // namespace game
