#include "game/view/lookout.h"

#include <utility>

namespace game {
namespace {

constexpr double margin = 2;  // metres around it where one hasn't left yet

}  // namespace

engine::Result<Lookout::Spot> Lookout::Spot::load(const engine::Package& package) {
    return engine::read_document(package, "ports/city-entrances-v1/policy-v1.json", [](const engine::JsonReader& json) {
        const engine::JsonReader front = json["clubFrontage"]["seenFrom"];
        return Spot{front["local"].rect(), static_cast<int>(front["quarter"].integer()) & 3};
    });
}

std::optional<int> Lookout::visit(engine::Vec2 character, int quarter) {
    const bool there = spot_.ground.grown(there_ == true ? margin : 0).contains(character);
    const std::optional<bool> was_there = std::exchange(there_, there);
    if (!was_there || was_there == there) return std::nullopt;
    if (there && quarter != spot_.quarter) {
        before_ = quarter;
        return spot_.quarter;
    }
    const std::optional<int> back = std::exchange(before_, std::nullopt);
    return quarter == spot_.quarter ? back : std::nullopt;  // else the player has chosen another view
}

}  // namespace game
