#pragma once
// Files as they are sent: in pieces, straight from the disk or from memory that all readers share. And the folder with
// the browser build, as pages of the game's own origin.
#include <filesystem>
#include <optional>
#include <string>

namespace local_world {

struct StaticFile {
    std::filesystem::path path;  // where it lies; empty: the content is in memory
    std::string_view content;    // whose owner outlives every reader
    std::string_view type;
    bool packed = false;  // by Brotli
    std::string tag;      // of this version; empty for what browsers don't keep
    bool kept = false;    // the browser has this version: nothing is sent
};

std::string_view type_of(const std::filesystem::path& file);  // by its ending

class StaticFiles {
public:
    explicit StaticFiles(std::filesystem::path folder);

    // Nothing for a path that leaves the folder, names no file or isn't plainly written. Where a packed copy with the
    // ending .br lies beside the file, those who take it get that. `kept_tags`: those that the browser has.
    std::optional<StaticFile> find(std::string_view path, bool takes_packed, std::string_view kept_tags = "") const;

private:
    std::filesystem::path folder_;
};

}  // namespace local_world
