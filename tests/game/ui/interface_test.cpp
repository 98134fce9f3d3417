#include "game/ui/interface.h"

#include <gmock/gmock.h>

#include "engine/files/pack.h"
#include "engine/ui/ui.h"
#include "game/ui/purpose.h"
#include "tests/support/headless_game.h"

namespace game {
namespace {

using engine::Button;
using engine::Dialog;

struct InterfaceTest : testing::Test {
    test::HeadlessGame game;
    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    engine::Layer& layer = game.services().ui.add<engine::Layer>(0);
};

TEST_F(InterfaceTest, ShowsWhatButtonsAreForWhateverTheirWordsAre) {
    const Palette& colors = interface->theme.palette();
    const auto frame = [](const Button& button) {
        return dynamic_cast<const PixelFrame&>(button.look(&engine::Look::normal));
    };
    auto& plain = layer.add<Button>("Destroy");
    auto& danger = set_purpose(layer.add<Button>("Weg damit"), Purpose::destroy);
    auto& leading = set_leading(set_purpose(layer.add<Button>("Weiter"), Purpose::next));
    auto& own = set_leading(layer.add<Button>("Los"));
    own.restyle().normal = std::make_shared<engine::FlatStyle>(engine::Color{}, engine::Insets{40, 1, 2, 3});
    auto& cross = set_purpose(layer.add<Button>(), Purpose::close);
    game.player.frame();

    EXPECT_FALSE(plain.icon());
    EXPECT_EQ(frame(plain).fill, colors.raised);
    EXPECT_TRUE(danger.icon());
    EXPECT_EQ(frame(danger).stroke, colors.pink_ink);
    EXPECT_EQ(danger.look(&engine::Look::text), colors.pink_ink);
    EXPECT_EQ(frame(leading).fill, colors.action);
    EXPECT_EQ(frame(own).fill, colors.action);
    EXPECT_EQ(frame(own).margins, (engine::Insets{40, 1, 2, 3}));  // its text keeps its place
    EXPECT_EQ(cross.accessible_name(), "Close");
    EXPECT_EQ(cross.least_size(), engine::Vec2(48, 48));

    const engine::Rect before = leading.icon()->source;
    set_leading(set_purpose(leading, Purpose::refresh), false);
    set_purpose(danger, Purpose::plain);
    game.player.frame();
    EXPECT_NE(leading.icon()->source, before);
    EXPECT_EQ(frame(leading).fill, colors.raised);
    EXPECT_FALSE(danger.icon());
    EXPECT_EQ(frame(danger).stroke, colors.edge);
}

TEST_F(InterfaceTest, ClosesADialogWhenOnePressesBesideIt) {
    auto& asked = game.services().ui.add<Dialog>("Leave the party?", "Leave");
    int cancelled = 0;
    asked.on_cancel = [&] { ++cancelled; };
    asked.show_centered();
    game.player.click({2, 2});
    EXPECT_FALSE(asked.visible());
    EXPECT_EQ(cancelled, 1);
}

TEST_F(InterfaceTest, MakesEverythingLargeEnoughForFingers) {
    struct Device {
        engine::Screen screen;
        double target, font;
    };
    const Device devices[] = {
        {{.width = 1920, .height = 1080}, 48, 16},
        {{.width = 2160, .height = 960, .dots_per_inch = 420, .touch = true}, 96, 26},
        {{.width = 1280, .height = 1080, .dots_per_inch = 120, .touch = true}, 48, 14},  // a tablet
        {{.width = 390, .height = 720, .touch = true}, 48, 14},
    };
    auto& button = layer.add<Button>("Jump");
    auto& small = layer.add<engine::Label>("small print");
    small.restyle().font_size = 13;
    for (const Device& device : devices) {
        game.services().display.set_base_size(device.screen.width < device.screen.height ? engine::Vec2(390, 720)
                                                                                         : engine::Vec2(1280, 720));
        game.player.set_screen(device.screen);
        game.player.frame();
        EXPECT_EQ(interface->theme.target_height(), device.target) << device.screen.width;
        EXPECT_GE(button.least_size().y, device.target) << device.screen.width;
        EXPECT_EQ(button.lettering().size, device.font) << device.screen.width;
        EXPECT_EQ(small.lettering().size, std::max(13.0, interface->theme.small_font())) << device.screen.width;
    }
}

TEST_F(InterfaceTest, WordsAreMeasuredAsTheyAreDrawnAtEachQuality) {
    auto& label = layer.add<engine::Label>("Drag a skill to a square");
    std::set<double> widths;
    for (const double detail : {1.0, 0.5, 0.75}) {
        (void)label.least_width();
        game.services().display.set_detail(detail);
        EXPECT_EQ(label.least_width(), std::ceil(label.lettering().width(label.text()))) << detail;
        widths.insert(label.least_width());
    }
    EXPECT_GT(widths.size(), 1u) << "pixels of letters are whole ones";
}

TEST_F(InterfaceTest, WordsAreMeasuredAgainWhenTheirLettersCome) {
    auto& label = layer.add<engine::Label>("你好");
    const double boxes = label.least_width();
    game.player.wait(0.1);
    EXPECT_GT(label.least_width(), 2 * boxes);
}

TEST(GameFontsTest, FetchMoreLettersOnlyWhenOneIsMissing) {
    test::Machine machine;
    const std::string file = "ports/synchronization-v1/cyber-ui-v1/fonts/letters.bin";
    const auto package = *engine::PackedPackage::open(*engine::pack_files(machine.package, {}, {{file, "letters"}}));
    const GameFonts fonts = *GameFonts::load(machine.package);
    const auto width = [&](const char* text) {
        const double measured = fonts.title->width(text, 8);
        machine.scheduler.run();
        return measured;
    };
    engine::Tasks tasks;
    tasks.start(fonts.add_letters(*package, machine.scheduler));
    width("Zażółć, Съешь, Việt!");
    EXPECT_THAT(package->take_orders(), testing::IsEmpty());
    const double box = width("안");
    EXPECT_EQ(package->take_orders(), std::vector<std::string>{"letters"});
    ASSERT_TRUE(package->add(*engine::pack_files(machine.package, {file})));
    machine.scheduler.run();
    for (const char* text : {"안", "됬", "你", "の", "👍", "❤️", "ქ"}) EXPECT_GT(width(text), box) << text;
}

TEST(PixelFrameTest, CutsItsCornersInTwoSteps) {
    const auto points = PixelFrame::points({0, 0, 100, 40}, 12);
    const engine::Vec2 first[] = {{10, 0}, {90, 0}, {90, 5}, {95, 5}, {95, 10}, {100, 10}};
    EXPECT_TRUE(std::equal(std::begin(first), std::end(first), points.begin()));
    EXPECT_EQ(PixelFrame::points({4, 4, 192, 112}, 8)[0], engine::Vec2(12, 4));
}

}  // namespace
}  // namespace game
