#include "game/render/landscape.h"

#include <cmath>

#include "engine/base/slices.h"
#include "game/render/chunks.h"
#include "game/render/flora.h"
#include "game/render/fronts.h"
#include "game/render/ground.h"
#include "game/render/props.h"
#include "game/render/sky.h"

namespace game {

using engine::Error;
using engine::Package;
using engine::Painter;
using engine::Result;
using engine::Task;
using engine::Vec2;

namespace {

constexpr char map_file[] = "ports/pixel-landscape-v1/starting-map-v3.json";

// Draw orders below those of what stands on the ground.
constexpr int sky_order = -2, ground_order = -1;

// A soft light around the flame of each lamp. It hangs where the lamp's picture shows it: pictures stand upright.
void draw_flames(const Painter& painter, const ScreenMapping& screen, const Lighting& lighting) {
    const BakeView& bake = screen.navigation().camera().bake;
    for (const PointLight& lamp : lighting.scene().points) {
        const double scale = screen.sprite_scale(lamp.ground()), size = scale / ScreenMapping::art_pixel;
        if (scale <= 0) continue;
        const double up = lamp.position.y * std::cos(bake.pitch) * bake.pixels_per_meter * scale;
        const Vec2 at = screen.screen_pixel(lamp.ground()) - Vec2{0, up};
        if (!screen.viewport().grown(10 * size).contains(at)) continue;
        Painter flame = painter.at(screen.navigation().depth_order(lamp.ground())).moved(at);
        flame.circle({}, 10 * size, lamp.color.faded(0.09f), 16);
        flame.circle({}, 6 * size, lamp.color.faded(0.18f), 12);
        const Vec2 diamond[] = {{0, -4 * size}, {4 * size, 0}, {0, 4 * size}, {-4 * size, 0}};
        flame.polygon(diamond, lamp.color);
        flame.rect({-size, -size, 2 * size, 2 * size}, engine::Color::rgb(0xfff8ee));
    }
}

}  // namespace

struct Landscape::Parts {
    Lighting lighting;
    std::shared_ptr<const Scenery> scenery;
    MapDocument map;
    Chunks chunks;
    Sky sky;
    Ground ground;
    Props props;
    Tufts tufts;
    Petals petals;
    Fronts fronts;
    Shadows shadows{lighting};
    int gathered = -1;  // the chunks' revision that the props are of
    bool indoor = false, grass = true;

    void gather() {
        props.gather(map, chunks);
        if (gathered >= 0) ground.cover().clear_shade();
        for (const Prop& prop : props.all())
            ground.cover().add_shade(prop.ground, prop.kind->shadows[static_cast<std::size_t>(prop.turn)]);
        gathered = chunks.revision();
    }
};

Landscape::Landscape(std::unique_ptr<Parts> parts) : parts_(std::move(parts)) {}
Landscape::~Landscape() = default;

const MapDocument& Landscape::map() const { return parts_->map; }
const MapCatalog& Landscape::catalog() const { return parts_->scenery->catalog; }
const std::vector<Prop>& Landscape::props() const { return parts_->props.all(); }
Lighting& Landscape::lighting() { return parts_->lighting; }
Shadows& Landscape::shadows() { return parts_->shadows; }
const std::string& Landscape::view_sha256() const { return parts_->scenery->catalog.view_sha256; }
void Landscape::exchange_lighting(Lighting& other) {
    std::swap(parts_->lighting, other);
    parts_->shadows.forget();
}
bool Landscape::grass_at(Vec2 ground) const { return parts_->chunks.grass_at(ground); }
void Landscape::set_indoor(bool indoor) { parts_->indoor = indoor; }
void Landscape::set_grass(bool grows) { parts_->grass = grows; }

Task<Result<std::unique_ptr<Landscape>>> Landscape::load(const Package& package, engine::Scheduler& scheduler) {
    engine::Slices slices(scheduler);
    auto light = LightingScene::load(package);
    if (!light) co_return Error{light.error()};
    auto scenery = co_await Scenery::load(package, slices, *light);
    if (!scenery) co_return Error{scenery.error()};
    const auto document = package.read_json(map_file);
    if (!document) co_return Error{document.error()};
    auto map = MapDocument::read(*document, scenery->catalog);
    if (!map) co_return Error{std::string(map_file) + ": " + map.error()};
    co_await slices.rest();

    auto chunks = Chunks::load(package);
    if (!chunks) co_return Error{chunks.error()};
    auto prop_rules = PropRules::load(package);
    if (!prop_rules) co_return Error{prop_rules.error()};
    auto grass_rules = GrassRules::load(package);
    if (!grass_rules) co_return Error{grass_rules.error()};
    auto sky = Sky::load(package);
    if (!sky) co_return Error{sky.error()};
    co_await slices.rest();
    auto fronts = co_await Fronts::load(package, slices);
    if (!fronts) co_return Error{fronts.error()};
    GroundCover cover = co_await GroundCover::make(grass_rules->area, *light, slices);
    cover.lay_ways(grass_rules->ways);
    co_await slices.rest();

    auto shared = std::make_shared<const Scenery>(std::move(*scenery));
    auto parts = std::unique_ptr<Parts>(new Parts{.lighting = Lighting(std::move(*light)),
                                                  .scenery = shared,
                                                  .map = std::move(*map),
                                                  .chunks = std::move(*chunks),
                                                  .sky = std::move(*sky),
                                                  .ground = Ground(shared, std::move(cover)),
                                                  .props = Props(shared, std::move(*prop_rules)),
                                                  .tufts = Tufts(shared, *grass_rules),
                                                  .petals = Petals(shared),
                                                  .fronts = std::move(*fronts)});
    if (auto held = parts->chunks.update({MapDocument::width / 2.0, MapDocument::depth / 2.0}); !held)
        co_return Error{held.error()};
    co_await slices.rest();
    parts->gather();
    co_return std::unique_ptr<Landscape>(new Landscape(std::move(parts)));
}

void Landscape::draw(Painter painter, const ScreenMapping& screen, Vec2 character, double seconds) {
    Parts& p = *parts_;
    const Vec2 focus = screen.navigation().focus;
    p.shadows.begin(painter, screen, character, seconds);
    if (p.indoor) return;
    // A damaged chunk is tried again in the next frame; until then everything stays as it was.
    if (p.chunks.update(focus) && p.gathered != p.chunks.revision()) p.gather();

    const engine::Color light = p.lighting.ground_color(focus).tint();
    draw_sky(painter, screen, p.lighting.night(), seconds);
    p.ground.draw(painter.at(ground_order), screen, {MapDocument::area, p.map.ground}, p.lighting, p.shadows.target(),
                  p.shadows.strength());
    if (p.grass) p.tufts.draw(painter, screen, p.map, light, seconds);
    p.petals.draw(painter, screen, p.props.all(), light, seconds);
    p.fronts.draw(painter, screen, p.lighting);
    p.props.draw(painter, screen, p.lighting, character, seconds);
    draw_flames(painter, screen, p.lighting);
}

void Landscape::draw_sky(Painter painter, const ScreenMapping& screen, bool night, double seconds) {
    parts_->sky.draw(painter.at(sky_order), screen, night, seconds);
}

void Landscape::draw_flat(const Painter& painter, const ScreenMapping& screen, std::string_view asset, Vec2 ground,
                          float opacity, bool over_feet) const {
    parts_->props.draw_flat(painter, screen, parts_->lighting, asset, ground, opacity, over_feet);
}

}  // namespace game
