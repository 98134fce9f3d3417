#pragma once
// A fight as one sees it: what each attack covers on the ground, and over the figures the ribbons of blades, flights
// and the sparks of hits.
#include "game/combat/combat_controller.h"
#include "game/effects/art_layer.h"
#include "game/effects/ribbon.h"
#include "game/live/live_controller.h"

namespace game {

inline constexpr double striking_distance = 7;  // metres to an enemy: there the player thinks of it

class AttackView {
public:
    struct Parts {
        AttackModel model;
        AfterimagePolicy afterimages;
        static Parts read(engine::Documents& documents) {
            return {documents.load<AttackModel>(), documents.load<AfterimagePolicy>()};
        }
    };
    AttackView(const CombatController& combat, const LiveController& live, Parts parts);

    void read();  // after each update of the world: hits are news only then
    void update(const Moment& now);
    void warn(const AttackShape& shape) { shapes_.push_back(shape); }  // of somebody else, until the next update
    // `hidden`: somebody stands before the own character. What threatens it then shows its edge on top of them.
    void draw(const engine::Painter& painter, const Moment& now, bool hidden);
    void clear();

private:
    struct Trail {
        std::string actor_id;
        double started_at;
        Ribbon ribbon;
    };
    struct Impact {
        engine::Vec3 position;
        double at;   // world milliseconds, as it was heard of
        bool hurts;  // a player was struck
    };

    void add(std::string_view actor_id, const AttackModel::Entity& entity, double now);
    void add_trail(std::string_view actor_id, const AttackShape& shape, const CombatAction& action, double now);
    engine::Color color_of(const AttackShape& shape) const;
    void draw_ground(const AttackShape& shape);
    void draw_edge(ArtLayer& layer, const AttackShape& shape);
    void fill_sector(const AttackShape& shape, double range, engine::Color color);
    void draw_trail(const Ribbon& ribbon, double now);
    void find_flights(double now);
    void draw_pool(const Flight& flight, double now);  // of light, under it
    void draw_flight(const Flight& flight, const Ability& ability, double now);
    void draw_impact(const Impact& impact, double now);
    void draw_star(engine::Vec2 middle, int arm, int wide, engine::Color color, int rim = 0);

    const CombatController& combat_;
    const LiveController& live_;
    const Parts parts_;
    std::string place_, floor_;  // where all of this is
    engine::Vec2 origin_;
    std::vector<AttackShape> shapes_;
    std::vector<Trail> trails_;
    std::vector<Impact> impacts_;
    std::vector<std::pair<const Flight*, const Ability*>> flights_;  // of this frame
    std::vector<engine::Vec3> points_, band_;
    ArtLayer ground_, lights_;
};

}  // namespace game
