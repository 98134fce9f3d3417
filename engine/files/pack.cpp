#include "engine/files/pack.h"

#include <fmt/format.h>

#include <set>

#include "engine/base/digest.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// The magic line, the length of the index in 8 hexadecimal digits, the index (path → place and length among the
// contents, or the name of the pack that has it), then the contents. Files that are the same lie there once.
constexpr std::string_view magic = "brackenfold pack 2\n";
constexpr std::size_t length_digits = 8;

void append(Bytes& to, std::string_view text) { to.insert(to.end(), text.begin(), text.end()); }

}  // namespace

Result<std::vector<std::string>> list_files(const std::vector<fs::path>& folders) {
    std::set<std::string> paths;
    for (const fs::path& folder : folders) {
        std::error_code failed;
        for (const auto& entry : fs::recursive_directory_iterator(folder, failed))
            if (entry.is_regular_file()) paths.insert(entry.path().lexically_relative(folder).generic_string());
        if (failed) return Error{fmt::format("{}: {}", folder.string(), failed.message())};
    }
    return std::vector<std::string>(paths.begin(), paths.end());
}

Result<Bytes> pack_files(const Package& package, const std::vector<std::string>& paths, const Elsewhere& elsewhere) {
    Json index(elsewhere);
    Bytes contents;
    std::map<std::string, std::size_t> known;  // digest → place
    for (const std::string& path : paths) {
        auto content = package.read(path);
        if (!content) return Error{content.error()};
        const auto [place, is_new] = known.try_emplace(sha256_hex(*content), contents.size());
        if (is_new) contents.insert(contents.end(), content->begin(), content->end());
        index[path] = Json::array({place->second, content->size()});
    }
    const std::string index_text = write_json(index);
    Bytes pack;
    append(pack, magic);
    append(pack, fmt::format("{:08x}", index_text.size()));
    append(pack, index_text);
    pack.insert(pack.end(), contents.begin(), contents.end());
    return pack;
}

Result<std::unique_ptr<PackedPackage>> PackedPackage::open(Bytes pack) {
    auto package = std::make_unique<PackedPackage>();
    if (Result<void> added = package->add(std::move(pack)); !added) return Error{added.error()};
    return package;
}

Result<void> PackedPackage::add(Bytes pack) {
    Error damaged{"the game's package is damaged"};
    std::string_view text = text_view(pack);
    if (!text.starts_with(magic) || text.size() < magic.size() + length_digits) return damaged;
    auto length = from_hex(text.substr(magic.size(), length_digits));
    if (!length) return damaged;
    std::size_t index_size = 0;
    for (std::uint8_t byte : *length) index_size = index_size << 8 | byte;
    const std::size_t start = magic.size() + length_digits;
    if (index_size > text.size() - start) return damaged;
    auto index = parse_json(text.substr(start, index_size));
    if (!index || !index->is_object()) return damaged;

    const ByteView contents = ByteView(pack).subspan(start + index_size);
    std::map<std::string, ByteView, std::less<>> files;
    Elsewhere elsewhere;
    for (const auto& [path, place] : index->items()) {
        if (place.is_string()) {
            elsewhere[path] = place;
            continue;
        }
        if (!place.is_array() || place.size() != 2) return damaged;
        const auto from = as_integer(place[0]), size = as_integer(place[1]);
        const auto end = static_cast<std::int64_t>(contents.size());
        if (!from || !size || *from < 0 || *from > end || *size < 0 || *size > end - *from) return damaged;
        files[path] = contents.subspan(static_cast<std::size_t>(*from), static_cast<std::size_t>(*size));
    }
    packs_.push_back(std::move(pack));  // its bytes stay where they are
    files_.merge(files);
    elsewhere_.merge(elsewhere);
    return {};
}

Result<Bytes> PackedPackage::read(std::string_view path) const {
    auto file = files_.find(path);
    if (file != files_.end()) return Bytes(file->second.begin(), file->second.end());
    const auto pack = elsewhere_.find(path);
    if (pack == elsewhere_.end()) return Error{fmt::format("{}: no such file", path)};
    if (ordered_.insert(pack->second).second) orders_.push_back(pack->second);
    return Error{fmt::format("{}: it is still on its way", path)};
}

bool still_elsewhere(const Package& package, std::string_view path) {
    const auto* packed = dynamic_cast<const PackedPackage*>(&package);  // any other is whole from the start
    return packed && packed->expects(path);
}

Task<> arrival(const Package& package, Scheduler& scheduler, std::string path) {
    if (!still_elsewhere(package, path)) co_return;
    (void)package.read(path);
    while (!package.has(path)) co_await scheduler.next_frame();
}

}  // namespace engine
