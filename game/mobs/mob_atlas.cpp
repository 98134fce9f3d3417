#include "game/mobs/mob_atlas.h"

#include <fmt/format.h>

#include <cmath>
#include <limits>

#include "engine/base/digest.h"
#include "engine/files/pack.h"
#include "game/render/pinned_picture.h"

namespace game {

using engine::Error;
using engine::JsonReader;
using engine::Result;
using engine::Task;

namespace {

constexpr char view_file[] = "ports/pixel-landscape-v1/view-v1.json";
constexpr double foot_distance = 6.4;  // metres from the baking camera

}  // namespace

MobClip MobClip::read(const JsonReader& json) {
    MobClip clip{json["duration"].number(), json["loop"].boolean(), {}};
    for (const JsonReader& frame : json["frames"].items())
        clip.frames.push_back({.starts = frame["sampleSeconds"].number(),
                               .rect = frame["rect"].rect(),
                               .pivot = frame["pivot"].vec2(),
                               .hat = frame.has("crown") ? frame["crown"].number() : 0});
    if (clip.frames.empty()) json.refuse("has no pictures");
    return clip;
}

const MobFrame& MobClip::at(double seconds) const {
    if (loop && duration > 0) seconds = std::fmod(seconds, duration);
    std::size_t shown = 0;
    while (shown + 1 < frames.size() && frames[shown + 1].starts <= seconds) ++shown;
    return frames[shown];
}

Task<Result<std::shared_ptr<const MobAtlas>>> MobAtlas::load(const engine::Package& package,
                                                             engine::Scheduler& scheduler, std::string manifest) {
    engine::Slices slices(scheduler);
    const auto document = package.read_json(manifest);
    if (!document) co_return Error{document.error()};
    const auto view = package.read(view_file);
    if (!view) co_return Error{view.error()};
    const JsonReader read(*document, manifest);
    if (read["viewSha256"].text() != engine::sha256_hex(*view)) read["viewSha256"].refuse("is another view's");

    auto atlas = std::make_shared<MobAtlas>();
    for (const JsonReader& clip : read["clips"].members()) {
        const std::string key = clip.key();  // "profile/facing/name"
        const std::size_t first = key.find('/'), second = key.find('/', first + 1);
        if (second == std::string::npos) clip.refuse("names no profile, facing and clip");
        const Facing facing = facing_by_name(std::string_view(key).substr(first + 1, second - first - 1));
        atlas->profiles_[key.substr(0, first)][std::size_t(facing)][key.substr(second + 1)] = MobClip::read(clip);
        co_await slices.rest();
    }
    const std::string color = read["texture"].text(), depth = read["depthTexture"].text(),
                      pin = read["decodedRgbaSha256"].text();
    if (const auto done = read.done(); !done) co_return Error{done.error()};

    co_await engine::arrival(package, scheduler, color);
    auto pixels = co_await read_pinned(package, color, pin, slices);
    if (!pixels) co_return Error{pixels.error()};
    auto distances = engine::read_palette_picture(package, depth, 2);
    if (!distances) co_return Error{distances.error()};
    if (distances->width() != pixels->width() || distances->height() != pixels->height())
        co_return Error{depth + ": has another size than its colours"};
    for (const auto& [profile, facings] : atlas->profiles_)
        for (const Clips& clips : facings)
            for (const auto& [name, clip] : clips)
                for (const MobFrame& frame : clip.frames)
                    if (frame.rect.x < 0 || frame.rect.y < 0 || frame.rect.empty() ||
                        frame.rect.right() > pixels->width() || frame.rect.bottom() > pixels->height())
                        co_return Error{fmt::format("{}: {}/{} lies outside the page", manifest, profile, name)};
    atlas->color_ = *std::move(pixels);
    atlas->depth_ = *std::move(distances);
    co_return std::shared_ptr<const MobAtlas>(std::move(atlas));
}

const MobClip* MobAtlas::clip(std::string_view profile, Facing facing, std::string_view name) const {
    const auto drawn = profiles_.find(profile);
    if (drawn == profiles_.end()) return nullptr;
    const Clips& clips = drawn->second[static_cast<std::size_t>(facing)];
    const auto found = clips.find(name);
    return found == clips.end() ? nullptr : &found->second;
}

const MobPicture& MobAtlas::shown(const MobFrame& frame) const {
    if (!frame.shown) {
        const auto [known, is_new] = pictures_.try_emplace({frame.rect.x, frame.rect.y});
        if (is_new) known->second = cut_out(frame);
        frame.shown = &known->second;
    }
    return *frame.shown;
}

MobPicture MobAtlas::cut_out(const MobFrame& frame) const {
    FigurePicture cut;
    const int x = static_cast<int>(frame.rect.x), y = static_cast<int>(frame.rect.y),
              width = static_cast<int>(frame.rect.width), height = static_cast<int>(frame.rect.height);
    int left = width, top = height, right = 0, bottom = 0;
    cut.depth.reserve(static_cast<std::size_t>(width * height));
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) {
            const std::uint8_t *color = color_.at(x + column, y + row), *far = depth_.at(x + column, y + row);
            if (!color[3]) {
                cut.depth.push_back(std::numeric_limits<std::uint16_t>::max());
                continue;
            }
            cut.depth.push_back(static_cast<std::uint16_t>(far[0] << 8 | far[1]));
            left = std::min(left, column), right = std::max(right, column + 1);
            top = std::min(top, row), bottom = std::max(bottom, row + 1);
        }
    const engine::Rect drawn{double(left), double(top), double(right - left), double(bottom - top)};
    cut.pivot = frame.pivot;
    cut.pivot_depth = foot_distance;
    cut.texture = std::make_shared<const engine::PaletteTexture>(color_.cut(frame.rect));
    return {std::move(cut), drawn.moved(frame.pivot * -1)};
}

}  // namespace game
