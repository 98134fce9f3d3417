#pragma once
// The map while somebody works on it: strokes of a brush, each undone as one, whole documents put in its place, and
// drafts among the player's own files. Nothing of it reaches the world. Whoever edits has to be allowed to at every
// single step.
#include <functional>

#include "engine/base/clock.h"
#include "engine/files/files.h"
#include "game/render/map_document.h"

namespace game {

struct Brush {
    enum class Layer { ground, decoration, corner };
    Layer layer = Layer::ground;
    std::string asset;  // of the layer's list; corners need none
    int turn = 0;       // quarters; of a corner the view that it leads to
    int size = 1;       // 1 to 3: squares of 1, 3 and 5 cells on a side; corners are always single
    bool erases = false;

    engine::Rect area(int x, int z) const;  // the cells of the map that it covers there
};

class MapDraft {
public:
    static constexpr std::size_t most_steps = 40;

    MapDraft(const MapCatalog& catalog, MapDocument document, std::function<bool()> permission,
             engine::UserFiles& files, const engine::Clock& clock);

    const MapDocument& document() const { return document_; }
    const MapCatalog& catalog() const { return catalog_; }
    const MapDocument* before_last_step() const;  // what one undo would bring back; null: nothing
    bool can_redo() const { return !future_.empty(); }
    bool saved() const { return saved_revision_ == document_.revision; }

    // A stroke lasts from the press to the release, and is a single step. One without effect is none.
    engine::Result<void> begin_stroke();
    bool stamp(int x, int z, const Brush& brush);  // false: it doesn't work there
    bool end_stroke();

    engine::Result<void> undo(), redo();
    engine::Result<void> replace(MapDocument document);
    engine::Result<void> replace(std::string_view text);  // of a document
    engine::Result<void> save();
    engine::Result<void> load_latest();

private:
    engine::Result<void> allowed() const;  // to change the whole document now
    engine::Result<void> step(std::vector<MapDocument>& from, std::vector<MapDocument>& to, const char* nothing);
    void keep(MapDocument before);
    void place(int x, int z, const Brush& brush);
    void turn_view(int x, int z, const Brush& brush);

    const MapCatalog& catalog_;
    const std::function<bool()> permission_;
    engine::UserFiles& files_;
    const engine::Clock& clock_;

    MapDocument document_;
    std::int64_t revision_, saved_revision_;  // the first only grows
    std::vector<MapDocument> history_, future_;
    std::optional<MapDocument> stroke_before_;
};

}  // namespace game
