#pragma once
// The folder with the browser build, as pages of the game's own origin.
#include <filesystem>
#include <optional>
#include <string>

namespace local_world {

struct StaticFile {
    std::string content;
    std::string_view type;
    bool gzipped = false;
};

class StaticFiles {
public:
    explicit StaticFiles(std::filesystem::path folder);

    // Nothing for a path that leaves the folder, names no file or isn't plainly written. Where a packed copy with the
    // ending .gz lies beside the file, those who take it get that.
    std::optional<StaticFile> find(std::string_view path, bool takes_gzip) const;

private:
    std::filesystem::path folder_;
};

}  // namespace local_world
