#include "game/masters/editing_grid.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Vec2;

namespace {

// What the texture tells of a cell, with one more around the map; above it the view that a corner leads to.
constexpr int on_map = 1, undone = 2, corner = 4, view = 8;
constexpr int columns = MapDocument::width + 2, rows = MapDocument::depth + 2;

constexpr char vertex[] = R"(
out vec2 on_screen;
void vertex(inout vec2 position) { on_screen = position; }
)";

constexpr char fragment[] = R"(
uniform sampler2D cells;
uniform vec2 camera_focus, camera_axis, anchor, first_pixel, meters;
uniform vec4 brush;
uniform vec3 dark, light, accent, ink, edge;
uniform float pixel, focal_meters, pitch_cosine, lines;
in vec2 on_screen;
vec2 ground_at(vec2 at) {
    vec2 flat_meters = (first_pixel + at * pixel - anchor) * meters;
    vec2 seen = flat_meters * focal_meters / max(focal_meters + pitch_cosine * flat_meters.y, 0.01);
    return camera_focus + vec2(camera_axis.y * seen.x + camera_axis.x * seen.y,
                               camera_axis.y * seen.y - camera_axis.x * seen.x);
}
int told(vec2 cell) {
    return int(texelFetch(cells, ivec2(clamp(cell + 1.0, vec2(0.0), vec2(25.0, 17.0))), 0).r * 255.0 + 0.5);
}
bool brushed(vec2 cell) {
    return cell.x >= brush.x && cell.y >= brush.y && cell.x < brush.x + brush.z && cell.y < brush.y + brush.w;
}
// A ring, and an arrow the way that the view will look.
vec4 corner_mark(vec2 at, int told_here) {
    int quarter = told_here >> 3 & 3;
    vec2 way = quarter == 0 ? vec2(0, -1) : quarter == 1 ? vec2(-1, 0) : quarter == 2 ? vec2(0, 1) : vec2(1, 0);
    float along = dot(at, way), aside = abs(dot(at, vec2(-way.y, way.x))), away = length(at);
    if (abs(away - 0.4) < 0.05) return vec4(accent, 1.0);
    bool arrow = (along > 0.0 && along + aside < 0.3) || (along > -0.25 && along <= 0.0 && aside < 0.09);
    return arrow ? vec4(light, 1.0) : vec4(accent, away < 0.4 ? 0.35 : 0.0);
}
vec4 fragment(vec2 uv, vec4 color) {
    vec2 at = floor((on_screen - first_pixel) / pixel) + 0.5, ground = ground_at(at);
    vec2 cell = floor(ground), right = floor(ground_at(at + vec2(1, 0))), below = floor(ground_at(at + vec2(0, 1)));
    vec2 left = floor(ground_at(at - vec2(1, 0))), above = floor(ground_at(at - vec2(0, 1)));
    int here = told(cell);
    vec4 mark = (here & 4) != 0 ? corner_mark(ground - cell - 0.5, here) : vec4(0.0);
    if (lines == 0.0) return mark;

    bool inside = brushed(cell);
    if (inside != brushed(left) || inside != brushed(above)) return vec4(dark, 1.0);
    if (inside != brushed(right) || inside != brushed(below)) return vec4(light, 1.0);
    int changes = (here ^ told(right)) | (here ^ told(below));
    if ((changes & 2) != 0) return vec4(mod(floor((at.x + at.y) / 3.0), 2.0) == 0.0 ? dark : light, 1.0);
    if ((changes & 1) != 0) return vec4(ink, 0.8);
    if (mark.a > 0.0) return mark;
    if ((here & 1) != 0 && (cell != right || cell != below)) {
        vec2 middle = brush.xy + brush.zw * 0.5, far = abs(cell + 0.5 - middle);
        return vec4(edge, brush.z > 0.0 && max(far.x, far.y) < 4.0 ? 0.4 : 0.2);
    }
    return vec4(accent, inside ? 0.26 : 0.0);
}
)";

std::array<float, 2> pair(Vec2 v) { return {float(v.x), float(v.y)}; }
std::array<float, 3> triple(engine::Color c) { return {c.r, c.g, c.b}; }

}  // namespace

EditingGrid::EditingGrid(const Palette& colors)
    : cells_(std::make_shared<engine::Texture>(engine::Image(columns, rows))),
      material_(
          std::make_shared<engine::Material>(std::make_shared<engine::Shader>("editing grid", vertex, fragment))) {
    material_->set("cells", engine::TextureRef(cells_));
    material_->set("dark", triple(colors.pressed));
    material_->set("light", triple(colors.pink_ink));
    material_->set("accent", triple(colors.green_ink));
    material_->set("ink", triple(colors.ink));
    material_->set("edge", triple(colors.edge));
}

void EditingGrid::show(const MapDocument& map, const MapDocument* before) {
    engine::Image cells(columns, rows);
    const auto at = [&](int x, int z) -> std::uint8_t& { return cells.at(x + 1, z + 1)[0]; };
    for (int z = 0; z < MapDocument::depth; ++z)
        for (int x = 0; x < MapDocument::width; ++x) {
            const std::size_t cell = MapDocument::cell(x, z);
            at(x, z) = before && before->ground[cell] != map.ground[cell] ? on_map | undone : on_map;
        }
    const auto differ = [&](const auto& these, const auto& others) {
        for (const auto& thing : these)
            if (std::ranges::count(others, thing) == 0) at(thing.x, thing.z) |= undone;
    };
    if (before) {
        differ(map.decorations, before->decorations), differ(before->decorations, map.decorations);
        differ(map.corners, before->corners), differ(before->corners, map.corners);
    }
    for (const Corner& c : map.corners) at(c.x, c.z) |= static_cast<std::uint8_t>(corner | c.target_view * view);
    has_corners_ = !map.corners.empty();
    cells_->paint(0, 0, cells);
}

void EditingGrid::draw(engine::Painter painter, const ScreenMapping& screen, bool lines) const {
    if (!lines && !has_corners_) return;
    const Navigation& navigation = screen.navigation();
    const BakeView& bake = navigation.camera().bake;
    const double angle = navigation.view_angle(), pixel = screen.ground_pixel();
    const double meters = 1 / (bake.pixels_per_meter * pixel);
    material_->set("camera_focus", pair(navigation.focus));
    material_->set("camera_axis", pair({std::sin(angle), std::cos(angle)}));
    material_->set("anchor", pair(screen.anchor() * screen.canvas_scale()));
    material_->set("first_pixel", pair(screen.ground_corner()));
    material_->set("meters", pair({meters, meters / std::sin(bake.pitch)}));
    material_->set("pixel", float(pixel));
    material_->set("focal_meters", float(navigation.camera().focal));
    material_->set("pitch_cosine", float(std::cos(bake.pitch)));
    material_->set("brush", engine::Vec4f{float(brush_.x), float(brush_.y), float(brush_.width), float(brush_.height)});
    material_->set("lines", lines ? 1.0f : 0.0f);
    const engine::Rect& view = screen.viewport();
    const double horizon = std::max(0.0, std::round(screen.horizon_y()));
    painter.moved(view.position()).with(material_).rect({0, horizon, view.width, view.height - horizon}, {});
}

}  // namespace game
