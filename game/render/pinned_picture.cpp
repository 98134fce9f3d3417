#include "game/render/pinned_picture.h"

#include "engine/base/digest.h"

namespace game {

using engine::Error;
using engine::Image;
using engine::Package;
using engine::Result;
using engine::Slices;
using engine::Task;

namespace {

// Of many megabytes, so it takes its rests.
Task<std::string> pixel_digest(const Image& image, Slices& slices) {
    constexpr std::size_t step = 1 << 19;
    engine::Sha256 digest;
    const engine::ByteView all(image.pixels);
    for (std::size_t at = 0; at < all.size(); at += step) {
        digest.add(all.subspan(at, std::min(step, all.size() - at)));
        co_await slices.rest();
    }
    co_return engine::to_hex(digest.finish());
}

}  // namespace

Task<Result<Image>> read_pinned(const Package& package, std::string path, std::string pin, Slices& slices) {
    auto image = engine::read_picture(package, path);
    if (!image) co_return image;
    co_await slices.rest();
    if (co_await pixel_digest(*image, slices) != pin) co_return Error{path + ": differs from its pin"};
    co_return image;
}

}  // namespace game
