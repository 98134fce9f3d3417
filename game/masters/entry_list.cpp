#include "game/masters/entry_list.h"

#include <fmt/format.h>

namespace game {

using engine::Lettering;
using engine::Painter;
using engine::Vec2;

namespace {

constexpr double sign = 18, near = 6, apart = 16, line = 24;  // of the totals; the last in points

}  // namespace

EntryList::EntryList(const Interface& interface, const LiveSigns& signs,
                     std::function<void(const std::string&)> on_choose)
    : interface_(interface), signs_(signs) {
    on_pick = [this, tell = std::move(on_choose)](const engine::ListItem& item) {
        tell(std::string(entries_[static_cast<std::size_t>(item.id)].id));
    };
}

void EntryList::show(LiveKind kind, const std::vector<LiveEntry>& entries, std::string_view chosen, bool sure) {
    if (kind != kind_ || sure != sure_ || entries != entries_) {
        if (kind == kind_) keep_in_place(entries);
        kind_ = kind;
        sure_ = sure;
        entries_ = entries;
        std::vector<engine::ListItem> items;
        for (const LiveEntry& entry : entries_)
            items.push_back(
                {.text = entry.name, .id = static_cast<int>(items.size()), .icon = signs_.icon(kind, !sure)});
        set_items(std::move(items));
    }
    const auto at = std::ranges::find(entries_, chosen, &LiveEntry::id);
    if (const int index = at == entries_.end() ? -1 : static_cast<int>(at - entries_.begin()); index != selected())
        select(index);
}

bool EntryList::key(const engine::KeyEvent& event) {
    const int before = selected();
    const bool used = List::key(event);
    if (selected() != before) on_pick(items()[static_cast<std::size_t>(selected())]);
    return used;
}

// Who comes or goes above the rows in sight doesn't move them.
void EntryList::keep_in_place(const std::vector<LiveEntry>& now) {
    engine::ScrollArea* const area = engine::ScrollArea::around(*this);
    if (!area || entries_.empty() || area->offset().y <= 0) return;
    const double height = size().y / static_cast<double>(entries_.size());
    const auto first =
        std::min(entries_.size() - 1, static_cast<std::size_t>(area->offset().y / std::max(1.0, height)));
    const auto still = std::ranges::find(now, entries_[first].id, &LiveEntry::id);
    if (still == now.end()) return;
    const auto moved = still - now.begin() - static_cast<std::ptrdiff_t>(first);
    if (moved != 0) area->scroll_to(area->offset() + Vec2{0, height * static_cast<double>(moved)});
}

void EntryList::draw(const Painter& painter) const {
    Painter pen = painter;
    const double height = size().y / std::max(1.0, static_cast<double>(entries_.size()));
    for (std::size_t i = 1; i < entries_.size(); i += 2)
        pen.rect({0, static_cast<double>(i) * height, size().x, height},
                 interface_.theme.palette().raised.faded(0.35f));
}

double EntryList::draw_row(Painter pen, int index, Vec2 size) const {
    const LiveEntry& entry = entries_[static_cast<std::size_t>(index)];
    const Palette& colors = interface_.theme.palette();
    const Lettering small{interface_.theme.fonts().small, interface_.theme.small_font(), {}, 0, global_scale()};
    const Lettering names = lettering();  // on whose line the numbers stand
    const double top = std::floor((size.y - names.line_height()) / 2) + std::round(names.ascent() - small.ascent()),
                 gap = 12;
    double right = size.x - gap;
    const auto write = [&](const std::string& words, double width, engine::Color color) {
        small.draw(pen, words, {std::floor(right - small.width(words)), top}, color);
        right -= width;
    };
    const bool wide = size.x > 24 * names.line_height();
    if (entry.place && wide) {
        const double column = small.width("X -20000.0") + gap;
        write(fmt::format("Z {:.1f}", entry.place->y), column, colors.muted);
        write(fmt::format("X {:.1f}", entry.place->x), column + gap, colors.muted);
    }
    if (entry.max_health <= 0) return size.x - right;
    write(wide ? fmt::format("{:.0f}", entry.health) : fmt::format("{:.0f} / {:.0f}", entry.health, entry.max_health),
          small.width(wide ? "00000" : "0000 / 0000") + gap, colors.ink);
    if (!wide) return size.x - right;
    constexpr double bar = 88, high = 6;
    const double share = std::clamp(entry.health / entry.max_health, 0.0, 1.0), y = std::floor((size.y - high) / 2);
    pen.rect({right - bar, y, bar, high}, colors.hover);
    pen.rect({right - bar, y, std::round(bar * share), high}, !sure_         ? colors.muted
                                                              : share < 0.25 ? engine::Color::rgb(0xef7a5c)
                                                                             : engine::Color::rgb(0x4b8f55));
    return size.x - right + bar + gap;
}

// Details

void EntryDetails::set_text(std::string text) {
    if (text == text_) return;
    text_ = std::move(text);
    lines_.clear();
    for (std::string_view rest = text_; !rest.empty();) {
        const std::size_t end = std::min(rest.find('\n'), rest.size());
        lines_.push_back(rest.substr(0, end));
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    remeasure();
}

int EntryDetails::columns(double width) const { return lines_.size() > 1 && width > 280 ? 2 : 1; }

double EntryDetails::measure_height(double width) const {
    const auto columns = static_cast<std::size_t>(this->columns(width));
    return std::ceil(lettering().line_height()) * static_cast<double>((lines_.size() + columns - 1) / columns);
}

void EntryDetails::draw(const Painter& painter) const {
    const Lettering letters = lettering();
    const Palette& colors = interface_.theme.palette();
    const auto columns = static_cast<std::size_t>(this->columns(size().x)),
               rows = (lines_.size() + columns - 1) / columns;
    const double width = size().x / static_cast<double>(columns), height = std::ceil(letters.line_height());
    for (std::size_t i = 0; i < lines_.size(); ++i) {
        const std::string_view line = lines_[i];
        const Vec2 at{width * static_cast<double>(i / rows), height * static_cast<double>(i % rows)};
        const std::size_t colon = line.find(": ");
        if (colon == std::string_view::npos) {
            letters.draw(painter, letters.shorten(line, width), at, colors.muted);
            continue;
        }
        const std::string_view key = line.substr(0, colon + 1), value = line.substr(colon + 2);
        const double indent = std::ceil(letters.width(key)) + 8;
        letters.draw(painter, key, at, colors.muted);
        letters.draw(painter, letters.shorten(value, width - indent - 4), at + Vec2{indent, 0}, colors.ink);
    }
}

// Totals

void EntryTotals::show(const LiveMap* map) {
    std::string text;
    for (std::size_t i = 0; i < live_kinds; ++i) {
        counts_[i] = map ? fmt::to_string(map->groups[i].count) : "–";
        text += fmt::format("{}{} {}", i == 0 ? "" : "  ·  ", live_kind_names[i], counts_[i]);
    }
    if (text == text_) return;
    text_ = std::move(text);
    redraw();
}

Lettering EntryTotals::letters(const engine::FontRef& font) const {
    return {font, interface_.theme.body_font(), {}, 0, global_scale()};
}

double EntryTotals::width_of(std::size_t kind) const {
    const GameFonts& fonts = interface_.theme.fonts();
    return sign + 2 * near + letters(fonts.text).width(live_kind_names[kind]) +
           letters(fonts.title).width(counts_[kind]);
}

bool EntryTotals::fits(double width) const {
    double used = 0;
    for (std::size_t i = 0; i < live_kinds; ++i) used += width_of(i);
    return used + 4 * apart <= width;
}

double EntryTotals::measure_height(double width) const {
    return interface_.theme.points(line) * (fits(width) ? 1 : live_kinds);
}

void EntryTotals::draw(const Painter& painter) const {
    Painter pen = painter;
    const GameFonts& fonts = interface_.theme.fonts();
    const bool in_a_row = fits(size().x);
    const double high = interface_.theme.points(line);
    double x = 0, y = 0;
    for (std::size_t i = 0; i < live_kinds; ++i) {
        const engine::Icon icon = signs_.icon(static_cast<LiveKind>(i));
        pen.region(icon.texture, icon.source, {x, y + std::floor((high - sign) / 2), sign, sign});
        const auto write = [&](const engine::FontRef& font, std::string_view text, double at, engine::Color color) {
            const Lettering words = letters(font);
            words.draw(painter, text, {std::floor(at), y + std::floor((high - words.line_height()) / 2)}, color);
            return at + words.width(text);
        };
        const double end = write(fonts.text, live_kind_names[i], x + sign + near, interface_.theme.palette().muted);
        const double number = in_a_row ? end + near : size().x - letters(fonts.title).width(counts_[i]);
        write(fonts.title, counts_[i], number, LiveSigns::color(static_cast<LiveKind>(i)));
        if (in_a_row)
            x += width_of(i) + 2 * apart;
        else
            y += high;
    }
}

}  // namespace game
