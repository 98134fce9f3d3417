#include "game/city/doors.h"

#include "game/ui/interface.h"
#include "tests/support/feature_test.h"
#include "tests/support/wardrobe.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

struct DoorsTest : FeatureTest {
    DoorsTest() {
        enter();
        say("SubscribeApplied", applied(2));
        frame();
        heard_by_world();
        prompt.lay_out(HudSpace::of(game.services().display, interface->theme));
    }
    void stand(double x, double z) {  // in the world
        self = place.local({x, 0, z});
        pass();
    }
    void pass(double seconds = 0.1) {
        const Moment now = moment(seconds);
        doors.update(now);
        passage.update(seconds, reads);
        prompt.update(now);
        frame();
        game.player.frame();
    }
    bool sees(std::string_view text) { return game.player.sees(text); }
    bool reads = false;  // the place's pictures are on their way
    engine::Rect button(std::string_view name) { return game.services().ui.find(name)->global_rect(); }

    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    LiveController live{*connection, wardrobe(), *LivePolicy::load(package), *ContactSolver::load(package), clock};
    Prompt prompt{game.services().ui, interface->theme};
    Passage passage{*connection, live, prompt};
    const Places places = *Places::load(package);
    Doors doors{places, *Doors::Policy::load(package), interface->theme, passage, prompt};
};

constexpr char way_in[] = "Enter Tamrik Corp";

TEST_F(DoorsTest, TellWhereTheyLead) {
    struct Case {
        const char* place;
        double x, z;
        const char* text;  // null: there is no door
    };
    for (const Case& c : {Case{"android-start-room-v1", -20002, -28, way_in},
                          {"android-start-room-v1", -19998, -28, nullptr},
                          {"android-start-room-v1", -20000, -25, nullptr},
                          {"android-start-room-v1", -20028, 12, "Enter Zizuvevor Iver"},
                          {"android-tamrik-interior-v1", -21000, 37, "Exit Tamrik Corp"},
                          {"android-club-interior-v1", -647, -368, "Exit Zizuvevor Iver"},
                          {"android-club-interior-v1", -650, -400, nullptr}}) {
        place.id = c.place;
        place.origin = {c.x, c.z};
        stand(c.x, c.z);
        EXPECT_EQ(prompt.visible(), c.text != nullptr) << c.x << ", " << c.z;
        EXPECT_TRUE(!c.text || sees(c.text)) << c.text;
    }
}

TEST_F(DoorsTest, ComingOutOfOneThePlaceLiesAhead) {
    const engine::Vec3 square{-20000, 0, 0}, lobby{-21000, 0, 0}, dance_floor{-650, 0, -388},
        canteen{-21000, places.lift().floors[1].height, 0};
    const double north = engine::pi, south = 0;
    const auto stands_at = [](engine::Vec3 there, double z) { return engine::Vec3(there.x, there.y, z); };
    for (const auto& [from, to, yaw] : {std::tuple(square, stands_at(lobby, 38), north),
                                        {lobby, square, south},
                                        {lobby, stands_at(canteen, -22), south},
                                        {canteen, stands_at(lobby, -22), south},
                                        {dance_floor, square, north},
                                        {square, stands_at(canteen, -22), south},  // where one was before training
                                        {square, stands_at(canteen, 30), north}})
        EXPECT_EQ(places.ahead(places[places.find(to)], places[places.find(from)], to), yaw)
            << from.x << " to " << to.x << ", " << to.z;
}

TEST_F(DoorsTest, ThePromptFloatsOverTheDoorAndNeverLeavesTheScreen) {
    stand(-20000, -26);
    const engine::Rect ahead = button(way_in);
    EXPECT_NEAR(ahead.center().x, 640, 2);
    EXPECT_LT(ahead.bottom(), 430) << "above the figure";
    place = {.id = "android-tamrik-interior-v1", .origin = {-21000, 0}, .bounds = {}};
    stand(-21000, 35);
    EXPECT_GT(button("Exit Tamrik Corp").y, 500) << "the door is behind the camera";
    EXPECT_LT(button("Exit Tamrik Corp").bottom(), 720);
    place = {.id = "android-club-interior-v1", .origin = {-650, -400}, .bounds = {}};
    stand(-646.75, -365.5);
    EXPECT_GT(button("Exit Zizuvevor Iver").y, 500) << "also for whoever stands right at it";
    occupied = true;
    pass();
    EXPECT_FALSE(prompt.visible());
    EXPECT_FALSE(prompt.take());
}

