/*
 * Keeps one map document in memory and changes it by strokes, undo, redo and whole replacements,
 * with drafts written to the player's files. begin_stroke copies the document, stamps change the
 * live one, and end_stroke files the copy in history_ if anything differs. Changes to the whole
 * document, saving and loading first pass allowed(), which refuses them during a stroke. An
 * accepted change takes a fresh number from revision_, and saved() compares it with the number
 * noted at the last save or load.
 */
#include "game/masters/map_draft.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/utf8.h"

namespace game {

using engine::Error;
using engine::Result;

namespace {

// The file at latest holds a bare file name; load_latest puts the folder in front of it again.
constexpr char folder[] = "pixel-landscape-v1/drafts/", latest[] = "pixel-landscape-v1/drafts/latest-v1.txt";
constexpr std::string_view draft_start = "start-", draft_end = ".json";

// Where something stands in a list sorted by cells, or has to be put.
template <class Placed>
auto place_of(std::vector<Placed>& placed, int x, int z) {
    // A binary search, so the list has to be in the order of cell() already. It gives the first
    // entry whose cell isn't smaller, or end() if there is none.
    return std::ranges::lower_bound(placed, MapDocument::cell(x, z), {},
                                    [](const Placed& p) { return MapDocument::cell(p.x, p.z); });
}

template <class Placed>
bool is_at(const std::vector<Placed>& placed, typename std::vector<Placed>::const_iterator found, int x, int z) {
    // place_of may give end() or a neighbour further on, so the cell itself is compared, after the
    // test for end().
    return found != placed.end() && found->x == x && found->z == z;
}

template <class Placed>
void remove(std::vector<Placed>& placed, int x, int z) {
    if (const auto found = place_of(placed, x, z); is_at(placed, found, x, z)) placed.erase(found);
}

template <class Placed>
void put(std::vector<Placed>& placed, Placed thing) {
    // One search serves both cases: a thing in the same cell is replaced, otherwise the new one
    // goes in just there. So the list stays sorted, with one entry to a cell.
    const auto found = place_of(placed, thing.x, thing.z);
    if (is_at(placed, found, thing.x, thing.z))
        *found = std::move(thing);
    else
        placed.insert(found, std::move(thing));
}

bool is_draft(std::string_view name) {
    // load_latest appends this name to the folder, so one with a slash or backslash is refused, as
    // it could lead elsewhere. "start-12-34.json" passes.
    return name.find_first_of("/\\") == name.npos && name.starts_with(draft_start) && name.ends_with(draft_end);
}

}  // namespace

engine::Rect Brush::area(int x, int z) const {
    // Size 3 reaches 2 cells each way: at x = 10 it covers 8 to 12, 5 cells. Near an edge the
    // intersection cuts off what lies outside the map. For corners the size is ignored.
    const double reach = layer == Layer::corner ? 0 : size - 1;
    return engine::Rect{x - reach, z - reach, 2 * reach + 1, 2 * reach + 1}.intersection(MapDocument::area);
}

MapDraft::MapDraft(const MapCatalog& catalog, MapDocument document, std::function<bool()> permission,
                   engine::UserFiles& files, const engine::Clock& clock)
    : catalog_(catalog),
      permission_(std::move(permission)),
      files_(files),
      clock_(clock),
      document_(std::move(document)),
      revision_(document_.revision),
      saved_revision_(document_.revision) {}

const MapDocument* MapDraft::before_last_step() const {
    // During a stroke the last step is the stroke itself, which isn't in history_ yet.
    if (stroke_before_) return &*stroke_before_;
    return history_.empty() ? nullptr : &history_.back();
}

Result<void> MapDraft::allowed() const {
    if (!permission_()) return Error{"Game Master required for landscape authoring"};
    if (stroke_before_) return Error{"A stroke is under way"};
    return {};
}

// Needs document_ to hold the new state already, since it numbers that one. The 41st step pushes
// out the oldest, and what could be redone is dropped because it followed from another state.
void MapDraft::keep(MapDocument before) {
    history_.push_back(std::move(before));
    if (history_.size() > most_steps) history_.erase(history_.begin());
    future_.clear();
    document_.revision = ++revision_;
}

// ---- Strokes

Result<void> MapDraft::begin_stroke() {
    // A second press during a stroke keeps the first copy, so the whole still undoes as one step.
    if (stroke_before_) return {};
    if (auto fine = allowed(); !fine) return fine;
    stroke_before_ = document_;
    return {};
}

bool MapDraft::stamp(int x, int z, const Brush& brush) {
    // Permission is asked again for each stamp, as it can end between press and release.
    if (!stroke_before_ || !permission_() || !MapDocument::holds(x, z)) return false;
    if (brush.layer == Brush::Layer::corner)
        turn_view(x, z, brush);
    else if (const auto& assets = brush.layer == Brush::Layer::ground ? catalog_.ground : catalog_.decoration;
             brush.erases || std::ranges::count(assets, brush.asset) > 0)
        place(x, z, brush);
    else
        return false;
    return true;
}

void MapDraft::place(int x, int z, const Brush& brush) {
    const engine::Rect area = brush.area(x, z);
    // Ground is stored as an index into the catalog, and erasing sets it to 0, the first tile.
    // Decorations are taken out of their list instead.
    const auto tile = brush.erases ? 0 : std::ranges::find(catalog_.ground, brush.asset) - catalog_.ground.begin();
    for (int j = static_cast<int>(area.y); j < area.bottom(); ++j)
        for (int i = static_cast<int>(area.x); i < area.right(); ++i)
            if (brush.layer == Brush::Layer::ground)
                document_.ground[MapDocument::cell(i, j)] = static_cast<std::uint16_t>(tile);
            else if (brush.erases)
                remove(document_.decorations, i, j);
            else
                put(document_.decorations, {brush.asset, i, j, brush.turn});
}

void MapDraft::turn_view(int x, int z, const Brush& brush) {
    auto& corners = document_.corners;
    if (brush.erases) return remove(corners, x, z);
    // The limit holds for new corners; one that stands in this cell can still be changed when the
    // list is full. The last value is the quarter before the turn: 0 gives 3, 2 gives 1.
    if (corners.size() < MapDocument::most_corners || is_at(corners, place_of(corners, x, z), x, z))
        put(corners, Corner{x, z, brush.turn, (brush.turn + 3) % 4});
}

bool MapDraft::end_stroke() {
    if (!stroke_before_) return false;
    // The stroke is over from here on, whatever the outcome.
    MapDocument before = *std::exchange(stroke_before_, {});
    // Without permission at the release the whole stroke is taken back, and the comparison below
    // then reports no step.
    if (!permission_()) document_ = before;
    if (document_ == before) return false;
    keep(std::move(before));
    return true;
}

// ---- Whole documents

Result<void> MapDraft::step(std::vector<MapDocument>& from, std::vector<MapDocument>& to, const char* nothing) {
    if (auto fine = allowed(); !fine) return fine;
    if (from.empty()) return Error{nothing};
    // The current document goes to the other list as the last of this one takes its place, so undo
    // and redo are the same move in opposite directions.
    to.push_back(std::exchange(document_, std::move(from.back())));
    from.pop_back();
    // A document that comes back gets a new number too: saved at 5, changed to 6 and undone, it is
    // 7 and counts as unsaved.
    document_.revision = ++revision_;
    return {};
}

Result<void> MapDraft::undo() { return step(history_, future_, "Nothing to undo"); }
Result<void> MapDraft::redo() { return step(future_, history_, "Nothing to redo"); }

Result<void> MapDraft::replace(MapDocument document) {
    if (auto fine = allowed(); !fine) return fine;
    // The exchange happens before keep() runs, so keep() files the old document and numbers the
    // new one, whatever revision that brought along.
    keep(std::exchange(document_, std::move(document)));
    return {};
}

Result<void> MapDraft::replace(std::string_view text) {
    if (auto fine = allowed(); !fine) return fine;
    const auto json = engine::parse_json(text);
    // Text that isn't JSON goes on as an empty value, so MapDocument::read judges it like any
    // other content.
    auto read = MapDocument::read(json ? *json : engine::Json(), catalog_);
    if (!read) return Error{read.error()};
    return replace(*std::move(read));
}

// ---- Drafts among the player's files. The newest is pointed at once it is whole.

Result<void> MapDraft::save() {
    if (auto fine = allowed(); !fine) return fine;
    const std::string name = fmt::format("{}{}-{}{}", draft_start, clock_.unix_msec(), clock_.ticks_usec(), draft_end);
    if (files_.has(folder + name)) return Error{"Draft filename collision"};
    // The draft is written before the pointer. If this fails, the pointer still names the draft
    // before it.
    if (const auto written = files_.write(folder + name, engine::as_bytes(document_.write(catalog_))); !written) {
        using enum engine::WriteResult::Failure;
        return Error{written.failure() == no_folder   ? "Cannot create draft directory"
                     : written.failure() == not_begun ? "Cannot save draft"
                                                      : "Draft write failed"};
    }
    if (!files_.write(latest, engine::as_bytes(name))) return Error{"Cannot save draft pointer"};
    // Noted after both writes, so a failed pointer leaves the document unsaved.
    saved_revision_ = document_.revision;
    return {};
}

Result<void> MapDraft::load_latest() {
    if (auto fine = allowed(); !fine) return fine;
    const auto pointer = files_.read(latest);
    if (!pointer) return Error{"No saved draft yet"};
    const std::string name(engine::trimmed(engine::text_view(*pointer)));
    if (!is_draft(name)) return Error{"Invalid draft reference"};
    const auto draft = files_.read(folder + name);
    // A draft that can't be read is passed on as empty text. One that loads becomes a step like
    // any replacement and can be undone.
    if (auto fine = replace(draft ? engine::text_view(*draft) : std::string_view()); !fine) return fine;
    // replace() has just given the document a new number, which now counts as the saved one.
    saved_revision_ = document_.revision;
    return {};
}

}  // namespace game
