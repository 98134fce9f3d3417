// People who meet in whole games: they talk, and form a party.
#include "game/world/world_room.h"
#include "tests/play/whole_game.h"

namespace {

using engine::Key;
using engine::Player;

// Two whole programs in one world: `running` belongs to Ada, `other` to Ben, with user files of
// its own so that they don't share an account. Ada has to arrive first, since accounts are
// numbered in the order of arrival and the names are read from rows 1 and 2.
class Company : public test::WholeGame {
protected:
    Company() {
        running->reach_world();
        other = start_program(files);
        other->reach_world();
        play_with(*other);
        ada_name = row_of(1).name;
        ben_name = row_of(2).name;
        stand_at({-20012, 0, 24}, 1);  // side by side, where nobody strolls
        stand_at({-20010, 0, 24}, 2);
        // The world has moved them at once, but each program learns of it later. If a test opened
        // a dialog before that news came, it would be closed again.
        ada().wait_until([&] { return stands_there(*running) && stands_there(*other); });  // that closes what is open
    }
    static bool stands_there(Program& program) {
        // The cast is to a reference and throws unless the world is the current scene, so this may
        // be asked only while both are in it.
        const auto& connection =
            dynamic_cast<game::WorldRoom&>(*program.application.services().stage.current()).connection();
        const game::Table& players = connection.tables()["world_players"];
        const game::Row* own = players.find(players.column("actorId"), connection.actor_id());
        // False as long as the own row hasn't arrived. They are put at z = 24, so anything above
        // 23 means that the move is known.
        return own && own->number(players.column("z")) > 23;
    }

    static void wait_until_gone(Player& seer, const std::string& text) {
        EXPECT_TRUE(seer.wait_until([&] { return !seer.sees(text); })) << text << " | " << seer.screen_text();
    }
    // The chat line must be open already, which takes an Enter before; the one here sends.
    static void say(Player& speaker, std::string_view text) {
        speaker.type(text);
        speaker.tap(Key::enter);
    }
    static void open_party(Player& player) {
        player.click("Menu");
        player.click("Party");
    }
    void form_party() { test::WholeGame::form_party(ada(), ada_name, ben(), ben_name); }

    Player& ada() { return player(); }
    Player& ben() { return other->player; }
    std::string ada_name, ben_name;
    engine::MemoryUserFiles files;
    std::unique_ptr<Program> other;
};

TEST_F(Company, TwoMeetTalkAndFormAParty) {
    ada().tap(Key::enter);
    say(ada(), "Anybody here?");
    ben().wait_for(ada_name + ": Anybody here?");
    form_party();

    // Ben writes to the party while Ada's chat still shows the other channel, so she gets a hint
    // first and has to switch.
    ben().tap(Key::enter);
    ben().click("Party");
    say(ben(), "Just between us");
    ada().wait_for("New in Party");
    ada().tap(Key::enter);
    ada().click("Party");
    ada().wait_for(ben_name + ": Just between us");

    // Typed but not sent, with the party's channel chosen. When Ben leaves, that channel goes, and
    // the draft must go with it.
    ada().type("a secret");
    open_party(ben());
    ben().click("Leave party");
    wait_until_gone(ada(), ben_name + " · 100/100 HP");
    ada().wait_for("You're on your own again");
    EXPECT_FALSE(ada().sees("a secret")) << "the party's line doesn't stand where all would read it";
}

TEST_F(Company, AMemberWhoIsGoneCanComeBackUntilNobodyIsLeft) {
    form_party();
    game::WorldConnection& connection =
        dynamic_cast<game::WorldRoom&>(*other->application.services().stage.current()).connection();
    // Only Ben's line is cut, and his program runs on, so the same connection can take it up again
    // below.
    connection.disconnect_world("The cable was pulled");
    ada().wait_for(ben_name + " · OFFLINE");
    open_party(ada());
    ada().wait_for(ben_name + " · Offline");  // the place isn't free
    ada().tap(Key::escape);
    connection.connect_world();
    ada().wait_for(ben_name + " · 100/100 HP");
    ben().wait_for(ada_name + " · 100/100 HP");

    // Now both are gone at once, and the party doesn't outlive that: Ada comes back without Ben's
    // name.
    stop_world();
    ada().wait_for("Connection interrupted");
    start_world();
    wait_until_gone(ada(), ben_name);
}

TEST_F(Company, WhoIsTakenElsewhereSeesThePlaceNotTheOldDialog) {
    open_party(ada());
    ada().wait_for("Your role: Choose below");
    stand_at({-21006, 0, -22}, 1);  // in the tower
    wait_until_gone(ada(), "Your role: Choose below");
    open_party(ada());
    ada().wait_for("Your role: Choose below");
    // A second for further news of the world to come in while she stays where she is.
    ada().wait(1);
    EXPECT_TRUE(ada().sees("Your role: Choose below")) << "news of the same place close nothing";
}

// Their games have no line to the world meanwhile.
TEST_F(Company, WhoTrainsOrRacesIsStillThere) {
    form_party();
    const auto goes = [&](const char* where, const char* arrives, const char* told) {
        ben().click("Menu");
        ben().click(where);
        EXPECT_TRUE(ada().wait_until(
            [&] {
                // Checked at every look while waiting, not just at the end: even a moment of
                // "OFFLINE" on the way fails the test.
                EXPECT_FALSE(ada().sees("OFFLINE"));
                if (ben().sees("Join online race")) ben().click("Join online race");
                return ada().sees(ben_name + " · " + told) && ben().sees(arrives);
            },
            60))
            << ada().screen_text();
        photograph(ada(), std::string("company-") + told);
    };
    goes("Training", "Menu", "TRAINING");
    open_party(ada());
    ada().wait_for(ben_name + " · Training");
    photograph(ada(), "company-dialog");
    ada().tap(Key::escape);
    ben().click("Menu");
    ben().click("Return to starting area");
    ada().wait_for(ben_name + " · 100/100 HP");
    // Ben's game has to show the party again as well, not only Ada's.
    ben().wait_for(ada_name + " · 100/100 HP");

    goes("Racing", "Leave race", "RACING");
    ben().click("Leave race");
    ada().wait_for(ben_name + " · 100/100 HP");
}

}  // namespace
