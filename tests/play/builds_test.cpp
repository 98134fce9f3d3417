// Earlier builds of the game find their way into the world too: one for each row of the table, whose names all start
// alike.
#include "tests/play/whole_game.h"

namespace {

std::vector<std::string> first_names() {
    std::vector<std::string> names;
    const auto builds = engine::FolderPackage({"data"}).read_json("builds.json");
    for (const engine::Json& row : (*builds)["builds"]) names.push_back(row["names"][0]);
    return names;
}

class Builds : public test::WholeGame, public testing::WithParamInterface<std::string> {};

TEST_P(Builds, ReachTheWorld) {
    running = start_program(user_files, {}, *game::Build::choose(data, GetParam()));
    reach_world();
}

INSTANTIATE_TEST_SUITE_P(All, Builds, testing::ValuesIn(first_names()), [](const auto& build) {
    std::string name = build.param;
    std::replace(name.begin(), name.end(), '-', '_');
    return name;
});

}  // namespace
