#include "engine/files/files.h"

#include <fmt/format.h>

#include <fstream>

namespace engine {
namespace {

namespace fs = std::filesystem;

// A path from data or from a server must stay inside its folder.
bool stays_inside(std::string_view path) {
    if (path.empty() || path.front() == '/' || path.find('\\') != std::string_view::npos) return false;
    for (const auto& step : fs::path(path))
        if (step == "..") return false;
    return true;
}

Result<Bytes> read_file(const fs::path& path, std::string_view name) {
    std::error_code failed;
    if (!fs::is_regular_file(path, failed)) return Error{fmt::format("{}: no such file", name)};
    std::ifstream in(path, std::ios::binary | std::ios::ate);
    std::streamoff size = in ? static_cast<std::streamoff>(in.tellg()) : -1;
    Bytes content(static_cast<std::size_t>(std::max<std::streamoff>(size, 0)));
    in.seekg(0);
    if (size < 0 || !in.read(reinterpret_cast<char*>(content.data()), size))
        return Error{fmt::format("{}: can't be read", name)};
    return content;
}

Result<Json> json_in(const Result<Bytes>& content, std::string_view path) {
    if (!content) return Error{content.error()};
    auto json = parse_json(text_view(*content));
    if (!json) return Error{fmt::format("{}: {}", path, json.error())};
    return json;
}

std::string_view text_of(WriteResult::Failure failure) {
    switch (failure) {
        case WriteResult::Failure::no_folder:
            return "has no folder";
        case WriteResult::Failure::not_begun:
            return "can't be begun";
        case WriteResult::Failure::unfinished:
            break;
        case WriteResult::Failure::old_one_stays:
            return "can't be replaced";
    }
    return "can't be written";
}

}  // namespace

WriteResult::WriteResult(std::string_view name, Failure failure)
    : Result(Error{fmt::format("{}: {}", name, text_of(failure))}), failure_(failure) {}

Result<Json> Package::read_json(std::string_view path) const { return json_in(read(path), path); }
Result<Json> UserFiles::read_json(std::string_view name) const { return json_in(read(name), name); }

WriteResult UserFiles::write_json(std::string_view name, const Json& content) {
    return write(name, as_bytes(engine::write_json(content)));
}

bool FolderPackage::has(std::string_view path) const {
    std::error_code failed;
    return stays_inside(path) && std::any_of(folders_.begin(), folders_.end(), [&](const fs::path& folder) {
               return fs::is_regular_file(folder / path, failed);
           });
}

Result<Bytes> FolderPackage::read(std::string_view path) const {
    std::error_code failed;
    if (stays_inside(path))
        for (const fs::path& folder : folders_)
            if (fs::is_regular_file(folder / path, failed)) return read_file(folder / path, path);
    return Error{fmt::format("{}: no such file", path)};
}

Result<Bytes> MemoryPackage::read(std::string_view path) const {
    auto file = files.find(path);
    if (file == files.end()) return Error{fmt::format("{}: no such file", path)};
    return file->second;
}

bool FolderUserFiles::has(std::string_view name) const {
    std::error_code failed;
    return stays_inside(name) && fs::is_regular_file(folder_ / name, failed);
}

Result<Bytes> FolderUserFiles::read(std::string_view name) const {
    if (!stays_inside(name)) return Error{fmt::format("{}: no such file", name)};
    return read_file(folder_ / name, name);
}

WriteResult FolderUserFiles::write(std::string_view name, ByteView content) {
    using enum WriteResult::Failure;
    if (!stays_inside(name)) return {name, unfinished};
    fs::path target = folder_ / name, fresh = target;
    fresh += ".new";
    std::error_code failed;
    fs::create_directories(target.parent_path(), failed);
    if (failed) return {name, no_folder};
    std::ofstream out(fresh, std::ios::binary | std::ios::trunc);
    if (!out) return {name, not_begun};
    out.write(reinterpret_cast<const char*>(content.data()), static_cast<std::streamsize>(content.size()));
    out.close();
    if (out) fs::rename(fresh, target, failed);
    if (out && !failed) return {};
    const bool written = static_cast<bool>(out);
    fs::remove(fresh, failed);
    return {name, written ? old_one_stays : unfinished};
}

Result<void> FolderUserFiles::remove(std::string_view name) {
    std::error_code failed;
    if (stays_inside(name)) fs::remove(folder_ / name, failed);
    if (failed) return Error{fmt::format("{}: can't be removed", name)};
    return {};
}

std::vector<std::string> FolderUserFiles::list(std::string_view folder) const {
    std::vector<std::string> names;
    std::error_code failed;
    if (!stays_inside(folder)) return names;
    for (const auto& entry : fs::directory_iterator(folder_ / folder, failed))
        if (entry.is_regular_file(failed)) names.push_back(entry.path().filename().string());
    std::sort(names.begin(), names.end());
    return names;
}

Result<Bytes> MemoryUserFiles::read(std::string_view name) const {
    auto file = files.find(name);
    if (file == files.end()) return Error{fmt::format("{}: no such file", name)};
    return file->second;
}

WriteResult MemoryUserFiles::write(std::string_view name, ByteView content) {
    if (full) return {name, WriteResult::Failure::unfinished};
    files.insert_or_assign(std::string(name), Bytes(content.begin(), content.end()));
    return {};
}

Result<void> MemoryUserFiles::remove(std::string_view name) {
    files.erase(std::string(name));
    return {};
}

std::vector<std::string> MemoryUserFiles::list(std::string_view folder) const {
    const std::string start = fmt::format("{}/", folder);
    std::vector<std::string> names;
    for (const auto& [name, content] : files)
        if (name.starts_with(start) && name.find('/', start.size()) == std::string::npos)
            names.push_back(name.substr(start.size()));
    return names;
}

}  // namespace engine
