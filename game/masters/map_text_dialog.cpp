/*
 * Shows the draft as JSON in a sheet, where it can be copied, edited and imported. open() fills
 * the field from the draft's document, and import_text() passes the text to MapDraft::replace();
 * on success the sheet hides and on_import_ runs.
 */
#include "game/masters/map_text_dialog.h"

#include "engine/ui/ui.h"

namespace game {

namespace {

constexpr char title[] = "Versioned map document";

}  // namespace

MapTextDialog::MapTextDialog(engine::Services& services, const Interface& interface, MapDraft& draft,
                             std::function<void()> on_import)
    : draft_(draft),
      on_import_(std::move(on_import)),
      sheet_(services.ui.add<Sheet>(
          interface,
          SheetForm{.title = title, .width = 640, .closer = "OK", .closer_for = Purpose::confirm, .master = true})),
      text_(sheet_->body().add<engine::TextEdit>()) {
    text_.set_accessible_name("Map JSON");
    text_.set_minimum_size({0, interface.theme.points(interface.theme.mobile() ? 160 : 290)});
    // Copies what stands in the field, edits included, not the draft. The host is held by
    // reference and has to outlive the sheet.
    sheet_->add_button(
        "Copy JSON", [this, &host = services.host] { host.set_clipboard(std::string(text_.text())); }, "Copy");
    sheet_->add_button(
        "Import JSON", [this] { import_text(); }, "Import");
}

void MapTextDialog::open() {
    // A failed import leaves its error in the title and message, so both are reset.
    sheet_->set_title(title);
    sheet_->say({});
    text_.set_text(draft_.document().write(draft_.catalog()));
    sheet_->open();
    text_.key({.key = engine::Key::home, .pressed = true, .control = true});  // it begins above
}

void MapTextDialog::import_text() {
    // After an error the sheet stays open with the text as typed, and the draft is unchanged.
    if (const auto fine = draft_.replace(text_.text()); !fine) {
        sheet_->set_title(fine.error());
        if (sheet_->shape() != Sheet::Shape::desktop) sheet_->say(fine.error(), Tone::warning);  // the title is short
        return;
    }
    sheet_->hide();
    on_import_();
}

}  // namespace game
