/*
 * Builds the gallery's pages out of the engine's own controls. A page is a name and a function
 * that fills a Margin; most of them add a Flow and hang titled panels in it through section().
 * pages() keeps the built-in list for the whole run, and show_gallery() makes a button for each
 * entry, which empties one shared content area and lets the chosen function fill it again.
 * Handlers that need a control or a list entry hold a reference to it, so it has to stay where it
 * is for as long as they can run.
 */
#include "samples/pages.h"

#include "art/interface/truetype.h"
#include "engine/ui/document.h"
#include "engine/ui/list.h"
#include "engine/ui/number_field.h"
#include "engine/ui/picture.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/tabs.h"
#include "samples/canvas_sheet.h"

namespace samples {
namespace {

using namespace engine;

// Returns the Column inside the new Panel and not the Panel itself, so what the caller adds lands
// below the title.
Column& section(Control& into, std::string title) {
    auto& panel = into.add<Panel>();
    auto& column = panel.add<Column>(10);
    column.add<Label>(std::move(title)).restyle().text = Color::rgb(0x7fc8d8);
    return column;
}

// The names repeat after six while the number goes on: i = 7 gives "Brambles 8" with 7 as its
// second field. That field equals the index, and the third is false for the Damsons alone (i = 3,
// 9, 15 and so on). A count of zero gives an empty list.
std::vector<ListItem> fruits(int count) {
    static constexpr const char* names[] = {"Apples", "Brambles", "Cherries", "Damsons", "Elderberries", "Figs"};
    std::vector<ListItem> items;
    for (int i = 0; i < count; ++i) items.push_back({fmt::format("{} {}", names[i % 6], i + 1), i, i % 6 != 3});
    return items;
}

void build_buttons(Margin& into) {
    auto& row = into.add<Flow>(16);
    auto& states = section(row, "Buttons");
    // The look of the wanted state takes the place of the normal one, so it shows without pointer
    // or focus. The theme's entry for buttons is asked first; where it leaves that state unset,
    // the entry named every stands in.
    auto as_if = [&states](const char* text, StyleRef Look::*state) {  // what a pointer would do to it
        auto& button = states.add<Button>(text);
        button.restyle().normal =
            (*theme())[Kind::button].*state ? (*theme())[Kind::button].*state : theme()->every.*state;
    };
    states.add<Button>("Normal");
    as_if("Under the mouse", &Look::hover);
    as_if("Held down", &Look::pressed);
    states.add<Button>("Disabled").set_enabled(false);
    auto& toggle = states.add<Button>("Stays down");
    toggle.set_toggling(true);
    toggle.set_on(true);
    as_if("With the focus", &Look::focus);

    auto& icons = section(row, "Icons and marks");
    const Icon star = sample_icon();
    icons.add<Button>("Icon at the left").set_icon(star);
    auto& tall = icons.add<Button>("Icon above");
    tall.set_icon(star);
    tall.set_icon_above(true);
    icons.add<Button>().set_icon(star);
    icons.add<CheckBox>("Reduce motion", true);
    icons.add<CheckBox>("Mute all sound");
    icons.add<CheckBox>("Not now").set_enabled(false);

    auto& bars = section(row, "Sliders and bars");
    auto& volume = bars.add<Row>(8);
    volume.add<Label>("Volume").expand({1, 0});
    auto& percent = volume.add<Label>("80%");
    // The handler runs long after this function has returned. It may, because percent refers to
    // the label itself and not to a local, and the label sits on the same page as the slider. The
    // label's first text is written by hand to agree with the starting value: 0.8 * 100 without
    // decimals is 80.
    bars.add<Slider>(0, 1, 0.01, 0.8,
                     [&percent](double value) { percent.set_text(fmt::format("{:.0f}%", value * 100)); })
        .set_minimum_size({220, 0});
    bars.add<Slider>(0, 4, 1, 2);
    for (double value : {0.0, 35.0, 100.0}) bars.add<ProgressBar>().set_value(value);

    auto& choices = section(row, "Choices");
    choices.add<DropDown>(std::vector<ListItem>{{"720p"}, {"1080p", 1}, {"Native display", 2}});
    auto& area = choices.add<ScrollArea>();
    area.set_minimum_size({220, 210});
    // Number and index are the same in fruits(), so 1 means "Brambles 2" either way.
    area.content().add<List>(fruits(30)).select(1);
}

void build_fields(Margin& into) {
    auto& row = into.add<Flow>(16);
    auto& lines = section(row, "Fields");
    lines.add<LineEdit>("Email address").set_minimum_size({260, 0});
    lines.add<LineEdit>().set_text("Mira of the meadow");
    // The text given on construction and the one from set_text are two things, and this field has
    // both.
    auto& secret = lines.add<LineEdit>("Password");
    secret.set_masked(true);
    secret.set_text("sakura");
    auto& fixed = lines.add<LineEdit>();
    fixed.set_text("Can only be read");
    fixed.set_read_only(true);
    lines.add<LineEdit>("Disabled").set_enabled(false);
    // The text has to be there before select_all, or there would be nothing to select.
    auto& chosen = lines.add<LineEdit>();
    chosen.set_text("All of it selected");
    chosen.grab_focus();
    chosen.select_all();

    auto& many = section(row, "Many lines");
    auto& notes = many.add<TextEdit>("Notes");
    notes.set_minimum_size({300, 170});
    notes.set_text(
        "Meet me under the sakura tree at 21:30.\n\nBring the lantern, and something for the slimes: they "
        "have been waiting since noon.");

    auto& reading = section(row, "To read");
    auto& area = reading.add<ScrollArea>();
    area.set_minimum_size({340, 260});
    // Line breaks are part of the runs' text, so a heading ends its own line and a paragraph ends
    // with an empty one. The plain false in the third run is there only to reach the colour behind
    // it.
    area.content().add<Document>(std::vector<TextRun>{
        {"Of the meadow\n", true},
        {"It lies at the foot of the city. In spring the petals drift as far as the tram. "},
        {"Nobody sweeps them away.", false, Color::rgb(0xeb95ae)},
        {"\n\n"},
        {"Of the slimes\n", true},
        {"They are round, friendly and always hungry. A slime that has eaten sleeps until noon, and whoever wakes it "
         "carries it home.\n\n"},
        {"Of the lamps\n", true},
        {"They take over when the sun has gone. Each has a keeper, and each keeper has a story about the year in which "
         "it stayed dark."}});
}

// What happens to one control is told by another, so this page is for playing with.
void build_hands(Margin& into) {
    auto& row = into.add<Flow>(16);
    auto& bag = section(row, "Tabs");
    auto& tabs = bag.add<Tabs>();
    tabs.set_minimum_size({300, 0});
    for (const char* name : {"Character", "Bag", "Cards"}) {
        // The pages are children of bag, beside the tab bar and not inside it; add_tab only ties a
        // name to a page that already has its place.
        auto& page = bag.add<Column>(8);
        page.add<Label>(fmt::format("{}: all that belongs to it", name));
        page.add<Picture>(sample_icon());
        tabs.add_tab(name, page);
    }
    bag.add<Separator>();
    auto& amount = bag.add<Row>(8);
    amount.add<Label>("Drop").expand({1, 0});
    amount.add<NumberField>(1, 99, 1, 12);

    auto& things = section(row, "Hold and drag");
    auto& said = things.add<Label>("Drag the star into the box, or hold the potion.");
    auto& box = things.add<Panel>();
    box.set_minimum_size({300, 90});
    auto& star = things.add<Button>("Star");
    star.set_icon(sample_icon());
    // The first function makes a new picture for each drag, which the caller then owns. The second
    // compares the point it is given with the box's global rectangle, read at that moment, so the
    // answer stays right when the layout or the scrolling has moved the box.
    star.set_dragging(
        [] { return std::make_unique<Picture>(sample_icon()); },
        [&said, &box](Vec2 at) { said.set_text(box.global_rect().contains(at) ? "In the box" : "Beside the box"); });
    // A press and a hold have separate handlers. add returns the new button, which is why on_hold
    // can be set in the same statement.
    things.add<Button>("Potion", [&said] { said.set_text("Drunk"); }).on_hold = [&said] {
        said.set_text("Which one shall it be?");
    };

    auto& many = section(row, "5000 rows");
    auto& area = many.add<ScrollArea>();
    area.set_minimum_size({220, 320});
    // All 5000 items are made here, before the list is shown, and again whenever the page is
    // chosen anew.
    area.content().add<List>(fruits(5000)).select(2);
}

void build_layout(Margin& into) {
    auto& row = into.add<Flow>(16);
    auto& boxes = section(row, "Rows share the free width");
    // The middle button asks for 0, 1 and 3 shares, the last one for 0, 1 and 1. So the first line
    // leaves its free width alone, the second splits it evenly, and the third splits it three to
    // one.
    for (const Vec2 shares : {Vec2{0, 0}, Vec2{1, 0}, Vec2{3, 0}}) {
        auto& line = boxes.add<Row>(6);
        line.set_minimum_size({360, 0});
        line.add<Button>("one");
        line.add<Button>("two").expand(shares);
        line.add<Button>("three").expand({shares.x > 0 ? 1.0 : 0.0, 0});
    }
    auto& flow = section(row, "What is full goes on below");
    auto& words = flow.add<Flow>(6);
    words.set_minimum_size({300, 0});
    for (const char* word : {"strike", "kick", "dash", "provoke", "equip", "drop", "use"}) words.add<Button>(word);

    auto& grid = section(row, "Grids").add<Grid>(3, Vec2{6, 6});
    // Cubes run from 1 to 729, so the cells hold texts of one, two and three digits and the
    // columns have something to even out.
    for (int i = 1; i <= 9; ++i) grid.add<Button>(std::to_string(i * i * i));

    auto& texts = section(row, "Text");
    auto& wrapped = texts.add<Label>("Long text finds its own lines when it may wrap, and its panel grows with it.");
    wrapped.set_wrap(true);
    wrapped.set_minimum_size({260, 0});
    texts.add<Label>("At the end").set_text_align(Align::end);
    texts.add<Label>("In the middle").set_text_align(Align::center);
    auto& rimmed = texts.add<Label>("With a rim, to stand over the world");
    rimmed.restyle().outline_width = 2;

    auto& corners = section(row, "Corners hold").add<Control>();
    corners.set_minimum_size({260, 130});
    corners.expand({0, 1});
    // A corner is given as a fraction of the parent's size: {0.5, 0.5} is the middle and {1, 1}
    // the far end of both axes.
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0.5, 0.5}, Vec2{0, 1}, Vec2{1, 1}})
        corners.add<Button>("here").attach(corner);
}

