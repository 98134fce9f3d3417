#pragma once
// A whole city of boxes to walk in, on flat ground: which floor is below a foot, what blocks it, where a step ends.
// Boxes lie in cells, and a query reads one of them.
#include <array>
#include <map>

#include "engine/files/files.h"
#include "game/places/solids.h"

namespace reserve {

class CityGrid {
public:
    struct Box {
        std::string id;
        bool stair = false;
        double x = 0, z = 0, yaw = 0;  // of its middle, in the city
        double width = 0, depth = 0, y = 0, height = 0;
    };
    struct Body {
        double x = 0, z = 0, radius = 0;
        std::optional<double> y;  // none: as high as who moves
    };
    struct Data {
        double width = 350, depth = 360;
        engine::Vec2 spawn{6000, 150};
        std::vector<Box> colliders, surfaces;

        static engine::Result<Data> load(const engine::Package& package);
    };
    explicit CityGrid(Data data);

    static constexpr std::string_view map_id = "cyber-city-01";
    static bool is_city_position(engine::Vec3 point) { return point.x > 4000; }
    engine::Rect bounds() const;  // x and z
    bool contains(engine::Vec3 point, double padding = 0) const;
    struct Support {
        double height = 0;
        std::string id;
    };
    Support support(engine::Vec3 point, double step = 0.22) const;
    bool blocked(engine::Vec3 point, double radius = 0.36) const;  // y: of the feet
    engine::Vec3 escape(engine::Vec3 point, const std::vector<Body>& bodies = {}) const;
    game::MoveResult resolve_motion(engine::Vec3 from, engine::Vec3 to, const std::vector<Body>& bodies = {},
                                    bool mounted = false) const;
    bool intersects_vertical(engine::Vec3 point) const;

private:
    using Cell = std::array<int, 3>;
    using Cells = std::map<Cell, std::vector<const Box*>>;
    static Cell cell(double x, double z, double y);
    static void add(Cells& cells, const Box& box, double below, double above);
    static const std::vector<const Box*>& at(const Cells& cells, const Cell& cell);
    static bool is_free(engine::Vec3 at, const std::vector<Body>& bodies, double mover_y);

    const Data data_;
    Cells colliders_, surfaces_;
};

}  // namespace reserve
