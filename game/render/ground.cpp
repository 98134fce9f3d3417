#include "game/render/ground.h"

#include <algorithm>
#include <cmath>

#include "art/core/palette.h"
#include "engine/base/blend.h"

namespace game {

using engine::Color;
using engine::Material;
using engine::Painter;
using engine::Rect;
using engine::Shader;
using engine::Vec2;
using engine::Vec4f;

namespace {

constexpr double misty_border = 18;  // metres of plain ground around open land, until the camera's mist has taken it
constexpr double brightest = 1.5;    // of a light in the mesh's colours
constexpr Color shadow_color = Color::rgb(0x16224f), evening_haze = Color::rgb(0x9a7c98);
constexpr Light evening_lamps{1.7, 0.95, 0.6};
constexpr double coarser_at[] = {0.62, 0.36};  // scales below which the smaller tiles are used

// Positions are metres on the ground. Whatever is bound to it has to be divided by the distance and multiplied again
// for each pixel, or it would bend inside each triangle.
constexpr char vertex[] = R"(
uniform vec2 camera_focus, camera_axis, ground_anchor, projection_scale;
uniform float focal_meters, near_meters, pitch_cosine;
// Metres to the right of the focus, towards the viewer, and from the camera.
vec3 seen_from_camera(vec2 ground) {
    vec2 d = ground - camera_focus;
    vec2 local = vec2(camera_axis.y * d.x - camera_axis.x * d.y, camera_axis.x * d.x + camera_axis.y * d.y);
    return vec3(local, focal_meters - pitch_cosine * local.y);
}
vec2 placed(vec3 seen) {
    // A metre and a half behind the near plane everything lies far below the screen.
    if (seen.z < near_meters - 1.5) return vec2(ground_anchor.x, 100000.0);
    return ground_anchor + seen.xy * projection_scale * focal_meters / seen.z;
}
uniform vec2 viewport;
out vec3 ground_by_distance;
out vec2 on_screen;
flat out vec4 cell;  // its corner on the ground and in the atlas
out vec3 light;
void vertex(inout vec2 position) {
    vec3 seen = seen_from_camera(position);
    ground_by_distance = vec3(position - camera_focus, 1.0) / max(seen.z, 0.1);
    cell = vec4(mesh_extra.xy - camera_focus, mesh_extra.zw);
    light = mesh_color.rgb * 1.5;
    position = placed(seen);
    on_screen = position / viewport;
}
)";

constexpr char fragment[] = R"(
uniform sampler2D cover, shadows;
uniform vec2 camera_focus, cover_corner, fog_range, coarser, levels[3];
uniform vec4 pools[32];
uniform vec3 fog_color, shadow_color, evening, lamps;
uniform vec4 path_tones[6];
uniform float sun_shade, lamp_shade, figure_shade;
in vec3 ground_by_distance;
in vec2 on_screen;
flat in vec4 cell;
in vec3 light;
// Here and there a short blade of the other tone.
bool is_blade(vec2 ground) {
    vec2 spot = floor(ground * 4.0);
    vec3 chance = fract(vec3(dot(spot, vec2(0.1031, 0.1237)), dot(spot, vec2(0.4127, 0.2719)), 0.7) * 17.31);
    chance = fract(chance * (chance.yzx + 33.33) * 7.0);
    vec2 at = (ground * 4.0 - spot - vec2(0.2 + 0.5 * chance.y, 0.3)) * vec2(12.0, 6.0);
    return chance.x > 0.9 && at.y > 0.0 && at.y < 2.0 && abs(abs(at.x) - (2.0 - at.y)) < 0.6;
}
vec4 fragment(vec2 uv, vec4 color) {
    float away = 1.0 / ground_by_distance.z;
    vec2 ground = ground_by_distance.xy * away;

    int level = int(away > coarser.x) + int(away > coarser.y);
    ivec2 texel = ivec2(cell.zw + clamp((ground - cell.xy) * 48.0, 0.0, 47.0)) >> level;
    vec4 tile = texelFetch(source, ivec2(levels[level]) + texel, 0);
    ivec2 spot = ivec2(floor((ground + cover_corner) * 24.0)), last = textureSize(cover, 0) - 1,
          mirrored = last - abs(last - abs(spot));  // beyond its edge only the grass goes on
    ivec2 lies = ivec2(texelFetch(cover, mirrored, 0).rg * 255.0 + 0.5);
    if (mirrored != spot) lies &= ivec2(2, 0);

    vec3 drawn = tile.rgb;
    int mark = int(tile.a * 255.0 + 0.5);  // 253: plain grass; 254: shines by itself
    int path = lies.x >> 3;
    if (path > 0) {
        drawn = path_tones[path].rgb;
        mark = 255;
    } else if (mark == 253) {
        bool lighter = (lies.x & 2) != 0;
        if (level == 0 && is_blade(ground + camera_focus)) lighter = !lighter;  // farther away they would flicker
        if (lighter) drawn *= vec3(1.489, 1.243, 1.176);
    }
    if (mark != 254) drawn *= light * evening + pools[lies.y].rgb * lamps;
    float shade = max(float(lies.x & 1) * sun_shade, float(lies.x >> 2 & 1) * lamp_shade);
    shade = max(shade, texture(shadows, on_screen).a * figure_shade);
    drawn = mix(drawn, shadow_color, shade);
    float fog = ceil(smoothstep(fog_range.x, fog_range.y, away) * 8.0) / 8.0;
    return vec4(mix(drawn, fog_color, fog), 1.0);
}
)";

