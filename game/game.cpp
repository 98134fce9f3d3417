#include "game/game.h"

#include "engine/app/stage.h"
#include "game/boot/boot.h"
#include "game/racing/racing_scene.h"
#include "game/training/training_room.h"
#include "game/world/world_loader.h"

namespace game {

engine::Result<std::unique_ptr<Game>> Game::start(engine::Services& services, StartOptions options) {
    auto interface = Interface::open(services);
    if (!interface) return engine::Error{interface.error()};
    return std::unique_ptr<Game>(new Game(services, std::move(options), std::move(*interface)));
}

Game::Game(engine::Services& services, StartOptions options, std::unique_ptr<Interface> interface)
    : services_(services),
      options_(std::move(options)),
      fitting_(services.display.changed.connect([this] { fit_canvas(); })),
      settings_(services.display, services.user_files),
      sounds_(services, settings_.preferences),
      interface_(std::move(interface)),
      entry_flow_(services, *interface_, [this](EntryFlow::Opening opening) { show_opening(opening); }) {
    fit_canvas();
    const Build& build = options_.build;
    add_world(
        services_, *interface_, settings_, sounds_, entry_flow_,
        {build.afterimages > 0 ? AfterimageVersion::of(build.afterimages) : AfterimageVersion(), build.looks_first});
    add_training_room(services_, *interface_, settings_, sounds_, entry_flow_);
    add_racing(services_, *interface_, sounds_, entry_flow_);
    services_.stage.on_close_request = [this] { tasks_.start(close()); };
    show_opening(EntryFlow::Opening::start);
}

Game::~Game() {
    services_.stage.on_close_request = {};
    services_.stage.show(nullptr);
    services_.stage.end_frame();  // the last scene goes before what it refers to
}

// It fills the window. An upright phone has a canvas of its own, or everything on it would be tiny.
void Game::fit_canvas() {
    const engine::Screen& screen = services_.display.screen();
    services_.display.set_base_size(screen.height > screen.width ? engine::Vec2{390, 720} : engine::Vec2{960, 720});
}

engine::Task<> Game::close() {
    const bool agreed = co_await entry_flow_.farewell.agrees("Close");
    if (agreed) services_.stage.close();
}

void Game::show_opening(EntryFlow::Opening opening) {
    const bool welcome = opening == EntryFlow::Opening::welcome;
    services_.stage.show(
        std::make_unique<Boot>(Boot::Surroundings{.services = services_,
                                                  .interface = *interface_,
                                                  .entry_flow = entry_flow_,
                                                  .sounds = sounds_,
                                                  .tasks = tasks_,
                                                  .server = options_.server,
                                                  .build = welcome ? options_.build.behind_welcome() : options_.build,
                                                  .kept_session = &session_memory_}));
}

}  // namespace game
