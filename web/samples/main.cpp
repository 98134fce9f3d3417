// The samples in a browser page, with the game's own packs beside them.
#include <emscripten.h>

#include <cstdio>

#include "engine/base/output.h"
#include "samples/views.h"
#include "web/surroundings.h"

namespace {

struct Program {
    explicit Program(std::unique_ptr<engine::PackedPackage> models)
        : around(std::move(models), samples::theme()), gallery(samples::show_gallery(ui)) {
        tasks.start(show_all());
    }

    // The address may name a page: /samples/#Coats
    engine::Task<> show_all() {
        co_await around.fetch("/game.pack");
        more = samples::views(*around.package);
        gallery = samples::show_gallery(ui, more);
        const std::string address = around.host.page()->get("location.hash").get<std::string>();
        if (auto* tab = dynamic_cast<engine::Button*>(address.empty() ? nullptr : ui.find(address.substr(1))))
            tab->press();
        engine::print_line("SAMPLES_READY");
    }

    Surroundings around;
    engine::Ui& ui = around.application.services().ui;
    std::vector<samples::Page> more;
    engine::Owned<engine::Layer> gallery;
    engine::Tasks tasks;
};

}  // namespace

int main() {
    auto package = Surroundings::take_package();
    if (!package) return std::fprintf(stderr, "%s\n", package.error().c_str()), 1;
    static Program program(*std::move(package));
    emscripten_set_main_loop([] { program.around.application.frame(); }, 0, false);
}
