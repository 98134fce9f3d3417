#include "game/avatar/page_spec.h"

#include "engine/base/digest.h"

namespace game {

using engine::Error;
using engine::Image;
using engine::JsonReader;
using engine::Result;

namespace {

constexpr std::int64_t largest_side = 4096, largest_file = 67108864;

}  // namespace

PageSpec PageSpec::read(const JsonReader& json, Role role) {
    const std::int64_t width = json["size"][0].integer(), height = json["size"][1].integer(),
                       bytes = json[json.has("encodedBytes") ? "encodedBytes" : "pngBytes"].integer();
    const std::string codec = json.has("imageCodec") ? json["imageCodec"].text() : "png";
    const auto within = [](std::int64_t number, std::int64_t most) { return number > 0 && number <= most; };
    if (!within(width, largest_side) || !within(height, largest_side)) json["size"].refuse("isn't that of a page");
    if (!within(bytes, largest_file)) json.refuse("is no page of a sound size");
    if (codec != "png" && codec != "webp") json["imageCodec"].refuse("isn't known here");
    if (json["role"].text() != (role == Role::depth ? "depth" : "color")) json["role"].refuse("isn't the expected one");
    return {.path = json["path"].text(),
            .sha256 = json["sha256"].text(),
            .role = role,
            .codec = codec == "webp" ? Codec::webp : Codec::png,
            .width = static_cast<int>(width),
            .height = static_cast<int>(height),
            .file_bytes = bytes,
            .decoded_bytes = json["rgba8Bytes"].integer()};
}

Result<Image> PageSpec::load(const engine::Package& package) const {
    const auto file = package.read(path);
    if (!file || static_cast<std::int64_t>(file->size()) != file_bytes || engine::sha256_hex(*file) != sha256)
        return Error{path};
    const auto decode = codec == Codec::webp ? engine::decode_webp : engine::decode_image;
    auto image = decode(*file, role == Role::depth ? 2 : 4);
    if (!image || image->width != width || image->height != height) return Error{path};
    return image;
}

}  // namespace game