std::array<float, 2> pair(Vec2 v) { return {float(v.x), float(v.y)}; }
std::array<float, 3> triple(Color c) { return {c.r, c.g, c.b}; }

// What the tones of paths stand for: grass, grass that hangs over the edge, earth in three tones, pebbles.
std::vector<Vec4f> path_tones() {
    using namespace art;
    std::vector<Vec4f> out;
    for (const Paint tone :
         {paint(meadow, 2), paint(meadow, 1), paint(earth, 2), paint(earth, 3), paint(earth, 4), paint(stone, 3)}) {
        const Color c = Color::rgb(hex_of(tone));
        out.push_back({c.r, c.g, c.b, 1});
    }
    return out;
}

std::uint32_t packed(const Light& light) {
    const auto part = [](double value, int shift) {
        return static_cast<std::uint32_t>(std::min(value / brightest, 1.0) * 255 + 0.5) << shift;
    };
    return 0xff000000u | part(light.b, 16) | part(light.g, 8) | part(light.r, 0);
}

void set_placement(Material& material, const ScreenMapping& screen) {
    const Navigation& navigation = screen.navigation();
    const HorizonCamera& camera = navigation.camera();
    const double angle = navigation.view_angle(), pitch = camera.bake.pitch;
    const double pixels = camera.bake.pixels_per_meter * screen.ground_pixel();
    material.set("camera_focus", pair(navigation.focus));
    material.set("camera_axis", pair({std::sin(angle), std::cos(angle)}));
    material.set("ground_anchor", pair(screen.anchor() * screen.canvas_scale()));
    material.set("projection_scale", pair({pixels, pixels * std::sin(pitch)}));
    material.set("focal_meters", float(camera.focal));
    material.set("near_meters", float(camera.near));
    material.set("pitch_cosine", float(std::cos(pitch)));
}

}  // namespace

Ground::Ground(std::shared_ptr<const Scenery> scenery, GroundCover cover, std::optional<Color> mist)
    : scenery_(std::move(scenery)),
      cover_(std::move(cover)),
      mist_(mist),
      material_(std::make_shared<Material>(std::make_shared<Shader>("ground", vertex, fragment))),
      enlarged_(std::make_shared<Material>(std::make_shared<Shader>("enlarged ground", "", ""))) {
    std::vector<std::array<float, 2>> levels;
    for (const Vec2 corner : scenery_->tile_levels) levels.push_back(pair(corner));
    material_->set("levels", levels);
    material_->set("cover", cover_.texture());
    material_->set("pools", cover_.pools());
    material_->set("shadow_color", triple(shadow_color));
    material_->set("path_tones", path_tones());
}

void Ground::build(const GroundTiles& tiles, const Lighting& lighting) {
    const std::pair light{lighting.night(), lighting.revision()};
    const bool relit = built_light_ != light;
    if (!relit && std::ranges::equal(built_tiles_, tiles.kinds)) return;
    const auto is_laid = [&](Vec2 cell) { return tiles.area.contains(cell); };
    laid_ = weave(is_laid, tiles, lighting);
    if (relit) around_ = weave(std::not_fn(is_laid), tiles, lighting);
    built_tiles_.assign(tiles.kinds.begin(), tiles.kinds.end());
    built_light_ = light;
}

