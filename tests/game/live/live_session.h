#pragma once
// The live session on a connection whose other end is the test's.
#include "game/live/live_controller.h"
#include "game/places/places.h"
#include "tests/support/scripted_world.h"
#include "tests/support/wardrobe.h"

namespace game {

struct LiveSession : ScriptedWorld {
    LiveSession() {
        live.go_to(places[0]);
        heard.push_back(connection->snapshot.connect([this](const Tables& tables) { live.read(tables); }));
        heard.push_back(connection->status_changed.connect([this](const auto&) {
            if (!connection->world_ready()) live.lose_world();
        }));
    }

    void pass(double seconds, engine::Vec2 axis = {}) {
        frame(seconds);
        live.move(axis, seconds);
        const ScreenMapping screen(view, {0, 0, 1280, 720}, {640, 430});
        live.update(moment(screen, seconds));
    }
    engine::Vec3 place() const { return live.own().position(); }

    Moment moment(const ScreenMapping& screen, double dt) const {
        return {.dt = dt,
                .seconds = 0,
                .world_ms = 0,
                .screen = screen,
                .place = *stands_in,
                .self = {},
                .height = 0,
                .occupied = false};
    }

    Places places = *Places::load(package);
    LiveController live{*connection, wardrobe(), *LivePolicy::load(package), *ContactSolver::load(package), clock};
    const Place outdoors{.id = "android-start-room-v1", .origin = {-20012, 0}};
    const Place* stands_in = &outdoors;
    Navigation view{*HorizonCamera::load(package), *NavigationPolicy::load(package)};
};

}  // namespace game
