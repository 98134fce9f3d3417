#include "game/tower/tower_floor.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/base/output.h"
#include "engine/canvas/shipped_pictures.h"
#include "engine/files/pack.h"
#include "game/render/picture_board.h"
#include "game/render/see_through.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Error;
using engine::JsonReader;
using engine::Package;
using engine::PaletteImage;
using engine::Rect;
using engine::Result;
using engine::Slices;
using engine::Task;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char surfaces_file[] = "ports/tamrik-pixel-instance-v1/surfaces-v1.json";

constexpr double slice_low = -0.3, slice_high = 3.3;  // metres around the floor that are drawn of what has faces
constexpr double lowest_top = -0.25, highest_foot = 3.5;
constexpr double tall = 2.5, long_wall = 10;   // metres: more of both is a wall that may be in the way
constexpr double longest_part = 3;             // of a wall
constexpr double flat_height = 2.2, wide = 1;  // metres: less and more are what lies on the floor
constexpr std::uint8_t shining = 254;          // alpha of what no shade darkens
constexpr Vec3 moonlight{0.7, 0.74, 0.98};     // on all else under the night's sky
constexpr double hiding = 1.5;                 // metres: what is higher may hide somebody
constexpr double still_whole = 1, gone = 3;    // metres that what hangs there is nearer than the character
constexpr double usual_pixels = 48;            // a metre of what figures are drawn with

// The same light in every room: what looks up or to the window is brightest.
double light_on(Vec3 normal) {
    const Vec3 sun{-0.45, 0.82, 0.35};
    const double towards = dot(normal, sun) / sun.length() / normal.length();
    return towards > 0.55 ? 1 : towards > 0 ? 0.88 : 0.72;
}

// Where a piece stands and how it is turned.
struct Pose {
    Vec3 x, y, z, at;
    Vec3 turned(Vec3 v) const { return x * v.x + y * v.y + z * v.z; }
    Vec3 operator()(Vec3 v) const { return turned(v) + at; }
    int quarters() const { return static_cast<int>(std::lround(std::atan2(-x.z, x.x) / (engine::pi / 2))) & 3; }
};

struct Box {
    Vec3 low{1e9, 1e9, 1e9}, high{-1e9, -1e9, -1e9};
    void add(Vec3 p) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    Vec3 size() const { return high - low; }
};

// A picture of a piece, taken from 30 degrees above after so many quarter turns.
struct Shot {
    Vec3 target;
    Vec2 size;
    double pixels_per_meter = 1;
    Rect source;
    std::vector<Vec2> next;
    double seconds = 0;

    Vec2 pixel(Vec3 point, int turn) const {  // of the page
        constexpr double up = 0.866025403784;
        for (; turn > 0; --turn) point = {point.z, point.y, -point.x};
        point = point - target;
        const Vec2 seen = Vec2{point.x, point.z * 0.5 - point.y * up} * pixels_per_meter + size / 2;
        return {source.x + seen.x / size.x * source.width, source.y + seen.y / size.y * source.height};
    }
};

struct Surface {
    int frame = 0;
    std::vector<Vec3> points;
    Vec3 normal;
};

struct Prototype {
    Vec3 position, size;
    std::array<Shot, 4> shots;
    std::vector<Surface> surfaces;
};

Prototype read_prototype(const JsonReader& json, const JsonReader& surfaces, std::string& page) {
    Prototype read{json["bounds"]["position"].vec3(), json["bounds"]["size"].vec3(), {}, {}};
    for (std::size_t i = 0; i < read.shots.size(); ++i) {
        const JsonReader shot = json["frames"][i];
        read.shots[i] = {
            shot["target"].vec3(),
            shot["size"].vec2(),
            shot["pixelsPerMeter"].number(),
            shot.has("source") ? shot["source"].rect() : Rect{{}, {}, shot["size"].vec2().x, shot["size"].vec2().y},
            {},
            0};
        if (shot.has("next")) {
            for (const JsonReader& corner : shot["next"].items()) read.shots[i].next.push_back(corner.vec2());
            read.shots[i].seconds = std::max(0.05, shot["seconds"].number());
        }
        if (page.empty()) page = shot["file"].text();
        if (shot["file"].text() != page) shot["file"].refuse("lies on another page than the first");
    }
    for (const JsonReader& surface : surfaces.items()) {
        Surface face{static_cast<int>(surface["frame"].integer()), {}, surface["normal"].vec3()};
        if (face.frame < 0 || face.frame > 3) surface["frame"].refuse("is none of four");
        for (const JsonReader& point : surface["points"].items()) face.points.push_back(point.vec3());
        if (face.points.size() < 3 || face.points.size() > Face::most_corners) surface["points"].refuse("make no face");
        read.surfaces.push_back(std::move(face));
    }
    return read;
}

