#include "game/live/belongings.h"

#include <algorithm>

namespace game {
namespace {

constexpr double poll_seconds = 10;
constexpr double patience_seconds = 1;  // before asking again what wasn't answered

}  // namespace

std::string spaced(std::string kind) {
    std::replace(kind.begin(), kind.end(), '_', ' ');
    return kind;
}

std::string Belongings::mount_label() const {
    const std::shared_ptr<const Inventory>& owned = connection_.inventory();
    if (!owned || !owned->mount || !owned->mount->active) return "Ride equipped mount";
    return "Dismount · " + spaced(owned->mount->kind);
}

void Belongings::update(double dt) {
    since_asked_ += dt;
    if (since_asked_ >= poll_seconds) refresh();
}

void Belongings::refresh() {
    since_asked_ = 0;
    if (!busy_) tasks_.start(ask());
}

engine::Task<> Belongings::ask() {
    busy_ = true;
    engine::Json question = {{"action", "list"}};
    const ApiResult reply = co_await connection_.api("/api/inventory", std::move(question));
    busy_ = false;
    if (!reply) since_asked_ = poll_seconds - patience_seconds;
}

}  // namespace game