// The cells that it holds.
template <class Contains>
engine::MeshRef Ground::weave(const Contains& contains, const GroundTiles& tiles, const Lighting& lighting) {
    const Rect area = cover_.area().grown(mist_ ? 0 : misty_border);
    std::vector<engine::MeshVertex> vertices;
    std::vector<std::uint32_t> indices;
    for (int z = static_cast<int>(area.y); z < area.bottom(); ++z)
        for (int x = static_cast<int>(area.x); x < area.right(); ++x) {
            if (!contains(Vec2(x, z))) continue;
            const Vec2 cell = Vec2(x, z) - tiles.area.position();
            const bool laid = tiles.area.contains(Vec2(x, z));
            const std::size_t id = laid ? tiles.kinds[static_cast<std::size_t>(cell.y * tiles.area.width + cell.x)] : 0;
            const Vec2 tile = scenery_->tiles[id];
            const auto first = static_cast<std::uint32_t>(vertices.size());
            for (const auto& [dx, dz] : {std::pair{0, 0}, std::pair{1, 0}, std::pair{1, 1}, std::pair{0, 1}}) {
                const Vec2 at(x + dx, z + dz);
                vertices.push_back({{float(at.x), float(at.y)},
                                    {float(x), float(z), float(tile.x), float(tile.y)},
                                    0,
                                    0,
                                    packed(lighting.ground_color(at))});
            }
            for (const std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) indices.push_back(first + corner);
        }
    ++mesh_builds_;
    return std::make_shared<engine::Mesh>(std::move(vertices), std::move(indices));
}

void Ground::draw(const Painter& painter, const ScreenMapping& screen, const GroundTiles& tiles,
                  const Lighting& lighting, const engine::TextureRef& shadows, double shadow_strength) {
    build(tiles, lighting);
    const HorizonCamera& camera = screen.navigation().camera();
    const Color air = mist_.value_or(lighting.night() ? camera.night_ground : camera.day_ground),
                fog = lerp(air, evening_haze, lighting.evening() * (lighting.night() ? 0.3 : 1));
    set_placement(*material_, screen);
    material_->set("viewport", pair(screen.viewport().size()));
    material_->set("cover_corner", pair(screen.navigation().focus - cover_.area().position()));
    material_->set("coarser", pair({camera.focal / coarser_at[0], camera.focal / coarser_at[1]}));
    material_->set("fog_range", pair({camera.fog_start, camera.fog_end}));
    material_->set("fog_color", triple(fog));
    material_->set("sun_shade", float(lighting.sun_shade()));
    material_->set("lamp_shade", float(lighting.lamp_shade()));
    material_->set("shadows", shadows);
    material_->set("figure_shade", float(shadow_strength));
    // On grass lamplight alone is olive.
    const Light lamps = lighting.evening_tint(evening_lamps) * lighting.lamps();
    material_->set("lamps", std::array{float(lamps.r), float(lamps.g), float(lamps.b)});
    material_->set("evening", triple(lighting.evening_tint(evening_ground).tint()));

    const Rect& view = screen.viewport();
    const double pixel = screen.ground_pixel();
    const Vec2 corner = screen.ground_corner();
    const int width = static_cast<int>(std::ceil(view.width / pixel)) + 1,
              height = static_cast<int>(std::ceil((view.height - corner.y) / pixel));
    if (height <= 0) return;
    if (!picture_ || picture_->width() != width || picture_->height() != height)
        picture_ = std::make_shared<engine::Target>(width, height);
    const Rect covered{corner.x, corner.y, width * pixel, height * pixel};
    Painter pen = Painter(painter).into(picture_).transformed(engine::Transform::scaling(1 / pixel) *
                                                              engine::Transform::translation(corner * -1));
    pen.rect(covered, fog);
    pen = pen.with(material_);
    for (const engine::MeshRef* mesh : {&around_, &laid_})
        if (!(*mesh)->indices().empty()) pen.mesh(*mesh, scenery_->texture);
    const double horizon = std::max(0.0, std::round(screen.horizon_y()));
    painter.moved(view.position())
        .clipped({0, horizon, view.width, view.height - horizon})
        .with(enlarged_)
        .picture(picture_, covered);
}

}  // namespace game
