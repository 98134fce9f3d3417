#include "game/social/chat.h"

#include "engine/ui/ui.h"
#include "tests/support/feature_test.h"

namespace game {
namespace {

using engine::Key;
using testing::ElementsAre;

struct ChatTest : FeatureTest {
    ChatTest() {
        enter();
        say("SubscribeApplied", applied(4));
        connection->update();
        chat.lay_out(HudSpace::of(game.services().display, interface->theme));
    }
    static Json line(int id, const char* name, const char* text) {
        return {{"id", id}, {"name", name}, {"text", text}};
    }
    void tell_party(const char* members) {
        tell("world_party_v1", {{{"actorId", actor}, {"state", fmt::format(R"({{"members":{}}})", members)}}});
    }
    void pass(double seconds = 0.1) {  // as the world's room has it
        company.read(connection->tables(), connection->actor_id());
        chat.read(connection->tables());
        chat.update(seconds, false);
        frame();
        game.player.frame();
    }
    bool sees(std::string_view text) { return game.player.sees(text); }
    engine::Control* control(std::string_view name) { return game.services().ui.find(name); }
    void write(std::string_view text) {
        chat.open();
        game.player.frame();
        game.player.type(text);
        game.player.tap(Key::enter);
        game.player.frame();
    }

    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    Company company;
    Chat chat{game.services(), *interface, *ChatPolicy::load(package), *connection, company};
};

TEST_F(ChatTest, WakesWhenSomebodySpeaks) {
    tell("general_chat_v1", {line(8, "Rowan", "long ago")});
    pass();
    EXPECT_FALSE(sees("long ago")) << "that was said before";

    tell("general_chat_v1", {line(10, "Ada", "again"), line(9, "Pocket", "one\nmore"), line(8, "Rowan", "long ago")});
    pass();
    EXPECT_TRUE(sees("Pocket: one more\nAda: again")) << "the last two, in order";
    pass(20);
    pass(20);
    EXPECT_FALSE(sees("again")) << "and fades";

    log.clear();
    chat.open();
    pass();
    EXPECT_TRUE(sees("long ago\n")) << "all that was said";
    game.player.frame();
}

TEST_F(ChatTest, WhatWasSaidBeforeOneCameIsNoNews) {
    connection->disconnect_world("Cable gone");
    reach_socket();
    result("OkEmpty");
    frame();
    say("SubscribeApplied", applied(2));  // before the tables in which people talk
    pass();
    pass();
    say("SubscribeApplied", applied(1, {{"general_chat_v1", row("general_chat_v1", line(8, "Rowan", "long ago"))}}));
    pass();
    pass();
    EXPECT_FALSE(sees("long ago"));
    tell("general_chat_v1", {line(9, "Rowan", "hello")});
    pass();
    EXPECT_TRUE(sees("hello"));
}

TEST_F(ChatTest, ALineIsSentOnceAndNeverLost) {
    tell("general_chat_v1", {});
    pass();
    write("  \x07 ");
    EXPECT_THAT(heard_by_world(), ElementsAre()) << "that says nothing";
    write("hello\u202e there ");
    game.player.tap(Key::enter);
    EXPECT_THAT(heard_by_world(), ElementsAre("send_general_chat_v1"));
    EXPECT_TRUE(sees("Sending…"));

    result("Err", Json::binary({4, 0, 0, 0, 'F', 'a', 's', 't'}));
    frame();
    game.player.frame();
    EXPECT_TRUE(sees("Fast")) << "the world's own words";
    EXPECT_TRUE(sees("hello there"));
    EXPECT_TRUE(chat.is_open());

    game.player.tap(Key::enter);
    EXPECT_THAT(heard_by_world(), ElementsAre("send_general_chat_v1"));
    result("OkEmpty");
    frame();
    game.player.frame();
    EXPECT_FALSE(chat.is_open());
    chat.open();
    game.player.frame();
    EXPECT_FALSE(sees("hello there"));

    game.player.type("still here");
    game.player.tap(Key::enter);
    game.player.frame();
    connection->disconnect_world("Cable gone");
    game.player.frame();
    EXPECT_TRUE(sees("Reconnecting… your message is kept."));
    EXPECT_TRUE(sees("still here"));
}

TEST_F(ChatTest, ALineThatBreaksTheConnectionIsKept) {
    tell("general_chat_v1", {});
    pass();
    sockets.line().refuses_sending = true;
    write("anybody there?");
    EXPECT_FALSE(connection->world_ready());
    EXPECT_TRUE(sees("anybody there?"));
}

TEST_F(ChatTest, ThePartyHasAChannelOfItsOwn) {
    tell("general_chat_v1", {});
    pass();
    chat.open();
    pass();
    EXPECT_FALSE(control("Party")->enabled());

    tell_party(R"([{"name":"Ada","self":true},{"name":"Rowan"}])");
    pass();
    ASSERT_TRUE(control("Party")->enabled());
    chat.close();
    pass(20);
    pass(20);
    tell("party_chat_v1", {line(5, "Rowan", "psst")});
    pass();
    EXPECT_TRUE(sees("New in Party")) << "it wakes, and doesn't switch";
    EXPECT_FALSE(sees("psst"));

    chat.open();
    game.player.frame();
    game.player.type("our ");
    game.player.click("Party");
    EXPECT_TRUE(sees("psst"));
    game.player.type("secret");
    EXPECT_TRUE(sees("our secret")) << "what was begun in the wrong channel goes along";
    game.player.frame();
    tell_party("[]");
    pass();
    EXPECT_FALSE(control("Party")->enabled());
    EXPECT_FALSE(sees("our secret")) << "it doesn't stand where everybody would read it";
    game.player.type("hello all");
    game.player.tap(Key::enter);
    EXPECT_THAT(heard_by_world(), ElementsAre("send_general_chat_v1"));
}

TEST_F(ChatTest, NobodyIsCalledToAChannelThatIsOver) {
    tell("general_chat_v1", {});
    tell_party(R"([{"name":"Ada","self":true},{"name":"Rowan"}])");
    pass();
    tell("party_chat_v1", {line(5, "Rowan", "bye")});
    pass();
    EXPECT_TRUE(sees("New in Party"));
    tell_party("[]");
    pass();
    tell("general_chat_v1", {line(8, "Rowan", "hello")});
    pass();
    EXPECT_TRUE(sees("hello"));
    EXPECT_FALSE(sees("New in Party"));
}

TEST_F(ChatTest, AWorldWithoutPartiesTalksOn) {
    say("SubscriptionError", {{"querySetId", {{"id", 4}}}, {"error", "No such table"}});
    tell_party(R"([{"name":"Ada","self":true},{"name":"Rowan"}])");
    tell("general_chat_v1", {});
    pass();
    EXPECT_TRUE(connection->world_ready());
    chat.open();
    pass();
    EXPECT_FALSE(control("Party")->enabled());
    tell("general_chat_v1", {line(5, "Rowan", "still here")});
    pass();
    EXPECT_TRUE(sees("still here"));
}

}  // namespace
}  // namespace game
