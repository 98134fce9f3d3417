#include "game/city/doors.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::JsonReader;
using engine::Vec2;
using engine::Vec3;

engine::Result<Doors::Policy> Doors::Policy::load(const engine::Package& package) {
    return engine::read_document(package, "ports/city-entrances-v1/policy-v1.json", [](const JsonReader& json) {
        const JsonReader prompt = json["prompt"];
        const double width = prompt["widthLogical"].number();
        return Policy{.height_tolerance = json["heightToleranceMeters"].number(),
                      .mobile_size = {width, prompt["mobileHeightLogical"].number()},
                      .desktop_size = {width, prompt["desktopHeightLogical"].number()},
                      .inset = prompt["screenInset"].number()};
    });
}

bool Doors::open(const Door& door, const Moment& now) const {
    if (now.place.id != door.area) return false;
    const engine::Vec3 own = now.place.global(now.self);
    const double height = now.place.floor.height + now.height;  // all doors are on the ground
    return door.zone.contains({own.x, own.z}) && std::abs(height) <= policy_.height_tolerance;
}

void Doors::enter(const Door& door) {
    if (door.leaves == Vec2()) return passage_.ask(door.portal);
    if (opening_ && (!asked_ || passage_.waits())) return;
    opening_ = &door;
    asked_ = false;
}

void Doors::slide(double dt) {
    constexpr double opens_in = 0.2;  // seconds
    if (!opening_) return;
    const bool closes = asked_ && !passage_.waits();
    opened_ = std::clamp(opened_ + (closes ? -dt : dt) / opens_in, 0.0, 1.0);
    if (opened_ == 1 && !std::exchange(asked_, true)) passage_.ask(opening_->portal);
    if (opened_ == 0) opening_ = nullptr;
}

void Doors::draw(const engine::Painter& painter, const Moment& now, Landscape& landscape) const {
    if (!opening_ || now.place.id != opening_->area) return;
    const Vec2 middle = now.place.local(opening_->sign);
    landscape.draw_open_door(painter, now.screen, middle, opening_->leaves, opened_);
}

void Doors::update(const Moment& now) {
    slide(now.dt);
    for (const Door& door : places_.doors()) {
        if (!open(door, now)) continue;
        // A door between the viewer and where one stands isn't seen: the prompt lies where others do.
        const Vec2 pixel = now.pixel(door.sign), before = door.zone.center();
        const auto nearness = [&now](Vec3 at) { return now.view().local_ground(now.place.local(at)).y; };
        const bool ahead = nearness(door.sign) <= nearness({before.x, 0, before.y});
        const bool seen = ahead && now.screen.viewport().grown(-policy_.inset).contains(pixel);
        prompt_.offer({.text = door.text,
                       .take = [this, &door] { enter(door); },
                       .over = seen ? std::optional(pixel) : std::nullopt,
                       .least_size = theme_.mobile() ? policy_.mobile_size : policy_.desktop_size,
                       .margin = policy_.inset});
        return;
    }
}

}  // namespace game