TowerFloor::Surroundings read_surroundings(const JsonReader& json) {
    using Surroundings = TowerFloor::Surroundings;
    Surroundings read;
    if (json.has("beyond")) {
        const JsonReader colors = json["beyond"];
        read.by_day = colors[0].color(), read.by_night = colors[colors.size() - 1].color();
    }
    const std::string above = json.has("above") ? json["above"].text() : "";
    if (above == "sky") read.above = Surroundings::sky;
    if (above == "stars") read.above = Surroundings::stars;
    return read;
}

void darken(std::uint8_t* pixel, Vec3 light) {
    if (pixel[3] == shining) return;
    const double parts[3] = {light.x, light.y, light.z};
    for (int i = 0; i < 3; ++i) pixel[i] = static_cast<std::uint8_t>(pixel[i] * parts[i] + 0.5);
}

// Puts pieces where they stand, and their pictures on one page. Until that is whole, corners count in its pixels.
class Furnisher {
public:
    Furnisher(PaletteImage page, double floor)
        : page_(std::move(page)), floor_(floor), board_(page_.width(), page_.height()) {}

    // `hours`: "day" or "night", where it is there only then. `upright`: its vertical edges stay so on the screen.
    void place(const Prototype& piece, Pose pose, std::string_view hours, bool upright) {
        pose.at.y -= floor_;
        by_day_ = hours != "night", by_night_ = hours != "day";
        Box box;
        for (const double x : {0.0, piece.size.x})
            for (const double y : {0.0, piece.size.y})
                for (const double z : {0.0, piece.size.z}) box.add(pose(piece.position + Vec3{x, y, z}));
        if (box.high.y < lowest_top) return;
        if (piece.surfaces.empty()) return add_thing(piece, pose);  // those may hang as high as they like
        if (box.low.y > highest_foot) return;

        const Vec3 size = box.size(), middle = box.low + size * 0.5;
        const bool lies = size.y <= flat_height && size.x > wide && size.z > wide;
        if (lies && box.low.y == 0 && hours.empty()) rooms_.push_back({box.low.x, box.low.z, size.x, size.z});
        const bool in_the_way = size.y > tall && std::max(size.x, size.z) > long_wall;
        for (const Surface& surface : piece.surfaces) {
            Face face = face_of(piece.shots[static_cast<std::size_t>(surface.frame)], surface, pose);
            face.upright = upright;
            if (lies) face.order = order::ground;
            if (in_the_way) face.cut = Vec2{middle.x, middle.z};
            face.cut_above(slice_high), face.cut_below(slice_low);
            add(std::move(face));
        }
    }

    std::optional<PaletteImage> finish() {  // nothing: it has too many colours
        auto page = page_.above(board_.finish());
        if (!page) return {};
        for (TowerFloor::Side& side : sides_)
            for (Face::Corner& corner : side.face.corners)
                corner.uv = {corner.uv.x / page->width(), corner.uv.y / page->height()};
        return page;
    }
    std::vector<TowerFloor::Side> sides() { return std::move(sides_); }
    std::vector<TowerFloor::Thing> things() { return std::move(things_); }
    std::vector<Rect> rooms() { return std::move(rooms_); }

private:
    // A long wall in parts, so that whoever stands beside it is behind those that are nearer and before all others.
    void add(Face face) {
        std::vector<Face::Corner>& around = face.corners;
        if (around.empty()) return;
        if (around[0].at.x == around[1].at.x && around[0].at.z == around[1].at.z)  // begin with a level edge
            std::rotate(around.begin(), around.begin() + 1, around.end());
        const int parts = static_cast<int>(std::ceil((around[1].at - around[0].at).length() / longest_part - 0.01));
        if (face.order || around.size() != 4 || parts < 2) return keep(face);
        const std::vector<Face::Corner> whole = around;
        for (int i = 0; i < parts; ++i) {
            const double from = double(i) / parts, to = double(i + 1) / parts;
            around = {between(whole[0], whole[1], from), between(whole[0], whole[1], to),
                      between(whole[3], whole[2], to), between(whole[3], whole[2], from)};
            keep(face);
        }
    }
    void keep(const Face& face) { sides_.push_back({face, by_day_, by_night_}); }