TEST_F(DoorsTest, ThePromptMakesWayForWhateverIsPressed) {
    stand(-20000, -26);
    const engine::Rect over = button(way_in);
    EXPECT_FALSE(prompt.near_hands());
    HudLayer layer(game.services().ui);
    engine::Control& potion = layer.canvas().add<GlassButton>(interface->theme, "Potion", [] {});
    layer.lay_out(HudSpace::of(game.services().display, interface->theme));
    potion.place({over.right() - 10, over.y, 72, 72});
    pass();  // it is laid out only then
    pass();
    EXPECT_TRUE(prompt.near_hands());
    EXPECT_GT(button(way_in).y, 500);
    potion.set_visible(false);
    pass();
    EXPECT_EQ(button(way_in), over);
}

TEST_F(DoorsTest, ThePromptShowsNoIconOfAnEarlierOffer) {
    const auto shows_icon = [this](const std::string& words, Purpose purpose) {
        prompt.offer({.text = words, .take = [] {}, .purpose = purpose});
        pass();
        const auto* shown = dynamic_cast<const engine::Button*>(game.services().ui.find(words));
        return shown && shown->icon();
    };
    EXPECT_TRUE(shows_icon("Leave dungeon", Purpose::leave));
    EXPECT_FALSE(shows_icon("Talk to Ledger", Purpose::plain));
}

TEST_F(DoorsTest, OnAPhoneHeldSidewaysThePromptLeavesTheChatFree) {
    game.player.set_screen({.width = 1688, .height = 780, .dots_per_inch = 192, .touch = true});
    const HudSpace space = HudSpace::of(game.services().display, interface->theme);
    prompt.lay_out(space);
    place = {.id = "android-tamrik-interior-v1", .origin = {-21000, 0}, .bounds = {}};
    stand(-21000, 35);
    const engine::Rect chat = space.cell(-1, 1), shown = button("Exit Tamrik Corp");
    EXPECT_LT(shown.right(), chat.x * space.scale);
    EXPECT_GT(shown.bottom(), chat.y * space.scale) << "it is as low as that";
}

TEST_F(DoorsTest, WhoeverGoesOnStrikingTakesOneDoorAndNotAtOnce) {
    stand(-20000, -20);
    EXPECT_FALSE(prompt.press_key());
    stand(-20000, -26);
    for (int strike = 0; strike < 3; ++strike) {
        EXPECT_FALSE(prompt.press_key()) << strike;
        pass(0.2);
    }
    EXPECT_TRUE(prompt.press_key());
    prompt.arrive();  // the way back is offered there
    for (int strike = 0; strike < 4; ++strike) {
        EXPECT_FALSE(prompt.press_key()) << strike;
        pass(0.25);
    }
    EXPECT_TRUE(prompt.press_key());
}

TEST_F(DoorsTest, AWishIsAskedOnceAndAlwaysEnds) {
    stand(-20000, -26);
    game.player.click(way_in);
    EXPECT_TRUE(prompt.take());
    pass(0.15);
    EXPECT_THAT(heard_by_world(), IsEmpty()) << "the door slides open first";
    pass(0.1);
    EXPECT_THAT(heard_by_world(), ElementsAre("move_intent", "enter_portal"));
    passage.refuse("Come closer");
    pass();
    EXPECT_TRUE(sees("Come closer"));
    pass(4);
    EXPECT_TRUE(sees(way_in));

    prompt.take();
    pass(0.25);
    pass(0.8);
    pass();
    EXPECT_TRUE(sees("One moment…"));
    pass(4.7);
    pass();
    pass();
    EXPECT_TRUE(sees("No answer. Try again."));
    heard_by_world();
    prompt.take();
    pass(0.25);
    EXPECT_THAT(heard_by_world(), Contains("enter_portal"));
    passage.arrive();
    EXPECT_TRUE(passage.wanted());
    passage.arrive();
    EXPECT_FALSE(passage.wanted()) << "somebody else moved the character";
}

TEST_F(DoorsTest, AnArrivalBeforeItsPicturesIsExplained) {
    stand(-20000, -26);
    reads = true;
    pass(0.5);
    EXPECT_TRUE(sees(way_in));
    pass(0.5);
    EXPECT_TRUE(sees("One moment…"));
    for (int i = 0; i < 9; ++i) pass(1);
    EXPECT_TRUE(sees("One moment…"));
    reads = false;
    pass();
    EXPECT_TRUE(sees(way_in));
}

}  // namespace
}  // namespace game
