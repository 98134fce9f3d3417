#include "game/ui/icons.h"

#include "engine/canvas/shipped_pictures.h"
#include "game/ui/labels.h"

namespace game {

using engine::Error;
using engine::Result;

namespace {

constexpr std::string_view folder = "ports/ui-icon-parity-v2/";

// No key is a leading run of words of another, so no label can match two.
constexpr std::pair<std::string_view, std::string_view> roles[] = {
    {"use", "use"},
    {"destroy", "destroy"},
    {"drop", "drop"},
    {"search", "search"},
    {"upload", "upload"},
    {"download", "download"},
    {"about", "help"},
    {"connect solana", "next"},
    {"guest", "next"},
    {"play", "sound"},
    {"stop", "close"},
    {"mute", "sound"},
    {"close", "close"},
    {"cancel", "close"},
    {"x", "close"},
    {"ok", "confirm"},
    {"save", "confirm"},
    {"confirm", "confirm"},
    {"accept", "confirm"},
    {"receive reward", "confirm"},
    {"completed", "confirm"},
    {"check progress", "refresh"},
    {"invite", "add"},
    {"leave", "logout"},
    {"log out", "logout"},
    {"keep", "confirm"},
    {"go on", "next"},
    {"continue", "next"},
    {"explore", "next"},
    {"sign in", "next"},
    {"wallet", "next"},
    {"refresh", "refresh"},
    {"retry", "refresh"},
    {"reconnect", "reconnect"},
    {"previous", "previous"},
    {"prev", "previous"},
    {"back", "previous"},
    {"next", "next"},
    {"newest", "next"},
    {"unequip", "unequip"},
    {"equip", "equip"},
    {"character", "character"},
    {"bag", "inventory"},
    {"show all bag", "inventory"},
    {"inventory", "inventory"},
    {"combat", "strike"},
    {"powerups", "pulse"},
    {"skill", "skills"},
    {"clear", "close"},
    {"quick slot", "inventory"},
    {"music", "playlists"},
    {"sfx", "sound"},
    {"sound", "sound"},
    {"radio", "radio"},
    {"playlist", "playlists"},
    {"auto", "graphics"},
    {"100%", "graphics"},
    {"75%", "graphics"},
    {"50%", "graphics"},
    {"graphics", "graphics"},
    {"camera", "camera"},
    {"control", "controls"},
    {"map", "map"},
    {"mount", "mount"},
    {"help", "help"},
    {"privacy", "help"},
    {"terms", "help"},
    {"player", "character"},
    {"gm tools", "settings"},
};

}  // namespace

Result<Icons> Icons::load(const engine::Package& package) {
    Icons icons;
    for (const std::string name : {"icons-v1", "equipment-icons-v1"}) {  // a role in both is the latter's
        const std::string path = std::string(folder) + name;
        const auto texture = engine::read_texture(package, path + ".png");
        if (!texture) return Error{texture.error()};

        const auto manifest = package.read_json(path + ".json");
        if (!manifest) return Error{manifest.error()};
        const engine::JsonReader read(*manifest, path + ".json");
        std::unordered_map<std::string, std::vector<engine::Icon>> found;
        for (const engine::JsonReader& size : read["sizes"].members())
            for (const engine::JsonReader& region : size.members())
                found[region.key()].push_back({*texture, region.rect(), region.rect().size()});
        for (const engine::JsonReader& region : read["regions"].members())
            found[region.key()].push_back({*texture, region.rect(), region.rect().size()});
        for (auto& [role, drawn] : found) icons.icons_.insert_or_assign(role, std::move(drawn));
        if (read.has("menuIds"))
            for (const engine::JsonReader& entry : read["menuIds"].members())
                icons.menu_roles_.emplace(std::atoi(entry.key().c_str()), entry.text());
        if (const auto sound = read.done(); !sound) return Error{sound.error()};
    }
    return icons;
}

std::optional<engine::Icon> Icons::texture(std::string_view role, int drawn, double pixel, double screen_scale) const {
    const auto sizes = icons_.find(std::string(role));
    if (sizes == icons_.end()) return {};
    for (engine::Icon icon : sizes->second) {
        if (icon.source.height != drawn) continue;
        icon.size = icon.source.size() * (std::max(1.0, std::round(pixel * screen_scale)) / screen_scale);
        return icon;
    }
    return {};
}

std::string_view Icons::menu_role(int entry) const {
    const auto role = menu_roles_.find(entry);
    return role == menu_roles_.end() ? std::string_view() : role->second;
}

std::string_view Icons::role_for(std::string_view label) {
    std::string plain = normal_label(label);
    std::replace(plain.begin(), plain.end(), ':', ' ');
    for (const std::string_view prefix : {"← ", "→ ", "↻ ", "♪ ", "✓ ", "✕ "})
        if (plain.starts_with(prefix)) plain.erase(0, prefix.size());
    if (plain == "?") return "help";
    for (const auto& [key, role] : roles)
        if (plain.starts_with(key) && (plain.size() == key.size() || plain[key.size()] == ' ')) return role;
    return {};
}

}  // namespace game
