#include "game/world/world_parts.h"

namespace game {

using engine::Error;
using engine::Result;

namespace {

constexpr char room_file[] = "ports/pixel-landscape-v1/room-policy-v8.json";

}  // namespace

Result<RoomPolicy> RoomPolicy::load(const engine::Package& package) {
    return engine::read_document(package, room_file, [](const engine::JsonReader& json) {
        const engine::JsonReader camera = json["camera"], anchor = camera["anchorLogicalPixels"];
        return RoomPolicy{.anchor = {anchor[0].number(), anchor[1].number()},
                          .centered = camera["anchorXMode"].text() == "viewport-center"};
    });
}

engine::Task<Result<std::unique_ptr<WorldParts>>> WorldParts::load(const engine::Package& package,
                                                                   engine::Scheduler& scheduler, Report report) {
    engine::Slices slices(scheduler);
    auto wardrobe = co_await Wardrobe::load(package, scheduler);
    if (!wardrobe) co_return Error{wardrobe.error()};
    report(0.5);
    auto landscape = co_await Landscape::load(package, scheduler);
    if (!landscape) co_return Error{landscape.error()};
    report(0.9);
    if ((*wardrobe)->view_sha256() != (*landscape)->view_sha256()) co_return Error{"Actor and map view mismatch"};

    const auto camera = HorizonCamera::load(package);
    if (!camera) co_return Error{camera.error()};
    const auto navigation = NavigationPolicy::load(package);
    if (!navigation) co_return Error{navigation.error()};
    const auto turns = ViewTransition::Policy::load(package);
    if (!turns) co_return Error{turns.error()};
    const auto room = RoomPolicy::load(package);
    if (!room) co_return Error{room.error()};
    auto hud = HudLayout::load(package);
    if (!hud) co_return Error{hud.error()};
    co_await slices.rest();
    auto live = LivePolicy::load(package);
    if (!live) co_return Error{live.error()};
    auto contact = ContactSolver::load(package);
    if (!contact) co_return Error{contact.error()};
    report(1);
    co_return std::unique_ptr<WorldParts>(new WorldParts{.wardrobe = *wardrobe,
                                                         .landscape = *std::move(landscape),
                                                         .camera = *camera,
                                                         .navigation = *navigation,
                                                         .turns = *turns,
                                                         .room = *room,
                                                         .hud = *std::move(hud),
                                                         .live = *std::move(live),
                                                         .contact = *std::move(contact)});
}

}  // namespace game
