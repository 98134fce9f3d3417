#include "game/sluice/sluice_land.h"

#include <cmath>

#include "engine/canvas/shipped_pictures.h"
#include "engine/files/pack.h"
#include "game/render/belt.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Error;
using engine::JsonReader;
using engine::Rect;
using engine::Result;
using engine::Task;
using engine::TextureRef;

namespace {

const std::string folder = "ports/slime-dungeon-v1/";
constexpr double reach = 24;         // metres from the focus in which things are seen
constexpr double dam_horizon = 128;  // the row of its picture that lies there

}  // namespace

SluiceLand::SluiceLand(LightingScene light, SluiceGates shut_gates, TextureRef way_in, Parts parts)
    : lighting(std::move(light)), gates(std::move(shut_gates)), entrance(std::move(way_in)), parts_(std::move(parts)) {
    lighting.set_night(true);
}

Task<Result<std::unique_ptr<SluiceLand>>> SluiceLand::load(const engine::Package& package, engine::Scheduler& scheduler,
                                                           const SluicePlan& plan) {
    engine::Slices slices(scheduler);
    co_await engine::arrival(package, scheduler, folder + "scenery-v1.png");
    auto light = LightingScene::load(package, folder + "light-v1.json");
    if (!light) co_return Error{light.error()};
    auto floor = engine::read_document(package, folder + "ground-v1.json", [](const JsonReader& json) {
        Floor read{
            json["area"].rect(), {}, json["mist"].color(), json["vault"].color(), {json["farThings"].color(), reach}};
        for (const JsonReader& tile : json["tiles"].items())
            read.tiles.push_back(static_cast<std::uint16_t>(tile.integer()));
        if (static_cast<double>(read.tiles.size()) != read.area.width * read.area.height)
            json["tiles"].refuse("don't fill the area");
        return read;
    });
    if (!floor) co_return Error{floor.error()};
    auto walls = SluiceWalls::load(package);
    if (!walls) co_return Error{walls.error()};
    auto gates = SluiceGates::load(package);
    if (!gates) co_return Error{gates.error()};
    const auto dam = engine::read_texture(package, folder + "dam-v1.png"),
               entrance = engine::read_texture(package, folder + "entrance-v1.png");
    if (!dam) co_return Error{dam.error()};
    if (!entrance) co_return Error{entrance.error()};
    co_await slices.rest();

    auto loaded = co_await Scenery::load_place(package, slices, *light, folder + "scenery-v1.json");
    if (!loaded) co_return Error{loaded.error()};
    const auto scenery = std::make_shared<const Scenery>(*std::move(loaded));
    for (const std::uint16_t tile : floor->tiles)
        if (tile >= scenery->tiles.size()) co_return Error{folder + "ground-v1.json: tiles: aren't in the atlas"};
    Props props(scenery, {}, floor->gloom);
    GroundCover cover = co_await GroundCover::make(floor->area, *light, slices);
    for (const SluicePlan::Thing& thing : plan.things) props.add(thing.id, thing.asset, thing.place, 0);
    for (const Prop& prop : props.all()) {
        cover.add_shade(prop.ground, prop.kind->shadows[0]);
        co_await slices.rest();
    }
    shade_by_lamps(cover, props.all(), *light);
    co_await slices.rest();
    Ground ground(scenery, std::move(cover), floor->mist);
    co_return std::unique_ptr<SluiceLand>(new SluiceLand(
        *std::move(light), *std::move(gates), *entrance,
        {*std::move(floor), Petals(scenery), std::move(ground), std::move(props), *std::move(walls), *dam}));
}

void SluiceLand::draw(const engine::Painter& painter, const Moment& now, Landscape& landscape) {
    auto& [floor, petals, ground, props, walls, dam] = parts_;
    const ScreenMapping& screen = now.screen;
    const Rect& view = screen.viewport();
    const double texel = screen.ground_pixel(), horizon = std::round(std::min(screen.horizon_y(), view.height));
    painter.at(order::sky).rect(view, floor.vault);
    engine::Painter around = painter.moved(view.position());  // it hides where the ground ends
    draw_belt(around, dam, {0, 0, double(dam->width()), double(dam->height())}, first_belt_column(screen),
              horizon - dam_horizon * texel, texel, view.width);

    const Lighting& light = landscape.lighting();
    ground.draw(painter.at(order::ground), screen, {floor.area, floor.tiles}, light, landscape.shadows().target(),
                landscape.shadows().strength());
    walls.draw(painter, screen, light, floor.gloom);
    props.draw(painter, screen, light, now.self, now.seconds);
    petals.draw(painter, screen, props.all(), light.prop_light(now.self), now.seconds);
}

}  // namespace game
