#include "game/render/landscape.h"

#include <algorithm>
#include <cmath>

#include "engine/base/output.h"
#include "engine/base/slices.h"
#include "game/render/chunks.h"
#include "game/render/flora.h"
#include "game/render/fronts.h"
#include "game/render/ground.h"
#include "game/render/props.h"
#include "game/render/sky.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Error;
using engine::Package;
using engine::Painter;
using engine::Rect;
using engine::Result;
using engine::Task;
using engine::Vec2;

namespace {

constexpr char map_file[] = "ports/pixel-landscape-v1/starting-map-v3.json";

// A soft light around the flame of each lamp. It hangs where the lamp's picture shows it: pictures stand upright.
void draw_flames(const Painter& painter, const ScreenMapping& screen, const Lighting& lighting, const Props& props) {
    const BakeView& bake = screen.navigation().camera().bake;
    for (const PointLight& lamp : lighting.scene().points) {
        const double scale = screen.sprite_scale(lamp.ground()), size = scale / ScreenMapping::art_pixel;
        if (scale <= 0 || props.gave_way(lamp.ground())) continue;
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
    std::shared_ptr<const GrassRules> grass_rules;
    const std::array<std::uint16_t, MapDocument::cell_count> first_ground = map.ground;
    const std::vector<PointLight> first_lamps = lighting.scene().points;
    int gathered = -1;  // the chunks' revision that the props are of
    bool indoor = false, grass = true, bare = false;

    void hold_chunks(Vec2 focus);
    void shade(const Rect& part);
    Rect shaded_by(const std::vector<Decoration>& things) const;
    void lay(const MapDocument& changed);
    void light();
};

void Landscape::Parts::hold_chunks(Vec2 focus) {
    if (const auto sound = chunks.update(focus); !sound) engine::print_line(sound.error());
    if (gathered == chunks.revision()) return;
    props.gather(map, chunks);
    shade(ground.cover().area());
    shade_by_lamps(ground.cover(), props.all(), lighting.scene());
    tufts.forget();
    gathered = chunks.revision();
}

// The shade of all that stands there, in a part of the land.
void Landscape::Parts::shade(const Rect& part) {
    ground.cover().clear_shade(part);
    for (const Prop& prop : props.all())
        if (const GroundMask& mask = prop.shadow(); !mask.area(prop.ground).intersection(part).empty())
            ground.cover().add_shade(prop.ground, mask);
}

// All that lies in the shade of one of them.
Rect Landscape::Parts::shaded_by(const std::vector<Decoration>& things) const {
    Rect all;
    for (const Decoration& thing : things)
        if (const SceneryKind* const kind = scenery->kind(thing.asset)) {
            const Rect own = kind->shadows[static_cast<std::size_t>(thing.turn)].area(thing.ground());
            if (all.empty()) all = own;
            const double right = std::max(all.right(), own.right()), bottom = std::max(all.bottom(), own.bottom());
            all.x = std::min(all.x, own.x), all.y = std::min(all.y, own.y);
            all.width = right - all.x, all.height = bottom - all.y;
        }
    return all;
}

// Feet have worn ways over the map too; they go where somebody lays another tile.
void Landscape::Parts::lay(const MapDocument& changed) {
    for (int z = 0; z < MapDocument::depth; ++z)
        for (int x = 0; x < MapDocument::width; ++x) {
            const std::size_t cell = MapDocument::cell(x, z);
            if (changed.ground[cell] == map.ground[cell]) continue;
            const Rect part{double(x), double(z), 1, 1};
            if (changed.ground[cell] == first_ground[cell])
                ground.cover().lay_ways(grass_rules->ways, part);
            else if (map.ground[cell] == first_ground[cell])
                ground.cover().clear_ways(part);
        }
}

// Whatever is a lamp shines where it stands now. Those that were always there keep their order: the first throw
// shadows.
void Landscape::Parts::light() {
    std::vector<PointLight> placed, lamps = first_lamps;
    for (const Decoration& d : map.decorations)
        if (const auto lamp = lighting.scene().lamps.find(d.asset); lamp != lighting.scene().lamps.end()) {
            placed.push_back(lamp->second);
            placed.back().position = {d.ground().x, lamp->second.position.y, d.ground().y};
        }
    std::erase_if(lamps, [&](const PointLight& lamp) {
        return MapDocument::area.contains(lamp.ground()) && std::ranges::count(placed, lamp) == 0;
    });
    for (const PointLight& lamp : placed)
        if (std::ranges::count(lamps, lamp) == 0) lamps.push_back(lamp);

    const std::vector<PointLight> before = lighting.scene().points;
    if (before == lamps) return;
    GroundCover& cover = ground.cover();
    std::vector<Rect> darkened;
    for (const PointLight& gone : before)
        if (std::ranges::count(lamps, gone) == 0) cover.clear_light(darkened.emplace_back(lit_by(gone)));
    for (const PointLight& lamp : lamps)
        if (std::ranges::count(before, lamp) == 0 ||
            std::ranges::any_of(darkened, [&](const Rect& part) { return !part.intersection(lit_by(lamp)).empty(); }))
            cover.add_light(lamp);
    lighting.set_points(std::move(lamps));
}

Landscape::Landscape(std::unique_ptr<Parts> parts) : parts_(std::move(parts)) {}
Landscape::~Landscape() = default;

const MapDocument& Landscape::map() const { return parts_->map; }
const Scenery& Landscape::scenery() const { return *parts_->scenery; }
const MapCatalog& Landscape::catalog() const { return parts_->scenery->catalog; }
const std::vector<Prop>& Landscape::props() const { return parts_->props.all(); }
Lighting& Landscape::lighting() { return parts_->lighting; }
Shadows& Landscape::shadows() { return parts_->shadows; }
const std::string& Landscape::view_sha256() const { return parts_->scenery->catalog.view_sha256; }
void Landscape::exchange_lighting(Lighting& other) {
    std::swap(parts_->lighting, other);
    parts_->shadows.forget();
}
void Landscape::set_map(const MapDocument& map) {
    Parts& p = *parts_;
    p.lay(map);
    p.tufts.forget();
    const std::vector<Decoration> before = std::exchange(p.map, map).decorations;
    std::vector<Decoration> changed;
    for (const auto& [list, other] : {std::pair(&before, &map.decorations), std::pair(&map.decorations, &before)})
        std::ranges::copy_if(*list, std::back_inserter(changed), [others = other](const Decoration& thing) {
            return std::ranges::count(*others, thing) == 0;
        });
    if (changed.empty()) return;
    p.props.gather(map, p.chunks);
    p.shade(p.shaded_by(changed));
    clear_shade_by_lamps(p.ground.cover(), p.lighting.scene());
    p.light();
    shade_by_lamps(p.ground.cover(), p.props.all(), p.lighting.scene());
}
bool Landscape::grass_at(Vec2 ground) const { return parts_->chunks.grass_at(ground); }
bool Landscape::way_at(Vec2 ground) const {
    const int x = static_cast<int>(std::floor(ground.x)), z = static_cast<int>(std::floor(ground.y));
    const std::size_t cell = MapDocument::cell(x, z);
    const bool covered = MapDocument::holds(x, z) && parts_->map.ground[cell] != parts_->first_ground[cell];
    return !covered && parts_->grass_rules->bare(ground);
}
void Landscape::set_indoor(bool indoor) { parts_->indoor = indoor; }
void Landscape::set_grass(bool grows) { parts_->grass = grows; }
void Landscape::set_plain_sky(bool plain) { parts_->sky.set_plain(plain); }
void Landscape::set_bare(bool bare) { parts_->bare = bare; }

Task<Result<std::unique_ptr<Landscape>>> Landscape::load(const Package& package, engine::Scheduler& scheduler,
                                                         const Place& outdoors) {
    engine::Slices slices(scheduler);
    auto light = LightingScene::load(package);
    if (!light) co_return Error{light.error()};
    auto read_scenery = co_await Scenery::load(package, slices, *light);
    if (!read_scenery) co_return Error{read_scenery.error()};
    const auto scenery = std::make_shared<const Scenery>(*std::move(read_scenery));
    const auto document = package.read_json(map_file);
    if (!document) co_return Error{document.error()};
    auto map = MapDocument::read(*document, scenery->catalog);
    if (!map) co_return Error{std::string(map_file) + ": " + map.error()};
    co_await slices.rest();

    auto chunks = Chunks::load(package);
    if (!chunks) co_return Error{chunks.error()};
    auto prop_rules = PropRules::load(package, outdoors);
    if (!prop_rules) co_return Error{prop_rules.error()};
    auto read_rules = GrassRules::load(package, outdoors);
    if (!read_rules) co_return Error{read_rules.error()};
    const auto grass_rules = std::make_shared<const GrassRules>(std::move(*read_rules));
    auto sky = Sky::load(package);
    if (!sky) co_return Error{sky.error()};
    co_await slices.rest();
    auto fronts = co_await Fronts::load(package, slices, scenery, outdoors);
    if (!fronts) co_return Error{fronts.error()};
    GroundCover cover = co_await GroundCover::make(grass_rules->area, *light, slices);
    cover.lay_ways(grass_rules->ways, grass_rules->area);
    co_await slices.rest();

    auto parts = std::unique_ptr<Parts>(new Parts{.lighting = Lighting(std::move(*light)),
                                                  .scenery = scenery,
                                                  .map = std::move(*map),
                                                  .chunks = std::move(*chunks),
                                                  .sky = std::move(*sky),
                                                  .ground = Ground(scenery, std::move(cover)),
                                                  .props = Props(scenery, std::move(*prop_rules)),
                                                  .tufts = Tufts(scenery, grass_rules),
                                                  .petals = Petals(scenery),
                                                  .fronts = std::move(*fronts),
                                                  .grass_rules = grass_rules});
    co_await slices.rest();
    parts->hold_chunks({MapDocument::width / 2.0, MapDocument::depth / 2.0});
    co_return std::unique_ptr<Landscape>(new Landscape(std::move(parts)));
}

void Landscape::draw(Painter painter, const ScreenMapping& screen, Vec2 character, double seconds) {
    Parts& p = *parts_;
    const Vec2 focus = screen.navigation().focus;
    p.shadows.begin(painter, screen, character, seconds);
    if (p.indoor) return;
    p.hold_chunks(focus);

    const engine::Color light = p.lighting.ground_color(focus).tint() * p.lighting.evening_tint(evening_ground).tint();
    draw_sky(painter, screen, p.lighting.night(), seconds);
    p.ground.draw(painter.at(order::ground), screen, {MapDocument::area, p.map.ground}, p.lighting, p.shadows.target(),
                  p.shadows.strength());
    p.sky.draw_woods(painter.at(order::ground), screen, p.lighting.night(), p.lighting.evening());
    if (p.grass && !p.bare) p.tufts.draw(painter, screen, p.map, p.props.all(), light, seconds);
    if (!p.bare) p.petals.draw(painter, screen, p.props.all(), light, seconds);
    p.fronts.draw(painter, screen, p.lighting);
    p.props.draw(painter, screen, p.lighting, character, seconds);
    draw_flames(painter, screen, p.lighting, p.props);
}

int Landscape::before_things(const Rect& picture, int order) const {
    return parts_->props.order_before(picture, order);
}

void Landscape::draw_open_door(const Painter& painter, const ScreenMapping& screen, Vec2 middle, Vec2 size,
                               double opened) {
    parts_->fronts.draw_open_door(painter, screen, middle, size, opened);
}

void Landscape::draw_sky(Painter painter, const ScreenMapping& screen, bool night, double seconds) {
    parts_->sky.draw(painter.at(order::sky), screen, night, parts_->lighting.evening(), seconds);
}

void Landscape::draw_flat(const Painter& painter, const ScreenMapping& screen, std::string_view asset, Vec2 ground,
                          float opacity, bool over_feet) const {
    parts_->props.draw_flat(painter, screen, parts_->lighting, asset, ground, opacity, over_feet);
}

}  // namespace game
