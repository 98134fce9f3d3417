#include "engine/web/browser_files.h"

#include <fmt/format.h>

#include "engine/base/browser.h"
#include "engine/base/digest.h"

namespace engine {
namespace {

constexpr std::string_view prefix = "brackenfold/";

std::string item(std::string_view name) { return fmt::format("{}{}", prefix, name); }

}  // namespace

bool BrowserUserFiles::has(std::string_view name) const {
    return taken(browser_stored(item(name).c_str())).has_value();
}

Result<Bytes> BrowserUserFiles::read(std::string_view name) const {
    auto text = taken(browser_stored(item(name).c_str()));
    if (!text) return Error{fmt::format("{}: no such file", name)};
    auto content = from_hex(*text);
    if (!content) return Error{fmt::format("{}: can't be read", name)};
    return *std::move(content);
}

WriteResult BrowserUserFiles::write(std::string_view name, ByteView content) {
    if (!browser_store(item(name).c_str(), to_hex(content).c_str())) return {name, WriteResult::Failure::unfinished};
    return {};
}

Result<void> BrowserUserFiles::remove(std::string_view name) {
    browser_forget(item(name).c_str());
    return {};
}

std::vector<std::string> BrowserUserFiles::list(std::string_view folder) const {
    std::string start = item(fmt::format("{}/", folder));
    std::vector<std::string> names;
    auto all = parse_json(*taken(browser_stored_names()));
    for (const Json& name : *all) {
        std::string text = name.get<std::string>();
        if (text.starts_with(start) && text.find('/', start.size()) == std::string::npos)
            names.push_back(text.substr(start.size()));
    }
    std::sort(names.begin(), names.end());
    return names;
}

}  // namespace engine
