#pragma once
// Small pictures for buttons, found by their role ("close", "next").
#include <unordered_map>

#include "engine/base/result.h"
#include "engine/files/files.h"
#include "engine/ui/button.h"

namespace game {

class Icons {
public:
    static engine::Result<Icons> load(const engine::Package& package);

    // Drawn 16, 24 or 32 high; nothing for an unknown role. A pixel of it covers about `pixel` logical ones, and always
    // whole ones of the screen.
    std::optional<engine::Icon> texture(std::string_view role, int drawn = 16, double pixel = 2,
                                        double screen_scale = 1) const;
    std::string_view menu_role(int entry) const;  // of the world's menu, by number

private:
    std::unordered_map<std::string, std::vector<engine::Icon>> icons_;  // in all sizes
    std::unordered_map<int, std::string> menu_roles_;
};

}  // namespace game
