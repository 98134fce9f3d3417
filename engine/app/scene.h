#pragma once
// A whole screen of the game: the start, the world, a side scene.
#include <memory>
#include <string>

#include "engine/canvas/painter.h"
#include "engine/host/host.h"

namespace engine {

class Scene {
public:
    virtual ~Scene() = default;
    virtual void enter() {}                                        // runs whole inside Stage::show
    virtual void leave() {}                                        // before it is freed
    virtual void update(double) {}                                 // seconds since the last frame
    virtual void draw(Painter&) {}                                 // below the controls
    virtual bool early_input(const InputEvent&) { return false; }  // before the controls; true: handled
    virtual bool input(const InputEvent&) { return false; }        // what no control took
    virtual void notice(HostNotice) {}
};

}  // namespace engine
