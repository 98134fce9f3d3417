#pragma once
// One feature of the world by itself: tables that the test writes, a screen without a window, and the moments that the
// room would hand it.
//     struct LampsTest : FeatureTest { Lamps lamps{game.services()}; };
//     tell("world_lamps", {{"id", "a"}, {"x", 3}});
//     lamps.read(connection->tables());
//     lamps.update(moment(0.5));
#include "game/view/moment.h"
#include "tests/support/headless_game.h"
#include "tests/support/scripted_world.h"

namespace game {

struct FeatureTest : ScriptedWorld {
    Moment moment(double dt = 0.016) {
        seconds_ += dt;
        navigation.focus = self;
        mapping_.emplace(navigation, engine::Rect{0, 0, 1280, 720}, engine::Vec2{640, 430});
        return {.dt = dt,
                .seconds = seconds_,
                .world_ms = 1000 * seconds_,
                .screen = *mapping_,
                .place = place,
                .self = self,
                .height = 0,
                .occupied = occupied};
    }

    test::HeadlessScreen game{*this};
    Place place{.id = "android-start-room-v1", .origin = {-20012, 0}, .bounds = {-20032, -32, 64, 64}};
    Navigation navigation{*HorizonCamera::load(package), *NavigationPolicy::load(package)};
    engine::Vec2 self;  // where the own character stands in the place
    bool occupied = false;

private:
    std::optional<ScreenMapping> mapping_;
    double seconds_ = 0;
};

}  // namespace game
