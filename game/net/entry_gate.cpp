/*
 * Holds back network tasks in a scene that defers them until two frames have passed. Waiting tasks
 * look at shared flags once a frame, and reset() advances an epoch that makes the waits of an
 * earlier connection give up.
 */
#include "game/net/entry_gate.h"

namespace game {

using engine::Guard;
using engine::Task;

void EntryGate::enter_scene(bool defer_world_entry) {
    in_scene_ = true;
    defers_ = defer_world_entry;
}

Task<bool> EntryGate::await_entry() {
    if (entry_ready_ || !gated_entry()) co_return true;
    const Guard token(entry_epoch_);
    if (!entry_waiting_) {
        entry_waiting_ = true;
        // Only the first to wait starts the countdown; later ones share its outcome.
        tasks_.start(release_entry());
    }
    while (!entry_ready_ && token.holds() && in_scene_) co_await scheduler_.next_frame();
    co_return entry_ready_&& token.holds() && in_scene_;
}

Task<> EntryGate::release_entry() {
    const Guard token(entry_epoch_);
    co_await scheduler_.next_frame();
    co_await scheduler_.next_frame();
    if (!token.holds()) co_return;  // the disconnect has cleared the way for a fresh opening
    entry_waiting_ = false;
    // If the scene was left during the two frames, the gate stays shut and a later wait counts
    // anew.
    entry_ready_ = in_scene_;
}

Task<bool> EntryGate::await_turn(bool ordinary_request) {
    const Guard token(entry_epoch_);
    if (!co_await await_entry()) co_return false;
    while (ordinary_request && gated_entry() && bootstrap_pending_ && token.holds()) co_await scheduler_.next_frame();
    co_return token.holds();
}

Task<bool> EntryGate::begin_connect() {
    connect_pending_ = bootstrap_pending_ = true;
    const Guard token(entry_epoch_);
    const bool open = co_await await_entry();
    if (!token.holds()) co_return false;  // another attempt may be waiting by now
    connect_pending_ = false;
    // After a success the flag stays up, and ordinary requests wait until end_bootstrap().
    if (!open) bootstrap_pending_ = false;
    co_return open;
}

void EntryGate::reset() {
    entry_epoch_.advance();
    entry_waiting_ = connect_pending_ = bootstrap_pending_ = false;
}

}  // namespace game
