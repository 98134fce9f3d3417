/*
 * Reads the game masters' pages out of the package once, when constructed, and then answers
 * lookups by path from memory. Each file has a tag made from its content, and find also says
 * whether that tag is among those the caller names.
 */
#include "local_world/master_pages.h"

#include "engine/base/digest.h"

namespace local_world {
namespace {

constexpr std::string_view fonts = "ports/synchronization-v1/cyber-ui-v1/fonts/";

}  // namespace

MasterPages::MasterPages(const engine::Package& package) {
    const auto add = [&](std::string path, const std::string& file) {
        const auto content = package.read(file);
        if (!content) return;  // a world without baked files has plain pages
        // The tag is the first 16 digits of the SHA-256, so it changes with the content. Its
        // quotes belong to it, which lets find search a whole list of tags as plain text.
        files_[std::move(path)] = {std::string(engine::text_view(*content)), type_of(file),
                                   fmt::format("\"{}\"", engine::sha256_hex(*content).substr(0, 16))};
    };
    // For "dj" this gives "/dj/" and "/masters/dj.js".
    for (const std::string page : {"playlists", "dj"}) {
        add(fmt::format("/{}/", page), fmt::format("local-world/pages/{}.html", page));
        add(fmt::format("/masters/{}.js", page), fmt::format("local-world/pages/{}.js", page));
    }
    for (const std::string file : {"masters.js", "masters.css"}) add("/masters/" + file, "local-world/pages/" + file);
    add("/masters/look.css", "page/look.css");
    add("/masters/title.ttf", fmt::format("{}PixelifySans.ttf", fonts));
    add("/masters/text.ttf", fmt::format("{}BrackenfoldPixelReadable-v2.ttf", fonts));
}

std::optional<StaticFile> MasterPages::find(std::string_view path, std::string_view kept_tags) const {
    const auto found = files_.find(path);
    if (found == files_.end()) return {};
    const Page& page = found->second;
    return StaticFile{.content = page.content,
                      .type = page.type,
                      .tag = page.tag,
                      .kept = kept_tags.find(page.tag) != std::string_view::npos};
}

}  // namespace local_world
