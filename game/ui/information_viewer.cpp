#include "game/ui/information_viewer.h"

#include <fmt/format.h>

#include "engine/ui/ui.h"

namespace game {

using engine::Button;
using engine::Label;

InformationViewer::InformationViewer(engine::Services& services, const Interface& interface, Information information)
    : services_(services), interface_(interface), information_(std::move(information)) {}

void InformationViewer::open(std::string_view document_id) {
    if (!information_.find(document_id)) return;
    if (!sheet_) build();
    show_document(document_id);
    sheet_->open();
}

void InformationViewer::build() {
    sheet_ = services_.ui.add<Sheet>(interface_, SheetForm{.title = information_.product + " · About, Legal & Support",
                                                           .width = information_.width});
    documents_.clear(), actions_.clear();  // those of a sheet that was closed are gone
    auto& chapters = sheet_->aside().add<engine::Flow>();
    for (const auto& document : information_.documents)
        documents_.push_back(&chapters.add<Button>(document.label, [this, &document] { show_document(document.id); }));

    engine::Column& body = sheet_->body();
    text_ = &body.add<engine::Document>();
    auto& ways = body.add<engine::Flow>();
    for (const auto& action : information_.actions)
        actions_.push_back(&ways.add<Button>(action.label, [this, &action] { request_external(action.id); }));
    version_ = &add_words(body, "", Tone::quiet);
    sheet_->each([this](engine::Control& part) {
        if (!part.mark("closes").empty()) sheet_->set_first_focus(part);  // for those without a mouse
    });
}

void InformationViewer::show_document(std::string_view document_id) {
    const Information::Document* document = information_.find(document_id);
    if (!document || !sheet_) return;
    sheet_->set_title(document->title);
    version_->set_text(document->version_line);
    text_->set_runs(document->text);
    sheet_->area().scroll_to({});
    for (std::size_t i = 0; i < documents_.size(); ++i)
        documents_[i]->set_enabled(&information_.documents[i] != document);
    for (std::size_t i = 0; i < actions_.size(); ++i) {
        const auto& offered = document->actions;
        actions_[i]->set_visible(std::find(offered.begin(), offered.end(), information_.actions[i].id) !=
                                 offered.end());
    }
    sheet_->say({});
}

void InformationViewer::request_external(std::string_view action_id) {
    constexpr std::string_view mail = "mailto:";
    for (const auto& action : information_.actions) {
        if (action.id != action_id) continue;
        const bool writes = action.url.starts_with(mail);
        if (!writes && !action.url.starts_with("https://")) return;
        if (!services_.host.open_link(action.url))
            sheet_->say(fmt::format("Could not open an app. Contact {} directly.", information_.support_address),
                        Tone::warning);
        else
            sheet_->say(writes ? "Opened your email app. Review and send the draft yourself."
                               : "Opened the project website.");
    }
}

}  // namespace game
