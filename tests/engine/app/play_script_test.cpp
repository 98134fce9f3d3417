#include "engine/app/play_script.h"

#include <gmock/gmock.h>

#include "engine/ui/label.h"
#include "engine/ui/text_field.h"
#include "tests/support/headless_game.h"

namespace engine {
namespace {

using test::HeadlessGame;
using testing::HasSubstr;
using testing::StartsWith;

// A door that opens for a name, a second after it was asked to.
struct Door : Scene {
    explicit Door(Services& services) : services_(services), layer_(services.ui.add<Layer>(0)) {
        auto& column = layer_->add<Column>(8);
        column.attach({0.5, 0.5}, {}, {300, 0});
        field_ = &column.add<LineEdit>("Your name");
        label_ = &column.add<Label>("Who is there?");
        column.add<Button>("Knock", [this] { tasks_.start(open()); });
    }
    Task<> open() {
        co_await services_.scheduler.seconds(1);
        label_->set_text("Come in, " + std::string(field_->text()));
        print_line("DOOR_OPENED {\"after\":1}");
    }

    Services& services_;
    Owned<Layer> layer_;
    LineEdit* field_;
    Label* label_;
    Tasks tasks_;
};

std::string played(const char* steps) {
    HeadlessGame game;
    game.show<Door>(game.services());
    const auto script = PlayScript::parse("door.txt", steps);
    if (!script) return script.error();
    const Result<void> result = script->play(game.player, testing::TempDir());
    return result ? "" : result.error();
}

TEST(PlayScript, PlaysARoadThroughTheGame) {
    EXPECT_EQ(played("# Knocking\n"
                     "click \"Your name\"\n"
                     "type \"Ada # 1\"   # a remark\n"
                     "expect \"Who is there?\"\n"
                     "touch \"Knock\"\n"
                     "expect no \"Come in\"\n"
                     "wait for \"Come in, Ada # 1\" within 1.5\n"
                     "wait for line \"DOOR_OPENED\"\n"
                     "window 1920 1080\n"
                     "picture door.png\n"),
              "");
    std::ifstream file(testing::TempDir() + "door.png", std::ios::binary);
    const Bytes png(std::istreambuf_iterator<char>(file), {});
    const auto picture = decode_image(png);
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->width, 1920);
}

TEST(PlayScript, TellsWhereAndWhyItEnds) {
    struct Case {
        const char *steps, *start, *part;
    };
    for (const Case& c : {
             Case{"wait 1\nclick \"Bell\"\nclick \"Knock\"", "door.txt:2: no \"Bell\" on the screen", "Who is there?"},
             Case{"wait for \"Come in\" within 2", "door.txt:1: no \"Come in\"", "after 2 seconds"},
             Case{"wait for line \"DOOR\" within 1", "door.txt:1: no line of output \"DOOR\"", ""},
             Case{"expect no \"Knock\"", "door.txt:1: \"Knock\" is on the screen", ""},
             Case{"finger 2 to 1 1", "door.txt:1: finger 2 isn't on the screen", ""},
             Case{"wait 1\n\nclick 5", "door.txt:3: a step of \"click\"", "click # #"},
             Case{"press Any", "door.txt:1: a step of \"press\"", "press KEY"},
             Case{"dance", "door.txt:1: no step begins with \"dance\"", ""},
             Case{"type \"Ada", "door.txt:1: a text without its closing quote", ""},
         }) {
        const std::string problem = played(c.steps);
        EXPECT_THAT(problem, StartsWith(c.start)) << c.steps;
        EXPECT_THAT(problem, HasSubstr(c.part)) << c.steps;
    }
}

}  // namespace
}  // namespace engine
