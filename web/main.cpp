// The game in a browser page. The page has fetched the package; the browser calls for each frame.
#include <emscripten.h>
#include <emscripten/eventloop.h>

#include <cstdio>

#include "game/game.h"
#include "web/surroundings.h"

namespace {

struct Program {
    explicit Program(std::unique_ptr<engine::PackedPackage> shipped) : around(std::move(shipped)), game(start()) {
        if (game) tasks.start(around.fetch("/sounds.pack"));  // while the player signs in
    }

    engine::Result<std::unique_ptr<game::Game>> start() {
        const engine::Json name = around.host.page()->get("BrackenfoldBoot.build");
        const auto build = game::Build::choose(*around.package, name.is_string() ? name.get<std::string>() : "");
        if (!build) return engine::Error{build.error()};
        return game::Game::start(around.application.services(), {.server = around.server(), .build = *build});
    }

    Surroundings around;
    engine::Result<std::unique_ptr<game::Game>> game;
    engine::Tasks tasks;
};

// A fast display asks more often than 60 times a second.
bool is_frame_due() {
    static double due = 0;  // milliseconds
    const double now = emscripten_get_now();
    if (now < due) return false;
    due = std::max(due + 16, now);
    return true;
}

// On the way into the world the game goes on between pictures, too: the browser may let one wait for them.
void hurry(engine::Application& application) {
    static bool hurries = false;
    const auto go_on = [](double, void* it) -> EM_BOOL {
        return hurries = static_cast<engine::Application*>(it)->hurry();
    };
    if (!hurries && (hurries = application.hurry())) emscripten_set_timeout_loop(go_on, 0, &application);
}

void fail(const std::string& problem) {
    std::fprintf(stderr, "%s\n", problem.c_str());
    browser_call("BrackenfoldBoot.fail", engine::write_json(engine::Json::array({problem})).c_str());
}

}  // namespace

int main() {
    auto package = Surroundings::take_package();
    if (!package) return fail(package.error()), 1;
    static Program program(*std::move(package));
    if (!program.game) return fail(program.game.error()), 1;
    emscripten_set_main_loop(
        [] {
            if (is_frame_due()) program.around.application.frame();
            hurry(program.around.application);
        },
        0, false);
}
