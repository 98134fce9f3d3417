#pragma once
// Many files of the shipped package in one, for players who fetch them over the network.
#include "engine/files/files.h"

namespace engine {

// Everything below the folders, sorted, with the paths that a FolderPackage of them knows.
Result<std::vector<std::string>> list_files(const std::vector<std::filesystem::path>& folders);

Result<Bytes> pack_files(const Package& package, const std::vector<std::string>& paths);

class PackedPackage final : public Package {
public:
    static Result<std::unique_ptr<PackedPackage>> open(Bytes pack);
    // Another pack with more files of the same package. A damaged one changes nothing.
    Result<void> add(Bytes pack);

    Result<Bytes> read(std::string_view path) const override;
    bool has(std::string_view path) const override { return files_.contains(path); }

private:
    std::vector<Bytes> packs_;
    std::map<std::string, ByteView, std::less<>> files_;  // inside the packs
};

}  // namespace engine