void build_windows(Margin& into) {
    auto& column = section(into.add<Flow>(16), "Windows");
    auto& answer = column.add<Label>("Nothing asked yet");
    // The page must already belong to a Ui when it is built, since the pointer is followed at
    // once. Dialogs and the menu are added to that Ui and not to the page.
    Ui& ui = *into.ui();
    column.add<Button>("Message", [&ui] {
        auto& dialog = ui.add<Dialog>("The slimes have eaten all your potions.");
        // Both ways out get the same handler, so the message goes away however it is answered.
        dialog.on_confirm = dialog.on_cancel = [&dialog] { dialog.discard(); };
        dialog.show_centered({360, 0});
    });
    column.add<Button>("Question", [&ui, &answer] {
        auto& dialog = ui.add<Dialog>("Leave the meadow?", "Leave");
        dialog.add_cancel("Stay");
        // The answer is written before the dialog is discarded, as the comma keeps that order.
        // Nothing captured is needed after the discard.
        dialog.on_confirm = [&dialog, &answer] { answer.set_text("Gone"), dialog.discard(); };
        dialog.on_cancel = [&dialog, &answer] { answer.set_text("Stayed"), dialog.discard(); };
        dialog.show_centered({360, 0});
    });
    auto& menu = column.add<Button>("Menu");
    // The button captures itself because its rectangle is wanted as it is at the press, not as it
    // was while the page was being built.
    menu.on_press = [&ui, &menu, &answer] {
        ui.add<Menu>(fruits(8), menu.global_rect(), [&answer](const ListItem& item) { answer.set_text(item.text); });
    };
    column.add<Button>("Wait for my tip").set_tooltip("It comes after half a second");
}

}  // namespace

