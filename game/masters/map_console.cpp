#include "game/masters/map_console.h"

#include "engine/ui/tabs.h"
#include "engine/ui/ui.h"

namespace game {

using engine::Button;
using engine::Rect;

// All of its parts. Beside each other where the screen is wide, else one below the other.
class MapConsole::Board final : public engine::Control {
public:
    Board(MapConsole& console, const Interface& interface, const Sheet& sheet)
        : selector(add<engine::DropDown>(std::vector<engine::ListItem>())),
          refresh(add<Button>("Refresh")),
          line(add<StateLine>(interface)),
          totals(add<EntryTotals>(interface, console.signs_)),
          chart(add<MapChart>(interface, console.signs_)),
          tabs(add<engine::Tabs>()),
          list_area(add<engine::ScrollArea>()),
          list(list_area.content().add<EntryList>(interface, console.signs_,
                                                  [&console](const std::string& id) {
                                                      console.chosen_ = id;
                                                      console.show();
                                                  })),
          details_area(add<engine::ScrollArea>()),
          details(details_area.content().add<EntryDetails>(interface)),
          warning(add<engine::Label>("At once, for everybody")),
          target(add<engine::Label>()),
          interface_(interface),
          sheet_(sheet) {
        for (const char* name : live_kind_names) {
            tab_buttons_.push_back(&tabs.add_tab(name));
            tab_buttons_.back()->expand({1, 0});
        }
        target.set_wrap(true);
        set_purpose(refresh, Purpose::refresh);
        refresh.set_accessible_name("Refresh");
        set_tone(warning, Tone::news);
        set_tone(target, Tone::quiet);
        struct Deed {
            const char *name, *icon, *action;
            bool for_players;
        };
        for (const Deed& deed :
             {Deed{"Heal", "mend", "heal_mob", false}, Deed{"Respawn", "refresh", "respawn_mob", false},
              Deed{"Return to spawn", "home", "teleport_player", true}}) {
            auto& button = add<Button>(deed.name, [&console, action = deed.action] {
                console.reader_.act(action, console.kind(), console.chosen_);
            });
            button.set_mark("ui_role", "live");
            set_picture(button, deed.icon);
            actions.push_back({&button, deed.for_players});
        }
    }

    engine::DropDown& selector;
    Button& refresh;
    StateLine& line;
    EntryTotals& totals;
    MapChart& chart;
    engine::Tabs& tabs;
    engine::ScrollArea& list_area;
    EntryList& list;
    engine::ScrollArea& details_area;
    EntryDetails& details;
    engine::Label &warning, &target;  // before the actions
    struct Action {
        Button* button;
        bool for_players;
    };
    std::vector<Action> actions;

    void fit();  // the device

private:
    double points(double length) const { return interface_.theme.points(length); }
    double measure_width() const override { return 0; }
    double measure_height(double) const override { return 0; }
    void arrange() override;
    void arrange_head(Rect& free, bool in_a_row);
    void arrange_list(Rect free, int detail_lines);
    void arrange_actions(const Rect& row);
    void draw(const engine::Painter& painter) const override;

