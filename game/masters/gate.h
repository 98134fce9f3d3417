#pragma once
// Lets game masters alone use their tools. The server checks every call by itself; this spares others the sight.
//     if (!gate_.open()) return;                        // asked anew each time: the role may be gone
//     const MasterGate::Pass pass = gate_.pass();
//     const ApiResult answer = co_await …;
//     if (!pass.holds()) co_return;                     // another session, or no game master any more
#include "game/net/world_connection.h"

namespace game {

class MasterGate {
public:
    explicit MasterGate(WorldConnection& connection);

    bool open() const { return connection_.account_role() == "game_master"; }

    // What answers, and tools that show the world's secrets, still have to fit.
    class Pass {
    public:
        bool holds() const { return gate_->open() && session_.holds(); }

    private:
        friend class MasterGate;
        explicit Pass(const MasterGate& gate)
            : gate_(&gate), session_(gate.connection_.generation(), gate.connection_.session_epoch(), gate.closings_) {}
        const MasterGate* gate_;
        engine::Guard<3> session_;
    };
    Pass pass() const { return Pass(*this); }

    // Somebody else is signed in, or nobody: tools close. A lost connection alone doesn't close the gate for good, and
    // nobody's work is thrown away.
    engine::Signal<> closed;

private:
    WorldConnection& connection_;
    engine::Epoch closings_;
    engine::Connection account_;
};

}  // namespace game
