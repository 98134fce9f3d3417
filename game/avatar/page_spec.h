#pragma once
// One page of a figure: a picture file full of cells, with all that it must be to be trusted.
#include <string>

#include "engine/base/json.h"
#include "engine/canvas/image.h"
#include "engine/files/files.h"

namespace game {

struct PageSpec {
    enum class Role : std::uint8_t { color, depth };
    enum class Codec : std::uint8_t { png, webp };

    std::string path, sha256;
    Role role = Role::color;
    Codec codec = Codec::png;
    int width = 0, height = 0;
    std::int64_t file_bytes = 0, decoded_bytes = 0;

    static PageSpec read(const engine::JsonReader& json, Role role);
    // Four channels of colours, two of depth. A file that isn't exactly as told is refused.
    engine::Result<engine::Image> load(const engine::Package& package) const;
};

}  // namespace game