    Face face_of(const Shot& shot, const Surface& surface, const Pose& pose) {
        const Vec3 normal = pose.turned(surface.normal);
        const Vec2 moved = lit(shot.source, light_on(normal)) - shot.source.position();
        Face face;
        Vec3 around;
        for (std::size_t i = 0; i < surface.points.size(); ++i) {
            const Vec3 at = pose(surface.points[i]), next = pose(surface.points[(i + 1) % surface.points.size()]);
            face.corners.push_back({at, shot.pixel(surface.points[i], surface.frame) + moved});
            around += cross(at, next);
        }
        if (dot(around, normal) > 0) std::reverse(face.corners.begin(), face.corners.end());
        return face;
    }

    void add_thing(const Prototype& piece, const Pose& pose) {
        TowerFloor::Thing thing{
            {pose.at.x, pose.at.z}, pose.at.y, pose.quarters(), piece.size.y > hiding || pose.at.y > hiding, {}};
        for (std::size_t i = 0; i < thing.frames.size(); ++i) {
            const Shot& shot = piece.shots[i];
            thing.frames[i] = {shot.source, shot.pixel({}, 0) - shot.source.position(),
                               usual_pixels / shot.pixels_per_meter, shot.next, shot.seconds};
        }
        things_.push_back(std::move(thing));
    }

    // Where the page has that part as it looks in such light. It keeps its rim, which covers what edges round off.
    Vec2 lit(const Rect& source, double light) {
        if (light == 1) return source.position();
        const Rect part = source.grown(1).intersection({0, 0, double(page_.width()), double(page_.height())});
        const auto [known, fresh] = darkened_.try_emplace({part.x, part.y, part.width, part.height, light});
        if (fresh) {
            const auto in_shade = [&](std::uint8_t* color) { darken(color, {light, light, light}); };
            known->second = board_.place(page_.cut(part).recolored(in_shade).spread());
        }
        return known->second + source.position() - part.position();
    }

    const PaletteImage page_;
    const double floor_;
    PictureBoard board_;  // what comes below the page
    std::map<std::array<double, 5>, Vec2> darkened_;
    std::vector<TowerFloor::Side> sides_;
    bool by_day_ = true, by_night_ = true;  // that it places now
    std::vector<TowerFloor::Thing> things_;
    std::vector<Rect> rooms_;
};

}  // namespace

