#include "game/ui/information_viewer.h"

#include "engine/ui/ui.h"

namespace game {

using engine::Button;
using engine::Label;

InformationViewer::InformationViewer(engine::Services& services, const Interface& interface, Information information)
    : services_(services),
      interface_(interface),
      information_(std::move(information)),
      resized_(services.display.changed.connect([this] {
          if (window_) fit();
      })) {}

void InformationViewer::open(std::string_view document_id) {
    if (!information_.find(document_id)) return;
    if (!window_) build();
    show_document(document_id);
    fit();
    window_->show();
}

void InformationViewer::build() {
    window_ = services_.ui.add<engine::Window>(information_.product + " · About, Legal & Support");
    auto& panel = window_->add<engine::Panel>();
    panel.fill();
    const Palette& colors = interface_.theme.palette();
    const auto ground = interface_.theme.box(colors.paper, colors.edge, true);
    const double padding = information_.padding;
    ground->margins = {padding, padding, padding, padding};
    panel.restyle().panel = ground;
    auto& column = panel.add<engine::Column>(information_.gap);

    auto& top = column.add<engine::Row>(information_.gap);
    title_ = &top.add<Label>();
    title_->set_wrap(true);
    title_->expand({1, 0});
    title_->restyle().font_size = information_.title_size;
    title_->restyle().font = interface_.theme.fonts().title;
    close_ = &top.add<Button>("Close", [this] { window_->hide(); });
    window_->set_first_focus(*close_);

    auto& chapters = column.add<engine::Flow>(8);
    for (const auto& document : information_.documents)
        documents_.push_back(&chapters.add<Button>(document.label, [this, &document] { show_document(document.id); }));
    version_ = &column.add<Label>();
    version_->set_wrap(true);
    version_->restyle().font_size = 14;

    area_ = &column.add<engine::ScrollArea>();
    area_->expand({0, 1});
    text_ = &area_->content().add<engine::Document>();
    text_->restyle().font_size = information_.body_size;

    auto& ways = column.add<engine::Flow>(8);
    for (const auto& action : information_.actions)
        actions_.push_back(&ways.add<Button>(action.label, [this, &action] { request_external(action.id); }));
    status_ = &column.add<Label>();
    status_->set_wrap(true);
    status_->restyle().font_size = 14;
}

void InformationViewer::fit() {
    const engine::Vec2 view = services_.display.size();
    const double around = 2 * information_.margin;
    window_->attach({0.5, 0.5}, {},
                    {std::floor(std::min(information_.width, std::max(1.0, view.x - around))),
                     std::floor(std::min(information_.height, std::max(1.0, view.y - around)))});
}

void InformationViewer::show_document(std::string_view document_id) {
    const Information::Document* document = information_.find(document_id);
    if (!document || !window_) return;
    title_->set_text(document->title);
    version_->set_text(document->version_line);
    text_->set_runs(document->text);
    area_->scroll_to({});
    for (std::size_t i = 0; i < documents_.size(); ++i)
        documents_[i]->set_enabled(&information_.documents[i] != document);
    for (std::size_t i = 0; i < actions_.size(); ++i) {
        const auto& offered = document->actions;
        actions_[i]->set_visible(std::find(offered.begin(), offered.end(), information_.actions[i].id) !=
                                 offered.end());
    }
    status_->set_visible(false);
}

void InformationViewer::request_external(std::string_view action_id) {
    for (const auto& action : information_.actions) {
        if (action.id != action_id) continue;
        const bool mail = action.url.starts_with("mailto:");
        if (!mail && !action.url.starts_with("https://")) return;
        services_.host.open_link(action.url);
        status_->set_text(mail ? "Opened your email app. Review and send the draft yourself."
                               : "Opened the project website.");
        status_->set_visible(true);
    }
}

}  // namespace game
