#pragma once
// The tower's door, its elevator and the rails of its stairs, for a game that moves people by itself instead of asking
// the world. Heights of feet count from the ground below them.
#include <functional>

#include "extras/reserve/estate.h"

namespace reserve {

class TowerWays {
public:
    struct Arrival {
        engine::Vec3 place;
        double rotation = 0;
    };
    struct Rail {  // from the building's middle and lowest floor, in metres
        std::string id, material;
        double x = 0, z = 0, width = 0, depth = 0, bottom = 0, top = 0;
    };
    static engine::Result<TowerWays> load(const engine::Package& package);

    // Times in milliseconds; of the last use below 0: there was none. The error tells the player why not.
    engine::Result<Arrival> through_door(engine::Vec3 feet, double now = 0, double last_use = -1) const;
    engine::Result<Arrival> by_elevator(engine::Vec3 feet, std::string_view floor, double now = 0,
                                        double last_use = -1) const;
    const std::vector<Rail>& rails() const { return rails_; }  // of the stairs, each as short level pieces
    const SourceStatus& source() const { return source_; }

    std::function<double(double x, double z)> ground = [](double, double) { return 0.0; };

private:
    struct Way {
        engine::Vec2 place;  // in the world
        double reach = 0, pause_ms = 0;

        bool beside(engine::Vec3 feet) const { return std::hypot(feet.x - place.x, feet.z - place.y) <= reach; }
        bool recharges(double now, double last_use) const { return last_use >= 0 && now - last_use < pause_ms; }
    };
    struct Floor {
        std::string id;
        double height = 0;
    };
    double level() const { return ground(center_.x, center_.y) + base_; }  // of the lowest floor
    Arrival arrival(double x, double height, double z, double rotation) const {
        return {{x, height - ground(x, z), z}, rotation};
    }

    engine::Vec2 center_;
    double base_ = 0, door_tolerance_ = 0, outside_z_ = 0, inside_z_ = 0, elevator_z_ = 0;
    Way door_, elevator_;
    std::vector<Floor> floors_;
    std::vector<Rail> rails_;
    SourceStatus source_;
};

}  // namespace reserve
