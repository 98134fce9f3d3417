/*
 * Keeps two slots for floors: `here_`, which is drawn, and `next_`, which a coroutine fills.
 * `prepare` names a floor in `next_` and starts `read`; `update` moves `next_` into `here_` once
 * the character's place has that floor and the read has ended, well or badly. Walking up to the
 * tower and choosing in the elevator both call `prepare` ahead of the arrival. Until the ids
 * match, `draw` shows only default surroundings and the shell.
 */
#include "game/tower/tower_interior.h"

#include <cmath>

#include "engine/base/blend.h"
#include "engine/base/output.h"
#include "game/places/places.h"
#include "game/view/draw_order.h"

namespace game {

using engine::JsonReader;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr Vec2 lift{-21006, -23};                             // in the world
// The gap between 20 and 40 keeps a floor from being dropped and read again as one walks about the
// entrance.
constexpr double near_door = 20, far_away = 40, at_lift = 4;  // metres
constexpr double standing = 0.35;                             // metres above the floor that are none

// The house around a floor: girders above it, and the slab that it lies on. Upright screens see much of both.
void draw_shell(const engine::Painter& painter, const Moment& now, engine::Color beyond) {
    constexpr double reach = 45;  // metres
    struct Grid {
        double height, half, apart;  // metres; half of a line's width
        engine::Color color;
        float strength;
    };
    const FaceView camera(now.screen);
    const Vec2 focus = now.view().focus;
    for (const Grid& grid : {Grid{7.5, 0.3, 5, engine::Color::rgb(0x1fb0b8), 0.2f},
                             Grid{-0.4, 0.06, 2.5, engine::Color::rgb(0x69728c), 0.4f}}) {
        // Mixed from the colour beyond, so that the shell follows day and night: 0.2 goes a fifth
        // of the way to the grid's own colour.
        const engine::Painter pen = painter.tinted(engine::lerp(beyond, grid.color, grid.strength));
        const auto bar = [&](Vec2 from, Vec2 to) {
            const double y = grid.height;
            const Face::Corner corners[] = {
                {{from.x, y, from.y}, {}}, {{to.x, y, from.y}, {}}, {{to.x, y, to.y}, {}}, {{from.x, y, to.y}, {}}};
            camera.draw_flat(pen, nullptr, corners);
        };
        const double apart = grid.apart;
        // Starts at a multiple of the spacing, so that the lines stay put while the focus moves.
        // With the focus at 12 and bars 5 apart, (12 − 45) / 5 = −6.6 rounds up to −6: bars run
        // from −30 to 55.
        for (double x = std::ceil((focus.x - reach) / apart) * apart; x < focus.x + reach; x += apart)
            bar({x - grid.half, focus.y - reach}, {x + grid.half, focus.y + reach});
        for (double z = std::ceil((focus.y - reach) / apart) * apart; z < focus.y + reach; z += apart)
            bar({focus.x - reach, z - grid.half}, {focus.x + reach, z + grid.half});
    }
}

}  // namespace

engine::Result<TowerInterior::Files> TowerInterior::Files::load(const engine::Package& package) {
    return engine::read_document(package, "ports/exterior-facade-v1/exterior-runtime-v1.json",
                                 [](const JsonReader& json) {
                                     Files files;
                                     for (const JsonReader& scene : json["floorScenes"].items())
                                         files.by_floor[scene["id"].text()] = scene["file"].text();
                                     return files;
                                 });
}

TowerInterior::TowerInterior(const Foreground& front, std::vector<Floor> floors, Files files, Passage& passage)
    : front_(front), floors_(std::move(floors)), files_(std::move(files)), passage_(passage) {}

void TowerInterior::prepare(const std::string& floor) {
    // Repeated calls from `update` start no second read. While one still stands on the floor in
    // `here_`, this also leaves the elevator's choice in `next_` alone.
    if (floor == here_.floor || floor == next_.floor) return;
    next_ = {floor, nullptr};
    tasks_.start(read(floor));
}

// Takes the id by value, since the coroutine may outlive the caller's string.
engine::Task<> TowerInterior::read(std::string floor) {
    const auto file = files_.by_floor.find(floor);
    const auto about = std::ranges::find(floors_, floor, &Floor::id);
    // Remains the result if the id lacks a file or an entry in `floors_`, which gives the height.
    engine::Result<std::unique_ptr<TowerFloor>> room = engine::Error{"floor " + floor + " has no document"};
    if (file != files_.by_floor.end() && about != floors_.end())
        room =
            co_await TowerFloor::load(front_.services.package, front_.services.scheduler, file->second, about->height);
    if (next_.floor != floor) co_return;  // the character goes elsewhere by now
    if (room) {
        next_.room = *std::move(room);
        co_return;
    }
    engine::print_line("ROOM_UNAVAILABLE " + room.error());
    next_.missing = true;
}

void TowerInterior::update(const Moment& now) {
    if (!now.place.is(tower_place)) {
        const double away = now.place.away_from(tower_place, now.self);
        if (away < near_door) prepare(floors_.front().id);
        // Emptying `next_` also makes a read under way drop its result, as its floor no longer
        // matches.
        if (away > far_away) here_ = {}, next_ = {};
        return;
    }
    prepare(now.place.floor.id);
    if (next_.floor == now.place.floor.id && next_.missing) {
        next_.room = std::move(here_.room);  // rather the last one than none
        front_.toasts.show("This floor is being redecorated. The elevator still runs.");
    }
    // `here_` takes the new id even if the floor is missing, so `prepare` doesn't try it again
    // while it is held, and the toast comes once.
    if (next_.floor == now.place.floor.id && (next_.room || next_.missing)) here_ = std::exchange(next_, {});
    const Vec3 own = now.place.global(now.self);
    if ((Vec2(own.x, own.z) - lift).length() <= at_lift && std::abs(now.height) < standing)
        front_.prompt.offer(
            {.text = "Tamrik Corp · Elevator", .take = [this] { open_elevator(); }, .least_size = {260, 48}});
}

// The dialog is made at first use and kept. Its callback holds `this`, so this object must not
// move in memory.
void TowerInterior::open_elevator() {
    if (!elevator_)
        elevator_.emplace(front_.services, front_.interface, floors_, [this](const Floor& floor) {
            if (floor.id == here_.floor) return;  // there already
            passage_.ask(Lift::portal + floor.id);
            prepare(floor.id);
        });
    elevator_->open(here_.floor);
}

std::span<const engine::Rect> TowerInterior::rooms(const Place& here) const {
    if (!here.is(tower_place) || !here_.room) return {};
    return here_.room->rooms();
}

TowerFloor::Surroundings TowerInterior::surroundings(const Moment& now) const {
    const bool there = now.place.is(tower_place) && here_.room && here_.floor == now.place.floor.id;
    return there ? here_.room->surroundings() : TowerFloor::Surroundings{};
}

void TowerInterior::draw(const engine::Painter& painter, const Moment& now, bool night) {
    // Comes before the check of the place, so that the floor in `next_` gets its early pictures
    // while one is still outside.
    if (next_.room) next_.room->prepare(painter);
    if (!now.place.is(tower_place)) return;
    const TowerFloor::Surroundings around = surroundings(now);
    const engine::Color beyond = night ? around.by_night : around.by_day;
    painter.at(order::behind_sky).rect(now.screen.viewport(), beyond);
    if (around.above == TowerFloor::Surroundings::ceiling) draw_shell(painter.at(order::behind_sky), now, beyond);
    if (here_.room && here_.floor == now.place.floor.id) here_.room->draw(painter, now.screen, now.seconds, night);
}

}  // namespace game