    const Interface& interface_;
    const Sheet& sheet_;
    std::vector<Button*> tab_buttons_;
    static constexpr double gap = 8, apart = 24, finger = 48;
};

namespace {

Rect cut_top(Rect& free, double height, double gap) {
    const Rect cut{free.x, free.y, free.width, height};
    free.y += height + gap;
    free.height = std::max(0.0, free.height - height - gap);
    return cut;
}

}  // namespace

// Fingers need room, and their letters are large: what takes too much of it on a small screen is left out or smaller.
void MapConsole::Board::fit() {
    const DesignTheme& theme = interface_.theme;
    const bool small = sheet_.shape() != Sheet::Shape::desktop || interface_.display.size().x < points(1200);
    refresh.set_text(small ? "" : "Refresh");
    selector.restyle().font = theme.fonts().text;
    for (engine::Label* label : {&warning, &target}) {
        label->restyle().font = theme.fonts().small;
        label->restyle().font_size = theme.small_font();
    }
    tabs.set_gap(small ? 4 : theme.points(gap));
    for (Button* tab : tab_buttons_) {
        engine::Look& look = tab->restyle();
        look.font = small ? theme.fonts().text : nullptr;
        look.font_size = small ? std::optional(theme.small_font()) : std::nullopt;
        for (const auto state : {&engine::Look::normal, &engine::Look::hover, &engine::Look::pressed}) {
            look.*state = nullptr;
            if (!small) continue;
            const auto narrow = tab->look(state).copy();
            narrow->margins = {4, 4, 4, 4};
            look.*state = narrow;
        }
    }
}

void MapConsole::Board::arrange() {
    Rect free{0, 0, size().x, size().y};
    const double around = points(2 * gap);
    if (sheet_.shape() == Sheet::Shape::desktop) {
        arrange_head(free, true);
        give(totals, cut_top(free, totals.least_height(free.width), points(gap)));
        Rect left = free;
        left.width = std::floor(std::min(free.height, free.width * 0.45));
        give(chart, left);
        free.x += left.width + around;
        free.width -= left.width + around;
        return arrange_list(free, 6);
    }
    const bool upright = sheet_.shape() == Sheet::Shape::upright;
    Rect head = free;
    if (!upright) head.width = std::floor(free.width * 0.48);
    arrange_head(head, false);
    const bool low = free.height < points(600);  // then the list matters more than the chart
    const double numbers = points(96);           // beside the chart
    if (upright)
        head = cut_top(head, std::max(totals.least_height(numbers), std::floor(head.height * (low ? 0.26 : 0.36))),
                       points(gap));
    give(chart, {head.x, head.y, head.width - numbers - around, head.height});
    give(totals, {head.right() - numbers, head.y, numbers, head.height});
    if (upright)
        free = {0, head.bottom() + points(gap), free.width, free.height - head.bottom() - points(gap)};
    else
        free = {head.right() + around, 0, free.width - head.right() - around, free.height};
    arrange_list(free, upright && !low ? 4 : 3);
}

void MapConsole::Board::arrange_head(Rect& free, bool in_a_row) {
    const Rect row = cut_top(free, points(finger), points(gap));
    const double button = std::max(refresh.least_width(), points(finger)), most = row.width - button - points(gap),
                 wide = in_a_row ? std::min(most, std::max(selector.least_width(), points(400))) : most;
    give(selector, {row.x, row.y, wide, row.height});
    give(refresh, {row.x + wide + points(gap), row.y, button, row.height});
    const double x = wide + button + points(3 * gap), room = row.width - x, high = line.least_height(room);
    if (in_a_row && room > points(200) && high <= row.height)
        give(line, {row.x + x, row.y + std::floor((row.height - high) / 2), room, high});
    else
        give(line, cut_top(free, line.least_height(free.width), points(gap)));
}

void MapConsole::Board::arrange_list(Rect free, int detail_lines) {
    const double inside = 8;
    const double lines = std::ceil(details.lettering().line_height()) * detail_lines + 2 * inside;
    give(tabs, cut_top(free, points(finger), points(gap)));
    const double foot = points(finger + gap), most = free.height - foot - lines - points(gap);
    give(list_area, cut_top(free, most, points(gap)).grown(-4));
    give(details_area, cut_top(free, lines, points(gap)).grown(-inside));
    arrange_actions(free);
}

// Apart from one another, and whom they are about before them.
void MapConsole::Board::arrange_actions(const Rect& row) {
    double right = row.right();
    for (auto action = actions.rbegin(); action != actions.rend(); ++action) {
        Button& button = *action->button;
        if (!button.visible()) continue;
        const double width = std::max(button.least_width(), points(110));
        give(button, {right - width, row.y, width, row.height});
        right -= width + points(apart);
    }
    const double width = std::max(0.0, right - row.x), high = warning.least_height(width);
    if (!warning.visible()) return give(target, {row.x, row.y, width, row.height});
    const double top = row.y + std::floor((row.height - 2 * high) / 2);
    give(warning, {row.x, top, width, high});
    give(target, {row.x, top + high, width, high});
}

void MapConsole::Board::draw(const engine::Painter& painter) const {
    engine::Painter pen = painter;
    const Palette& colors = interface_.theme.palette();
    for (const auto& [area, around] : {std::pair{&list_area, 4}, {&details_area, 8}}) {
        const Rect well = area->rect().grown(around);
        pen.rect(well, colors.edge);
        pen.frame(well, colors.raised, 2);
    }
}

MapConsole::MapConsole(engine::Ui& ui, const Interface& interface, WorldConnection& connection, const MasterGate& gate,
                       MapReader::Policy policy)
    : gate_(gate),
      reader_(connection, gate, std::move(policy)),
      sheet_(ui.add<Sheet>(interface, SheetForm{.title = "GM CONTROL SURFACE / MAPS",
                                                .icon = "map",
                                                .width = 1216,
                                                .closer = "",
                                                .master = true,
                                                .fills = true})),
      board_(sheet_->body().add<Board>(*this, interface, *sheet_)) {
    board_.expand({1, 1});
    sheet_->on_close_request = [this] { close(); };
    sheet_->on_fit = [this] {
        board_.fit();
        show_details();
    };
    reader_.on_news = [this] { show(); };
    board_.refresh.on_press = [this] { reader_.refresh(); };
    board_.tabs.on_pick = [this](int tab) { choose_tab(tab); };
    board_.selector.on_pick = [this](const engine::ListItem& item) {
        chosen_.clear();
        reader_.choose(shown_choices_[static_cast<std::size_t>(item.id)].id);
    };
}

void MapConsole::open() {
    if (!gate_.open()) return;
    reader_.open();
    show();
    sheet_->open();
}

void MapConsole::close() {
    reader_.close();
    sheet_->hide();
}

void MapConsole::update(double dt) {
    if (!reader_.is_open()) return;
    if (!gate_.open()) return close();
    reader_.update(dt);
    show_choices();  // once their list is closed
}

void MapConsole::choose_tab(int tab) {
    tab_ = tab;
    chosen_.clear();
    board_.list_area.scroll_to({});
    show();
}

const LiveEntry* MapConsole::chosen() const {
    if (!reader_.map()) return nullptr;
    const std::vector<LiveEntry>& entries = reader_.map()->group(kind()).entries;
    const auto found = std::ranges::find(entries, chosen_, &LiveEntry::id);
    return found == entries.end() ? nullptr : &*found;
}

void MapConsole::show() {
    const LiveMap* map = reader_.map() ? &*reader_.map() : nullptr;
    board_.line.say(reader_.state(), reader_.words());
    board_.totals.show(map);
    board_.chart.present(map, chosen_, reader_.sure());
    board_.list.show(kind(), map ? map->group(kind()).entries : std::vector<LiveEntry>(), chosen_, reader_.sure());
    show_choices();
    show_details();
}

void MapConsole::show_details() {
    const LiveEntry* entry = chosen();
    const auto words = [&]() -> std::string {
        if (!reader_.map())
            return reader_.state() == StateLine::State::busy ? "Loading selected map…" : "Map data unavailable.";
        const LiveMap::Group& group = reader_.map()->group(kind());
        if (entry) return entry->details;
        if (group.entries.empty()) return "No active entries on this map.";
        const auto listed = static_cast<std::int64_t>(group.entries.size());
        if (chosen_.empty() && group.count > listed)
            return fmt::format("Showing {} of {} entries; list is bounded.", listed, group.count);
        return "Select a server actor to inspect it.";
    };
    board_.details.set_text(words());
    const bool of_players = kind() == LiveKind::player, of_mobs = kind() == LiveKind::mob || kind() == LiveKind::boss;
    for (const Board::Action& action : board_.actions) {
        action.button->set_visible(action.for_players ? of_players : of_mobs);
        action.button->set_enabled(entry && reader_.sure());
    }
    const bool acts = entry && (of_players || of_mobs);
    board_.warning.set_visible(acts && sheet_->shape() == Sheet::Shape::desktop);  // else the gold rims say it
    board_.target.set_text(acts ? "On " + entry->name : "");
}

// An open list of maps stays as it is until one is chosen.
void MapConsole::show_choices() {
    if (board_.selector.menu() || !reader_.map()) return;
    const auto at = std::ranges::find(reader_.choices(), reader_.chosen(), &MapReader::Choice::id);
    const int selected = at == reader_.choices().end() ? -1 : static_cast<int>(at - reader_.choices().begin());
    if (shown_choices_ != reader_.choices()) {
        shown_choices_ = reader_.choices();
        std::vector<engine::ListItem> items;
        for (const MapReader::Choice& choice : shown_choices_)
            items.push_back({.text = choice.label, .id = static_cast<int>(items.size())});
        board_.selector.set_items(std::move(items), selected);
    } else if (board_.selector.selected() != selected) {
        board_.selector.select(selected);
    }
}

}  // namespace game
