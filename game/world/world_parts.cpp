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
                          .centered = camera["anchorXMode"].text() == "viewport-center",
                          .petals = static_cast<int>(json["bankai"]["maxPetals"].integer())};
    });
}

engine::Task<Result<std::unique_ptr<WorldParts>>> WorldParts::load(const engine::Package& package,
                                                                   engine::Scheduler& scheduler, Report report) {
    engine::Slices slices(scheduler);
    auto wardrobe = co_await Wardrobe::load(package, scheduler);
    if (!wardrobe) co_return Error{wardrobe.error()};
    report(0.5);
    auto places = Places::load(package);
    if (!places) co_return Error{places.error()};
    auto landscape = co_await Landscape::load(package, scheduler, places->outdoors());
    if (!landscape) co_return Error{landscape.error()};
    report(0.9);
    if ((*wardrobe)->view_sha256() != (*landscape)->view_sha256()) co_return Error{"Actor and map view mismatch"};

    co_await slices.rest();
    engine::Documents documents(package);
    auto parts = std::unique_ptr<WorldParts>(new WorldParts{
        .wardrobe = *wardrobe,
        .landscape = *std::move(landscape),
        .camera = documents.load<HorizonCamera>(),
        .navigation = documents.load<NavigationPolicy>(),
        .turns = documents.load<ViewTransition::Policy>(),
        .club_front = documents.load<Lookout::Spot>(),
        .room = documents.load<RoomPolicy>(),
        .keys = documents.load<KeyBindings::Definition>(),
        .turn_strip = documents.load<TurnStrip::Gesture>(),
        .menu = documents.load<SideMenu::Policy>(),
        .camera_distance = documents.load<CameraDistance::Definition>(),
        .radio = documents.load<RadioDialog::Data>(),
        .places = *std::move(places),
        .mobs = documents.load<MobPolicy>(),
        .minimap = documents.load<MinimapPolicy>(),
        .items = ItemParts::read(documents, (*wardrobe)->view_sha256()),
        .portrait = documents.load<PortraitPolicy>(),
        .live = documents.load<LivePolicy>(),
        .contact = documents.load<ContactSolver>(),
        .solids = documents.load<SolidActors::Policy>(),
        .fight = Fight::Parts::read(documents),
        .skills = documents.load<SkillPolicy>(),
        .king = documents.load<King::Parts>(),
        .quickbar = documents.load<QuickbarPolicy>(),
        .death = documents.load<DeathPolicy>(),
        .doors = documents.load<Doors::Policy>(),
        .city = documents.load<CityRules>(),
        .tower = documents.load<TowerInterior::Files>(),
        .clipper = documents.load<Clipper>(),
        .club = Club::Parts::read(documents),
        .chat = documents.load<ChatPolicy>(),
        .masters = documents.load<MasterTools::Parts>(),
    });
    report(1);
    co_return documents.done(std::move(parts));
}

}  // namespace game
