#pragma once
// The pages that game masters open in a browser: "/playlists/" and "/dj/". Anybody may read them; what they ask the API
// is for game masters alone.
#include "engine/files/files.h"
#include "local_world/static_files.h"

namespace local_world {

class MasterPages {
public:
    explicit MasterPages(const engine::Package& package);
    std::optional<StaticFile> find(std::string_view path, std::string_view kept_tags) const;

private:
    struct Page {
        std::string content;
        std::string_view type;
        std::string tag;
    };
    std::map<std::string, Page, std::less<>> files_;
};

}  // namespace local_world
