#include "tests/engine/ui/fixture.h"

namespace engine {

void PrintTo(const Rect& r, std::ostream* out) { *out << r.x << ", " << r.y << ", " << r.width << " x " << r.height; }

namespace {

// A control of a fixed least size that counts how often it is arranged and drawn.
struct Block : Control {
    explicit Block(double width, double height, Vec2 shares = {}) { set_minimum_size({width, height}), expand(shares); }
    void arrange() override { ++arranged; }
    void draw(const Painter&) const override { ++drawn; }
    int arranged = 0;
    mutable int drawn = 0;
};

struct LayoutTest : UiTest {
    template <class Parent>
    std::vector<Rect> places(Parent& parent, Vec2 size) {
        parent.place(Rect{0, 0, size.x, size.y});
        ui.settle();
        std::vector<Rect> found;
        for (const auto& child : parent.children())
            if (child->visible()) found.push_back(child->rect());
        return found;
    }
};

TEST_F(LayoutTest, BoxesGiveFreeRoomToThoseWhoExpand) {
    auto& row = layer.add<Row>(10);
    row.add<Block>(20, 5);
    row.add<Block>(30, 8, Vec2{1, 0});
    row.add<Block>(99, 99).set_visible(false);
    row.add<Block>(10, 5, Vec2{3, 0}).align(Align::fill, Align::end);
    using Places = std::vector<Rect>;
    EXPECT_EQ(places(row, {200, 20}), (Places{{0, 0, 20, 20}, {30, 0, 40, 20}, {80, 15, 120, 5}}));
    EXPECT_EQ(places(row, {100, 20}), (Places{{0, 0, 20, 20}, {30, 0, 30, 20}, {70, 15, 30, 5}}))
        << "least widths hold";
    EXPECT_EQ(places(row, {10, 2}), (Places{{0, 0, 20, 8}, {30, 0, 30, 8}, {70, 3, 10, 5}})) << "never under its need";

    auto& column = layer.add<Column>(4);
    column.set_packing(Align::end);
    column.add<Block>(20, 10);
    column.add<Block>(10, 10).align(Align::center, Align::fill);
    EXPECT_EQ(places(column, {50, 100}), (Places{{0, 76, 50, 10}, {20, 90, 10, 10}}));
}

TEST_F(LayoutTest, FlowsAndGridsBreakTheirRows) {
    auto& flow = layer.add<Flow>(5);
    for (double width : {40.0, 30.0, 50.0, 20.0}) flow.add<Block>(width, width / 2);
    using Places = std::vector<Rect>;
    EXPECT_EQ(places(flow, {80, 0}), (Places{{0, 0, 40, 20}, {45, 0, 30, 20}, {0, 25, 50, 25}, {55, 25, 20, 25}}));
    EXPECT_EQ(flow.least_height(200), 25) << "all in one row";

    auto& grid = layer.add<Grid>(2, Vec2{10, 5});
    grid.add<Block>(20, 10);
    grid.add<Block>(30, 10, Vec2{1, 0});
    grid.add<Block>(40, 20);
    EXPECT_EQ(places(grid, {100, 0}), (Places{{0, 0, 40, 10}, {50, 0, 50, 10}, {0, 15, 40, 20}}));
}

TEST_F(LayoutTest, PlacementsFollowTheParent) {
    auto& parent = layer.add<Control>();
    parent.add<Block>(10, 10).fill({5, 6, 7, 8});
    parent.add<Block>(30, 20).attach({1, 0}, {-4, 3});
    parent.add<Block>(30, 20).attach({0.5, 0.5}, {}, {40, 10});
    parent.add<Block>(10, 7).place({{0, 1}, {1, 1}, {0, 1}, {7, 9, 7, 2}});  // along the lower edge
    using Places = std::vector<Rect>;
    EXPECT_EQ(places(parent, {200, 100}),
              (Places{{5, 6, 188, 86}, {166, 3, 30, 20}, {80, 40, 40, 20}, {7, 91, 186, 7}}));
}

TEST_F(LayoutTest, WrappedTextMakesItsColumnHigher) {
    auto& panel = layer.add<Panel>();
    auto& text = panel.add<Column>(0).add<Label>("some words that need a few lines when it is narrow");
    text.set_wrap(true);
    panel.place(Rect{0, 0, 1000, 0});
    ui.settle();
    const double one_line = text.size().y;
    panel.place(Rect{0, 0, 160, 0});
    ui.settle();
    EXPECT_GE(text.size().y, 3 * one_line);
    EXPECT_GT(panel.size().y, text.size().y);
}

TEST_F(LayoutTest, OnlyWhatChangedIsArrangedAndDrawnAgain) {
    auto& row = layer.add<Row>(4);
    auto& one = row.add<Block>(10, 10);
    auto& other = row.add<Block>(10, 10);
    frame();
    frame();
    EXPECT_EQ(other.arranged, 1);
    EXPECT_EQ(other.drawn, 1);
    ui.add<Layer>(3).add<Label>("elsewhere");
    frame();
    EXPECT_EQ(other.drawn, 1) << "each layer keeps its own picture";
    one.set_minimum_size({30, 10});
    frame();
    EXPECT_EQ(one.arranged, 2);
    EXPECT_EQ(other.arranged, 1) << "it moved, but kept its size";
    EXPECT_EQ(other.drawn, 2);
    EXPECT_EQ(other.rect().x, 34);
}

TEST_F(LayoutTest, WhatRunsIsDrawnApart) {
    auto& row = layer.add<Row>(4);
    auto& still = row.add<Block>(20, 10);
    auto& frame_of_number = row.add<Control>();
    auto& number = frame_of_number.add<Block>(20, 10);
    frame_of_number.draw_apart();
    frame();
    number.redraw();
    frame();
    EXPECT_EQ(number.drawn, 2);
    EXPECT_EQ(still.drawn, 1);
    still.set_minimum_size({30, 10});  // moves the other
    frame();
    EXPECT_EQ(number.drawn, 3);
    still.redraw();
    frame();
    EXPECT_EQ(still.drawn, 3);
    frame_of_number.set_visible(false);
    frame();
    number.redraw();
    frame();
    EXPECT_EQ(number.drawn, 4) << "hidden";
    frame_of_number.discard();
    frame();
}

TEST_F(LayoutTest, LooksComeFromTheNearestWhoSetsThem) {
    auto theme = [](Kind kind, double size) {
        Theme made;
        (kind == Kind::plain ? made.every : made[kind]).font_size = size;
        return std::make_shared<Theme>(made);
    };
    auto& outer = layer.add<Control>();
    auto& inner = outer.add<Control>();
    auto& box = inner.add<CheckBox>("x");
    const auto size = [&] { return box.look(&Look::font_size); };
    EXPECT_EQ(size(), 16) << "the Ui's theme";
    outer.set_theme(theme(Kind::button, 20));
    EXPECT_EQ(size(), 20) << "a check box takes after buttons";
    inner.set_theme(theme(Kind::label, 21));
    EXPECT_EQ(size(), 20) << "that theme has nothing for it";
    inner.set_theme(theme(Kind::plain, 22));
    EXPECT_EQ(size(), 22);
    box.restyle().font_size = 23;
    EXPECT_EQ(size(), 23);
}

TEST_F(LayoutTest, TheDresserSeesEachChangeOnce) {
    std::vector<std::string> dressed;
    ui.set_dresser([&](Control& control) {
        if (control.text().empty()) return;
        dressed.emplace_back(control.text());
        if (control.text() != "Close") return;
        static_cast<Button&>(control).set_text("X");
        control.parent()->add<Label>("made by the dresser");
    });
    auto& row = layer.add<Row>(4);
    row.add<Label>("a");
    auto& close = row.add<Button>("Close");
    frame();
    EXPECT_THAT(dressed, testing::ElementsAre("a", "Close", "made by the dresser"));
    dressed.clear();
    frame();
    EXPECT_THAT(dressed, testing::IsEmpty());
    close.set_text("Back");
    close.set_text("Next");
    frame();
    EXPECT_THAT(dressed, testing::ElementsAre("Next"));
}

}  // namespace
}  // namespace engine
