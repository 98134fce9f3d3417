#include "game/social/party_rows.h"

#include "engine/ui/ui.h"
#include "tests/support/feature_test.h"

namespace game {
namespace {

using testing::ElementsAre;

struct PartyRowsTest : FeatureTest {
    PartyRowsTest() {
        place.origin = {};
        self = {10, 10};
        enter();
        heard_by_world();
        sheet->open();
    }
    void tell_social(const char* state) {
        tell("world_social_v1", {{{"actorId", actor}, {"state", state}}, {{"actorId", "x"}, {"state", "{}"}}});
    }
    std::vector<std::string> choices() {  // once the last click is long ago
        choices_at_once();
        return choices_at_once();
    }
    std::vector<std::string> choices_at_once() {
        company.read(connection->tables(), connection->actor_id());
        rows.update(moment(1));
        game.player.frame();
        std::vector<std::string> texts;
        sheet->each([&](engine::Control& control) {
            if (control.shown() && control.enabled() && dynamic_cast<engine::Button*>(&control) &&
                control.accessible_name() != "Close")
                texts.emplace_back(control.accessible_name());
        });
        return texts;
    }
    engine::Rect area(const char* name) { return game.services().ui.find(name)->global_rect(); }

    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    engine::Owned<Sheet> sheet{game.services().ui.add<Sheet>(*interface, SheetForm{.title = "Party"})};
    Company company;
    PartyRows rows{*sheet, sheet->body(), *connection, company};
};

TEST_F(PartyRowsTest, OffersWhatMakesSense) {
    EXPECT_THAT(choices(), ElementsAre());
    EXPECT_TRUE(game.player.sees("Walk up to somebody to invite them."));

    const auto player = [](const char* id, const char* name, double x) {
        return Json{{"actorId", id}, {"name", name}, {"x", x}, {"z", 10}};
    };
    tell("world_players", {player(actor.c_str(), "Ada", 10), player("far", "Far", 15.01), player("a", "Pocket", 15),
                           player("vossk:1", "Kettle", 10), player("b", "Rowan", 9), player("c", "Juniper", 8),
                           player("d", "Vesper", 10)});
    EXPECT_THAT(choices(), ElementsAre("Invite Vesper", "Invite Rowan", "Invite Juniper"));
    EXPECT_TRUE(game.player.sees("Pick who comes along."));
    EXPECT_FALSE(game.player.sees("Walk up to somebody to invite them."));
    tell("world_players",
         {player("a", "Pocket", 10), player("d", "Vesper", 6), player("c", "Juniper", 7), player("b", "Rowan", 9)});
    EXPECT_THAT(choices(), ElementsAre("Invite Vesper", "Invite Rowan", "Invite Juniper"))
        << "buttons keep their places";

    tell_social(R"({"party":[{"name":"Ada"},{"name":"Rowan"}],
                    "requests":[{"id":"7","kind":"party","incoming":true,"name":"Vesper"},
                                {"id":"8","kind":"party","name":"Pocket"}, {"id":"9","kind":"trade","incoming":true}]})");
    EXPECT_THAT(choices(), ElementsAre("Accept Vesper's invite", "Invite Pocket", "Invite Juniper", "Leave party"));
    EXPECT_TRUE(game.player.sees("One more can join you."));

    tell_social(R"({"party":[{"name":"Ada"},{"name":"Rowan"},{"name":"Pocket"}],"requests":5})");
    EXPECT_THAT(choices(), ElementsAre("Leave party"));
    EXPECT_TRUE(game.player.sees("Your party is full."));

    tell_social("broken");
    EXPECT_THAT(choices(), ElementsAre("Invite Pocket", "Invite Rowan", "Invite Juniper"));
}

// Else the second click of a row would meet something else.
TEST_F(PartyRowsTest, NothingMovesAwayUnderThePointer) {
    const auto player = [](const char* name) { return Json{{"actorId", name}, {"name", name}, {"x", 10}, {"z", 10}}; };
    choices();
    const engine::Rect close = area("Close"), sheet_before = sheet->global_rect();
    tell("world_players", {player("Rowan"), player("Juniper"), player("Vesper"), player("Pocket")});
    choices();
    const engine::Rect juniper = area("Invite Juniper"), vesper = area("Invite Vesper");
    game.player.click("Invite Rowan");
    tell_social(R"({"party":[{"name":"Ada"},{"name":"Rowan"}],
                    "requests":[{"id":"7","kind":"party","incoming":true,"name":"Juniper"}]})");
    EXPECT_THAT(choices_at_once(), ElementsAre("Accept Juniper's invite", "Invite Vesper", "Leave party"));
    EXPECT_EQ(area("Accept Juniper's invite"), juniper);
    EXPECT_EQ(area("Invite Vesper"), vesper);
    EXPECT_EQ(area("Close"), close);
    EXPECT_EQ(sheet->global_rect(), sheet_before);
    EXPECT_THAT(choices_at_once(),
                ElementsAre("Invite Pocket", "Accept Juniper's invite", "Invite Vesper", "Leave party"));
}

TEST_F(PartyRowsTest, TellsWhyTheWorldRefuses) {
    tell("world_players", {{{"actorId", "a"}, {"name", "Pocket"}, {"x", 10}, {"z", 10}}});
    choices();
    game.player.click("Invite Pocket");
    EXPECT_TRUE(game.player.sees("You asked Pocket to join you."));
    EXPECT_THAT(heard_by_world(), ElementsAre("social_action_v_1"));
    result("Err", Json::binary({4, 0, 0, 0, 'F', 'u', 'l', 'l'}));
    frame();
    game.player.frame();
    EXPECT_TRUE(game.player.sees("Full")) << "without the name of the call";

    const engine::Label& line = sheet->line();  // as everything of the sheet, there until the next frame
    rows.ask("accept", "7");
    sheet.reset();
    heard_by_world();
    result("Err", Json::binary({4, 0, 0, 0, 'L', 'a', 't', 'e'}));
    frame();
    EXPECT_EQ(line.text(), "Full") << "nobody reads it any more";
}

}  // namespace
}  // namespace game
