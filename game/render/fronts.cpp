#include "game/render/fronts.h"

#include <algorithm>

#include "engine/canvas/shipped_pictures.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Documents;
using engine::Error;
using engine::JsonReader;
using engine::Result;
using engine::Task;
using engine::Vec3;

namespace {

constexpr char tower_file[] = "ports/exterior-architecture-v1/elevations-v2/facades-v1.json",
               club_file[] = "ports/city-entrances-v1/bakes-v2/manifest-v1.json";

constexpr double lit_before = 4;       // metres: where the light on a wall is measured
constexpr std::uint8_t shining = 254;  // alpha of what night doesn't darken

}  // namespace

std::vector<Fronts::Side> Fronts::tower(Documents& documents, const Place& outdoors) {
    return documents.read(tower_file, [&](const JsonReader& json) {
        std::vector<Side> sides;
        const House* const house = outdoors.house("tower");
        if (!house) return json.refuse("is of no house that stands there"), sides;
        const engine::Vec2 middle = house->ground.center(), half = house->ground.size() / 2;
        for (const JsonReader& frame : json["frames"].items()) {
            const double from = frame["uMin"].number(), to = frame["uMax"].number(), top = frame["top"].number();
            const Vec3 right = frame["right"].vec3(), normal = frame["normal"].vec3();
            std::vector<Ledge> ledges;
            for (const JsonReader& ledge : frame["ledges"].items())
                ledges.push_back({ledge[0].number() - from, ledge[1].number() - from, ledge[2].number()});
            sides.push_back({frame["file"].text(),
                             Vec3{middle.x + normal.x * half.x, top, middle.y + normal.z * half.y} + right * from,
                             right * (to - from),
                             {0, frame["bottom"].number() - top, 0},
                             std::move(ledges)});
        }
        return sides;
    });
}

// Its roof lies higher than the camera, which never sees it.
std::vector<Fronts::Side> Fronts::club(Documents& documents) {
    return documents.read(club_file, [](const JsonReader& json) {
        const double angle = json["yawRadians"].number(), height = json["height"].number();
        std::vector<Side> sides;
        for (const JsonReader& facade : json["facades"].items()) {
            const double width = facade["width"].number();
            const Vec3 right = turned(facade["right"].vec3(), angle) * width,
                       middle = json["center"].vec3() + turned(facade["center"].vec3(), angle);
            sides.push_back({facade["file"].text(),
                             middle - right * 0.5 + Vec3{0, height / 2, 0},
                             right,
                             {0, -height, 0},
                             {{0, width, height}}});
        }
        for (const bool shines : {false, true}) {
            const JsonReader ground = json[shines ? "nightLight" : "ground"];
            sides.push_back({ground["file"].text(),
                             ground["corner"].vec3(),
                             {ground["width"].number(), 0, 0},
                             {0, 0, ground["depth"].number()},
                             {},
                             true,
                             shines});
        }
        return sides;
    });
}

// In groups that blossom and groups that don't.
std::vector<Fronts::Bush> Fronts::plant(const Side& side) const {
    constexpr double apart = 0.8, sunk = 0.15;  // metres; the ledge hides their feet
    const SceneryKind *const green = scenery_->kind("bush"), *const pink = scenery_->kind("sakura-bush");
    std::vector<Bush> bushes;
    if (!green || !pink) return bushes;
    const Vec3 way = side.right * (1 / side.right.length()), foot = side.corner + side.down;
    for (const Ledge& ledge : side.ledges)
        for (double along = ledge.from + apart / 2; along < ledge.to; along += apart)
            bushes.push_back(
                {foot + way * along + Vec3{0, ledge.height - sunk, 0}, bushes.size() / 4 % 3 == 1 ? pink : green});
    return bushes;
}

Task<Result<Fronts>> Fronts::load(const engine::Package& package, engine::Slices& slices,
                                  std::shared_ptr<const Scenery> scenery, const Place& outdoors) {
    Documents documents(package);
    std::vector<Side> sides = tower(documents, outdoors);
    std::ranges::move(club(documents), std::back_inserter(sides));
    if (auto fine = documents.done(true); !fine) co_return Error{fine.error()};

    Fronts fronts;
    fronts.scenery_ = std::move(scenery);
    for (const Side& side : sides) {
        auto wall = std::ranges::find(fronts.walls_, side.file, &Wall::file);
        if (wall == fronts.walls_.end()) {
            auto image = engine::read_palette_picture(package, side.file);
            if (!image) co_return Error{image.error()};
            const Vec3 middle = side.corner + side.right * 0.5,
                       outwards = side.right * (lit_before / side.right.length());
            wall = fronts.walls_.insert(wall, {side.file,
                                               *image,
                                               std::make_shared<engine::PaletteTexture>(*image),
                                               {middle.x - outwards.z, middle.z + outwards.x},
                                               side.shines,
                                               {}});
        }
        const engine::Rect whole{0, 0, double(wall->lit->width()), double(wall->lit->height())};
        Face face = Face::picture(wall->lit, whole, side.corner, side.right, side.down);
        face.upright = !side.lies;
        if (side.lies) face.order = order::ground;
        fronts.fronts_.push_back({std::move(face), fronts.plant(side)});
        co_await slices.rest();
    }
    co_return fronts;
}

