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

}  // namespace
}  // namespace engine