Task<Result<std::unique_ptr<TowerFloor>>> TowerFloor::load(const Package& package, engine::Scheduler& scheduler,
                                                           std::string file, double height) {
    Slices slices(scheduler);
    const auto document = package.read_json(file), surfaces = package.read_json(surfaces_file);
    if (!document) co_return Error{document.error()};
    if (!surfaces) co_return Error{surfaces.error()};
    co_await slices.rest();

    const JsonReader read(*document, file), all_surfaces(*surfaces, surfaces_file);
    std::map<std::string, Prototype> pieces;
    std::string page;
    for (const JsonReader& piece : read["prototypes"].members())
        if (all_surfaces["prototypes"].has(piece.key()))
            pieces.emplace(piece.key(), read_prototype(piece, all_surfaces["prototypes"][piece.key()], page));
    if (auto fine = read.done(); !fine) co_return Error{fine.error()};
    if (auto fine = all_surfaces.done(); !fine) co_return Error{fine.error()};
    co_await engine::arrival(package, scheduler, page);
    co_await slices.rest();
    auto picture = engine::read_palette_picture(package, page);
    if (!picture) co_return Error{picture.error()};
    co_await slices.rest();

    Furnisher furnisher(*std::move(picture), height);
    std::string missing;
    for (const JsonReader& placement : read["placements"].items()) {
        if (!placement["visible"].boolean()) continue;
        const std::string kind = placement["prototype"].text();
        const std::vector<double> t = placement["transform"].numbers(16);
        if (const auto piece = pieces.find(kind); piece != pieces.end())
            furnisher.place(piece->second,
                            {{t[0], t[1], t[2]}, {t[4], t[5], t[6]}, {t[8], t[9], t[10]}, {t[12], t[13], t[14]}},
                            placement.has("hours") ? placement["hours"].text() : "",
                            placement.has("upright") && placement["upright"].boolean());
        else if (missing.empty())
            missing = kind;
        co_await slices.rest();
    }
    const TowerFloor::Surroundings surroundings = read_surroundings(read);
    if (auto fine = read.done(); !fine) co_return Error{fine.error()};
    if (!missing.empty()) engine::print_line("ROOM_PIECE_MISSING " + file + ": " + missing);
    const std::optional<PaletteImage> whole = furnisher.finish();
    if (!whole) co_return Error{file + ": has too many colours"};
    co_await slices.rest();
    const auto by_day = std::make_shared<const engine::PaletteTexture>(*whole);
    auto by_night = by_day;
    if (surroundings.above == Surroundings::sky)
        by_night = std::make_shared<const engine::PaletteTexture>(
            whole->recolored([](std::uint8_t* color) { darken(color, moonlight); }));
    co_return std::unique_ptr<TowerFloor>(
        new TowerFloor(surroundings, {by_day, by_night}, furnisher.sides(), furnisher.things(), furnisher.rooms()));
}

TowerFloor::TowerFloor(Surroundings surroundings, Pages pages, std::vector<Side> sides, std::vector<Thing> things,
                       std::vector<Rect> rooms)
    : surroundings_(surroundings),
      pages_(std::move(pages)),
      sides_(std::move(sides)),
      things_(std::move(things)),
      rooms_(std::move(rooms)) {
    early_.add(pages_[0]);
    if (pages_[1] != pages_[0]) early_.add(pages_[1]);
    light(false);
}

void TowerFloor::light(bool night) {
    night_ = night;
    for (Side& side : sides_) side.face.texture = pages_[night];
    picture_.forget();
}

Rect TowerFloor::Frame::at(double time) const {
    const auto shown = next.empty() ? 0 : static_cast<std::size_t>(time / seconds) % (next.size() + 1);
    return shown == 0 ? source : Rect{next[shown - 1].x, next[shown - 1].y, source.width, source.height};
}

void TowerFloor::draw(const engine::Painter& painter, const ScreenMapping& screen, double time, bool night) {
    if (night != night_) light(night);
    picture_.draw(painter, screen, [&](const engine::Painter& pen) {
        const FaceView camera(screen);
        for (const Side& side : sides_)
            if (night ? side.by_night : side.by_day) camera.draw(pen, side.face);
        for (const Thing& thing : things_)
            if (!thing.moves()) draw_thing(pen, screen, thing, time);
    });
    for (const Thing& thing : things_)
        if (thing.moves()) draw_thing(painter, screen, thing, time);
}

void TowerFloor::draw_thing(const engine::Painter& painter, const ScreenMapping& screen, const Thing& thing,
                            double time) const {
    const Navigation& view = screen.navigation();
    const Frame& frame = thing.frames[static_cast<std::size_t>((thing.turn - view.quarter) & 3)];
    const double scale = screen.sprite_scale(thing.ground) * frame.scale;
    if (scale <= 0) return;
    const Vec2 corner = screen.screen_pixel(thing.ground, thing.height) - frame.foot * scale;
    const Rect place{std::round(corner.x), std::round(corner.y), frame.source.width * scale,
                     frame.source.height * scale};
    if (place.intersection(screen.viewport()).empty()) return;
    float opacity = thing.fades ? see_through(screen, thing.ground, place, view.focus) : 1;
    if (thing.height > hiding) {
        const double nearer = view.local_ground(thing.ground).y - view.local_ground(view.focus).y;
        opacity *= static_cast<float>(std::clamp((gone - nearer) / (gone - still_whole), 0.0, 1.0));
    }
    if (opacity <= 0) return;
    painter.at(view.standing_order(thing.ground, thing.height))
        .region(pages_[night_], frame.at(time), place, engine::Color{}.faded(opacity));
}

}  // namespace game
