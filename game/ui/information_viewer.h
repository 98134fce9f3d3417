#pragma once
// Shows the public documents in one window, with the ways to write to the makers.
#include "engine/ui/scroll_area.h"
#include "game/ui/information.h"
#include "game/ui/interface.h"

namespace game {

class InformationViewer {
public:
    InformationViewer(engine::Services& services, const Interface& interface, Information information);

    void open(std::string_view document_id);  // an unknown one: nothing
    void close() { window_.reset(); }
    void show_document(std::string_view document_id);
    void request_external(std::string_view action_id);  // only to mail and to secure pages

    const Information& information() const { return information_; }

private:
    void build();
    void fit();

    engine::Services& services_;
    const Interface& interface_;
    const Information information_;

    engine::Owned<engine::Window> window_;
    engine::Label *title_ = nullptr, *version_ = nullptr, *status_ = nullptr;
    engine::Button* close_ = nullptr;
    engine::ScrollArea* area_ = nullptr;
    engine::Document* text_ = nullptr;
    std::vector<engine::Button*> documents_, actions_;  // in the order of the information
    engine::Connection resized_;
};

}  // namespace game