// Once for day and night: windows and signs shine by themselves, and a tint would darken them too.
void Fronts::light(Wall& wall, const Lighting& lighting) {
    wall.lit_for_night = lighting.night();
    const Light lit = lighting.ground_color(wall.before);
    wall.lit->replace(wall.painted.recolored([&](std::uint8_t* color) {
        if (wall.shines && !lighting.night()) color[3] = 0;
        if (wall.shines || color[3] == shining) return;
        for (const double factor : {lit.r, lit.g, lit.b}) {
            *color = static_cast<std::uint8_t>(std::min(255.0, *color * factor + 0.5));
            ++color;
        }
    }));
}

void Fronts::draw(const engine::Painter& painter, const ScreenMapping& screen, const Lighting& lighting) {
    for (Wall& wall : walls_)
        if (wall.lit_for_night != lighting.night()) light(wall, lighting), picture_.forget();
    if (std::exchange(evening_, lighting.evening()) != lighting.evening()) picture_.forget();
    const engine::Color tint = lighting.evening_tint(evening_things).tint();
    picture_.draw(painter, screen, [&](const engine::Painter& still) {
        const engine::Painter pen = still.tinted(tint);
        const FaceView camera(screen);
        for (const auto& [face, bushes] : fronts_)
            if (const auto order = camera.draw(pen, face); order && !bushes.empty())
                draw_bushes(pen.at(*order - 1), camera, screen, bushes, lighting);
    });
}

void Fronts::draw_bushes(const engine::Painter& painter, const FaceView& camera, const ScreenMapping& screen,
                         const std::vector<Bush>& bushes, const Lighting& lighting) const {
    engine::Painter pen = painter;
    const auto turned = static_cast<std::size_t>(4 - screen.navigation().quarter);
    const bool ends_far = camera.spot(bushes.back().at).scale < camera.spot(bushes.front().at).scale;
    for (std::size_t i = 0; i < bushes.size(); ++i) {
        const std::size_t which = ends_far ? bushes.size() - 1 - i : i;
        const Bush& bush = bushes[which];
        const FaceView::Spot spot = camera.spot(bush.at);
        const SceneryFrame& frame = bush.kind->frames[(which + turned) & 3].at(0);
        const engine::Vec2 corner = spot.foot - frame.pivot * spot.scale;
        const engine::Rect place{std::round(corner.x), std::round(corner.y), frame.source.width * spot.scale,
                                 frame.source.height * spot.scale};
        if (!place.intersection(screen.viewport()).empty())
            pen.region(scenery_->texture, frame.source, place, lighting.ground_color({bush.at.x, bush.at.z}).tint());
    }
}

void Fronts::draw_open_door(const engine::Painter& painter, const ScreenMapping& screen, engine::Vec2 middle,
                            engine::Vec2 size, double opened) const {
    constexpr double nearest = 0.5;  // metres between a door and the wall that it is in
    constexpr engine::Color inside = engine::Color::rgb(0x263356), carpet = engine::Color::rgb(0x8f3a63);
    const FaceView camera(screen);
    for (const Front& front : fronts_) {
        const Face& side = front.face;
        const Vec3 &upper_left = side.corners[0].at, &lower_left = side.corners[3].at;
        const Vec3 right = side.corners[1].at - upper_left, way = right * (1 / right.length()),
                   from = Vec3{middle.x, 0, middle.y} - lower_left;
        const double along = from.x * way.x + from.z * way.z, off = from.x * way.z - from.z * way.x;
        if (!side.upright || std::abs(off) > nearest || along < 0 || along > right.length()) continue;
        const double wide = right.length(), high = upper_left.y - lower_left.y;
        // What is seen between two places along the wall, up to a height, showing the wall `shift` metres beside it.
        const auto draw = [&](double a, double b, double top, double shift, const engine::Painter& pen, bool plain) {
            Face part{.texture = plain ? nullptr : side.texture, .corners = {}, .upright = true};
            for (const auto& [x, y] : {std::pair{a, top}, {b, top}, {b, 0.}, {a, 0.}})
                part.corners.push_back(
                    {lower_left + way * (along + x) + Vec3{0, y, 0}, {(along + x + shift) / wide, 1 - y / high}});
            camera.draw(pen, part);
        };
        const double half = size.x / 2, gap = half * opened;
        draw(-gap, gap, size.y, 0, painter.tinted(inside), true);
        draw(-gap * 0.6, gap * 0.6, size.y * 0.2, 0, painter.tinted(carpet), true);
        draw(-half, -gap, size.y, gap, painter, false);
        draw(gap, half, size.y, -gap, painter, false);
        return;
    }
}

}  // namespace game
