#pragma once
// The draw list and the pen that writes it. Each frame components write commands with a draw order; the canvas
// sorts them (layer, then order, then the order of writing), joins neighbours that share texture and shader, and
// sends them to the graphics card. A test reads the list without any graphics.
//
// A Painter is a small value: change a copy for a part of the picture, and the rest keeps its state.
//     Painter lamp = painter.at(order).moved({x, y});
//     lamp.region(atlas, source, {0, 0, 32, 48});
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/canvas/font.h"
#include "engine/canvas/resources.h"

namespace engine {

enum class Filter : std::uint8_t { nearest, linear, averaged };  // the last: nearest, but far patterns stay calm

// x' = xx·x + xy·y + dx, y' = yx·x + yy·y + dy
struct Transform {
    double xx = 1, xy = 0, yx = 0, yy = 1, dx = 0, dy = 0;
    Vec2 operator()(Vec2 p) const { return {xx * p.x + xy * p.y + dx, yx * p.x + yy * p.y + dy}; }
    friend Transform operator*(const Transform& outer, const Transform& inner);
    friend bool operator==(const Transform&, const Transform&) = default;
    static Transform translation(Vec2 by) { return {1, 0, 0, 1, by.x, by.y}; }
    static Transform scaling(double by) { return {by, 0, 0, by, 0, 0}; }
    static Transform rotation(double radians);
};

class DrawList {
public:
    // What commands in a row share. Held here, so that it outlives the frame.
    struct Look {
        TextureRef texture;                        // null: plain colour
        std::shared_ptr<const Material> material;  // null: the canvas's own shader; read when the frame is drawn
        Filter filter = Filter::nearest;
        bool large = false;        // many pixels: better drawn alone than with the shader that mixes textures
        std::optional<Rect> clip;  // only where something reaches beyond it
        MeshRef mesh;              // null: the triangles below
        Transform mesh_transform;
        Color mesh_tint;

        friend bool operator==(const Look&, const Look&) = default;
    };
    struct Command {
        std::int32_t layer = 0, order = 0;
        std::uint32_t look = 0;                            // in looks()
        std::uint32_t first_index = 0, index_count = 0;    // triangles; none for a mesh
        std::uint32_t first_vertex = 0, vertex_count = 0;  // no other command's

        friend bool operator==(const Command&, const Command&) = default;
    };
    struct TargetPaint {
        std::shared_ptr<const Target> target;
        std::unique_ptr<DrawList> list;
    };

    void clear();  // keeps its memory
    const std::vector<Command>& commands() const { return commands_; }
    const std::vector<Look>& looks() const { return looks_; }
    const std::vector<Vertex>& vertices() const { return vertices_; }
    const std::vector<std::uint32_t>& indices() const { return indices_; }
    const std::vector<TargetPaint>& targets() const { return targets_; }

    // Whether it gives the picture of another list; the textures' revisions have to be compared besides. Never with
    // materials or targets, which may change by themselves.
    bool repeats(const DrawList& other) const;
    std::uint64_t texture_revisions() const;  // grows with any change of a texture

private:
    friend class Painter;
    template <class Fits, class Make>
    std::uint32_t look_for(Fits fits, Make make);

    std::vector<Command> commands_;
    std::vector<Look> looks_;
    std::vector<Vertex> vertices_;
    std::vector<std::uint32_t> indices_;
    std::vector<TargetPaint> targets_;
};

class Painter {
public:
    explicit Painter(DrawList& list);  // the screen's

    // Changed copies.
    Painter on_layer(int layer) const;  // whole pictures above each other
    Painter at(int order) const;        // within the layer
    Painter moved(Vec2 by) const;
    Painter transformed(const Transform& inner) const;
    Painter clipped(const Rect& area) const;  // within what is clipped already; an axis-parallel box on the screen
    Painter faded(float opacity) const;
    Painter tinted(Color color) const;
    Painter filtered(Filter filter) const;
    Painter with(std::shared_ptr<const Material> material) const;  // null ends it

    void region(const TextureRef& texture, const Rect& source, const Rect& target, Color color = {},
                bool mirrored = false);
    void picture(const TextureRef& texture, const Rect& target, Color color = {});  // the whole texture
    void quad(const TextureRef& texture, const std::array<Vertex, 4>& corners);     // around; u and v from 0 to 1
    void polygon(const TextureRef& texture, std::span<const Vertex> corners);       // the same with any number; convex
    void mesh(const MeshRef& mesh, const TextureRef& texture = nullptr);

    void rect(const Rect& area, Color color);
    void frame(const Rect& area, Color color, double width = 1);  // inside the area
    void line(Vec2 from, Vec2 to, Color color, double width = 1);
    void polyline(std::span<const Vec2> points, Color color, double width = 1, bool closed = false);
    void polygon(std::span<const Vec2> points, Color color);  // simple, may be concave
    void circle(Vec2 center, double radius, Color color, int segments = 32);
    // Radians, clockwise from the right; a full turn makes a ring.
    void arc(Vec2 center, double radius, double from, double to, Color color, double width = 1, int segments = 32);

    void text(const FontRef& font, double size, std::string_view utf8, Vec2 baseline, Color color = {});

    // All that another list holds, in its own layers and orders, moved and faded as this pen is: for kept pictures.
    void replay(const DrawList& kept);

    Painter onto(DrawList& other) const;  // the same pen on another list

    // Paints into a target first, then goes on here. Coordinates are the target's pixels.
    Painter into(std::shared_ptr<const Target> target);

private:
    struct Corner {
        Vec2 at;
        float u = 0, v = 0, depth = 1;
    };
    Painter(DrawList& list, double pixels_per_unit) : list_(&list), pixels_per_unit_(pixels_per_unit) {}
    void triangles(const TextureRef& texture, std::span<const Corner> corners, std::span<const std::uint32_t> indices,
                   Color color);
    // Neither stretched nor turned, so that edges and text can lie on whole pixels.
    bool on_pixels() const {
        return transform_.xx == 1 && transform_.yy == 1 && transform_.xy == 0 && transform_.yx == 0;
    }
    Vec2 nearest_pixel(Vec2 point) const;
    double whole_pixels(double width) const;

    DrawList* list_;
    double pixels_per_unit_;  // of the screen or the target
    std::int32_t layer_ = 0, order_ = 0;
    Transform transform_;
    std::optional<Rect> clip_;
    Color tint_;
    Filter filter_ = Filter::nearest;
    std::shared_ptr<const Material> material_;
};

}  // namespace engine
