#pragma once
// The game's public documents: about it, legal, support. Each is read only if it is the one that was pinned.
#include "engine/files/files.h"
#include "engine/ui/document.h"

namespace game {

struct Information {
    struct Document {
        std::string id, label, title, version_line;
        std::vector<engine::TextRun> text;
        std::vector<std::string> actions;  // ids
    };
    struct Action {
        std::string id, label, url;
    };
    struct FooterItem {
        std::string label, document;
    };

    std::string product, support_address;
    std::string wallet_notice;  // where one can sign in with a wallet
    std::vector<Document> documents;
    std::vector<Action> actions;
    double width = 0;  // points

    std::vector<FooterItem> footer;  // of the sign-in
    double footer_gap = 0, footer_font_size = 0, footer_height = 0, separator_alpha = 0;
    double frame_height = 0;  // of the sign-in around it, at most

    // `platform` is one of those that the document names, or any other.
    static engine::Result<Information> load(const engine::Package& package, std::string_view platform = {});
    const Document* find(std::string_view id) const;
};

}  // namespace game
