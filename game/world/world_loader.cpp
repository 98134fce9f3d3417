#include "game/world/world_loader.h"

#include "engine/app/stage.h"
#include "game/world/world_parts.h"
#include "game/world/world_room.h"

namespace game {
namespace {

engine::Task<> load_world(engine::Services& services, const Interface& interface, Settings& settings, Sounds& sounds,
                          EntryFlow& entry_flow, EarlierWays earlier, engine::SceneLoad& load) {
    WorldParts::Report report = [&load](double progress) { load.report(progress); };
    auto parts = co_await WorldParts::load(services.package, services.scheduler, std::move(report));
    if (!parts) co_return load.fail(parts.error());
    (*parts)->fight.attacks.afterimages.version = earlier.afterimages;
    (*parts)->fight.strikes_hold = !earlier.looks_first;
    (*parts)->live.looks_first = earlier.looks_first;
    auto room = std::make_unique<WorldRoom>(services, interface, settings, sounds, entry_flow, *std::move(parts));
    services.stage.rehearse(room->first_picture());
    co_await services.scheduler.drawn_frame();
    load.finish(std::move(room));
}

}  // namespace

void add_world(engine::Services& services, const Interface& interface, Settings& settings, Sounds& sounds,
               EntryFlow& entry_flow, const EarlierWays& earlier) {
    services.stage.add_loader(scenes::world, [&, earlier](engine::SceneLoad& load) {
        return load_world(services, interface, settings, sounds, entry_flow, earlier, load);
    });
}

}  // namespace game
