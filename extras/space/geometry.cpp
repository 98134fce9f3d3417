/*
 * Builds simple bodies as triangle lists and packs surfaces into the vertices that the canvas
 * draws. Cylinder, ring and ball share one grid builder and supply a position and a normal for
 * each grid point, while the box lays out its sides itself. Geometry checks the lengths of a
 * surface's lists before packing, because packing reads them all by the same index. Surfaces and
 * meshes keep the same order, so one index serves both.
 */
#include "extras/space/geometry.h"

#include "engine/base/check.h"

namespace engine::model {
namespace {

// A vertex of the canvas has few numbers: bytes share one, which holds 24 bits exactly. shader_text.cpp unpacks them.
float packed(double a, double b, double c, double d = 0, int bits = 8) {
    // Values must not be negative nor need more than the given bits, or they would spill into
    // their neighbours.
    const auto part = [](double value) { return std::uint32_t(std::lround(value)); };
    // The normal (0, 1, 0) comes as 128, 255, 128 and makes 8454016, below the 16777216 up to
    // which a float holds whole numbers exactly. With 8 bits the fourth part has to stay 0.
    return float(part(a) | part(b) << bits | part(c) << 2 * bits | part(d) << 3 * bits);
}

MeshRef to_mesh(const Surface& surface) {
    std::vector<MeshVertex> vertices(surface.positions.size());
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        const Vec3 at = surface.positions[i];
        // Without normals a surface is lit as if it faced up.
        const Vec3 normal = surface.normals.empty() ? Vec3(0, 1, 0) : normalized(surface.normals[i]);
        MeshVertex& to = vertices[i];
        // Parts from -1 to 1 become 1 to 255, with 0 at 128.
        to.position = {float(at.x), float(at.y), float(at.z),
                       packed(normal.x * 127 + 128, normal.y * 127 + 128, normal.z * 127 + 128)};
        if (!surface.bones.empty()) {
            const auto& bones = surface.bones[i];
            const auto& weights = surface.weights[i];
            // Four bones of 6 bits fill the 24 bits, hence the limit of 64.
            to.extra[0] = packed(bones[0], bones[1], bones[2], bones[3], 6);
            // Three weights already take the 24 bits, so the fourth is not stored.
            to.extra[1] = packed(weights[0] * 255, weights[1] * 255, weights[2] * 255);
        }
        if (!surface.free.empty()) to.extra[2] = float(surface.free[i].x), to.extra[3] = float(surface.free[i].y);
        if (!surface.uv.empty()) to.u = float(surface.uv[i].x), to.v = float(surface.uv[i].y);
        if (!surface.colors.empty()) {
            const Color& color = surface.colors[i];
            // Clamping keeps bright colours from running into the next byte. Red is lowest: (1,
            // 0.5, 0, 1) becomes 0xff0080ff.
            const auto byte = [](float part) { return std::uint32_t(std::lround(std::clamp(part, 0.f, 1.f) * 255)); };
            to.color = byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
        }
    }
    return std::make_shared<Mesh>(std::move(vertices), surface.triangles);
}

// A grid of rows and columns around a body, its last column on the first.
Surface lathe(int columns, int rows, MaterialRef material, const std::function<void(Surface&, double, double)>& add) {
    Surface made;
    made.material = std::move(material);
    // Both loops include their end: the seam has its points twice, so that u can run on to 1 there
    // instead of back to 0.
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            // The callback must append one position and one normal, or the lists no longer match
            // the uv added here.
            add(made, 2 * pi * column / columns, double(row) / rows);
            made.uv.emplace_back(double(column) / columns, double(row) / rows);
        }
    const auto width = std::uint32_t(columns + 1);
    for (std::uint32_t row = 0; row < std::uint32_t(rows); ++row)
        for (std::uint32_t column = 0; column < std::uint32_t(columns); ++column) {
            // Two triangles fill a cell, clockwise from outside as long as rows run downwards
            // there. With 4 columns, row 1 and column 2 give corner 7 and the triangles 7, 12, 8
            // and 8, 12, 13.
            const std::uint32_t corner = row * width + column;
            for (const std::uint32_t index :
                 {corner, corner + width, corner + 1, corner + 1, corner + width, corner + width + 1})
                made.triangles.push_back(index);
        }
    return made;
}

}  // namespace

Geometry::Geometry(std::vector<Surface> surfaces) : surfaces_(std::move(surfaces)) {
    for (const Surface& surface : surfaces_) {
        const std::size_t count = surface.positions.size();
        for (const std::size_t length : {surface.normals.size(), surface.colors.size(), surface.uv.size(),
                                         surface.free.size(), surface.bones.size(), surface.weights.size()})
            check(length == 0 || length == count, "a surface's lists are of one length");
        meshes_.push_back(to_mesh(surface));
    }
}

