#include "engine/ui/document.h"
#include "tests/engine/ui/fixture.h"

namespace engine {
namespace {

struct FieldsTest : UiTest {
    LineEdit& field = layer.add<LineEdit>("Name");
    FieldsTest() {
        field.place(Rect{0, 0, 200, 40});
        ui.settle();
        field.grab_focus();
    }
};

TEST_F(FieldsTest, KeysEditTheText) {
    struct Press {
        Key key;
        bool shift = false, control = false;
    };
    struct {
        const char* title;
        std::vector<Press> keys;
        std::string expected;  // after typing "!"
    } cases[] = {
        {"at the end", {}, "für Elise!"},
        {"before a letter of two bytes", {{Key::home}, {Key::right}}, "f!ür Elise"},
        {"letter by letter", {{Key::home}, {Key::right}, {Key::del}}, "f!r Elise"},
        {"backwards", {{Key::backspace}, {Key::backspace}}, "für Eli!"},
        {"over a selection", {{Key::left, true}, {Key::left, true}}, "für Eli!"},
        {"a selection removed", {{Key::home}, {Key::end, true}, {Key::backspace}}, "!"},
        {"word by word", {{Key::left, false, true}}, "für !Elise"},
        {"a word removed", {{Key::backspace, false, true}}, "für !"},
        {"everything", {{Key::a, false, true}}, "!"},
        {"copied to the end",
         {{Key::a, false, true}, {Key::c, false, true}, {Key::end}, {Key::v, false, true}},
         "für Elisefür Elise!"},
        {"cut and put back", {{Key::home, true}, {Key::x, false, true}, {Key::v, false, true}}, "für Elise!"},
    };
    for (const auto& [title, keys, expected] : cases) {
        field.set_text("für Elise");
        for (const auto& [key, shift, control] : keys) this->key(key, shift, control);
        type("!");
        EXPECT_EQ(field.text(), expected) << title;
    }
}

TEST_F(FieldsTest, TheCaretStaysOutsideOfWhatIsOneLetter) {
    field.set_text("a👍🏽é❤️");  // with its skin, its mark and its colour
    for (const char* expected : {"a👍🏽é", "a👍🏽", "a", ""}) {
        key(Key::backspace);
        EXPECT_EQ(field.text(), expected);
    }
    field.set_text("👍🏽b");
    key(Key::home);
    key(Key::right);
    type("!");
    EXPECT_EQ(field.text(), "👍🏽!b");
}

TEST_F(FieldsTest, FieldsTakeOnlyWhatTheyMay) {
    int changes = 0, submits = 0;
    field.on_change = [&] { ++changes; };
    field.on_submit = [&] { ++submits; };
    field.set_max_length(4);
    type("äöü");
    type("two\nlines");
    EXPECT_EQ(field.text(), "äöüt");
    type("x");
    key(Key::enter);
    EXPECT_EQ(changes, 2) << "a full field doesn't change";
    EXPECT_EQ(submits, 1);

    field.set_masked(true);
    key(Key::a, false, true);
    key(Key::c, false, true);
    EXPECT_EQ(host.pasteboard, "") << "a password stays where it is";
    EXPECT_EQ(field.accessible_name(), "Name");
    key(Key::home);
    key(Key::right);
    key(Key::del);
    EXPECT_EQ(field.text(), "äüt");
    field.set_read_only(true);
    type("x");
    key(Key::backspace);
    EXPECT_EQ(field.text(), "äüt");
}

// What an input method writes stands in the field from its first letter, whoever reads it.
TEST_F(FieldsTest, ComposedWordsAreWrittenOnce) {
    const auto compose = [this](std::string text) { ui.input(TextEvent{std::move(text), true}); };
    const auto composed = [this] {
        const Written& now = field.buffer().written();
        return now.text.substr(now.composed_from, now.composed_to - now.composed_from);
    };
    type("Hi ");
    compose("に");
    compose("にほ");
    EXPECT_EQ(field.text(), "Hi にほ");
    EXPECT_EQ(composed(), "にほ");
    type("日本");
    compose("");  // some systems clear up afterwards
    EXPECT_EQ(field.text(), "Hi 日本");
    EXPECT_EQ(composed(), "");
    compose("x");
    compose("");
    EXPECT_EQ(field.text(), "Hi 日本") << "given up";
    compose("語");
    key(Key::home);
    type("!");
    EXPECT_EQ(field.text(), "!Hi 日本語") << "whoever goes on elsewhere has written it";
}

// A browser has a field of its own, which phones edit as they like.
TEST_F(FieldsTest, FollowTheHostsOwnField) {
    int changes = 0;
    field.on_change = [&] { ++changes; };
    field.set_max_length(8);
    field.set_text("grün");
    frame();
    struct {
        const char* title;
        Written now;
        const char* expected;
    } cases[] = {
        {"a word is composed", {"grün tee", 9, 9, 6, 9}, "grün tee"},
        {"and corrected", {"grün Tee", 9, 9}, "grün Tee"},
        {"a letter too many", {"grünx Tee", 6, 6}, "grün Tee"},
        {"another of two bytes", {"grän Tee", 4, 4}, "grän Tee"},
        {"lines", {"a\nb", 3, 3}, "a b"},
        {"nothing", {}, ""},
    };
    for (const auto& [title, now, expected] : cases) {
        EXPECT_TRUE(ui.input(now));
        EXPECT_EQ(field.text(), expected) << title;
        EXPECT_TRUE(field.buffer().written() == now || now.text != expected) << title;
        frame();
        EXPECT_EQ(host.written, field.buffer().written()) << title;
    }
    EXPECT_EQ(changes, 5);
}

TEST_F(FieldsTest, ManyLinesHaveRows) {
    auto& notes = layer.add<TextEdit>();
    notes.place(Rect{0, 100, 300, 200});
    notes.set_text("aaa\naaaaaa\naaa");
    notes.grab_focus();
    key(Key::up);
    type("|");
    key(Key::home);
    type("|");
    key(Key::up);
    key(Key::end);
    key(Key::enter);
    type("new");
    EXPECT_EQ(notes.text(), "aaa\nnew\n|aaa|aaa\naaa");
}

TEST_F(FieldsTest, TheMouseSelects) {
    auto& text = layer.add<Document>(std::vector<TextRun>{{"About", true}, {"\nmany words that wrap"}});
    text.place(Rect{0, 100, 120, 200});
    ui.settle();
    const Vec2 start = text.global_rect().position();
    mouse(Phase::press, start + Vec2{1, 1});
    mouse(Phase::move, start + Vec2{119, 25});
    mouse(Phase::release, start + Vec2{119, 25});
    key(Key::c, false, true);
    EXPECT_THAT(host.pasteboard, testing::StartsWith("About\nmany"));

    field.set_text("one two");
    click(field.global_rect().position() + Vec2{14, 20}, 2);
    type("2");
    EXPECT_EQ(field.text(), "2 two");
}

TEST_F(FieldsTest, ListsAndDropDownsPick) {
    std::vector<std::string> picked;
    auto& choice = layer.add<DropDown>(std::vector<ListItem>{{"720p"}, {"1080p"}, {"never", 0, false}, {"4k"}}, 0,
                                       [&](const ListItem& item) { picked.push_back(item.text); });
    choice.place(Rect{0, 600, 150, 40});
    click(choice);
    ASSERT_NE(choice.menu(), nullptr);
    ui.settle();
    EXPECT_LE(choice.menu()->list().global_rect().bottom(), 600) << "no room below";
    key(Key::down);
    key(Key::down);  // over the one that can't be picked
    key(Key::enter);
    EXPECT_EQ(choice.text(), "4k");
    EXPECT_EQ(choice.menu(), nullptr);
    EXPECT_TRUE(choice.has_focus()) << "again";
    click(choice);
    click({700, 300});
    EXPECT_EQ(choice.menu(), nullptr) << "pointing elsewhere closes it";
    click(choice);
    click(*ui.find("1080p"));
    EXPECT_THAT(picked, testing::ElementsAre("4k", "1080p"));
    EXPECT_EQ(choice.selected(), 1);
    key(Key::enter);
    ui.input(KeyEvent{.key = Key::enter, .pressed = true, .repeated = true});
    EXPECT_NE(choice.menu(), nullptr) << "the key that opens it doesn't pick, too";
    key(Key::escape);
    click(choice);
    ui.set_view({{700, 1280}, 1, {}, 0});
    EXPECT_EQ(choice.menu(), nullptr) << "turning the screen does too";
    auto& window = ui.add<Window>();
    auto& inside = window.add<DropDown>(std::vector<ListItem>{{"one"}});
    window.show();
    click(inside);
    ASSERT_TRUE(inside.menu());
    window.hide();
    EXPECT_FALSE(inside.menu()) << "and so does closing its window";
}

TEST_F(FieldsTest, ALongDropDownOpensWhereItsChoiceIs) {
    std::vector<ListItem> items;
    for (int i = 0; i < 100; ++i) items.push_back({"Key " + std::to_string(i), i});
    auto& choice = layer.add<DropDown>(items, 70);
    choice.place(Rect{0, 0, 150, 40});
    click(choice);
    ui.settle();
    EXPECT_TRUE(ui.find("Key 69"));
    EXPECT_FALSE(ui.find("Key 0"));
}

TEST_F(FieldsTest, AListOfThousandsHasOnlyTheRowsInSight) {
    std::vector<ListItem> items;
    for (int i = 0; i < 5000; ++i) items.push_back({"Row " + std::to_string(i), i, i != 4999});
    auto& area = layer.add<ScrollArea>();
    area.place(Rect{0, 100, 200, 200});
    int picked = -1;
    auto& list = area.content().add<List>(items, [&](const ListItem& item) { picked = item.id; });
    frame();
    EXPECT_LT(list.children().size(), 20u);
    const double height = list.size().y / 5000;
    for (const int row : {0, 1, 1234, 4998, 17}) {
        area.scroll_to({0, row * height - 50});
        Control* found = ui.find("Row " + std::to_string(row));
        ASSERT_TRUE(found) << row;
        click(*found);
        EXPECT_EQ(picked, row);
        EXPECT_EQ(list.selected(), row);
        EXPECT_TRUE(static_cast<Button*>(found)->on());
    }
    area.scroll_to({0, 2000 * height});
    key(Key::down);
    EXPECT_TRUE(ui.find("Row 18")) << "the keyboard brings its row into sight";
    list.set_items({{"Only one", 7}});
    click(*ui.find("Only one"));
    EXPECT_EQ(picked, 7);
}

TEST_F(FieldsTest, NumbersStayInRangeHoweverTheyAreChanged) {
    std::vector<double> told;
    auto& number = layer.add<NumberField>(0, 20, 0.1, 5, [&](double value) { told.push_back(value); });
    number.place(Rect{0, 100, 200, 40});
    LineEdit& digits = number.field();
    click(*ui.find("More"));
    digits.grab_focus();
    key(Key::down);
    key(Key::down);
    EXPECT_EQ(digits.text(), "4.9");
    struct {
        const char* typed;
        double value;
        const char* afterwards;
    } cases[] = {{"0.3", 0.3, "0.3"}, {"21", 2, "2"}, {"many", 2, "2"}, {"", 2, "2"}, {"20", 20, "20"}};
    for (const auto& [typed, value, afterwards] : cases) {
        digits.grab_focus();
        digits.select_all();
        key(Key::backspace);
        for (const char* letter = typed; *letter; ++letter) type(std::string(1, *letter));
        EXPECT_DOUBLE_EQ(number.value(), value) << typed;
        ui.set_focus(nullptr);
        EXPECT_EQ(digits.text(), afterwards) << typed;
    }
    click(*ui.find("More"));
    EXPECT_EQ(number.value(), 20);
    EXPECT_THAT(told, testing::Pointwise(testing::DoubleEq(), {5.1, 5.0, 4.9, 0.0, 0.3, 2.0, 20.0}));
}

TEST_F(FieldsTest, SlidersKeepToTheirSteps) {
    std::vector<double> told;
    auto& slider = layer.add<Slider>(0, 1, 0.25, 0.5, [&](double value) { told.push_back(value); });
    slider.place(Rect{0, 100, 200, 40});
    ui.settle();
    mouse(Phase::press, {199, 120});
    mouse(Phase::move, {195, 120});
    mouse(Phase::move, {-50, 300});
    mouse(Phase::release, {-50, 300});
    key(Key::right);
    EXPECT_THAT(told, testing::ElementsAre(1, 0, 0.25));
}

}  // namespace
}  // namespace engine
