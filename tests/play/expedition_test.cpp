// People go down into the sluice together, by everyone's rules.
#include "tests/play/adventurer.h"
#include "tests/play/whole_game.h"

namespace {

using engine::Vec2;

constexpr Vec2 entrance{-19978, -22};

class Expedition : public test::WholeGame {
protected:
    // Pictures of what happens, for people to look at: where TEST_PICTURES names a folder.
    void photograph(engine::Player& who, const std::string& name) {
        if (const char* album = std::getenv("TEST_PICTURES"))
            who.picture(std::filesystem::path(album) / (name + ".png"));
    }
};

TEST_F(Expedition, OneAloneOpensTheFirstGate) {
    reach_world();
    test::Adventurer ada(player(), *server, 1);
    const engine::SystemClock clock;
    const double begun = clock.seconds();
    const auto minutes = [&] { return (clock.seconds() - begun) / 60; };
    for (const Vec2 corner : {Vec2{-19992, 8}, Vec2{-19984, -14}, entrance})
        while (!ada.is_at(corner) && minutes() < 3) ada.walk_to(corner);
    ada.rest();
    player().wait_for("Enter / Party");
    player().tap(engine::Key::e);
    player().click("Enter solo");
    player().wait_for("PACK 1 / 3");
    photograph(player(), "arrival");
    const bool whole = std::getenv("WHOLE_RUN");
    int pictures = 0;
    const auto done = [&] {
        return ada.run().value("completed", false) || (!whole && ada.run().value("stage", 0) > 0);
    };
    int stage = 0;
    while (!done() && minutes() < 20) {
        ada.fight();
        if (minutes() * 6 > pictures) photograph(player(), fmt::format("run-{:03}", ++pictures));
        if (const int now = ada.run().value("stage", 0); now != stage) {
            stage = now;
            fmt::print("stage {} after {:.1f} minutes, {} falls\n", stage, minutes(), ada.falls());
            player().wait(0.4);
            photograph(player(), fmt::format("gate-{}", stage));
        }
    }
    ada.rest();
    EXPECT_TRUE(done());
    fmt::print("{:.1f} minutes, {} falls\n", minutes(), ada.falls());
    player().wait(0.3);
    photograph(player(), "end");
}

}  // namespace
