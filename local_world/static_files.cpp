#include "local_world/static_files.h"

#include <fmt/format.h>

#include <array>

namespace local_world {
namespace {

constexpr std::array<std::pair<std::string_view, std::string_view>, 13> types = {{
    {".html", "text/html; charset=utf-8"},
    {".js", "text/javascript; charset=utf-8"},
    {".css", "text/css; charset=utf-8"},
    {".json", "application/json"},
    {".webmanifest", "application/manifest+json"},
    {".wasm", "application/wasm"},
    {".png", "image/png"},
    {".svg", "image/svg+xml"},
    {".ico", "image/x-icon"},
    {".ttf", "font/ttf"},
    {".woff2", "font/woff2"},
    {".ogg", "audio/ogg"},
    {".txt", "text/plain; charset=utf-8"},
}};

bool plain(std::string_view path) {
    const auto allowed = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '/' || c == '.' ||
               c == '-' || c == '_';
    };
    return path.starts_with('/') && std::ranges::all_of(path, allowed) && path.find("/.") == std::string_view::npos &&
           path.find("//") == std::string_view::npos;
}

}  // namespace

std::string_view type_of(const std::filesystem::path& file) {
    const auto known =
        std::ranges::find(types, file.extension().string(), &std::pair<std::string_view, std::string_view>::first);
    return known == types.end() ? "application/octet-stream" : known->second;
}

StaticFiles::StaticFiles(std::filesystem::path folder) : folder_(std::filesystem::weakly_canonical(folder)) {}

std::optional<StaticFile> StaticFiles::find(std::string_view path, bool takes_packed,
                                            std::string_view kept_tags) const {
    if (!plain(path)) return {};
    std::string name(path.substr(1));
    if (name.empty() || name.ends_with('/')) name += "index.html";
    std::error_code error;
    const std::filesystem::path file = std::filesystem::canonical(folder_ / name, error);  // follows links
    if (error || !std::filesystem::is_regular_file(file, error) ||
        std::mismatch(folder_.begin(), folder_.end(), file.begin(), file.end()).first != folder_.end())
        return {};
    std::filesystem::path smaller = file;
    smaller += ".br";
    StaticFile found{.path = file, .type = type_of(file)};
    found.packed = takes_packed && std::filesystem::is_regular_file(smaller, error);
    if (found.packed) found.path = smaller;
    const auto written = std::filesystem::last_write_time(found.path, error).time_since_epoch().count();
    found.tag = fmt::format("\"{:x}-{:x}\"", std::filesystem::file_size(found.path, error), written);
    found.kept = kept_tags.find(found.tag) != std::string_view::npos;
    return found;
}

}  // namespace local_world