Surface box(Vec3 size, MaterialRef material) {
    Surface made;
    made.material = std::move(material);
    // Sides share no corners, so edges stay sharp and each side has the whole texture: 24 points
    // in all.
    for (const Vec3 normal :
         {Vec3(1, 0, 0), Vec3(-1, 0, 0), Vec3(0, 1, 0), Vec3(0, -1, 0), Vec3(0, 0, 1), Vec3(0, 0, -1)}) {
        // For the top and bottom the first formula would give a vector of length 0.
        const Vec3 across = normal.y == 0 ? Vec3(normal.z, 0, -normal.x) : Vec3(normal.y, 0, 0);
        const Vec3 down = cross(across, normal);  // as one looks at the side
        const auto first = std::uint32_t(made.positions.size());
        for (const Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
            // This is a corner of a cube from -1 to 1. The first one of the side towards z is (-1,
            // 1, 1), which a size of (2, 4, 6) makes (-1, 2, 3).
            const Vec3 at = normal + across * (2 * corner.x - 1) + down * (2 * corner.y - 1);
            made.positions.push_back(scaled(at, size * 0.5));
            made.normals.push_back(normal);
            made.uv.push_back(corner);
        }
        for (const std::uint32_t index : {0, 1, 2, 0, 2, 3}) made.triangles.push_back(first + index);
    }
    return made;
}

Surface cylinder(double top, double bottom, double height, int sides, MaterialRef material) {
    // A wall that widens downwards faces somewhat up: top 0, bottom 1 and height 2 give 0.5. The
    // height must not be 0.
    const double slope = (bottom - top) / height;
    Surface made = lathe(sides, 1, material, [&](Surface& into, double angle, double down) {
        const double radius = lerp(top, bottom, down), x = std::cos(angle), z = std::sin(angle);
        into.positions.emplace_back(x * radius, height * (0.5 - down), z * radius);
        into.normals.push_back(normalized({x, slope, z}));
    });
    // The ends have points of their own, since their normals differ from the wall's.
    for (const double end : {1.0, -1.0}) {
        const double radius = end > 0 ? top : bottom;
        // A cone's tip needs no lid.
        if (radius <= 0) continue;
        const auto first = std::uint32_t(made.positions.size());
        for (int i = 0; i < sides; ++i) {
            // The lower end goes around the other way, which keeps its triangles clockwise as seen
            // from below.
            const double angle = end * 2 * pi * i / sides;
            made.positions.emplace_back(std::cos(angle) * radius, end * height / 2, std::sin(angle) * radius);
            made.normals.emplace_back(0, end, 0);
            made.uv.emplace_back(0.5 + std::cos(angle) / 2, 0.5 + std::sin(angle) / 2);
            // A fan from the first point: 6 sides need 4 triangles.
            if (i > 1)
                for (const std::uint32_t index : {0u, std::uint32_t(i) - 1, std::uint32_t(i)})
                    made.triangles.push_back(first + index);
        }
    }
    return made;
}

Surface ring(double radius, double tube, int slices, int sides, MaterialRef material) {
    return lathe(slices, sides, std::move(material), [&](Surface& into, double angle, double around) {
        // The minus makes rows run down on the outer side, as the grid's triangle order expects.
        const double out = std::cos(2 * pi * around), up = -std::sin(2 * pi * around);
        const double x = std::cos(angle), z = std::sin(angle);
        into.positions.emplace_back(x * (radius + out * tube), up * tube, z * (radius + out * tube));
        into.normals.emplace_back(x * out, up, z * out);
    });
}

Surface ball(Vec3 radii, int slices, MaterialRef material) {
    // Fewer than two rows would leave nothing between the poles.
    return lathe(slices, std::max(2, slices / 2), std::move(material), [&](Surface& into, double angle, double down) {
        const Vec3 at(std::cos(angle) * std::sin(pi * down), std::cos(pi * down),
                      std::sin(angle) * std::sin(pi * down));
        into.positions.push_back(scaled(at, radii));
        // Dividing by the radii keeps the normal upright to a stretched ball: for radii (2, 1, 1),
        // the direction (0.71, 0.71, 0) becomes (0.45, 0.89, 0).
        into.normals.push_back(normalized({at.x / radii.x, at.y / radii.y, at.z / radii.z}));
    });
}

Surface moved(Surface surface, const Space& space) {
    for (Vec3& at : surface.positions) at = space * at;
    // Normals take the basis alone, for a shift does not turn them.
    const Basis back = space.basis.inverse();
    for (Vec3& normal : surface.normals)  // by the inverse, turned over: stretched bodies keep true normals
        normal = normalized({dot(back.x, normal), dot(back.y, normal), dot(back.z, normal)});
    return surface;
}

}  // namespace engine::model
