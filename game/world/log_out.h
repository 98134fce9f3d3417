#pragma once
// Signs the player out from within the world; guests are asked first. The connection's end is no failure then, and the
// way leads back to the sign-in; in a browser only once the server has heard of it.
#include "game/entry/entry_flow.h"
#include "game/ui/toasts.h"

namespace game {

class LogOut {
public:
    LogOut(WorldConnection& connection, EntryFlow& entry_flow, Toasts& toasts, bool in_browser)
        : connection_(connection), entry_flow_(entry_flow), toasts_(toasts), in_browser_(in_browser) {}

    void start() {
        if (!std::exchange(busy_, true)) tasks_.start(sign_out());
    }
    bool busy() const { return busy_; }  // then nobody steers
    std::function<void()> on_leave;      // the player means it

private:
    engine::Task<> sign_out();

    WorldConnection& connection_;
    EntryFlow& entry_flow_;
    Toasts& toasts_;
    const bool in_browser_;
    bool busy_ = false;
    engine::Tasks tasks_;
};

}  // namespace game
