#pragma once
// All that there is to say of the live session, in one line.
#include <fmt/format.h>

#include <optional>

#include "game/net/inventory.h"
#include "game/ui/labels.h"

namespace reserve {

inline std::string status_line(std::string_view status, std::size_t players, std::optional<double> health,
                               const game::Inventory::Progress& progress, std::string_view warning) {
    return fmt::format("{} · {} · HP {} · Lv {} · XP {}{}{}", status,
                       game::counted(static_cast<std::int64_t>(players), "player"),
                       health ? fmt::format("{}", *health) : "—", progress.level, progress.experience,
                       warning.empty() ? "" : " · ", warning);
}

}  // namespace reserve
