#pragma once
// The game scene's first frames belong to its own set-up: network work there waits two frames, and ordinary requests
// also wait until the session has been asked for.
#include "engine/base/epoch.h"
#include "engine/base/task.h"

namespace game {

class EntryGate {
public:
    explicit EntryGate(engine::Scheduler& scheduler) : scheduler_(scheduler) {}

    void enter_scene(bool defer_world_entry);
    void leave_scene() { in_scene_ = false; }
    bool in_scene() const { return in_scene_; }

    engine::Task<bool> await_entry();                      // false: given up meanwhile
    engine::Task<bool> await_turn(bool ordinary_request);  // the same for a request

    // A connect attempt that waits here, and its first request.
    engine::Task<bool> begin_connect();
    bool connect_pending() const { return connect_pending_; }
    void begin_bootstrap() { bootstrap_pending_ = true; }
    void end_bootstrap() { bootstrap_pending_ = false; }
    const engine::Epoch& entry_epoch() const { return entry_epoch_; }

    void reset();  // at every disconnect; a gate that has opened stays open

private:
    bool gated_entry() const { return in_scene_ && defers_; }
    engine::Task<> release_entry();

    engine::Scheduler& scheduler_;
    engine::Epoch entry_epoch_;
    bool in_scene_ = false, defers_ = false;
    bool entry_ready_ = false, entry_waiting_ = false;
    bool connect_pending_ = false, bootstrap_pending_ = false;
    engine::Tasks tasks_;
};

}  // namespace game
