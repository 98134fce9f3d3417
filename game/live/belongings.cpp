#include "game/live/belongings.h"

namespace game {
namespace {

constexpr double poll_seconds = 10;
constexpr double patience_seconds = 1;  // before asking again what wasn't answered

}  // namespace

void Belongings::update(double dt) {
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
    const ApiResult reply = co_await connection_.api("/api/inventory", std::move(question));
    busy_ = false;
    if (std::exchange(again_, false)) co_return refresh();
    if (!reply) since_asked_ = poll_seconds - patience_seconds;
}

}  // namespace game
