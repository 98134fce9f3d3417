#include <gmock/gmock.h>

#include "engine/ui/button.h"
#include "tests/support/headless_game.h"

namespace engine {
namespace {

using test::HeadlessGame;
using testing::ElementsAre;

// Notes what happens to it, in order.
struct Notebook : Scene {
    explicit Notebook(Services& with, std::vector<std::string>& into) : services(with), notes(into) {}
    void update(double) override { note("update"); }
    void draw(Painter&) override { note("draw"); }
    void note(std::string text) {
        if (noting) notes.push_back(std::move(text));
    }
    Services& services;
    std::vector<std::string>& notes;
    bool noting = true;
};

TEST(Application, KeepsTheOrderOfAFrame) {
    struct Ordered : Notebook {
        using Notebook::Notebook;
        Task<> wait() {
            co_await services.scheduler.next_frame();
            note("task");
            services.stage.at_frame_end([this] {
                note("end");
                services.stage.at_frame_end([this] { note("end again"); });
            });
            co_await services.scheduler.drawn_frame();
            note("drawn");
        }
        bool input(const InputEvent&) override { return note("input"), true; }
        Tasks tasks;
    };
    HeadlessGame game;
    std::vector<std::string> notes;
    auto& scene = game.show<Ordered>(game.services(), notes);
    scene.tasks.start(scene.wait());
    notes.clear();
    game.player.press(Key::w);
    EXPECT_THAT(notes, ElementsAre("input", "task", "update", "end", "end again", "draw"));
    game.player.frame();
    EXPECT_EQ(notes[6], "drawn");
}

TEST(Application, GoesOnBetweenPicturesWhereTheStageHurries) {
    HeadlessGame game;
    std::vector<std::string> notes;
    game.show<Notebook>(game.services(), notes);
    notes.clear();
    EXPECT_FALSE(game.application.hurry());
    EXPECT_THAT(notes, testing::IsEmpty());
    game.services().stage.hurries = true;
    EXPECT_TRUE(game.application.hurry());
    EXPECT_THAT(notes, ElementsAre("update"));
}

TEST(Application, AsksTheSceneBeforeAndAfterTheControls) {
    struct Asked : Notebook {
        using Notebook::Notebook;
        bool early_input(const InputEvent& event) override {
            if (std::holds_alternative<PointerEvent>(event)) note("early");
            return takes_all;
        }
        bool input(const InputEvent& event) override {
            if (std::holds_alternative<PointerEvent>(event)) note("late");
            return false;
        }
        void update(double) override {}
        void draw(Painter&) override {}
        bool takes_all = false;
    };
    HeadlessGame game;
    std::vector<std::string> notes;
    auto& scene = game.show<Asked>(game.services(), notes);
    auto& layer = game.services().ui.add<Layer>(0);
    layer.add<Button>("Wave", [&] { notes.push_back("pressed"); }).place(Rect{100, 100, 200, 50});

    game.player.click("Wave");
    EXPECT_THAT(notes, testing::Contains("pressed"));
    EXPECT_THAT(notes, testing::Not(testing::Contains("late")));
    notes.clear();
    game.player.touch("Wave");
    EXPECT_EQ(std::count(notes.begin(), notes.end(), "pressed"), 1) << "a finger presses once";
    notes.clear();
    game.player.click({600, 600});
    EXPECT_EQ(std::count(notes.begin(), notes.end(), "late"), 3);
    notes.clear();
    scene.takes_all = true;
    game.player.click("Wave");
    EXPECT_THAT(notes, ElementsAre("early", "early", "early"));
}

TEST(Application, FitsTheCanvasIntoAnyWindow) {
    struct Case {
        int width, height;
        Vec2 size;
    };
    HeadlessGame game;
    Display& display = game.services().display;
    auto& layer = game.services().ui.add<Layer>(0);
    auto& corner = layer.add<Button>("Corner", [] {});
    corner.attach({1, 1});
    int presses = 0;
    corner.on_press = [&] { ++presses; };
    for (const Case& c : {Case{1920, 1080, {1280, 720}}, {2560, 1080, {1706.67, 720}}, {1280, 1024, {1280, 1024}}}) {
        SCOPED_TRACE(testing::Message() << c.width << " × " << c.height);
        game.player.resize(c.width, c.height);
        EXPECT_NEAR(display.size().x, c.size.x, 0.01);
        EXPECT_NEAR(display.size().y, c.size.y, 0.01);
        EXPECT_NEAR(corner.global_rect().right(), c.size.x, 1);
        EXPECT_GE(corner.size().x, test::test_font()->width("Corner", corner.look(&Look::font_size)))
            << "letters were measured anew";
        game.player.click("Corner");
        const Image picture = game.player.picture();
        EXPECT_EQ(picture.width, c.width);
    }
    EXPECT_EQ(presses, 3);
    display.set_base_size({390, 720});
    EXPECT_EQ(display.scale(), 1024.0 / 720);
    display.set_screen({.width = 1280, .height = 0});
    EXPECT_EQ(display.screen().height, 1024) << "unseen";
}

TEST(Application, LetsGoOfKeysWhenTheWindowLosesTheKeyboard) {
    HeadlessGame game;
    game.player.press(Key::w);
    game.player.press(Key::left_shift);
    EXPECT_THAT(game.services().keys.all(), ElementsAre(Key::w, Key::left_shift));
    game.host->push(HostNotice::unfocused);
    game.player.frame();
    EXPECT_TRUE(game.services().keys.all().empty());
}

TEST(Application, GoesOnWhereItStoodAfterAPause) {
    struct Timed : Scene {
        void update(double seconds) override { longest = std::max(longest, seconds); }
        double longest = 0;
    };
    HeadlessGame game;
    auto& scene = game.show<Timed>();
    game.clock.advance(60);
    game.player.frame();
    EXPECT_NEAR(scene.longest, 0.1, 1e-9);
}

TEST(Application, DrawsOnlyWhatChanged) {
    HeadlessGame game;
    auto& label = game.services().ui.add<Layer>(0).add<Label>("Still");
    game.player.wait(1);
    const auto drawn = [&](const std::function<void()>& change) {
        const int before = game.host->pictures();
        change();
        game.player.wait(0.1);
        return game.host->pictures() - before;
    };
    EXPECT_EQ(drawn([] {}), 0);
    EXPECT_EQ(drawn([&] { label.set_text("Moved"); }), 1);
    EXPECT_EQ(drawn([&] { game.host->push(HostNotice::resized); }), 1);
}

TEST(Application, MakesThePointerFromTheFirstFingerOnly) {
    struct Pointed : Scene {
        bool input(const InputEvent& event) override {
            if (const auto* pointer = std::get_if<PointerEvent>(&event))
                seen.push_back(fmt::format("{} {}", static_cast<int>(pointer->phase), pointer->position.x));
            return false;
        }
        std::vector<std::string> seen;
    };
    HeadlessGame game;
    auto& scene = game.show<Pointed>();
    game.services().ui.add<Layer>(0).add<Button>("Mine", [] {}).place(Rect{200, 200, 80, 40});
    game.player.touch(3, {240, 220});  // the button's alone
    game.player.lift(3);
    game.player.touch(3, {10, 10});
    game.player.touch(1, {500, 10});
    game.player.slide(1, {600, 10}, 0);
    game.player.slide(3, {20, 10}, 0);
    game.player.lift(3);
    game.player.lift(1);
    EXPECT_THAT(scene.seen, ElementsAre("0 10", "1 20", "2 20"));
}

TEST(Application, GivesNobodyASecondTapWhereAWindowHasJustBeen) {
    HeadlessGame game;
    Ui& ui = game.services().ui;
    int chats = 0;
    const Vec2 at{140, 120};
    ui.add<Layer>(0).add<Button>("Chat", [&] { ++chats; }).place(Rect{100, 100, 80, 40});
    const auto close_one = [&](bool for_good) {
        auto& window = ui.add<Window>("Bag");
        window.place(Rect{50, 50, 200, 200});
        window.add<Button>("Close", [&] { for_good ? window.discard() : window.hide(); }).place(Rect{50, 50, 80, 40});
        window.show();
        game.player.frame();
        game.player.touch("Close");
        game.player.wait(0.2);
    };
    for (const bool for_good : {false, true}) {
        SCOPED_TRACE(for_good);
        chats = 0;
        close_one(for_good);
        game.player.touch(0, at);
        game.player.lift(0);
        EXPECT_EQ(chats, 0);
        game.player.click(at);
        EXPECT_EQ(chats, 1) << "the mouse means what it points at";
        game.player.touch(0, at);
        game.player.wait(0.3);
        game.player.slide(0, at + Vec2{1, 0}, 0);
        game.player.lift(0);
        EXPECT_EQ(chats, 2) << "a finger that stays counts in the end";
        game.player.touch("Chat");
        EXPECT_EQ(chats, 3);
    }
}

}  // namespace
}  // namespace engine
