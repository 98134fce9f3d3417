/*
 * Records drawing in a DrawList instead of carrying it out: vertices, indices, looks (texture,
 * material, clip and the like) and commands that join a look with a range of the others. A Painter
 * is a set of state, and methods such as moved, clipped or tinted return a changed copy and leave
 * the old one as it was. Flat shapes end in triangles, which applies transform and tint to the
 * corners at once and extends the last command where it can; a mesh takes both along in its look.
 * replay appends a kept list to another, and each target gets a list of its own.
 */
#include "engine/canvas/painter.h"

#include "engine/base/check.h"

namespace engine {
namespace {

std::uint32_t packed(Color color) {
    // Red goes into the lowest byte and alpha into the highest, which replay and polygon rely on.
    // The added half rounds: 0.5 gives 128.
    auto byte = [](float part) { return std::uint32_t(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

bool contains(const Rect& outer, const Rect& inner) {
    return inner.x >= outer.x && inner.y >= outer.y && inner.right() <= outer.right() &&
           inner.bottom() <= outer.bottom();
}

constexpr std::array<std::uint32_t, 6> quad_indices{0, 1, 2, 0, 2, 3};
constexpr std::size_t most_corners = 16;  // of a polygon with a texture

// Those of the last frame's targets, with their memory: most are drawn into again.
thread_local std::vector<std::unique_ptr<DrawList>> spare_lists;

std::unique_ptr<DrawList> empty_list() {
    if (spare_lists.empty()) return std::make_unique<DrawList>();
    std::unique_ptr<DrawList> list = std::move(spare_lists.back());
    spare_lists.pop_back();
    return list;
}

}  // namespace

Transform operator*(const Transform& outer, const Transform& inner) {
    // The inner transform is applied first: a scale of 2 outside and a shift of 10 inside shift by
    // 20 in all.
    Vec2 moved = outer({inner.dx, inner.dy});
    return {outer.xx * inner.xx + outer.xy * inner.yx,
            outer.xx * inner.xy + outer.xy * inner.yy,
            outer.yx * inner.xx + outer.yy * inner.yx,
            outer.yx * inner.xy + outer.yy * inner.yy,
            moved.x,
            moved.y};
}

Transform Transform::rotation(double radians) {
    double c = std::cos(radians), s = std::sin(radians);
    // A quarter turn takes (1, 0) to (0, 1), which is clockwise where y points down.
    return {c, -s, s, c, 0, 0};
}

void DrawList::clear() {
    commands_.clear();
    looks_.clear();
    vertices_.clear();
    indices_.clear();
    for (TargetPaint& paint : targets_) {
        // Clearing comes before putting aside, as empty_list hands lists out without looking; it
        // also puts aside the lists of nested targets.
        paint.list->clear();
        spare_lists.push_back(std::move(paint.list));
    }
    targets_.clear();
}

// A list with targets, or with a material in one of its looks, never counts as a repeat, however
// equal the rest.
bool DrawList::repeats(const DrawList& other) const {
    return targets_.empty() && commands_ == other.commands_ && looks_ == other.looks_ && vertices_ == other.vertices_ &&
           indices_ == other.indices_ &&
           std::none_of(looks_.begin(), looks_.end(), [](const Look& look) { return look.material != nullptr; });
}

std::uint64_t DrawList::texture_revisions() const {
    std::uint64_t sum = 0;
    for (const Look& look : looks_)
        if (look.texture) sum += look.texture->revision();
    // A texture counts once for each look that has it, and the lists of targets are left out, so
    // sums can be compared only between lists with the same looks.
    return sum;
}

// One of the last looks when it fits, so that components which take turns share them.
template <class Fits, class Make>
std::uint32_t DrawList::look_for(Fits fits, Make make) {
    // Looking at no more than eight bounds the cost of each draw; an older look that would fit is
    // simply stored again.
    std::size_t recent = looks_.size() > 8 ? looks_.size() - 8 : 0;
    for (std::size_t i = looks_.size(); i-- > recent;)
        if (fits(looks_[i])) return i;
    looks_.push_back(make());
    return looks_.size() - 1;
}

Painter::Painter(DrawList& list) : Painter(list, Font::screen_scale()) {}

Painter Painter::on_layer(int layer) const {
    Painter changed = *this;
    changed.layer_ = layer;
    return changed;
}

Painter Painter::at(int order) const {
    Painter changed = *this;
    changed.order_ = order;
    return changed;
}

// Transform, clip and tint stay. A painter moved by 10 that draws onto a list and then replays it
// shifts it by 20 in all.
Painter Painter::onto(DrawList& other) const {
    Painter changed = *this;
    changed.list_ = &other;
    return changed;
}

Painter Painter::moved(Vec2 by) const { return transformed(Transform::translation(by)); }

Painter Painter::transformed(const Transform& inner) const {
    Painter changed = *this;
    changed.transform_ = transform_ * inner;
    return changed;
}

Painter Painter::clipped(const Rect& area) const {
    // Two opposite corners give the box as long as its sides stay level and upright; min and abs
    // put a mirrored one right. The clip is stored after the transform, so later moves of the
    // painter leave it in place.
    Vec2 a = transform_(area.position()), b = transform_({area.right(), area.bottom()});
    Rect box{std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
    Painter changed = *this;
    changed.clip_ = clip_ ? clip_->intersection(box) : box;
    return changed;
}

Painter Painter::faded(float opacity) const { return tinted({1, 1, 1, opacity}); }

Painter Painter::tinted(Color color) const {
    Painter changed = *this;
    changed.tint_ = tint_ * color;
    return changed;
}

Painter Painter::filtered(Filter filter) const {
    Painter changed = *this;
    changed.filter_ = filter;
    return changed;
}

Painter Painter::with(std::shared_ptr<const Material> material) const {
    Painter changed = *this;
    changed.material_ = std::move(material);
    return changed;
}

Painter Painter::into(std::shared_ptr<const Target> target) {
    auto& targets = list_->targets_;
    auto known = std::find_if(targets.begin(), targets.end(), [&](auto& paint) { return paint.target == target; });
    if (known == targets.end()) {
        targets.push_back({std::move(target), empty_list()});
        // push_back may have moved the array, so the iterator is taken anew. The list itself stays
        // where it is behind its pointer, and painters made earlier for other targets remain
        // valid.
        known = targets.end() - 1;
    }
    // Only the list and a scale of 1 are passed on: this painter's transform, clip and tint do not
    // reach into the target.
    return Painter(*known->list, 1);
}

void Painter::replay(const DrawList& kept) {
    // Taken before anything is appended, since the kept list counts from its own start: with 100
    // vertices already here, its corner 3 becomes 103.
    const std::uint32_t vertex = list_->vertices_.size(), index = list_->indices_.size(), look = list_->looks_.size();
    list_->vertices_.insert(list_->vertices_.end(), kept.vertices_.begin(), kept.vertices_.end());
    list_->looks_.insert(list_->looks_.end(), kept.looks_.begin(), kept.looks_.end());
    for (std::uint32_t corner : kept.indices_) list_->indices_.push_back(vertex + corner);
    for (DrawList::Command command : kept.commands_) {
        command.look += look;
        command.first_index += index;
        command.first_vertex += vertex;
        list_->commands_.push_back(command);
    }
    for (const DrawList::TargetPaint& paint : kept.targets_) into(paint.target).replay(*paint.list);
    // Of this painter's state only the shift and the opacity are applied to the copy. Its commands
    // keep the layers and orders they were recorded with.
    if (transform_ == Transform() && tint_.a == 1) return;

    const Vec2 by{transform_.dx, transform_.dy};
    for (std::size_t i = vertex; i < list_->vertices_.size(); ++i) {
        Vertex& corner = list_->vertices_[i];
        corner.x += float(by.x), corner.y += float(by.y);
        // Only the top byte, alpha, changes: 200 at half opacity becomes 100.
        corner.color = (corner.color & 0xffffff) | std::uint32_t(float(corner.color >> 24) * tint_.a + 0.5f) << 24;
    }
    for (std::size_t i = look; i < list_->looks_.size(); ++i) {
        DrawList::Look& shared = list_->looks_[i];
        if (shared.clip) shared.clip = shared.clip->moved(by);
        // The shift stands outside the mesh's own transform, so it is not scaled or turned with
        // the mesh.
        shared.mesh_transform = Transform::translation(by) * shared.mesh_transform;
        shared.mesh_tint.a *= tint_.a;
    }
}

void Painter::triangles(const TextureRef& texture, std::span<const Corner> corners,
                        std::span<const std::uint32_t> indices, Color color) {
    if (indices.empty()) return;
    double left = 1e30, top = 1e30, right = -1e30, bottom = -1e30;
    std::uint32_t first_vertex = list_->vertices_.size(), first_index = list_->indices_.size();
    std::uint32_t tint = packed(tint_ * color);
    list_->vertices_.resize(first_vertex + corners.size());
    Vertex* vertex = &list_->vertices_[first_vertex];
    for (const Corner& corner : corners) {
        Vec2 at = transform_(corner.at);
        left = std::min(left, at.x), right = std::max(right, at.x);
        top = std::min(top, at.y), bottom = std::max(bottom, at.y);
        *vertex++ = {float(at.x), float(at.y), corner.u, corner.v, tint, corner.depth};
    }

    // A texture switch costs as much as mixing does on some 40,000 pixels (both on a software renderer).
    bool large = (right - left) * (bottom - top) > 40'000;
    // A clip is kept only where something reaches beyond it, so that it seldom parts what could be drawn together.
    std::optional<Rect> clip = clip_;
    // A material that moves vertices can carry them away from these bounds, so its clip is kept
    // untested.
    if (clip && !(material_ && material_->moves_vertices())) {
        Rect bounds{left, top, right - left, bottom - top};
        if (contains(*clip, bounds))
            clip.reset();
        else if (clip->intersection(bounds).empty())
            return list_->vertices_.resize(first_vertex);  // nothing would be seen
    }
    std::uint32_t look = list_->look_for(
        [&](const DrawList::Look& known) {
            // Looks with a mesh are passed over, as their commands have no corners here to extend.
            return known.texture == texture && known.filter == filter_ && known.large == large &&
                   known.material == material_ && known.clip == clip && !known.mesh;
        },
        [&] { return DrawList::Look{texture, material_, filter_, large, clip, nullptr, {}, {}}; });

    list_->indices_.resize(first_index + indices.size());
    for (std::size_t i = 0; i < indices.size(); ++i) list_->indices_[first_index + i] = first_vertex + indices[i];
    auto& commands = list_->commands_;
    if (!commands.empty()) {
        DrawList::Command& last = commands.back();
        // The last command can simply grow, because its ranges end where the new corners and
        // indices were appended. An earlier one could not: its ranges would take in what was drawn
        // in between.
        if (last.look == look && last.order == order_ && last.layer == layer_) {
            last.index_count += indices.size(), last.vertex_count += corners.size();
            return;
        }
    }
    commands.push_back({layer_, order_, look, first_index, std::uint32_t(indices.size()), first_vertex,
                        std::uint32_t(corners.size())});
}

void Painter::rect(const Rect& area, Color color) {
    const Corner corners[] = {
        {area.position()}, {{area.right(), area.y}}, {{area.right(), area.bottom()}}, {{area.x, area.bottom()}}};
    triangles(nullptr, corners, quad_indices, color);
}

void Painter::region(const TextureRef& texture, const Rect& source, const Rect& target, Color color, bool mirrored) {
    check(texture != nullptr, "a region needs a texture");
    // Texture coordinates run from 0 to 1: pixels 16 to 32 of a texture 64 wide become 0.25 to
    // 0.5.
    float left = float(source.x / texture->width()), right = float(source.right() / texture->width());
    float top = float(source.y / texture->height()), bottom = float(source.bottom() / texture->height());
    // Mirroring swaps what the corners show and not the corners, so the target area stays the
    // same.
    if (mirrored) std::swap(left, right);
    const Corner corners[] = {{target.position(), left, top},
                              {{target.right(), target.y}, right, top},
                              {{target.right(), target.bottom()}, right, bottom},
                              {{target.x, target.bottom()}, left, bottom}};
    triangles(texture, corners, quad_indices, color);
}

void Painter::picture(const TextureRef& texture, const Rect& target, Color color) {
    check(texture != nullptr, "a picture needs a texture");
    region(texture, {0, 0, double(texture->width()), double(texture->height())}, target, color);
}

void Painter::quad(const TextureRef& texture, const std::array<Vertex, 4>& corners) { polygon(texture, corners); }

void Painter::polygon(const TextureRef& texture, std::span<const Vertex> corners) {
    std::array<Corner, most_corners> placed;
    std::array<std::uint32_t, 3 * (most_corners - 2)> indices;
    check(corners.size() <= most_corners, "a polygon with few corners");
    if (corners.size() < 3) return;
    for (std::size_t i = 0; i < corners.size(); ++i)
        placed[i] = {{corners[i].x, corners[i].y}, corners[i].u, corners[i].v, corners[i].depth};
    // A fan around corner 0, which suits convex outlines: five corners give 0 1 2, 0 2 3 and 0 3
    // 4.
    for (std::uint32_t i = 2; i < corners.size(); ++i)
        indices[3 * i - 6] = 0, indices[3 * i - 5] = i - 1, indices[3 * i - 4] = i;
    std::size_t first = list_->vertices_.size();
    triangles(texture, std::span(placed).first(corners.size()), std::span(indices).first(3 * corners.size() - 6), {});
    // triangles took its vertices back because the clip hides them all, so there is nothing to
    // colour.
    if (list_->vertices_.size() == first) return;
    // triangles gave all corners one colour; those with their own get it here, times the tint.
    // White ones stay as written.
    for (std::size_t i = 0; i < corners.size(); ++i)
        if (corners[i].color != 0xffffffff) {
            auto part = [&](int shift) { return float(corners[i].color >> shift & 255) / 255; };
            list_->vertices_[first + i].color = packed(tint_ * Color{part(0), part(8), part(16), part(24)});
        }
}

void Painter::mesh(const MeshRef& mesh, const TextureRef& texture) {
    check(mesh != nullptr, "a mesh to draw");
    // The mesh's corners are not copied into the list, so place and tint travel in the look, and
    // the clip is kept because no bounds are known here. The same mesh at two places therefore
    // takes two looks.
    DrawList::Look look{texture, material_, filter_, false, clip_, mesh, transform_, tint_};
    std::uint32_t held =
        list_->look_for([&](const DrawList::Look& known) { return known == look; }, [&] { return look; });
    list_->commands_.push_back({layer_, order_, held});
}

}  // namespace engine
