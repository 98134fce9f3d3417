#include "game/render/scenery.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/digest.h"
#include "game/render/picture_board.h"
#include "game/render/pinned_picture.h"

namespace game {

using engine::Error;
using engine::Image;
using engine::JsonReader;
using engine::Package;
using engine::PaletteImage;
using engine::read_picture;
using engine::Rect;
using engine::Result;
using engine::Slices;
using engine::Task;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char land_atlas[] = "ports/compact-scenery-base-v1/world-atlas-v1.json";
constexpr char tree_file[] = "ports/sakura-environment-v1/tree-atlas-v1.json";
constexpr char tree_page[] = "ports/sakura-environment-v1/assets/trees-atlas-v1.png.bin";
constexpr char tuft_page[] = "ports/sakura-environment-v1/assets/grass-atlas-v1.png.bin";
constexpr char petal_page[] = "ports/sakura-environment-v1/assets/petals-atlas-v1.png.bin";
constexpr char shadow_folder[] = "ports/baked-tree-shadows-v1/";
constexpr char shadow_file[] = "ports/baked-tree-shadows-v1/manifest-v1.json";

constexpr double prop_pivot_depth = 6.9;     // metres from the baking camera to the foot
constexpr std::uint8_t shining_alpha = 254;  // marks what shines by itself
constexpr std::size_t thing_kinds = 12, tree_shadows = 16;

// `size`: of the picture that it lies in, whose corner on the page is `page`.
SceneryFrame read_frame(const JsonReader& frame, Vec2 page, Vec2 size) {
    const engine::Rect rect = frame["rect"].rect();
    if (rect.x < 0 || rect.y < 0 || rect.right() > size.x || rect.bottom() > size.y)
        frame["rect"].refuse("lies outside the picture");
    return {rect.moved(page), frame["pivot"].vec2(), {}, {}};
}

// Keeps what shines apart, to be drawn once more over the frame when night has darkened it.
void find_glow(SceneryFrame& frame, const PaletteImage& colors, PictureBoard& board) {
    Image shining = colors.cut(frame.source).spread();
    int left = shining.width, top = shining.height, right = -1, bottom = -1;
    for (int y = 0; y < shining.height; ++y)
        for (int x = 0; x < shining.width; ++x) {
            std::uint8_t& alpha = shining.at(x, y)[3];
            if (alpha != shining_alpha) {
                alpha = 0;
                continue;
            }
            left = std::min(left, x), right = std::max(right, x);
            top = std::min(top, y), bottom = std::max(bottom, y);
        }
    if (right < 0) return;
    const int width = right - left + 1, height = bottom - top + 1;
    const Vec2 corner = board.place(shining, left, top, width, height);
    frame.glow = {corner.x, corner.y, double(width), double(height)};
    frame.glow_at = Vec2(left, top);
}

// The baked shadow of a tree, resampled to the texels of all ground masks.
GroundMask ground_mask(const Image& image, const std::vector<double>& rect) {
    GroundMask mask{{rect[0], rect[1]},
                    static_cast<int>(rect[2] * GroundMask::texels),
                    static_cast<int>(rect[3] * GroundMask::texels),
                    {}};
    for (int y = 0; y < mask.height; ++y)
        for (int x = 0; x < mask.width; ++x) {
            const std::uint8_t* pixel = image.at(x * image.width / mask.width, y * image.height / mask.height);
            mask.dark.push_back(pixel[3] > 127 && pixel[0] > 127);
        }
    return mask;
}

Result<void> read_tree_shadows(const Package& package, std::vector<SceneryKind>& kinds, Vec3 sun) {
    const auto manifest = package.read_json(shadow_file);
    if (!manifest) return Error{manifest.error()};
    const JsonReader read(*manifest, shadow_file);
    if (read["schema"].text() != "brackenfold.baked-tree-shadow.v1") read["schema"].refuse("is another");
    if (read["frames"].size() != tree_shadows) read["frames"].refuse("has to hold 16 shadows");
    if ((read["sunDirection"].vec3() - sun).length() > 1e-5) read["sunDirection"].refuse("is another");
    for (const JsonReader& frame : read["frames"].items()) {
        const std::string id = frame["id"].text(), file = frame["image"].text();
        const auto turn = frame["turn"].integer();
        const std::vector<double> rect = frame["worldXZRect"].numbers(4);
        if (turn < 0 || turn > 3) frame["turn"].refuse("is no quarter");
        if (rect[2] <= 0 || rect[3] <= 0 || rect[2] > 50 || rect[3] > 50) frame["worldXZRect"].refuse("has no area");
        if (auto fine = read.done(); !fine) return fine;
        const auto image = read_picture(package, shadow_folder + file);
        if (!image) return Error{image.error()};
        for (SceneryKind& kind : kinds)
            if (kind.id == id) kind.shadows[static_cast<std::size_t>(turn)] = ground_mask(*image, rect);
    }
    return read.done();
}

// Ground tiles and things on one page, and how far from the camera each of its pixels lies.
struct Atlas {
    static Task<Result<Atlas>> load(const Package& package, Slices& slices, std::string file, Scenery& scenery);
    Task<Result<void>> read_kinds(Scenery& scenery, const LightingScene& light, Slices& slices);
    void read_motion(SceneryFrame& frame, const JsonReader& json);
    Result<void> finish(Scenery& scenery);
    Vec2 size() const { return Vec2(colors.width(), colors.height()); }

