/*
 * Lists the maps of a music library, each with a name and a line of playlist, gain and "Apply".
 * show() builds the rows anew; moving a control merely marks its row through mark(), and "Apply"
 * hands the result of wanted() to on_apply_. The selected number of a drop-down is an index into
 * playlists_, so choices and playlists_ have to be filled in the same order.
 */
#include "game/masters/map_music.h"

#include "engine/ui/list.h"
#include "engine/ui/number_field.h"

namespace game {
namespace {

constexpr double quietest = -40;  // dB

}  // namespace

// What a map plays, how loud, and the button that makes it so. The last two go below where there is little room.
class MapMusic::Line final : public engine::Control {
public:
    Line(const Interface& interface, std::vector<engine::ListItem> choices, int selected, double gain_db,
         const std::function<void()>& on_change, std::function<void()> on_apply)
        : playlist(&add<engine::DropDown>(std::move(choices), selected, [on_change](const auto&) { on_change(); })),
          gain(&add<engine::NumberField>(quietest, 0, 1, gain_db, [on_change](double) { on_change(); })),
          apply(&add<engine::Button>("Apply", std::move(on_apply))),
          interface_(interface) {
        fit();
    }
    void fit() {
        // Hides whatever the number field has besides its text field, except on mobile.
        for (const auto& part : gain->children())
            if (part.get() != &gain->field()) part->set_visible(interface_.theme.mobile());  // a mouse has a wheel
    }

    engine::DropDown* const playlist;
    engine::NumberField* const gain;
    engine::Button* const apply;

protected:
    double loudness() const { return std::max(gain->least_width(), interface_.theme.points(88)); }
    double below() const { return loudness() + gap + apply->least_width(); }
    // With a playlist of 200, a gain of 88 and a button of 60, one row needs 200 + 6 + 88 + 6 + 60
    // = 360; anything narrower takes two.
    bool folds(double width) const { return width < playlist->least_width() + gap + below(); }
    double measure_width() const override { return std::max(playlist->least_width(), below()); }
    double measure_height(double width) const override {
        // The playlist's height serves for all three controls, so two rows of 30 make 66 with the
        // gap. arrange() relies on the same sums.
        const double row = playlist->least_size().y;
        return folds(width) ? 2 * row + gap : row;
    }
    void arrange() override {
        // With the same sizes at a width of 400, the button starts at 340, the gain at 246, and
        // the playlist gets 240. At 300 it folds: the playlist takes the full width, and below it
        // the gain gets 234 beside the button at 240.
        const bool two = folds(size().x);
        const double row = playlist->least_size().y, second = two ? row + gap : 0,
                     right = size().x - apply->least_width(), middle = two ? 0 : right - gap - loudness();
        give(*playlist, {0, 0, two ? size().x : middle - gap, row});
        give(*gain, {middle, second, right - gap - middle, row});
        give(*apply, {right, second, size().x - right, row});
    }
    void draw_over(const engine::Painter& painter) const override {
        constexpr std::string_view unit = "dB";
        const engine::Lettering letters = lettering();
        // This rectangle is relative to the number field, so the position of gain is added when
        // drawing.
        const engine::Rect field = gain->field().rect();
        engine::Painter pen = painter;
        letters.draw(pen, unit,
                     {gain->rect().x + field.right() - letters.width(unit) - 12,
                      gain->rect().y + std::floor((field.height - letters.line_height()) / 2)},
                     engine::Color::rgb(0x959db2));
    }

private:
    const Interface& interface_;
    static constexpr double gap = 6;
};

MapMusic::MapMusic(const Interface& interface, std::function<void(Map)> on_apply)
    : engine::Column(4), interface_(interface), on_apply_(std::move(on_apply)) {}

void MapMusic::show(const MusicLibrary& library) {
    // The rows point to labels and lines among the children, so both are cleared together. The
    // empty id put first in playlists_ belongs to "Silence".
    clear();
    rows_.clear();
    playlists_ = {""};
    std::vector<engine::ListItem> choices = {{"Silence"}};
    for (const MusicLibrary::Playlist& each : library.playlists) {
        // The size before the push is the new entry's own index: 1 for the first playlist, as
        // "Silence" is 0.
        choices.push_back({each.name, static_cast<int>(choices.size())});
        playlists_.push_back(each.id);
    }
    for (const Map& map : library.maps) {
        const std::size_t number = rows_.size();
        // One more than the place in the library, because "Silence" comes first.
        const int plays = library.place_of(map.playlist) + 1;
        auto& name = add<engine::Label>(map.name);
        // The callbacks keep the row's number and not its address, since rows_ can move its
        // elements as it grows. The row is added after the line, so they may run only once that is
        // done.
        auto& line = add<Line>(
            interface_, choices, plays, map.gain_db, [this, number] { mark(rows_[number]); },
            [this, number] { on_apply_(wanted(rows_[number])); });
        line.playlist->set_accessible_name("Music of " + map.name);
        line.gain->field().set_accessible_name("Gain of " + map.name);
        line.apply->set_accessible_name("Apply to " + map.name);
        rows_.push_back({map, plays, &name, &line});
    }
}

void MapMusic::fit() {
    for (const Row& row : rows_) row.line->fit();
}

// Starts from the map as it was shown, so whatever the controls don't cover is passed on
// unchanged.
MapMusic::Map MapMusic::wanted(const Row& row) const {
    Map map = row.map;
    map.playlist = playlists_[static_cast<std::size_t>(row.line->playlist->selected())];
    map.gain_db = row.line->gain->value();
    return map;
}

// What waits for "Apply" is marked.
void MapMusic::mark(const Row& row) {
    // The map's gain is rounded for the comparison: -7.4 counts as -7, so a field at -7 isn't
    // marked as a change. Going back to the former values takes the mark away.
    const bool waits =
        row.line->playlist->selected() != row.plays || row.line->gain->value() != std::round(row.map.gain_db);
    set_tone(*row.name, waits ? Tone::news : Tone::plain);
    row.line->apply->set_mark("ui_role", waits ? "live" : "");
    row.line->apply->dress();
}

}  // namespace game
