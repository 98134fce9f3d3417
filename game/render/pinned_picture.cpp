#include "game/render/pinned_picture.h"

#include "engine/base/digest.h"

namespace game {

using engine::Error;
using engine::Package;
using engine::PaletteImage;
using engine::Result;
using engine::Slices;
using engine::Task;

namespace {

// Of many megabytes, so it takes its rests.
Task<std::string> pixel_digest(const PaletteImage& image, Slices& slices) {
    constexpr int rows = 32;
    engine::Sha256 digest;
    engine::Bytes row(static_cast<std::size_t>(image.width()) * 4);
    for (int y = 0; y < image.height(); ++y) {
        image.copy_row(y, row.data());
        digest.add(row);
        if (y % rows == 0) co_await slices.rest();
    }
    co_return engine::to_hex(digest.finish());
}

}  // namespace

Task<Result<PaletteImage>> read_pinned(const Package& package, std::string path, std::string pin, Slices& slices) {
    auto image = engine::read_palette_picture(package, path);
    if (!image) co_return image;
    co_await slices.rest();
    if (co_await pixel_digest(*image, slices) != pin) co_return Error{path + ": differs from its pin"};
    co_return image;
}

}  // namespace game
