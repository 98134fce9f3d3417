/*
 * Drives a Sheet on a headless screen: a test builds the dialog, changes the display or taps a
 * key, runs a frame and reads rectangles, focus or text back from the ui. SheetTest holds the
 * screen, the interface and the helpers; InquiryTest adds a sheet with three buttons and an
 * Inquiry whose server replies the test gives by hand. Positions and sizes are read after a frame
 * has laid the sheet out, while focus and the enabled state are also read directly after a call.
 */
#include "game/ui/sheet.h"

#include <gmock/gmock.h>

#include "engine/ui/slider.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "game/ui/inquiry.h"
#include "tests/support/headless_game.h"
#include "tests/support/scripted_world.h"

namespace game {
namespace {

using engine::Button;
using engine::Json;
using engine::Rect;
using engine::Vec2;

struct SheetTest : ScriptedWorld {
    test::HeadlessScreen game{*this};
    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    engine::Ui& ui = game.services().ui;

    // A control that is not found gives an empty Rect, so two missing names would pass for two
    // controls at the same place.
    Rect place(std::string_view name) {
        engine::Control* found = ui.find(name);
        return found ? found->global_rect() : Rect();
    }
    // Sets the base size before the screen and ends with a frame, so that callers can measure at
    // once. A width below the height picks the narrow base: 1080 by 2400 gives 390 by 720, while
    // 1280 by 720 gives 960 by 720.
    void use(const engine::Screen& screen) {
        const bool upright = screen.width < screen.height;
        game.services().display.set_base_size(upright ? Vec2{390, 720} : Vec2{960, 720});
        game.player.set_screen(screen);
        game.player.frame();
    }
};

const engine::Screen desktop{.width = 1280, .height = 720},
    upright{.width = 1080, .height = 2400, .dots_per_inch = 440, .touch = true, .safe_area = {0, 90, 0, 60}},
    sideways{.width = 2400, .height = 1080, .dots_per_inch = 440, .touch = true, .safe_area = {90, 0, 0, 40}};

// The same dialog on three screens, turned while it is open: all of it is in sight, and a finger finds what closes it
// at the lower edge.
TEST_F(SheetTest, FitsEachScreenAndClosesAtTheSamePlace) {
    auto& sheet = ui.add<Sheet>(*interface, SheetForm{.title = "Sound", .icon = "sound"});
    auto& grid = sheet.add_grid({.upright = 1, .sideways = 2, .desktop = 1});
    // Thirty rows are too high for each of the screens below, which the check for scrolling relies
    // on.
    for (int i = 0; i < 30; ++i) grid.add<Button>("Row " + std::to_string(i)).expand({1, 0});
    sheet.add_button("Defaults", {});
    use(desktop);
    sheet.open();
    game.player.frame();
    for (const engine::Screen& screen : {upright, sideways, desktop, sideways, upright}) {
        use(screen);
        SCOPED_TRACE(screen.width);
        const engine::Display& display = game.services().display;
        const Vec2 view = display.size();
        const engine::Insets safe = display.safe_area();
        const double target = interface->theme.target_height();
        // The control that closes is taken to be the sheet's last child; a child added behind it
        // would be measured in its stead.
        const Rect whole = sheet.global_rect(), close = sheet.children().back()->global_rect(),
                   defaults = place("Defaults");
        EXPECT_TRUE(whole.x >= safe.left && whole.y >= safe.top && whole.right() <= view.x - safe.right &&
                    whole.bottom() <= view.y - safe.bottom);
        EXPECT_GE(std::min(close.width, close.height), target - 1);
        EXPECT_LT(sheet.area().global_rect().height, sheet.area().content().size().y) << "it scrolls";
        // The grid has two columns only when it is sideways, so the first two rows share a y in
        // that shape and in no other.
        const bool side_by_side = place("Row 0").y == place("Row 1").y;
        EXPECT_EQ(side_by_side, sheet.shape() == Sheet::Shape::sideways);
        if (!screen.touch) continue;
        EXPECT_LT(view.y - safe.bottom - defaults.bottom(), 2 * target) << "in reach";
    }
    // The loop ended on the upright screen, so the keyboard, 900 of 2400 pixels, is all that
    // changes here.
    engine::Screen typing = upright;
    typing.keyboard_height = 900;
    use(typing);
    EXPECT_LE(sheet.global_rect().bottom(),
              game.services().display.size().y - game.services().display.keyboard_height());
    game.player.tap(engine::Key::escape);
    EXPECT_FALSE(sheet.visible());
}

TEST_F(SheetTest, WhatLeadsHasTheFocusUntilThePlayerLeadsIt) {
    auto& sheet = ui.add<Sheet>(*interface, SheetForm{.title = "Errand"});
    int accepted = 0;
    auto& accept = sheet.body().add<Button>("Accept quest", [&] { ++accepted; });
    auto& decline = sheet.body().add<Button>("Not now");
    // The lead is named before the sheet opens, and space then presses it without the test setting
    // a focus itself.
    sheet.lead_with(accept);
    sheet.open();
    game.player.wait(1);
    game.player.tap(engine::Key::space);
    EXPECT_EQ(accepted, 1);

    sheet.lead_out();  // there is nothing more to do
    EXPECT_EQ(ui.focus()->accessible_name(), "Close");
    decline.grab_focus();
    // The focus is on a button that was chosen by hand, so a new lead must not take it away.
    sheet.lead_with(accept);
    EXPECT_TRUE(decline.has_focus());
    sheet.lead_out();
    sheet.open();
    // With no focus at all, lead_out may place it again: enter then closes the sheet.
    ui.set_focus(nullptr);
    sheet.lead_out();
    game.player.wait(1);
    game.player.tap(engine::Key::enter);
    EXPECT_FALSE(sheet.visible());
}

// A window may change in the very frame after a scene has gone, before its dialogs are freed.
TEST_F(SheetTest, TellsNobodyOfAnotherScreenOnceItIsDiscarded) {
    int fits = 0;
    auto& sheet = ui.add<Sheet>(*interface, SheetForm{});
    sheet.on_fit = [&] { ++fits; };
    use(upright);
    // Reads the count and sets it back to zero, so that the last check counts only calls made
    // after the discard.
    EXPECT_GT(std::exchange(fits, 0), 0);
    sheet.discard();
    use(desktop);
    EXPECT_EQ(fits, 0);
}

TEST_F(SheetTest, IsOnlyAsHighAsItNeeds) {
    auto& sheet = ui.add<Sheet>(*interface, SheetForm{.title = "Sound"});
    auto& words = sheet.body().add<engine::Label>("One line");
    use(upright);
    sheet.open();
    game.player.frame();
    // Both measures are taken before the text grows; the lower edge must then be exactly the same
    // while the height is not.
    const double low = sheet.global_rect().bottom(), small = sheet.size().y;
    words.set_text("One line\nand\nthree\nmore");
    sheet.say("Saved on this device.");
    game.player.frame();
    EXPECT_GT(sheet.size().y, small);
    EXPECT_EQ(sheet.global_rect().bottom(), low) << "it grows from the lower edge";
}

TEST_F(SheetTest, HasFewerCellsInARowWhereTheirWordsNeedTheRoom) {
    auto& sheet = ui.add<Sheet>(*interface, SheetForm{.title = "Menu"});
    auto& grid = sheet.add_grid({.upright = 3, .sideways = 3, .desktop = 3});
    for (const char* name : {"Tune in", "Controls", "Leave the party"}) grid.add<Button>(name);
    for (const engine::Screen& screen : {engine::Screen{.width = 360, .height = 800, .touch = true}, desktop}) {
        use(screen);
        sheet.open();
        game.player.frame();
        EXPECT_LE(place("Leave the party").right(), sheet.global_rect().right()) << screen.width;
        // The third and longest name shares a row with the first on the desktop only; at a width
        // of 360 it has to wrap.
        EXPECT_EQ(place("Leave the party").y == place("Tune in").y, screen.width == desktop.width);
    }
}

// The base is built first, so ui and interface are ready for the sheet, and the sheet for the
// inquiry that holds on to its line.
struct InquiryTest : SheetTest {
    Sheet& sheet = ui.add<Sheet>(*interface, SheetForm{.title = "Name"});
    Button& save = sheet.body().add<Button>("Save");
    Button& locked = sheet.body().add<Button>("Later");
    Button& next = sheet.body().add<Button>("Next page");
    Inquiry inquiry{*connection, sheet, sheet.line()};
    std::vector<std::string> answers;
    // Declared last and so destroyed first, before the inquiry and the answers that a task still
    // waiting would refer to.
    engine::Tasks tasks;

