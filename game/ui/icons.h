#pragma once
// Small pictures for buttons, found by their role ("close", "next"), and the role that a button's label calls for.
#include <unordered_map>

#include "engine/base/result.h"
#include "engine/files/files.h"
#include "engine/ui/button.h"

namespace game {

class Icons {
public:
    static engine::Result<Icons> load(const engine::Package& package);

    // Nothing for an unknown role. Pixels stay whole: the picture is twice as large as it was drawn.
    std::optional<engine::Icon> texture(std::string_view role) const;
    std::optional<engine::Icon> menu_texture(int entry) const;  // of the world's menu, by number
    static std::string_view role_for(std::string_view label);   // empty: none

private:
    std::unordered_map<std::string, engine::Icon> icons_;
    std::unordered_map<int, std::string> menu_roles_;
};

}  // namespace game
