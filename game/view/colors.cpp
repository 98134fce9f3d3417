#include "game/view/colors.h"

#include "engine/base/digest.h"

namespace game {

std::optional<engine::Color> parse_color(std::string_view text) {
    if (text.starts_with('#')) text.remove_prefix(1);
    auto bytes = engine::from_hex(text);
    if (!bytes || (bytes->size() != 3 && bytes->size() != 4)) return std::nullopt;
    auto part = [&](std::size_t i) { return static_cast<float>((*bytes)[i]) / 255; };
    return engine::Color{part(0), part(1), part(2), bytes->size() == 4 ? part(3) : 1};
}

engine::Color read_color(const engine::JsonReader& value) {
    auto color = parse_color(value.text());
    if (!color) value.refuse("isn't a colour");
    return color.value_or(engine::Color{});
}

}  // namespace game
