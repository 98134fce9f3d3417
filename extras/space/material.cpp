/*
 * Prepares a material for shaders: colours without the screen's curve, and words for the `render`
 * line.
 */
#include "extras/space/material.h"

#include <fmt/format.h>

namespace engine::model {

Vec3 linear(const Color& color) {
    const auto part = [](double value) {
        // Near black the curve is a straight line: 0.04 gives about 0.0031, 0.5 about 0.214.
        return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
    };
    return {part(color.r), part(color.g), part(color.b)};
}

std::string StandardMaterial::drawing_words() const {
    // Indexed by enum value, so the order must follow the enums.
    constexpr std::string_view mixes[] = {"", ", add", ", subtract", ", multiply"};
    constexpr std::string_view hides[] = {", hide_nothing", "", ", hide_fronts"};
    constexpr std::string_view depths[] = {"", ", depth_always", ", depth_never"};
    return fmt::format("{}{}{}{}{}", transparency == Transparency::blended ? ", blended" : "", mixes[int(mix)],
                       hides[int(hide)], depths[int(depth)], heeds_depth ? "" : ", no_depth_test");
}

}  // namespace engine::model