    std::string file;
    engine::Json manifest;
    PaletteImage colors, depth;
    PictureBoard board;  // what comes below the colours
};

Task<Result<Atlas>> Atlas::load(const Package& package, Slices& slices, std::string file, Scenery& scenery) {
    auto manifest = package.read_json(file);
    if (!manifest) co_return Error{manifest.error()};
    const JsonReader read(*manifest, file);
    if (read["schema"].text() != "brackenfold.pixel-world-compact-atlas.v1") read["schema"].refuse("is another");
    if (auto fine = read.done(); !fine) co_return Error{fine.error()};

    scenery.catalog.view_sha256 = read["viewSha256"].text();
    const auto view = package.read(read["view"].text());
    if (!view) co_return Error{view.error()};
    if (engine::sha256_hex(*view) != scenery.catalog.view_sha256) read["viewSha256"].refuse("the view is another");
    for (const JsonReader& id : read["ground"].items()) {
        scenery.catalog.ground.push_back(id.text());
        scenery.catalog.ground_colors.push_back(read["groundColors"][id.text()].color());
    }
    for (const JsonReader& id : read["decoration"].items()) scenery.catalog.decoration.push_back(id.text());
    for (const JsonReader& label : read["labels"].members()) scenery.catalog.labels[label.key()] = label.text();
    if (read.has("bodies"))
        for (const JsonReader& body : read["bodies"].members()) scenery.catalog.bodies[body.key()] = body.vec3();

    auto colors = co_await read_pinned(package, read["texture"].text(), read["decodedRgbaSha256"].text(), slices);
    if (!colors) co_return Error{colors.error()};
    auto depths =
        co_await read_pinned(package, read["depthTexture"].text(), read["depthDecodedRgbaSha256"].text(), slices);
    if (!depths) co_return Error{depths.error()};
    const std::vector<double> size = read["size"].numbers(2);
    if (size[0] != colors->width() || size[1] != colors->height()) read["size"].refuse("differs from the picture's");
    if (depths->width() != colors->width() || depths->height() != colors->height())
        read["depthTexture"].refuse("differs in size from the colours");

    const JsonReader levels = read["groundLevels"];
    for (std::size_t i = 0; i < scenery.tile_levels.size(); ++i) {
        const std::vector<double> block = levels[i].numbers(4);
        scenery.tile_levels[i] = {block[0], block[1]};
    }
    const Vec2 whole(size[0], size[1]);
    for (const std::string& id : scenery.catalog.ground)
        scenery.tiles.push_back(read_frame(read["frames"][id + "/0"], {}, whole).source.position());
    if (auto fine = read.done(); !fine) co_return Error{fine.error()};

    const PictureBoard below(colors->width(), colors->height());
    Atlas atlas{std::move(file), *std::move(manifest), *std::move(colors), *std::move(depths), below};
    co_await slices.rest();
    co_return atlas;
}

Result<void> Atlas::finish(Scenery& scenery) {
    auto page = colors.above(board.finish());
    if (!page) return Error{file + ": has too many colours"};
    scenery.texture = std::make_shared<engine::PaletteTexture>(*std::move(page));
    return {};
}

void Atlas::read_motion(SceneryFrame& frame, const JsonReader& json) {
    frame.seconds = json["seconds"].number();
    if (!(frame.seconds > 0)) json["seconds"].refuse("has to be above 0");
    for (const JsonReader& corner : json["next"].items()) {
        SceneryFrame picture{.source = {corner.vec2().x, corner.vec2().y, frame.source.width, frame.source.height},
                             .pivot = frame.pivot};
        if (picture.source.x < 0 || picture.source.y < 0 || picture.source.right() > size().x ||
            picture.source.bottom() > size().y)
            return corner.refuse("lies outside the picture");
        find_glow(picture, colors, board);
        frame.next.push_back(std::move(picture));
    }
}

Task<Result<void>> Atlas::read_kinds(Scenery& scenery, const LightingScene& light, Slices& slices) {
    const JsonReader read(manifest, file);
    const JsonReader frames = read["frames"];
    const auto listed = [&](const char* list, const std::string& id) {
        return read.has(list) && std::ranges::count(read[list].texts(), id) > 0;
    };
    for (const std::string& id : scenery.catalog.decoration) {
        SceneryKind kind{.id = id,
                         .tree = listed("trees", id),
                         .fades = listed("fading", id),
                         .flat = false,
                         .frames = {},
                         .shadows = {},
                         .depths = {}};
        for (std::size_t turn = 0; turn < kind.frames.size(); ++turn) {
            const std::string name = fmt::format("{}/{}", id, turn);
            if (!frames.has(name)) continue;
            SceneryFrame& frame = kind.frames[turn];
            frame = read_frame(frames[name], {}, size());
            if (auto fine = read.done(); !fine) co_return fine;
            find_glow(frame, colors, board);
            if (frames[name].has("next")) read_motion(frame, frames[name]);
            if (auto fine = read.done(); !fine) co_return fine;
            kind.depths[turn] = depth.cut(frame.source);
            kind.shadows[turn] = kind.shadow(turn, light.thrown(light.sun.direction));
        }
        scenery.kinds.push_back(std::move(kind));
        co_await slices.rest();
    }
    co_return read.done();
}

}  // namespace

