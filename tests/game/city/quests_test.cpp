#include "game/city/quest_givers.h"
#include "tests/support/feature_test.h"
#include "tests/support/wardrobe.h"

namespace game {
namespace {

using testing::ElementsAre;

struct QuestsTest : FeatureTest {
    QuestsTest() {
        know(nullptr);
        enter();
        say("SubscribeApplied", applied(2));
        frame();
        prompt.lay_out(HudSpace::of(game.services().display, interface->theme));
        givers.dialog().on_reward = [this] { ++rewards; };
    }
    void pass(double seconds = 0.1) {
        frame();
        const Moment now = moment(seconds);
        givers.update(now, enemies);
        toasts.update(seconds);
        prompt.update(now);
        game.player.frame();
    }
    void stand_before(const QuestGiver& giver, double away = 1) {
        self = giver.place + engine::Vec2{0, away};
        pass();
    }
    // What the world says of Fennel's quest from now on; without a text it refuses.
    void know(const char* quest) {
        replies["/api/quests"] = quest ? ok(fmt::format(R"({{"quests":[{}]}})", quest)) : refused(500);
    }
    std::vector<std::string> asked() {
        std::vector<std::string> actions;
        for (const auto& call : http.calls)
            if (call.request.url.ends_with("/api/quests"))
                actions.push_back(engine::text_or(*engine::parse_json(call.request.body), "action"));
        http.calls.clear();
        return actions;
    }
    void learn(int experience) {
        givers.take({.progress = {.experience = experience}});
        pass();
        pass();
    }

    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    const CityRules rules = *CityRules::load(package);
    const QuestGiver& fennel = rules.givers.front();
    Toasts toasts{game.services().ui, interface->theme};
    Prompt prompt{game.services().ui, interface->theme};
    const Foreground front{game.services(), *interface, toasts, prompt};
    QuestGivers givers{front, rules, wardrobe(), *connection};
    int rewards = 0;
    QuestGivers::Enemies enemies;
};

TEST_F(FeatureTest, QuestsAreAskedForOnceTheWorldKnowsThePlayer) {
    const std::vector<QuestGiver> nobody;
    QuestLog quests(*connection, nobody);
    quests.refresh();
    const auto asked = [this] {
        return std::ranges::count_if(http.calls, [this](const auto& call) {
            return call.request.url.ends_with("/api/quests") &&
                   engine::text_or(*engine::parse_json(call.request.body), "actorId") == connection->actor_id();
        });
    };
    EXPECT_EQ(asked(), 0);
    enter();
    say("SubscribeApplied", applied(2));
    frame();
    EXPECT_FALSE(connection->actor_id().empty());
    EXPECT_EQ(asked(), 1);
}

TEST_F(QuestsTest, WhoeverIsNearCanBeTalkedTo) {
    stand_before(fennel, rules.talks_within);
    EXPECT_TRUE(game.player.sees("Talk to Fennel [E]"));
    stand_before(fennel, rules.talks_within + 0.01);
    EXPECT_FALSE(prompt.visible());
    stand_before(rules.givers[1]);
    EXPECT_TRUE(game.player.sees("Talk to Brass [E]"));
    enemies.hunts = true;
    pass();
    EXPECT_FALSE(prompt.press_key()) << "it strikes";
    EXPECT_TRUE(game.player.sees("Talk to Brass")) << "but one can";
    enemies.engaged = true;
    pass();
    EXPECT_FALSE(prompt.visible());
    enemies = {};
    place.map.emplace();  // indoors
    pass();
    EXPECT_FALSE(prompt.visible());
}

TEST_F(QuestsTest, WhoHasAThankYouComesBeforeTheDoorBesideThem) {
    const auto offered = [&] {
        prompt.offer({.text = "Enter Tamrik Corp"});
        stand_before(fennel);
        return game.player.sees("Enter Tamrik Corp") ? "door" : "person";
    };
    know(R"({"questId":"sticky-business","progress":5})");
    learn(8);
    EXPECT_STREQ(offered(), "door");
    know(R"({"questId":"sticky-business","progress":6})");
    learn(16);
    EXPECT_STREQ(offered(), "person");
}

TEST_F(QuestsTest, OfNamesThatCoverEachOtherTheNearestIsRead) {
    const auto written = [this](std::vector<double> places) {
        CityRules same{.talks_within = 3};
        for (const double x : places) {
            same.givers.push_back(fennel);
            same.givers.back().id += fmt::format("{}", x);
            same.givers.back().place.x += x;
        }
        QuestGivers people{front, same, wardrobe(), *connection};
        self = fennel.place;
        const Moment now = moment();
        for (std::size_t frame = 0; frame < places.size(); ++frame) people.update(now, {});  // each dresses one
        Captions captions;
        engine::DrawList first, list;
        for (engine::DrawList* frame : {&first, &list}) {
            captions.begin({});
            people.draw(engine::Painter(*frame), now, captions);
        }
        return list.indices().size();
    };
    const std::size_t one = written({0});
    EXPECT_GT(one, 0u);
    EXPECT_EQ(written({0.3, 0}), one);
    EXPECT_EQ(written({4, 0}), 2 * one);
}

TEST_F(QuestsTest, TheDialogOffersWhatTheWorldSays) {
    struct Case {
        const char *quest, *count, *offer;
        bool can_press;
    };
    for (const Case& c :
         {Case{"", "0 / 6", "Accept quest", true},
          {R"({"questId":"sticky-business","progress":2})", "2 / 6", "Check progress", true},
          {R"({"questId":"sticky-business","progress":6})", "6 / 6", "Receive reward", true},
          {R"({"questId":"sticky-business","progress":0,"completedAt":5})", "0 / 6", "Completed", false},
          {R"({"questId":"another","progress":6})", "0 / 6", "Accept quest", true}}) {
        know(c.quest);
        stand_before(fennel);
        prompt.take();
        pass();
        pass();
        EXPECT_TRUE(game.player.sees(c.count)) << c.quest;
        const engine::Control* offer = game.services().ui.find(c.offer);
        ASSERT_TRUE(offer) << c.offer;
        EXPECT_EQ(offer->enabled(), c.can_press) << c.offer;
        EXPECT_EQ(game.player.sees(fennel.thanks), c.offer == std::string_view("Completed"));
        EXPECT_NE(game.player.sees(fennel.description), game.player.sees(fennel.thanks));
    }
}

TEST_F(QuestsTest, AfterAFailureNothingIsTakenByAnOldAnswer) {
    know(R"({"questId":"sticky-business","progress":6})");
    learn(8);
    know(nullptr);
    stand_before(fennel);
    prompt.take();
    pass();
    pass();
    asked();
    know(R"({"questId":"sticky-business","progress":6})");
    game.player.click("Retry");
    pass();
    EXPECT_THAT(asked(), ElementsAre("list"));

    know(nullptr);
    game.player.click("Receive reward");
    pass();
    EXPECT_EQ(rewards, 0);
    know(R"({"questId":"sticky-business","progress":6,"completedAt":5})");
    game.player.click("Receive reward");
    pass();
    EXPECT_THAT(asked(), ElementsAre("complete", "complete"));
    EXPECT_EQ(rewards, 1);
    EXPECT_FALSE(game.player.sees("Completed")) << "the dialog makes way for the thanks";
}

TEST_F(QuestsTest, ProgressIsToldAndShownOnTheMap) {
    const auto sign = [&] { return givers.markers().front().kind; };
    know(nullptr);
    learn(0);
    EXPECT_EQ(sign(), "npc") << "nobody knows yet";
    know("");
    learn(0);  // the next list of what one has
    EXPECT_EQ(sign(), "quest");
    know(R"({"questId":"sticky-business","progress":5})");
    learn(8);
    EXPECT_EQ(sign(), "npc") << "there is work to do";
    know(R"({"questId":"sticky-business","progress":6})");
    learn(16);
    EXPECT_EQ(sign(), "quest");
    EXPECT_TRUE(game.player.sees("Sticky business · 6 / 6. Fennel is waiting."));
    asked();
    learn(16);
    EXPECT_THAT(asked(), ElementsAre()) << "nothing has happened";
}

}  // namespace
}  // namespace game
