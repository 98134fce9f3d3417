#pragma once
// Wide open land: how high it is, and the trees, rocks and logs on it. Trees and rocks are circles that push; the tops
// of rocks and logs carry feet.
#include <deque>
#include <functional>
#include <map>
#include <set>

#include "engine/files/files.h"
#include "game/net/tables.h"
#include "game/places/height_grid.h"
#include "game/places/solids.h"

namespace reserve {

struct Growth {  // a tree, a rock or a log
    std::string id;
    bool is_log = false;
    double x = 0, z = 0, angle = 0, radius = 0;
    double size = 0, tint = 0;  // of rocks
    double length = 0;          // of logs
};

// By cells: a query looks at nine of them.
class GrowthMap {
public:
    enum class Cells { cornered, centred };
    explicit GrowthMap(double cell = 12, Cells cells = Cells::cornered) : cell_(cell), cells_(cells) {}

    void add(Growth one);
    std::vector<const Growth*> nearby(double x, double z) const;

private:
    using Key = std::pair<std::int64_t, std::int64_t>;
    Key key(double x, double z) const;
    double cell_;
    Cells cells_;
    std::map<Key, std::vector<Growth>> content_;
};

class Resources {
public:
    static engine::Result<Resources> load(const engine::Package& package);

    GrowthMap trees{36, GrowthMap::Cells::centred}, rocks;
    std::set<std::string, std::less<>> broken;
    double least_rock = 0;                  // others are stepped over
    void read(const game::Tables& tables);  // what is broken
    bool counts(const Growth& one) const {  // it pushes and carries
        return !broken.contains(one.id) && (one.size == 0 || one.size > least_rock);
    }
    // Out of all circles on the way.
    engine::Vec2 collide(engine::Vec2 from, engine::Vec2 to, const std::vector<game::ContactBody>& bodies = {},
                         bool exclude_rocks = false) const;
};

class Surface {
public:
    using Triangle = std::array<engine::Vec3, 3>;
    struct Support {
        double height = 0;
        std::string id;  // empty: the ground
    };
    struct Data {
        game::HeightGrid ground;
        std::vector<Triangle> rock, bark, end, moss;
        GrowthMap logs;

        static engine::Result<Data> load(const engine::Package& package);
    };
    // The resources have to outlive it.
    Surface(Data data, const Resources& resources) : data_(std::move(data)), resources_(resources) {}

    double terrain(double x, double z) const;
    Support support(double x, double z) const;
    double height_at(const Growth& one, double x, double z) const;  // minus infinity beside it
    std::function<double(double x, double z)> terrain_height_provider;

private:
    const std::vector<Triangle>& triangles(const Growth& one) const;
    std::vector<Triangle> build_rock(const Growth& rock) const;
    std::vector<Triangle> build_log(const Growth& log) const;

    const Data data_;
    const Resources& resources_;
    static constexpr std::size_t most_cached = 256;
    mutable std::map<std::string, std::vector<Triangle>> cache_;
    mutable std::deque<std::string> order_;  // the first goes first
};

}  // namespace reserve
