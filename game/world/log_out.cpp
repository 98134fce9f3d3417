#include "game/world/log_out.h"

namespace game {

engine::Task<> LogOut::sign_out() {
    if (!co_await entry_flow_.farewell.agrees("Log out")) {
        busy_ = false;
        co_return;
    }
    if (on_leave) on_leave();
    entry_flow_.set_logging_out(true);
    toasts_.show("Logging out…");
    const ApiResult reply = co_await connection_.sign_out();
    if (reply || !in_browser_) {
        entry_flow_.farewell.forget();
        entry_flow_.leave_world();  // busy for good
        co_return;
    }
    busy_ = false;
    toasts_.show("Could not finish logout. Check your connection and choose Log out again.");
    entry_flow_.logout_failed();
}

}  // namespace game
