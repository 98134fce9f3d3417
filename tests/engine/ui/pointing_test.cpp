#include "tests/engine/ui/fixture.h"

namespace engine {
namespace {

struct PointingTest : UiTest {
    int presses = 0;
    Button& button(Control& parent, const Rect& at, std::string text = "Go") {
        auto& made = parent.add<Button>(std::move(text), [this] { ++presses; });
        made.place(at);
        return made;
    }
};

TEST_F(PointingTest, AButtonActsWhenLetGoAboveIt) {
    auto& go = button(layer, {10, 10, 100, 40});
    struct {
        Vec2 from, over, to;
        int presses;
        bool used;
    } cases[] = {{{20, 20}, {20, 20}, {30, 30}, 1, true},
                 {{20, 20}, {20, 20}, {300, 30}, 0, true},
                 {{20, 20}, {300, 20}, {30, 30}, 1, true},  // back again
                 {{300, 20}, {20, 20}, {20, 20}, 0, false}};
    for (const auto& [from, over, to, expected, used] : cases) {
        presses = 0;
        EXPECT_EQ(mouse(Phase::press, from), used) << from.x;
        mouse(Phase::move, over);
        mouse(Phase::move, to);
        EXPECT_EQ(mouse(Phase::release, to), used) << from.x;
        EXPECT_EQ(presses, expected) << from.x << " to " << to.x;
    }
    go.set_enabled(false);
    EXPECT_TRUE(click(go)) << "it still covers the world";
    EXPECT_EQ(presses, 0);
}

TEST_F(PointingTest, AControlHeedsOneFingerAtATime) {
    button(layer, {10, 10, 100, 40});
    finger(Phase::press, {20, 20}, 0);
    EXPECT_TRUE(finger(Phase::press, {60, 20}, 1)) << "it still covers the world";
    finger(Phase::release, {60, 20}, 1);
    EXPECT_EQ(presses, 0);
    finger(Phase::release, {20, 20}, 0);
    EXPECT_EQ(presses, 1);
}

TEST_F(PointingTest, HoldingAButtonDoesSomethingElse) {
    auto& potion = button(layer, {10, 10, 100, 40});
    int holds = 0;
    potion.on_hold = [&] { ++holds; };
    const auto wait = [this](double seconds) {
        for (int frame = 0; frame < seconds * 60; ++frame) ui.update(1 / 60.0);
    };
    struct {
        const char* what;
        double before, after;  // seconds held, before and after the pointer left
        Vec2 moved_to;
        int presses, holds;
    } cases[] = {{"a short press", 0.3, 0, {20, 20}, 1, 0},
                 {"held", 0.3, 0.3, {20, 20}, 0, 1},
                 {"left in time", 0.3, 1, {300, 20}, 0, 0}};
    for (const auto& each : cases) {
        presses = holds = 0;
        finger(Phase::press, {20, 20});
        wait(each.before);
        finger(Phase::move, each.moved_to);
        wait(each.after);
        finger(Phase::release, each.moved_to);
        EXPECT_EQ(presses, each.presses) << each.what;
        EXPECT_EQ(holds, each.holds) << each.what;
    }
    presses = holds = 0;
    finger(Phase::press, {20, 20});
    ui.update(2);  // the picture came late, not the finger
    finger(Phase::release, {20, 20});
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(holds, 0);
    ui.input(PointerEvent{Phase::press, 2, {20, 20}});
    EXPECT_EQ(holds, 1) << "the right button doesn't wait";
    ui.input(PointerEvent{Phase::release, 2, {20, 20}});
    EXPECT_EQ(presses, 1);
}

TEST_F(PointingTest, WhatIsDraggedFollowsAndIsDropped) {
    auto& area = layer.add<ScrollArea>();  // fingers would scroll it
    area.place(Rect{0, 0, 200, 100});
    auto& panel = area.content().add<Column>();
    auto& skill = panel.add<Button>("Go", [this] { ++presses; });
    panel.add<Control>().set_minimum_size({10, 500});
    std::vector<Vec2> drops;
    skill.set_dragging([] { return std::make_unique<Label>("Ghost"); }, [&](Vec2 at) { drops.push_back(at); });
    ui.settle();
    const auto drag = [&](bool by_finger, Vec2 to) {
        const auto send = [&](Phase phase, Vec2 at) { by_finger ? finger(phase, at) : mouse(phase, at); };
        send(Phase::press, {20, 20});
        send(Phase::move, to);
        const Control* ghost = ui.find("Ghost");
        const double above = ghost ? to.y - middle(*ghost).y : -1;
        send(Phase::release, to);
        EXPECT_FALSE(ui.find("Ghost"));
        return above;
    };
    EXPECT_EQ(drag(false, {20, 28}), -1) << "too short";
    EXPECT_EQ(presses, 1);
    EXPECT_NEAR(drag(false, {400, 300}), 0, 1) << "under the mouse";
    EXPECT_GT(drag(true, {400, 300}), 10) << "but a finger would hide it";
    EXPECT_EQ(presses, 1);
    EXPECT_THAT(drops, testing::ElementsAre(Vec2{400, 300}, Vec2{400, 300}));

    mouse(Phase::press, {20, 20});
    mouse(Phase::move, {400, 300});
    area.set_visible(false);
    frame();
    EXPECT_FALSE(ui.find("Ghost")) << "it goes with what it came from";
    mouse(Phase::release, {400, 300});
    EXPECT_EQ(drops.size(), 2u);
}

TEST_F(PointingTest, EachFingerHasItsOwnButton) {
    auto& left = button(layer, {0, 0, 50, 50});
    auto& right = button(layer, {100, 0, 50, 50});
    finger(Phase::press, {10, 10}, 0);
    finger(Phase::press, {110, 10}, 1);
    EXPECT_TRUE(left.held() && right.held());
    EXPECT_TRUE(ui.input(PointerEvent{Phase::press, 1, {10, 10}, 1, true})) << "the same finger told as a mouse";
    finger(Phase::release, {110, 10}, 1);
    EXPECT_EQ(presses, 1);
    EXPECT_TRUE(left.held());
    finger(Phase::cancel, {10, 10}, 0);
    EXPECT_EQ(presses, 1);
    EXPECT_FALSE(left.held());
}

TEST_F(PointingTest, WhatPassesReachesTheNextBelow) {
    button(layer, {0, 0, 100, 100});
    auto& above = ui.add<Layer>(5).add<Control>();
    above.place(Rect{0, 0, 100, 100});
    struct {
        PointerUse use;
        int presses;
    } cases[] = {{PointerUse::ignore, 1}, {PointerUse::pass, 1}, {PointerUse::stop, 0}};
    for (const auto& [use, expected] : cases) {
        presses = 0;
        above.set_pointer_use(use);
        EXPECT_TRUE(click({50, 50}));
        EXPECT_EQ(presses, expected) << static_cast<int>(use);
    }
}

TEST_F(PointingTest, WhatIsNotModalHearsOfPressesBesideIt) {
    auto& slot = button(layer, {10, 10, 50, 50});
    auto& panel = ui.add<Window>("Skills");
    panel.set_modal(false);
    panel.on_press_outside = [&](Vec2 at) {
        if (slot.global_rect().contains(at)) return false;
        panel.hide();
        return true;
    };
    panel.show_centered({200, 100});
    EXPECT_TRUE(click(slot));
    EXPECT_EQ(presses, 1);
    EXPECT_TRUE(panel.visible());
    EXPECT_TRUE(click({300, 20})) << "used up";
    EXPECT_FALSE(panel.visible());
    EXPECT_FALSE(click({300, 20}));
}

TEST_F(PointingTest, AModalWindowKeepsAllBelowFromUse) {
    auto& below = button(layer, {0, 0, 50, 50});
    auto& window = ui.add<Window>("Over it");
    button(window, {0, 0, 80, 30}, "Inside");
    EXPECT_TRUE(click(below));
    window.show_centered({200, 100});
    presses = 0;
    EXPECT_TRUE(click(below)) << "used up";
    EXPECT_EQ(presses, 0);
    EXPECT_TRUE(click(*ui.find("Inside")));
    EXPECT_EQ(presses, 1);
    window.set_modal(false);
    click(below);
    EXPECT_EQ(presses, 2);
}

TEST_F(PointingTest, ControlsMayGoInTheirOwnHandlers) {
    auto& window = ui.add<Window>();
    const Handle<Window> handle(window);
    auto& close = window.add<Button>("Close", [&] { window.discard(); });
    const Handle<Button> inner(close);
    window.show();
    click(close);
    EXPECT_FALSE(handle);
    EXPECT_FALSE(inner);
    EXPECT_EQ(ui.find("Close"), nullptr);
    frame();
}

TEST_F(PointingTest, AFingerScrollsWhatTheMouseWouldPress) {
    auto& area = layer.add<ScrollArea>();
    area.place(Rect{0, 0, 200, 100});
    auto& rows = area.content().add<Column>(0);
    for (int i = 0; i < 20; ++i) rows.add<Button>("row", [this] { ++presses; }).set_minimum_size({0, 40});
    auto& slider = rows.add<Slider>(0, 1, 0.1, 0);
    ui.settle();

    finger(Phase::press, {50, 80});
    finger(Phase::move, {50, 75});
    EXPECT_EQ(area.offset().y, 0) << "within the dead zone";
    finger(Phase::move, {50, 30});
    EXPECT_EQ(area.offset().y, 50);
    finger(Phase::release, {50, 30});
    EXPECT_EQ(presses, 0);
    finger(Phase::press, {50, 80});
    finger(Phase::release, {50, 82});
    EXPECT_EQ(presses, 1) << "a tap";

    ui.input(WheelEvent{{50, 50}, {0, 100}});
    EXPECT_EQ(area.offset().y, rows.size().y - 100) << "no farther than the end";
    const Vec2 grip = middle(slider);
    finger(Phase::press, grip);
    finger(Phase::move, grip + Vec2{0, -60});
    finger(Phase::move, {190, grip.y});
    finger(Phase::release, {190, grip.y});
    EXPECT_EQ(area.offset().y, rows.size().y - 100) << "a slider keeps the finger";
    EXPECT_GT(slider.value(), 0.8);

    area.scroll_to({0, 100});
    finger(Phase::press, {50, 80});
    finger(Phase::move, {50, 30});
    layer.set_visible(false);
    frame();
    EXPECT_EQ(area.offset().y, 150) << "hidden under the finger, it stays where it was";
}

TEST_F(PointingTest, AFlickGoesOnForAWhile) {
    auto& area = layer.add<ScrollArea>();
    area.place(Rect{0, 0, 200, 300});
    area.content().set_minimum_size({0, 100'000});
    ui.settle();
    finger(Phase::press, {50, 290});
    for (double y = 290; y > 100; y -= 10) finger(Phase::move, {50, y}), frame();
    finger(Phase::release, {50, 110});
    const double let_go = area.offset().y;
    for (int i = 0; i < 30; ++i) frame();
    EXPECT_GT(area.offset().y, let_go + 50);
    finger(Phase::press, {50, 290});
    const double held = area.offset().y;
    for (int i = 0; i < 30; ++i) frame();
    finger(Phase::release, {50, 290});
    for (int i = 0; i < 30; ++i) frame();
    EXPECT_EQ(area.offset().y, held) << "a finger stops it";
}

TEST_F(PointingTest, WhoeverReadsTheEndGoesOnSeeingIt) {
    auto& area = layer.add<ScrollArea>();
    area.set_follows_end(true);
    auto& said = area.content().add<Control>();
    const auto see = [&](double height, double room) {
        said.set_minimum_size({0, height});
        area.place(Rect{0, 0, 200, room});
        frame();
        return area.offset().y;
    };
    EXPECT_EQ(see(500, 200), 300);
    EXPECT_EQ(see(500, 80), 420) << "with a keyboard on the screen";
    EXPECT_EQ(see(600, 200), 400) << "somebody speaks";
    area.scroll_to({0, 100});
    EXPECT_EQ(see(700, 200), 100) << "not while one reads what was said before";
}

TEST_F(PointingTest, ATooltipWaitsForAStillMouse) {
    Button& close = button(layer, {1200, 690, 80, 30});
    close.set_tooltip("Close (Esc)");
    mouse(Phase::move, {1250, 700});
    ui.update(0.3);
    mouse(Phase::move, {1251, 700});
    ui.update(0.3);
    EXPECT_EQ(ui.find("Close (Esc)"), nullptr);
    ui.update(0.3);
    ASSERT_NE(ui.find("Close (Esc)"), nullptr);
    const Rect shown = ui.find("Close (Esc)")->global_rect();
    EXPECT_TRUE(shown.right() <= 1280 && shown.bottom() <= 720) << "inside the view";
    mouse(Phase::move, {10, 10});
    EXPECT_EQ(ui.find("Close (Esc)"), nullptr);

    mouse(Phase::move, {1250, 700});
    ui.update(0.6);
    ASSERT_NE(ui.find("Close (Esc)"), nullptr);
    close.set_tooltip("Closed");
    ui.update(0.1);
    EXPECT_NE(ui.find("Closed"), nullptr) << "what it told has changed";
    close.set_visible(false);
    ui.update(0.1);
    EXPECT_EQ(ui.find("Closed"), nullptr) << "what it told about is gone";
}

TEST_F(PointingTest, WhoeverPressesAButtonReadsNoTooltipUntilTheyComeBack) {
    Button& potion = button(layer, {100, 100, 80, 30});
    potion.set_tooltip("Health potion");
    const auto rests_at = [&](Vec2 place) {
        mouse(Phase::move, place);
        ui.update(0.6);
        return ui.find("Health potion") != nullptr;
    };
    EXPECT_TRUE(rests_at({110, 110}));
    mouse(Phase::press, {110, 110});
    mouse(Phase::release, {110, 110});
    EXPECT_FALSE(rests_at({110, 110}));
    EXPECT_FALSE(rests_at({112, 110}));
    EXPECT_FALSE(rests_at({10, 10}));
    EXPECT_TRUE(rests_at({110, 110}));
}

TEST_F(PointingTest, ATooltipGoesWhenThePlayerTurnsToSomethingElse) {
    auto owned = std::make_optional(Owned<Window>(ui.add<Window>()));
    Window& window = **owned;
    window.set_modal(false);
    window.place(Rect{600, 400, 100, 100});
    Button& below = button(layer, {100, 100, 80, 30});
    Button& within = button(window, {0, 0, 80, 30});
    below.set_tooltip("Health potion");
    within.set_tooltip("Close");
    const struct {
        const char* what;
        Vec2 mouse;
        std::function<void()> happens;
    } cases[] = {{"a key is pressed, also one that the world uses",
                  {110, 110},
                  [&] {
                      ui.notice(KeyEvent{Key::e, true});
                  }},
                 {"a window opens", {110, 110}, [&] { window.show(); }},
                 {"it closes", {110, 110}, [&] { window.hide(); }},
                 {"it is discarded", {610, 410}, [&] { owned.reset(); }}};
    for (const auto& [what, at, happens] : cases) {
        if (at.x > 600) window.show();
        mouse(Phase::move, {10, 10});
        mouse(Phase::move, at);
        ui.update(0.6);
        const char* hint = at.x > 600 ? "Close" : "Health potion";
        ASSERT_NE(ui.find(hint), nullptr) << what;
        happens();
        ui.update(0.6);
        EXPECT_EQ(ui.find(hint), nullptr) << what;
    }
}

TEST_F(PointingTest, WindowsRiseIntoTheirPlaceButAreThereAtOnce) {
    auto& window = ui.add<Window>("Bag");
    int pressed = 0;
    auto& button = window.add<Button>("OK", [&] { ++pressed; });
    window.show_centered({200, 100});
    const auto height_of_picture = [&](double seconds) {
        ui.update(seconds);
        DrawList list;
        ui.draw(Painter(list));
        float top = 1e9f;
        for (const Vertex& corner : list.vertices()) top = std::min(top, corner.y);
        return top;
    };
    const Vec2 place = (ui.settle(), middle(button));
    const float rising = height_of_picture(0.05), there = height_of_picture(0.05);
    EXPECT_GT(rising, there);
    EXPECT_EQ(height_of_picture(0.1), there);
    EXPECT_EQ(middle(button), place);
    click(place);
    EXPECT_EQ(pressed, 1);
    window.hide();
    EXPECT_GT(height_of_picture(0.05), there) << "it sinks";
    click(place);
    EXPECT_EQ(pressed, 1) << "and is out of reach";
    EXPECT_EQ(height_of_picture(0.1), 1e9f);
}

}  // namespace
}  // namespace engine
