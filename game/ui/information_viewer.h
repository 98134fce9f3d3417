#pragma once
// Shows the public documents in one window, with the ways to write to the makers.
#include "game/ui/information.h"
#include "game/ui/sheet.h"

namespace game {

class InformationViewer {
public:
    InformationViewer(engine::Services& services, const Interface& interface, Information information);

    void open(std::string_view document_id);  // an unknown one: nothing
    void close() { sheet_.reset(); }
    void show_document(std::string_view document_id);
    void request_external(std::string_view action_id);  // only to mail and to secure pages

    const Information& information() const { return information_; }

private:
    void build();

    engine::Services& services_;
    const Interface& interface_;
    const Information information_;

    engine::Owned<Sheet> sheet_;
    engine::Label* version_ = nullptr;
    engine::Document* text_ = nullptr;
    std::vector<engine::Button*> documents_, actions_;  // in the order of the information
};

}  // namespace game
