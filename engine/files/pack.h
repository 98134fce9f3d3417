#pragma once
// The whole shipped package in one file, for players who fetch it over the network.
#include "engine/files/files.h"

namespace engine {

// Everything below the folders; the first that has a file gives it, as in a FolderPackage.
Result<Bytes> pack_folders(const std::vector<std::filesystem::path>& folders);

class PackedPackage final : public Package {
public:
    static Result<std::unique_ptr<PackedPackage>> open(Bytes pack);
    Result<Bytes> read(std::string_view path) const override;
    bool has(std::string_view path) const override { return index_.contains(path); }

private:
    struct Place {
        std::size_t from, size;
    };
    Bytes pack_;
    std::map<std::string, Place, std::less<>> index_;
};

}  // namespace engine
