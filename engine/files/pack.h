#pragma once
// Many files of the shipped package in one, for players who fetch them over the network.
#include <set>

#include "engine/base/task.h"
#include "engine/files/files.h"

namespace engine {

// Everything below the folders, sorted, with the paths that a FolderPackage of them knows.
Result<std::vector<std::string>> list_files(const std::vector<std::filesystem::path>& folders);

// `elsewhere`: files that other packs hold, and which.
using Elsewhere = std::map<std::string, std::string, std::less<>>;
Result<Bytes> pack_files(const Package& package, const std::vector<std::string>& paths,
                         const Elsewhere& elsewhere = {});

class PackedPackage final : public Package {
public:
    static Result<std::unique_ptr<PackedPackage>> open(Bytes pack);
    // Another pack with more files of the same package. A damaged one changes nothing.
    Result<void> add(Bytes pack);

    // Whoever reads what another pack holds orders that one, and finds it later.
    Result<Bytes> read(std::string_view path) const override;
    bool has(std::string_view path) const override { return files_.contains(path); }
    bool expects(std::string_view path) const { return !has(path) && elsewhere_.contains(path); }
    std::vector<std::string> take_orders() { return std::exchange(orders_, {}); }

private:
    std::vector<Bytes> packs_;
    std::map<std::string, ByteView, std::less<>> files_;  // inside the packs
    Elsewhere elsewhere_;
    mutable std::set<std::string, std::less<>> ordered_;
    mutable std::vector<std::string> orders_;  // not yet taken
};

// Whether a file lies in a pack that comes when somebody reads it, and isn't there yet.
bool still_elsewhere(const Package& package, std::string_view path);
// Waits for such a file.
Task<> arrival(const Package& package, Scheduler& scheduler, std::string path);

}  // namespace engine