FontRef font() {
    // The drawings are turned into outlines and written as a TrueType font in memory, which the
    // engine then loads. This happens on the first call only; later calls share the same font.
    static const FontRef font = *Font::load(art::write_truetype(art::outlined(art::pixel_font("text"), "Samples")));
    return font;
}

ThemeRef theme() {
    // Made once, on top of font(), so the first call here may also be the one that builds the
    // font.
    static const ThemeRef theme = std::make_shared<Theme>(plain_theme(font()));
    return theme;
}

const std::vector<Page>& pages() {
    // The gallery's buttons keep references to these entries, so the list must stay const and
    // static. The order here is the order of the buttons, and the first entry is the page shown at
    // the start.
    static const std::vector<Page> pages = {{"Buttons", build_buttons},
                                            {"Fields", build_fields},
                                            {"Hands", build_hands},
                                            {"Layout", build_layout},
                                            {"Windows", build_windows},
                                            {"Canvas", [](Margin& into) { into.add<CanvasSheet>(); }},
                                            {"300 controls", [](Margin& into) { add_many_controls(into, 300); }}};
    return pages;
}

// The default for more is a temporary that is gone after the call; being empty, it leaves no
// button that points into it.
Layer& show_gallery(Ui& ui, const std::vector<Page>& more) {
    auto& layer = ui.add<Layer>(2);
    auto& ground = layer.add<Panel>();
    ground.restyle().panel = std::make_shared<FlatStyle>(Color::rgb(0x12151f), Insets{16, 16, 16, 16});
    ground.fill();
    auto& column = ground.add<Column>(12);
    auto& tabs = column.add<Flow>(6);
    auto& area = column.add<ScrollArea>();
    area.expand({0, 1});
    Margin& page = area.content();
    // The loop goes over pointers so that neither list is copied. choice therefore refers to an
    // entry of the list itself, and the button's handler can go on using it after the loop.
    for (const std::vector<Page>* list : {&pages(), &more})
        for (const Page& choice : *list)
            tabs.add<Button>(choice.name, [&page, &choice] {
                // All pages share this one content area, so the old controls have to go first or
                // the new page would be added to them.
                page.clear();
                choice.build(page);
            });
    // No button has been pressed yet, so the first page is built by hand.
    pages().front().build(page);
    return layer;
}

// Returns the Grid, so a caller can reach just the controls added here. Six kinds take turns over
// twelve columns: each row holds the same sequence twice, and 300 controls make 25 rows with 50 of
// each kind.
Control& add_many_controls(Control& into, int count) {
    auto& grid = into.add<Grid>(12, Vec2{6, 4});
    for (int i = 0; i < count; ++i) {
        switch (i % 6) {
            case 0:
                grid.add<Label>(fmt::format("Item {}", i));
                break;
            case 1:
                grid.add<Button>("Use");
                break;
            case 2:
                grid.add<LineEdit>("Name");
                break;
            case 3:
                // The remainder keeps the value below 100 for large counts: i = 105 gives 5.
                grid.add<ProgressBar>().set_value(i % 100);
                break;
            case 4:
                // Only i = 4, 10, 16 and so on arrive here, so i % 4 is 0 and 2 in turn and each
                // second box is ticked.
                grid.add<CheckBox>("On", i % 4 == 0);
                break;
            default:
                grid.add<Slider>(0, 100, 1, i % 100);
                break;
        }
    }
    return grid;
}

}  // namespace samples
