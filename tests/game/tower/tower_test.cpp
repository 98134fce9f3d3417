#include "game/tower/tower_interior.h"
#include "game/ui/interface.h"
#include "tests/support/feature_test.h"
#include "tests/support/wardrobe.h"

namespace game {
namespace {

using engine::Json;

// ---- One floor, with a single piece: a board of its own size whose front looks towards the viewer

struct Board {
    double y = 10, width = 2, height = 2;  // its foot in the world; the floor lies at 10
    bool visible = true;
    const char* kind = "board";
    double z = 0;
    const char* hours = nullptr;  // it is there only then
};

// What is drawn of it, in triangles; -1: the floor can't be read.
int drawn(const Board& board, bool night = false) {
    const Json frame = {
        {"target", {0, 0, 0}}, {"size", {4, 4}}, {"pixelsPerMeter", 1}, {"file", "page.png"}, {"source", {1, 1, 2, 2}}};
    const Json bounds = {{"position", {0, 0, 0}}, {"size", {board.width, board.height, 0}}};
    Json placement = {{"id", "a"},
                      {"prototype", board.kind},
                      {"visible", board.visible},
                      {"transform", {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, board.y, board.z, 1}}};
    if (board.hours) placement["hours"] = board.hours;
    const Json surface = {
        {"frame", 0},
        {"normal", {0, 0, 1}},  // its corners run the other way round than those of pictures
        {"points", {{0, 0, 0}, {board.width, 0, 0}, {board.width, board.height, 0}, {0, board.height, 0}}}};
    engine::MemoryPackage package;
    const auto add = [&](const char* name, const Json& json) {
        const std::string text = engine::write_json(json);
        package.files[name] = engine::Bytes(text.begin(), text.end());
    };
    add("floor.json",
        {{"prototypes", {{"board", {{"bounds", bounds}, {"frames", Json::array({frame, frame, frame, frame})}}}}},
         {"placements", Json::array({placement})}});
    add("ports/tamrik-pixel-instance-v1/surfaces-v1.json", {{"prototypes", {{"board", Json::array({surface})}}}});
    engine::Image page(4, 4);
    std::fill(page.pixels.begin(), page.pixels.end(), std::uint8_t{255});
    package.files["page.png"] = engine::encode_png(page);

    const auto floor =
        engine::at_once([&](engine::Scheduler& frames) { return TowerFloor::load(package, frames, "floor.json", 10); });
    if (!floor) return -1;

    static const engine::FolderPackage shipped({BAKED_DATA, "data"});
    Navigation view(*HorizonCamera::load(shipped), *NavigationPolicy::load(shipped));
    view.focus = {0, 3};
    engine::DrawList list;
    (*floor)->draw(engine::Painter(list), ScreenMapping(view, {0, 0, 1280, 720}, {640, 430}), 0, night);
    return static_cast<int>(list.indices().size() / 3);
}

TEST(TowerFloorTest, ShowsTheSliceAroundTheFloorWithoutWhatIsInTheWay) {
    struct Case {
        const char* what;
        Board board;
        bool seen;
    };
    for (const Case& c :
         std::initializer_list<Case>{{"on the floor", {}, true},
                                     {"hidden", {.visible = false}, false},
                                     {"below", {.y = 7.7, .height = 2}, false},
                                     {"its top just above", {.y = 7.85, .height = 2}, true},
                                     {"above", {.y = 13.6}, false},
                                     {"a long wall behind the character", {.width = 12, .height = 3}, true},
                                     {"a long wall before the character", {.width = 12, .height = 3, .z = 5}, false},
                                     {"a short one there", {.width = 9, .height = 3, .z = 5}, true},
                                     {"a low one there", {.width = 12, .height = 2.4, .z = 5}, true},
                                     {"a piece that nobody knows", {.kind = "ghost"}, false},
                                     {"what is there by day", {.hours = "day"}, true},
                                     {"what is there by night", {.hours = "night"}, false}}) {
        EXPECT_EQ(drawn(c.board) > 0, c.seen) << c.what;
    }
    EXPECT_GT(drawn({.hours = "night"}, true), 0);
    EXPECT_EQ(drawn({.hours = "day"}, true), 0);
}

// ---- Inside

struct TowerTest : FeatureTest {
    TowerTest() {
        enter();
        say("SubscribeApplied", applied(2));
        frame();
        heard_by_world();
        place = {.id = "android-tamrik-interior-v1", .origin = {-21000, 0}, .bounds = {}};
        prompt.lay_out(HudSpace::of(game.services().display, interface->theme));
        toasts.lay_out(HudSpace::of(game.services().display, interface->theme));
    }
    void stand(std::string floor, double x, double z) {
        place.floor.id = std::move(floor);
        self = {x, z};
        pass();
    }
    void pass(int frames = 1) {
        for (; frames > 0; --frames) {
            const Moment now = moment();
            tower.update(now);
            prompt.update(now);
            toasts.update(now.dt);
            frame();
            game.player.frame();
        }
    }
    bool shows_a_room() {
        engine::DrawList list;
        tower.draw(engine::Painter(list), moment(), false);
        return list.commands().size() > 1;  // more than the dark
    }

    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    LiveController live{*connection, wardrobe(), *LivePolicy::load(package), *ContactSolver::load(package), clock};
    Prompt prompt{game.services().ui, interface->theme};
    Passage passage{*connection, live, prompt};
    Toasts toasts{game.services().ui, interface->theme};
    TowerInterior tower{{game.services(), *interface, toasts, prompt},
                        {{"1", "Lobby", 0}, {"9", "Attic", 40}},
                        {{{"1", "ports/exterior-facade-v1/floor-1.json"}, {"9", "nowhere.json"}}},
                        passage};
};

TEST_F(TowerTest, TheElevatorAsksWhereToAndCallsTheWorldOnce) {
    stand("1", -6, -18.9);
    EXPECT_FALSE(game.player.sees("Tamrik Corp · Elevator"));
    stand("1", -6, -19);
    game.player.click("Tamrik Corp · Elevator");
    EXPECT_TRUE(game.player.sees("1 · Lobby · here"));
    game.player.click("1 · Lobby");
    EXPECT_THAT(heard_by_world(), testing::IsEmpty()) << "there already";
    pass();
    game.player.click("Tamrik Corp · Elevator");
    game.player.click("9 · Attic");
    EXPECT_FALSE(game.player.sees("9 · Attic"));
    EXPECT_THAT(heard_by_world(), testing::ElementsAre("move_intent", "enter_portal"));

    passage.arrive();
    pass();
    game.player.click("Tamrik Corp · Elevator");
    tower.lose_world();
    EXPECT_FALSE(game.player.sees("9 · Attic")) << "it goes nowhere while the world is away";
}

TEST_F(TowerTest, AFloorWithoutItsDocumentLooksLikeTheLast) {
    stand("1", 0, 0);
    for (int i = 0; i < 100 && !shows_a_room(); ++i) pass();
    EXPECT_TRUE(shows_a_room());
    stand("9", 0, 0);
    pass(2);
    EXPECT_TRUE(shows_a_room());
    EXPECT_TRUE(game.player.sees("This floor is being redecorated. The elevator still runs."));
}

}  // namespace
}  // namespace game
