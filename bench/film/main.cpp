// A camera for the running game. A road is a play script with the steps below; its pictures lie in the given folder.
//     film FOLDER ROAD…         from the folder that holds data/
// Roads that begin with "master-" are a game master's, those with "mighty-" of somebody who fells bosses within
// seconds. "record FILE" writes down as WAV what is heard from there on, until "cut" or the next.
#include "bench/film/camera.h"
#include "bench/film/studio.h"
#include "engine/app/play_script.h"

namespace {

using Given = engine::PlayScript::Given;

// A point of the meadow's map, in metres, as its plan in `data/` counts them.
local_world::Point on_map(double x, double z) { return local_world::Point::at({x - 20'012, 0, z}); }

engine::Result<void> shoot(const std::filesystem::path& pictures, const std::filesystem::path& road) {
    std::string folder = std::filesystem::temp_directory_path() / "film-XXXXXX";
    const std::filesystem::path state = mkdtemp(folder.data());
    const std::string name = road.filename();
    using Guest = film::Studio::Guest;
    auto opened = film::Studio::open(state, name.starts_with("master-")   ? Guest::master
                                            : name.starts_with("mighty-") ? Guest::mighty
                                                                          : Guest::usual);
    if (!opened) return engine::Error{opened.error()};
    film::Studio& studio = **opened;
    film::Camera camera;

    using engine::Player;
    const std::vector<engine::PlayScript::Form> steps = {
        {"experience #",
         [&](Player&, const Given& g) {
             studio.condition.experience = std::int64_t(g.numbers[0]);
             studio.condition.victories = studio.condition.experience / 10;  // the first ones bring gifts
         }},
        {"health #", [&](Player&, const Given& g) { studio.condition.health = g.numbers[0]; }},
        {"wear FILE", [&](Player&, const Given& g) { studio.pack({.kind = g.texts[0], .equipped = true}); }},
        {"wear FILE FILE",
         [&](Player&, const Given& g) { studio.pack({.kind = g.texts[0], .equipped = true, .rarity = g.texts[1]}); }},
        {"carry # FILE",
         [&](Player&, const Given& g) { studio.pack({.kind = g.texts[0], .quantity = std::int64_t(g.numbers[0])}); }},
        {"build FILE", [&](Player&, const Given& g) { studio.start(g.texts[0]); }},
        {"enter", [&](Player&, const Given&) { studio.enter(); }},

        {"stand # #",
         [&](Player& p, const Given& g) {
             studio.stagehand().stand_at(on_map(g.numbers[0], g.numbers[1]));
             p.wait(0.1);
         }},
        {"stand # # #",
         [&](Player& p, const Given& g) {
             studio.stagehand().stand_at(local_world::Point::at({g.numbers[0], g.numbers[1], g.numbers[2]}));
             p.wait(0.1);
         }},
        {"stand beside FILE # #",
         [&](Player&, const Given& g) { studio.stand_beside(g.texts[0], g.numbers[0], g.numbers[1]); }},
        {"slay", [&](Player&, const Given&) { studio.slay(); }},
        {"slay FILE", [&](Player&, const Given& g) { studio.slay(g.texts[0]); }},
        {"invite # #", [&](Player&, const Given& g) { studio.invite(on_map(g.numbers[0], g.numbers[1])); }},
        {"strike #",  // so many times
         [&](Player& p, const Given& g) {
             for (int blow = 0; blow < int(g.numbers[0]); ++blow) p.tap(engine::Key::e), p.wait(0.5);
         }},

        {"frame # # # #",
         [&](Player&, const Given& g) {
             camera.part = {g.numbers[0], g.numbers[1], g.numbers[2], g.numbers[3]};
         }},
        {"columns #", [&](Player&, const Given& g) { camera.columns = int(g.numbers[0]); }},
        {"film FILE # every #",
         [&](Player& p, const Given& g) { camera.strip(p, g.pictures / g.texts[0], int(g.numbers[0]), g.numbers[1]); }},
        {"record FILE", [&](Player&, const Given& g) { studio.record(g.pictures / g.texts[0]); }},
        {"cut", [&](Player&, const Given&) { studio.cut(); }},
    };
    const auto script = engine::PlayScript::load(road, steps);
    const auto played = script ? script->play(studio.player(), pictures) : engine::Error{script.error()};
    opened->reset();
    std::filesystem::remove_all(state);
    return played;
}

}  // namespace

int main(int argc, char** argv) {
    if (argc < 3) return std::fputs("film FOLDER ROAD…\n", stderr), 2;
    std::filesystem::create_directories(argv[1]);
    int failed = 0;
    for (int i = 2; i < argc; ++i)
        if (const auto shot = shoot(argv[1], argv[i]); !shot)
            std::fputs((shot.error() + "\n").c_str(), stderr), ++failed;
    return failed ? 1 : 0;
}
