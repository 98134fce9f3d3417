#include "game/live/belongings.h"

namespace game {
namespace {

constexpr double poll_seconds = 10;

}  // namespace

void Belongings::update(double dt) {
    const bool was_there = std::exchange(in_world_, world_.ready());
    if (was_there && !in_world_) {  // nobody answers any more; asked again at once when the world is back
        tasks_.stop();
        busy_ = again_ = false;
        since_asked_ = poll_seconds;
    }
    if (!in_world_) return;
    since_asked_ += dt;
    if (since_asked_ >= poll_seconds) refresh();
}

void Belongings::refresh() {
    since_asked_ = 0;
    again_ = busy_;
    if (!busy_) tasks_.start(ask());
}

engine::Task<> Belongings::ask() {
    busy_ = true;
    engine::Json question = {{"action", "list"}};
    const ApiResult reply = co_await world_.api("/api/inventory", std::move(question));
    busy_ = false;
    if (reply.stale) {  // it went with the world, which tells why itself; asked again at once when that is there
        since_asked_ = poll_seconds;
        co_return;
    }
    if (std::exchange(again_, false)) co_return refresh();
    if (!reply)
        world_.status_changed().emit({reply.error});
    else if (failed_)
        world_.status_changed().emit({"", true});
    failed_ = !reply;
}

}  // namespace game
