// What the player steers with: keys, the stick, and the strip that turns the view.
#include "game/controls/controls_dialog.h"
#include "game/controls/kept_way.h"
#include "game/controls/movement_controls.h"
#include "game/controls/turn_strip.h"
#include "game/ui/hud_layer.h"
#include "game/ui/interface.h"
#include "tests/support/headless_game.h"

namespace game {
namespace {

using engine::Key;
using engine::Vec2;

struct SteeringTest : testing::Test, test::HeadlessGame {
    std::unique_ptr<Interface> interface = *Interface::open(services());
    KeyBindings keys{*KeyBindings::Definition::load(package), user_files};
    HudSpace space = HudSpace::of(services().display, interface->theme);
    bool runs = false;
};

TEST_F(SteeringTest, RunningIsSwitchedOnAndOff) {
    MovementControls controls(interface->theme, keys, services().keys, runs);
    player.press(Key::d);
    player.press(Key::up);
    player.frame();
    EXPECT_NEAR(controls.axis().length(), 0.6, 1e-9);
    controls.toggle_run();
    EXPECT_NEAR(controls.axis().length(), 1, 1e-9);
    EXPECT_GT(controls.axis().x, 0);
    EXPECT_LT(controls.axis().y, 0);
    EXPECT_TRUE(runs) << "also for the next scene";
}

TEST(KeptWayTest, WhoWalksWalksOnWhereTheViewTurns) {
    constexpr Vec2 down{0, 0.6}, up{0, -0.6}, south{0, 0.6}, north{0, -0.6};
    KeptWay kept;
    kept.keep(down, south);  // then the view turns by half, and up is south
    EXPECT_EQ(kept.follow(down, north), south);
    EXPECT_EQ(kept.follow({0, 1}, {0, -1}), Vec2(0, 1)) << "running on";
    EXPECT_EQ(kept.follow(up, south), south) << "another key, for what it means now";
    EXPECT_EQ(kept.follow(down, north), north);
    kept.keep({}, {});
    EXPECT_EQ(kept.follow(down, north), north) << "nothing was held";
}

TEST_F(SteeringTest, TheStickIsHeldByOneFinger) {
    MovementControls controls(interface->theme, keys, services().keys, runs);
    controls.lay_out(space);
    const Vec2 center = space.stick_center();
    bool free = true;
    const auto touch = [&](engine::Phase phase, int finger, Vec2 at) {
        return controls.input(engine::TouchEvent{.phase = phase, .index = finger, .position = at}, free);
    };
    EXPECT_FALSE(touch(engine::Phase::press, 0, center + Vec2{90, 0}));
    EXPECT_TRUE(touch(engine::Phase::press, 1, center + Vec2{89, 0}));
    EXPECT_FALSE(touch(engine::Phase::press, 2, center));
    EXPECT_EQ(controls.axis(), (Vec2{1, 0}));
    EXPECT_TRUE(touch(engine::Phase::move, 1, center + Vec2{0, 34}));
    EXPECT_NEAR(controls.axis().y, 0.5, 1e-9);
    free = false;  // a window has opened meanwhile
    EXPECT_TRUE(touch(engine::Phase::release, 1, center));
    EXPECT_EQ(controls.axis(), Vec2());
    EXPECT_FALSE(touch(engine::Phase::press, 1, center + Vec2{50, 0}));
}

TEST_F(SteeringTest, WhoTurnsToAnotherWindowStandsStill) {
    struct Meadow : engine::Scene {
        explicit Meadow(MovementControls& with) : controls(with) {}
        bool input(const engine::InputEvent& event) override { return controls.input(event, true); }
        MovementControls& controls;
    };
    MovementControls controls(interface->theme, keys, services().keys, runs);
    controls.lay_out(space);
    show<Meadow>(controls);
    const Vec2 right = (space.stick_center() + Vec2{50, 0}) * services().display.scale();
    host->push(engine::InputEvent(engine::PointerEvent{.phase = engine::Phase::press, .button = 1, .position = right}));
    player.frame();
    EXPECT_GT(controls.axis().x, 0);
    host->push(engine::HostNotice::unfocused);
    player.frame();
    EXPECT_EQ(controls.axis(), Vec2());
}

TEST_F(SteeringTest, TheHandsFindTheirControlsOnEveryScreen) {
    struct {
        engine::Screen screen;
        const char* name;
    } const screens[] = {
        {{.width = 1280, .height = 720}, "window"},
        {{.width = 3440, .height = 1440}, "wide window"},
        {{.width = 800, .height = 900}, "high window"},
        {{.width = 1170, .height = 2532, .dots_per_inch = 460, .touch = true, .safe_area = {0, 141, 0, 102}},
         "upright phone"},
        {{.width = 2532, .height = 1170, .dots_per_inch = 460, .touch = true, .safe_area = {141, 0, 141, 63}},
         "phone held sideways"}};
    for (const auto& [screen, name] : screens) {
        SCOPED_TRACE(name);
        services().display.set_base_size(screen.height > screen.width ? Vec2{390, 720} : Vec2{960, 720});
        services().display.set_screen(screen);
        const HudSpace hud = HudSpace::of(services().display, interface->theme);
        const engine::Rect strip = hud.turn_strip(), jump = hud.cell(2, 1);
        const Vec2 stick = hud.stick_center();
        const double radius = hud.stick_radius();
        EXPECT_GE(jump.width + 1e-9, hud.finger);
        EXPECT_LE(jump.right(), hud.size.x - hud.safe_area.right);
        EXPECT_LE(jump.bottom(), hud.size.y - hud.safe_area.bottom);
        EXPECT_GE(stick.x - radius, hud.safe_area.left);
        EXPECT_LE(stick.y + radius, hud.size.y - hud.safe_area.bottom);
        EXPECT_LT(stick.x + radius, strip.x);
    }
}

TEST_F(SteeringTest, TheViewIsTurnedOnceByADragOrAPress) {
    int turned = 0;
    HudLayer layer(services().ui);
    layer.lay_out(space);
    auto& strip = layer.canvas().add<TurnStrip>(interface->theme, interface->icons, *TurnStrip::Gesture::load(package),
                                                [&](int quarters) { turned += quarters; });
    strip.place(space.turn_strip());
    player.frame();
    const engine::Rect at = strip.global_rect();
    const Vec2 middle{at.x + at.width / 2, at.y + at.height / 2};
    const struct {
        Vec2 from, to;
        int turns;
        const char* what;
    } gestures[] = {{middle, middle - Vec2{200, 0}, 1, "to the left"},
                    {middle, middle + Vec2{200, 0}, -1, "to the right"},
                    {middle - Vec2{40, 0}, middle - Vec2{30, 0}, 1, "pressed at the left"},
                    {middle, middle, -1, "pressed in the middle"},
                    {middle, middle + Vec2{0, 100}, 0, "downwards"}};
    for (const auto& gesture : gestures) {
        turned = 0;
        player.drag(gesture.from, gesture.to);
        EXPECT_EQ(turned, gesture.turns) << gesture.what;
    }
}

TEST_F(SteeringTest, TheNextKeyAfterListenIsTaken) {
    ControlsDialog dialog(services().ui, *interface, keys, [] {});
    dialog.open();
    player.frame();
    player.click("Listen for Jump");
    EXPECT_TRUE(player.sees("Press a key for Jump. Escape cancels."));
    player.tap(Key::f);
    EXPECT_TRUE(player.sees("Saved Jump controls"));
    EXPECT_EQ(keys.key_name(Action::jump), "F");

    player.click("Listen for Jump");
    player.tap(Key::w);
    EXPECT_TRUE(player.sees("Key already assigned to Walk up"));
    player.click("Listen for Jump");
    player.tap(Key::escape);
    EXPECT_TRUE(player.sees("Assignment cancelled"));
    EXPECT_EQ(keys.key_name(Action::jump), "F");

    player.double_click("Listen for Jump");
    EXPECT_TRUE(player.sees("Press a key for Jump. Escape cancels.")) << "that is one wish";
    player.click("Listen for Jump");
    EXPECT_TRUE(player.sees("Assignment cancelled")) << "the way out without a keyboard";
    player.click("Restore defaults");
    EXPECT_EQ(keys.key_name(Action::jump), "Space");
    player.tap(Key::escape);
    EXPECT_FALSE(player.sees("Restore defaults"));
}

TEST_F(SteeringTest, KeysAreCalledWhatIsPrintedOnThemAndKeepTheirPlaces) {
    ControlsDialog dialog(services().ui, *interface, keys, [] {});
    dialog.open();
    const auto names_of = [&](const char* label) {
        std::string names;
        services().ui.root().each([&](engine::Control& control) {
            const auto* choices = dynamic_cast<engine::DropDown*>(&control);
            if (!choices || choices->accessible_name() != label) return;
            names = std::string(choices->text()) + ": ";
            for (const engine::ListItem& item : choices->items())
                if (item.id <= static_cast<int>(Key::z)) names += item.text;
        });
        return names;
    };
    EXPECT_EQ(names_of("Key for Walk up"), "W: ABCDEFGHIJKLMNOPQRSTUVWXYZ");

    // The player turns to another layout. Our letters have no Ə, and an У looks like a Y: there the American ones
    // stand.
    host->printed = {{Key::q, "A"}, {Key::w, "Z"}, {Key::a, "Q"}, {Key::z, "W"},
                     {Key::m, "Ö"}, {Key::g, "Ə"}, {Key::e, "У"}};
    player.set_screen({.keyboard = 1});
    EXPECT_EQ(names_of("Key for Walk up"), "Z: ABCDEFGHIJKLNOPQRSTUVWXYZÖ");
    player.click("Listen for Jump");
    player.tap(Key::q);
    EXPECT_EQ(names_of("Key for Jump"), "A: ABCDEFGHIJKLNOPQRSTUVWXYZÖ");
    EXPECT_EQ(keys.key_name(Action::jump), "Q");
}

}  // namespace
}  // namespace game
