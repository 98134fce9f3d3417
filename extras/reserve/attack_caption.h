#pragma once
// What an attack is called, written where it ends: "Strike · 1.9m". In a crowd such words hide names and health.
#include <fmt/format.h>

#include "engine/base/utf8.h"
#include "game/effects/attack_model.h"

namespace reserve {

struct AttackCaption {
    std::string text;
    engine::Vec3 end;

    AttackCaption(const game::AttackShape& shape, std::string_view name, std::size_t most_characters)
        : text(engine::first_characters(fmt::format("{} · {:.1f}m", name, shape.range), most_characters)),
          end(shape.ahead(shape.range * std::cos(shape.pitch), 0) +
              engine::Vec3(0, shape.height + shape.range * std::sin(shape.pitch), 0)) {}
};

}  // namespace reserve
