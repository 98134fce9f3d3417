#include "game/skills/skills_panel.h"

#include "tests/game/live/live_session.h"
#include "tests/support/headless_game.h"

namespace game {
namespace {

struct NewcomerSession : LiveSession {
    NewcomerSession() {
        replies["/api/skill-layout"] = ok(R"({"revision":0})");
        enter();
    }
};

struct SkillsPanelTest : NewcomerSession {
    SkillsPanelTest() {
        wait();
        replies.erase("/api/skill-layout");  // from now on the test answers
        grid.lay_out(HudSpace::of(game.services().display, interface->theme));
        panel.open();
        wait();
    }
    void wait() { game.player.wait(0.1); }
    void click(const char* name) {
        game.player.click(name);
        wait();
    }
    Json asked() { return *engine::parse_json(http.calls.back().request.body); }
    void agree() {
        const Json saved = {{"revision", 1}, {"slots", asked()["slots"]}};
        http.calls.back().reply.resolve(ok(engine::write_json(saved)));
        wait();
    }

    test::HeadlessScreen game{*this};
    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    Toasts toasts{game.services().ui, interface->theme};
    Prompt prompt{game.services().ui, interface->theme};
    const ItemParts items{.catalog = *ItemCatalog::load(package), .cards = *CardPolicy::load(package)};
    engine::Documents documents{package};
    WorldClock world_clock{clock};
    Fight fight{*connection, world_clock, live, Fight::Parts::read(documents)};
    SkillLayout layout{*connection, scheduler, *SkillPolicy::load(package)};
    KeyBindings keys{*KeyBindings::Definition::load(package), user_files};
    SkillGrid grid{Foreground{game.services(), *interface, toasts, prompt},
                   items,
                   layout,
                   keys,
                   fight,
                   {.press = [](Action) {}, .choose = [] {}, .ready_at = [](auto) { return std::nullopt; }}};
    SkillsPanel panel{game.services().ui, *interface, layout, keys, grid};
};

TEST_F(SkillsPanelTest, TheNextSlotCanBeAskedAboutWhileTheLastIsSaved) {
    click("Kick");
    panel.place(Action::slot_2);
    wait();
    click("Save slot");
    ASSERT_EQ(asked()["slots"][2]["skill"], "kick");

    panel.place(Action::slot_1);
    agree();
    click("Save slot");
    EXPECT_EQ(asked()["slots"][1]["skill"], "kick");
    EXPECT_EQ(asked()["slots"][2]["skill"], "");
}

TEST_F(SkillsPanelTest, TheCellsStayFreeForWhatIsDraggedThere) {
    for (const engine::Screen& screen : {engine::Screen{.width = 1024, .height = 768},
                                         {.width = 1280, .height = 720},
                                         {.width = 2048, .height = 1536, .dots_per_inch = 192, .touch = true}}) {
        game.player.set_screen(screen);
        wait();
        const HudSpace space = HudSpace::of(game.services().display, interface->theme);
        EXPECT_LT(game.services().ui.top_window()->global_rect().right(), space.cell(0, 0).x * space.scale)
            << screen.width << " x " << screen.height;
    }
}

TEST_F(SkillsPanelTest, NoKeyIsBlamedForABrokenLine) {
    click("Refresh");
    http.calls.back().reply.resolve({});
    game.player.wait(0.5);  // it asks again
    panel.place(Action::slot_1);
    wait();
    click("Save slot");
    EXPECT_TRUE(game.player.sees("Connection unavailable"));
    EXPECT_FALSE(game.player.sees("That key is already used. Choose another."));
}

TEST_F(SkillsPanelTest, WhyNothingWasSavedCanBeReadAfterTheNewLayoutHasCome) {
    click("Kick");
    panel.place(Action::slot_2);
    wait();
    click("Save slot");
    http.calls.back().reply.resolve(refused(409, R"({"error":"Changed elsewhere"})"));
    wait();
    ASSERT_EQ(asked()["action"], "read");
    http.calls.back().reply.resolve(ok(R"({"revision":0})"));
    wait();
    EXPECT_TRUE(game.player.sees("Changed elsewhere"));
}

}  // namespace
}  // namespace game