    InquiryTest() {
        // One button is disabled beforehand and one is marked to stay awake, so a test can tell
        // restoring the old state from enabling everything.
        locked.set_enabled(false);
        next.set_mark("awake", "yes");
        sheet.open();
    }
    // The path comes by value because the coroutine outlives the call; a reference to the caller's
    // temporary would dangle after the first wait. A missing answer is noted as "none".
    engine::Task<> ask(std::string path) {
        const auto answer = co_await inquiry.ask(std::move(path), Json::object(), "Saving…");
        answers.push_back(answer ? engine::text_or(*answer, "name") : "none");
    }
    // Replies to the latest call, then runs a frame so that the waiting coroutine can go on before
    // the test looks.
    void answer(engine::HttpReply reply) {
        http.calls.back().reply.resolve(std::move(reply));
        frame();
    }
};

TEST_F(InquiryTest, ControlsRestWhileTheServerThinks) {
    tasks.start(ask("/api/name"));
    EXPECT_EQ(sheet.line().text(), "Saving…");
    EXPECT_FALSE(save.enabled());
    EXPECT_TRUE(next.enabled());
    EXPECT_TRUE(ui.find("Close"));
    answer(ok(R"({"name":"Wren"})"));
    EXPECT_THAT(answers, testing::ElementsAre("Wren"));
    EXPECT_TRUE(save.enabled());
    EXPECT_FALSE(locked.enabled()) << "it was before";
    EXPECT_FALSE(sheet.line().visible());

    tasks.start(ask("/api/name"));
    answer(refused(409, R"({"error":"That name is taken."})"));
    EXPECT_EQ(sheet.line().text(), "That name is taken.");
    EXPECT_TRUE(save.enabled());
    EXPECT_EQ(answers.back(), "none");
}

TEST_F(InquiryTest, ALateAnswerIsDropped) {
    tasks.start(ask("/api/name"));
    // Forgetting gives the controls back at once, without waiting for the reply. The refusal that
    // comes later must not show its text, and the asker gets "none" exactly once.
    inquiry.forget();
    EXPECT_TRUE(save.enabled());
    answer(refused(409, R"({"error":"That name is taken."})"));
    EXPECT_FALSE(sheet.line().visible());
    EXPECT_THAT(answers, testing::ElementsAre("none"));
}

}  // namespace
}  // namespace game
