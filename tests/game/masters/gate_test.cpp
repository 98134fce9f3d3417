// Who may use the tools, and until when.
#include "game/masters/gate.h"

#include "tests/support/scripted_world.h"

namespace game {
namespace {

struct MasterGateTest : ScriptedWorld {
    void sign_in(const char* role) {
        replies["/api/session"] = ok(fmt::format(R"({{"id":"u1","role":"{}","registered":true}})", role));
        ask("/api/session");
    }
    // The path is taken by value so that it lives in the coroutine's frame; a reference could
    // dangle once ask has returned.
    engine::Task<> call(std::string path) { co_await connection->api(std::move(path)); }
    void ask(std::string path) {
        tasks.start(call(std::move(path)));
        frame(0.02, 3);
    }

    MasterGate gate{*connection};
    // Being a member of the derived struct, this is destroyed before the base's connection, which
    // its coroutines use.
    engine::Tasks tasks;
};

TEST_F(MasterGateTest, IsOpenToGameMastersAlone) {
    EXPECT_FALSE(gate.open());
    // The comparison is case-sensitive, so "Game_Master" stays out. The accepted role comes last,
    // so the gate is still shut when the others are tried.
    for (const auto& [role, open] : {std::pair{"player", false}, {"Game_Master", false}, {"game_master", true}}) {
        sign_in(role);
        EXPECT_EQ(gate.open(), open) << role;
    }
}

TEST_F(MasterGateTest, ClosesWithTheRoleAndNoEarlierPassHoldsAgain) {
    sign_in("game_master");
    const MasterGate::Pass pass = gate.pass();
    int closed = 0;
    const auto listening = gate.closed.connect([&] { ++closed; });
    ask("/api/account");  // which calls the same person a player now
    EXPECT_FALSE(pass.holds());
    EXPECT_EQ(closed, 1);
    sign_in("game_master");
    EXPECT_TRUE(gate.open());
    // A pass belongs to the stretch in which it was issued; regaining the role opens the gate but
    // doesn't revive it.
    EXPECT_FALSE(pass.holds());

    // A 401 on an unrelated path is enough to close the gate and signal a second time.
    replies["/api/elsewhere"] = refused(401);
    ask("/api/elsewhere");
    EXPECT_FALSE(gate.open());
    EXPECT_EQ(closed, 2);
}

TEST_F(MasterGateTest, ALostConnectionEndsThePassButThrowsNoWorkAway) {
    sign_in("game_master");
    const MasterGate::Pass pass = gate.pass();
    int closed = 0;
    const auto listening = gate.closed.connect([&] { ++closed; });
    connection->disconnect_world();
    EXPECT_FALSE(pass.holds());
    // The pass ends without the closed signal, so whatever listens to that signal isn't run.
    EXPECT_EQ(closed, 0);
}

}  // namespace
}  // namespace game
