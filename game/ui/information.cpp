#include "game/ui/information.h"

#include <fmt/format.h>

#include "engine/base/digest.h"

namespace game {

using engine::Error;
using engine::JsonReader;
using engine::Result;

namespace {

constexpr std::string_view definition_file = "ports/public-information-v1/definition-v5.json";

struct Guards {
    std::size_t most_documents, most_bytes;
};

Result<Information::Document> read_document(const engine::Package& package, const JsonReader& row, const Guards& guards,
                                            const std::string& build) {
    const std::string path = row["path"].text(), id = row["id"].text();
    const auto file = package.read(path);
    if (!file) return Error{file.error()};
    if (file->size() > guards.most_bytes) return Error{path + " is too long"};
    if (engine::sha256_hex(*file) != row["sha256"].text()) return Error{path + " is not the pinned document"};
    const auto json = engine::parse_json(engine::text_view(*file));
    if (!json) return Error{path + ": " + json.error()};

    const JsonReader read(*json, path);
    if (read["schema"].text() != "brackenfold.public-document.v1") read["schema"].refuse("another kind of document");
    if (read["id"].text() != id) read["id"].refuse("another document");
    Information::Document document{
        .id = id,
        .label = row["label"].text(),
        .title = read["title"].text(),
        .version_line = fmt::format("{} · v{} · Effective {} · Build {}", read["publisher"].text(),
                                    read["version"].integer(), read["effectiveDate"].text(), build)};
    for (const JsonReader& section : read["sections"].items()) {
        document.text.push_back({section["heading"].text() + "\n", true});
        document.text.push_back({section["body"].text() + "\n\n"});
    }
    for (const JsonReader& action : read["actions"].items()) document.actions.push_back(action.text());
    return read.done(std::move(document));
}

}  // namespace

Result<Information> Information::load(const engine::Package& package, std::string_view platform) {
    const auto json = package.read_json(definition_file);
    if (!json) return Error{json.error()};
    const JsonReader read(*json, std::string(definition_file));
    if (read["schema"].text() != "brackenfold.public-information-module.v1")
        read["schema"].refuse("another kind of document");
    const JsonReader layout = read["layout"], footer = read["loginFooter"], limits = read["guards"],
                     hosts = read["hostLayouts"];
    const Guards guards{std::size_t(limits["maximumCachedDocuments"].integer()),
                        std::size_t(limits["maximumDocumentBytes"].integer())};
    Information information{
        .product = read["product"].text(),
        .wallet_notice = read["walletNotice"].text(),
        .width = layout["width"].number(),
        .footer_gap = footer["gap"].number(),
        .footer_font_size = footer["fontSize"].number(),
        .footer_height = footer["touchHeight"].number(),
        .separator_alpha = footer["separatorAlpha"].number(),
        .frame_height = hosts[hosts.has(platform) ? platform : "default"]["frameHeight"].number(),
    };
    for (const JsonReader& action : read["actions"].members())
        information.actions.push_back({action.key(), action["label"].text(), action["url"].text()});
    for (const Information::Action& action : information.actions)
        if (constexpr std::string_view mail = "mailto:"; action.url.starts_with(mail))
            information.support_address = action.url.substr(mail.size(), action.url.find('?') - mail.size());
    for (const JsonReader& item : footer["items"].items())
        information.footer.push_back({item["label"].text(), item["document"].text()});

    const std::vector<JsonReader> rows = read["documents"].items();
    if (rows.empty() || rows.size() > guards.most_documents) read["documents"].refuse("none, or too many");
    const std::string build = read["build"].text();
    if (const auto sound = read.done(); !sound) return Error{sound.error()};
    for (const JsonReader& row : rows) {
        auto document = read_document(package, row, guards, build);
        if (!document) return Error{document.error()};
        if (information.find(document->id)) return Error{"two documents are called " + document->id};
        information.documents.push_back(std::move(*document));
    }
    return read.done(std::move(information));
}

const Information::Document* Information::find(std::string_view id) const {
    const auto found =
        std::find_if(documents.begin(), documents.end(), [&](const Document& document) { return document.id == id; });
    return found == documents.end() ? nullptr : &*found;
}

}  // namespace game
