#include "tests/engine/ui/fixture.h"

namespace engine {
namespace {

struct FocusTest : UiTest {
    std::string focused() const { return ui.focus() ? std::string(ui.focus()->accessible_name()) : "-"; }
};

TEST_F(FocusTest, KeysLeadFromControlToControl) {
    auto& window = ui.add<Window>();
    auto& grid = window.add<Grid>(2);
    for (const char* name : {"a", "b", "c", "d"}) grid.add<Button>(name);
    grid.add<Button>("mouse only").set_focusable(false);
    grid.add<Button>("disabled").set_enabled(false);
    window.show();
    struct {
        Key key;
        bool shift;
        const char* focus;
    } steps[] = {{Key::tab, false, "a"}, {Key::tab, false, "b"}, {Key::down, false, "d"}, {Key::left, false, "c"},
                 {Key::up, false, "a"},  {Key::up, false, "a"},  {Key::tab, true, "d"},   {Key::tab, false, "a"}};
    int step = 0;
    for (const auto& [key, shift, expected] : steps) {
        EXPECT_TRUE(this->key(key, shift));
        EXPECT_EQ(focused(), expected) << "step " << step++;
    }
}

TEST_F(FocusTest, OnlyKeysMakeItSeen) {
    auto& column = layer.add<Column>();
    auto& first = column.add<Button>("first");
    auto& second = column.add<Button>("second");
    click(first);
    EXPECT_TRUE(first.has_focus() && !first.shows_focus());
    key(Key::tab);
    EXPECT_TRUE(second.shows_focus());
    click(second);
    EXPECT_TRUE(second.has_focus() && !second.shows_focus());
}

TEST_F(FocusTest, AWindowBorrowsTheFocus) {
    auto& chat = layer.add<LineEdit>("Chat");
    chat.grab_focus();
    auto& dialog = ui.add<Dialog>("Leave?", "Leave");
    int left = 0, stayed = 0;
    dialog.on_confirm = [&] { ++left; };
    dialog.on_cancel = [&] { ++stayed; };
    dialog.add_cancel("Stay");
    dialog.show_centered();
    EXPECT_EQ(focused(), "Leave");
    EXPECT_TRUE(key(Key::w)) << "the world below must not walk";
    EXPECT_TRUE(key(Key::escape));
    EXPECT_FALSE(dialog.visible());
    EXPECT_EQ(focused(), "Chat");
    dialog.show();
    key(Key::right);
    key(Key::enter);
    dialog.show();
    ui.update(1);
    key(Key::enter);
    EXPECT_EQ(left, 1);
    EXPECT_EQ(stayed, 2);
}

// A question may come up while the player fights.
TEST_F(FocusTest, WhoeverHammersOnTheKeysAnswersNothing) {
    int taken = 0;
    auto& offer = ui.add<Dialog>("Will you help?", "Yes", [&] { ++taken; });
    for (int i = 0; i < 20; ++i) {
        if (i == 4) offer.show_centered();
        key(i % 2 ? Key::e : Key::space);
        ui.update(0.2);
    }
    EXPECT_EQ(taken, 0);
    EXPECT_EQ(focused(), "Yes");
    ui.update(0.4);
    key(Key::space);
    EXPECT_EQ(taken, 1) << "after a pause it is an answer";

    offer.show_centered();
    key(Key::tab);
    key(Key::enter);
    EXPECT_EQ(taken, 2) << "whoever leads the focus there means it";
    click(layer.add<Button>("Ask again", [&] { offer.show_centered(); }));
    EXPECT_FALSE(ui.focus_shown());
    ui.update(1);
    key(Key::enter);
    EXPECT_EQ(taken, 3);
}

TEST_F(FocusTest, TheWorldKeepsItsKeys) {
    auto& chat = layer.add<LineEdit>("Chat");
    EXPECT_FALSE(key(Key::w));
    EXPECT_FALSE(key(Key::tab));
    EXPECT_FALSE(key(Key::escape));
    click(chat);
    EXPECT_TRUE(key(Key::w));
    EXPECT_FALSE(ui.input(KeyEvent{Key::w, false})) << "else it would walk on for ever";
    EXPECT_FALSE(click({900, 600})) << "into the world";
    EXPECT_FALSE(key(Key::w));
}

TEST_F(FocusTest, WhatIsTypedIntoStaysInSight) {
    ui.set_view({{400, 700}, 2, {}, 0});
    auto& area = layer.add<ScrollArea>();
    area.place(Rect{0, 500, 400, 200});
    auto& form = area.content().add<Column>();
    auto& name = form.add<LineEdit>("Name");
    form.add<Control>().set_minimum_size({0, 500});
    auto& code = form.add<LineEdit>("Code");
    code.set_text_kind(TextKind::number);
    ui.settle();
    code.grab_focus();
    frame();
    EXPECT_GT(area.offset().y, 300);
    EXPECT_EQ(host.typing, TextKind::number);

    ui.set_view({{400, 700}, 2, {}, 300});
    frame();
    EXPECT_LE(code.global_rect().bottom(), 400);
    EXPECT_GT(code.global_rect().bottom(), 350) << "only as far as needed";
    ui.set_focus(nullptr);
    frame();
    EXPECT_EQ(area.global_rect().y, 500);
    EXPECT_EQ(host.typing, TextKind::none);
    EXPECT_FALSE(name.has_focus());
}

TEST_F(FocusTest, AKeyboardOpensWhereTheFingerIsLiftedAndNotByItself) {
    auto& name = layer.add<LineEdit>("Name");
    name.place(Rect{0, 0, 200, 40});
    ui.settle();
    finger(Phase::press, {20, 20});
    frame();
    EXPECT_EQ(host.opened, 0);
    finger(Phase::release, {20, 20});
    ui.tell_host();
    EXPECT_EQ(host.opened, 1);

    ui.set_view({{1280, 720}, 1, {}, 300});
    frame();
    ui.set_view({});  // the player puts it away
    name.set_read_only(true);
    frame();
    name.set_read_only(false);
    frame();
    EXPECT_EQ(host.opened, 1);
    finger(Phase::press, {60, 20});
    finger(Phase::release, {60, 20});
    frame();
    EXPECT_EQ(host.opened, 2) << "and wants it again";
}

TEST_F(FocusTest, AFieldThatWasReadOnlyCanBeTypedIntoAtOnce) {
    auto& name = layer.add<LineEdit>("Name");
    name.set_read_only(true);
    name.grab_focus();
    frame();
    EXPECT_EQ(host.typing, TextKind::none);
    name.set_read_only(false);
    frame();
    EXPECT_NE(host.typing, TextKind::none);
}

}  // namespace
}  // namespace engine
