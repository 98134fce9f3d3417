#pragma once
// The map as text, to take along or to put another in its place.
#include "engine/ui/text_field.h"
#include "game/masters/map_draft.h"
#include "game/ui/sheet.h"

namespace game {

class MapTextDialog {
public:
    MapTextDialog(engine::Services& services, const Interface& interface, MapDraft& draft,
                  std::function<void()> on_import);
    void open();
    void close() { sheet_->hide(); }

private:
    void import_text();

    MapDraft& draft_;
    const std::function<void()> on_import_;
    engine::Owned<Sheet> sheet_;
    engine::TextEdit& text_;
};

}  // namespace game