const SceneryFrame& SceneryFrame::at(double time) const {
    if (next.empty()) return *this;
    const auto picture = static_cast<std::size_t>(time / seconds) % (next.size() + 1);
    return picture == 0 ? *this : next[picture - 1];
}

GroundMask SceneryKind::shadow(std::size_t turn, const ThrownLight& light) const {
    const PaletteImage& own = depths[turn];
    std::vector<std::uint16_t> far;
    far.reserve(static_cast<std::size_t>(own.width()) * static_cast<std::size_t>(own.height()));
    for (int y = 0; y < own.height(); ++y)
        for (int x = 0; x < own.width(); ++x)
            far.push_back(static_cast<std::uint16_t>(own.at(x, y)[0] << 8 | own.at(x, y)[1]));
    return throw_shadow({far.data(), own.width(), own.height(), own.width(), frames[turn].pivot, prop_pivot_depth},
                        light);
}

const SceneryKind* Scenery::kind(std::string_view id) const {
    const auto found = std::find_if(kinds.begin(), kinds.end(), [&](const SceneryKind& k) { return k.id == id; });
    return found == kinds.end() ? nullptr : &*found;
}

Task<Result<Scenery>> Scenery::load(const Package& package, Slices& slices, const LightingScene& light) {
    Scenery scenery;
    auto atlas = co_await Atlas::load(package, slices, land_atlas, scenery);
    if (!atlas) co_return Error{atlas.error()};
    if (atlas->manifest["frameCount"] != thing_kinds)
        co_return Error{std::string(land_atlas) + ": has to hold 12 kinds"};
    const auto trees = read_picture(package, tree_page), tufts = read_picture(package, tuft_page),
               petals = read_picture(package, petal_page);
    for (const auto* page : {&trees, &tufts, &petals})
        if (!*page) co_return Error{page->error()};
    const Vec2 tree_corner = atlas->board.place(*trees), trees_size(trees->width, trees->height);
    scenery.tufts = atlas->board.place(*tufts), scenery.petals = atlas->board.place(*petals);
    co_await slices.rest();

    const auto tree_manifest = package.read_json(tree_file);
    if (!tree_manifest) co_return Error{tree_manifest.error()};
    const JsonReader read_trees(*tree_manifest, tree_file);
    if (auto fine = co_await atlas->read_kinds(scenery, light, slices); !fine) co_return Error{fine.error()};
    for (SceneryKind& kind : scenery.kinds) {
        kind.tree = read_trees["frames"].has(kind.id + "/0");
        kind.fades |= kind.tree;
        kind.flat = !scenery.catalog.bodies.contains(kind.id);
        if (kind.tree) kind.frames.fill(read_frame(read_trees["frames"][kind.id + "/0"], tree_corner, trees_size));
    }
    if (auto fine = read_trees.done(); !fine) co_return Error{fine.error()};
    co_await slices.rest();
    if (auto fine = read_tree_shadows(package, scenery.kinds, light.sun.direction); !fine)
        co_return Error{fine.error()};
    if (auto fine = atlas->finish(scenery); !fine) co_return Error{fine.error()};
    co_return scenery;
}

Task<Result<Scenery>> Scenery::load_place(const Package& package, Slices& slices, const LightingScene& light,
                                          std::string file) {
    Scenery scenery;
    auto atlas = co_await Atlas::load(package, slices, std::move(file), scenery);
    if (!atlas) co_return Error{atlas.error()};
    if (auto fine = co_await atlas->read_kinds(scenery, light, slices); !fine) co_return Error{fine.error()};
    if (auto fine = atlas->finish(scenery); !fine) co_return Error{fine.error()};
    co_return scenery;
}

}  // namespace game
