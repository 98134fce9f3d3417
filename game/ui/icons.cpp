#include "game/ui/icons.h"

#include "engine/canvas/shipped_pictures.h"

namespace game {

using engine::Error;
using engine::Result;

namespace {

constexpr std::string_view folder = "ports/ui-icon-parity-v2/";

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

}  // namespace game
