#include "engine/files/pack.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "engine/base/digest.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// The magic line, the length of the index in 8 hexadecimal digits, the index (path → length), then the files
// behind one another in its order.
constexpr std::string_view magic = "brackenfold pack 1\n";
constexpr std::size_t length_digits = 8;

void append(Bytes& to, std::string_view text) { to.insert(to.end(), text.begin(), text.end()); }

}  // namespace

Result<Bytes> pack_folders(const std::vector<fs::path>& folders) {
    std::set<std::string> paths;
    for (const fs::path& folder : folders) {
        std::error_code failed;
        for (const auto& entry : fs::recursive_directory_iterator(folder, failed))
            if (entry.is_regular_file()) paths.insert(entry.path().lexically_relative(folder).generic_string());
        if (failed) return Error{fmt::format("{}: {}", folder.string(), failed.message())};
    }
    FolderPackage package(folders);
    Json index = Json::object();
    Bytes contents;
    for (const std::string& path : paths) {
        auto content = package.read(path);
        if (!content) return Error{content.error()};
        index[path] = content->size();
        contents.insert(contents.end(), content->begin(), content->end());
    }
    std::string index_text = write_json(index);
    Bytes pack;
    append(pack, magic);
    append(pack, fmt::format("{:08x}", index_text.size()));
    append(pack, index_text);
    pack.insert(pack.end(), contents.begin(), contents.end());
    return pack;
}

Result<std::unique_ptr<PackedPackage>> PackedPackage::open(Bytes pack) {
    Error damaged{"the game's package is damaged"};
    std::string_view text = text_view(pack);
    if (!text.starts_with(magic) || text.size() < magic.size() + length_digits) return damaged;
    auto length = from_hex(text.substr(magic.size(), length_digits));
    if (!length) return damaged;
    std::size_t index_size = 0;
    for (std::uint8_t byte : *length) index_size = index_size << 8 | byte;
    std::size_t at = magic.size() + length_digits;
    if (index_size > text.size() - at) return damaged;
    auto index = parse_json(text.substr(at, index_size));
    if (!index || !index->is_object()) return damaged;
    at += index_size;

    auto package = std::make_unique<PackedPackage>();
    for (const auto& [path, size] : index->items()) {
        auto length_of_file = as_integer(size);
        if (!length_of_file || *length_of_file < 0 || static_cast<std::uint64_t>(*length_of_file) > pack.size() - at)
            return damaged;
        package->index_[path] = {at, static_cast<std::size_t>(*length_of_file)};
        at += static_cast<std::size_t>(*length_of_file);
    }
    package->pack_ = std::move(pack);
    return package;
}

Result<Bytes> PackedPackage::read(std::string_view path) const {
    auto file = index_.find(path);
    if (file == index_.end()) return Error{fmt::format("{}: no such file", path)};
    auto start = pack_.begin() + static_cast<std::ptrdiff_t>(file->second.from);
    return Bytes(start, start + static_cast<std::ptrdiff_t>(file->second.size));
}

}  // namespace engine
