#pragma once
// What an attack covers, and the light that it leaves: from a fighter's state to shapes on the ground.
#include "game/combat/combat_rules.h"

namespace game {

enum class AttackRole : std::uint8_t { self, peer, mob };

// The way of a fist or foot, in the fighter's own frame: x to its left, y up, z ahead.
struct LimbPath {
    std::vector<engine::Vec3> points;  // one for each frame of the combat clock
    double radius = 0, bound = 0;      // metres
};

struct AttackShape {
    enum class Form : std::uint8_t { sector, corridor, capsule, ray };
    enum class Trace : std::uint8_t { plain, ring, thrust, sweep, limb };

    AttackRole role = AttackRole::peer;
    CombatPhase phase = CombatPhase::ready;
    Form form = Form::sector;
    engine::Vec3 origin;                            // on the ground
    engine::Vec2 direction;                         // on the ground
    double range = 0, minimum = 0, angle = 0;       // metres; radians that a sector opens
    double radius = 0, pitch = 0, end_padding = 0;  // of corridors and capsules
    double height = 0, forward = 0;                 // above and before the feet: where it is sent from

    Trace trace = Trace::plain;
    bool by_hand = false, by_foot = false;
    bool light_sword = false;             // whose light is violet
    double sweep_from = 0, sweep_to = 0;  // radians off the direction
    const LimbPath* limb = nullptr;
    double yaw = 0;  // where the fighter looks
    int combo = 0;
    double ripe = 0;                     // of an enemy's warning: the part that is over, 0 to 1
    std::optional<engine::Color> color;  // else its role's

    // So far ahead, and so far to its left.
    engine::Vec3 ahead(double along, double aside) const {
        return origin +
               engine::Vec3(direction.x * along + direction.y * aside, 0, direction.y * along - direction.x * aside);
    }
    engine::Vec3 radial(double distance, double turn) const {
        return ahead(distance * std::cos(turn), distance * std::sin(turn));
    }
    bool full_circle() const { return angle >= 2 * engine::pi - 0.001; }
    void outline(std::vector<engine::Vec3>& out, int arc_segments) const;  // on the ground; two points for a ray
};

class AttackModel {
public:
    struct Style {
        engine::Color color, active;
    };
    struct Policy {
        std::map<std::string, AttackShape::Form, std::less<>> forms;  // by the ability's handler
        std::array<Style, 3> styles;                                  // by role
        std::array<float, 9> phase_opacity{};                         // by phase
        double fill_fraction = 0, outline_pixels = 0;                 // logical ones
        double max_range = 0, beam_side_padding = 0, beam_end_padding = 0;
        std::size_t max_entities = 0;
        int arc_segments = 0;
    };
    struct Entity {
        AttackRole role = AttackRole::peer;
        const CombatState& state;
        engine::Vec3 position;
        double yaw = 0;                    // where it looks
        const Ability* preview = nullptr;  // of the next attack, while nothing else is done
        bool airborne = false;
    };

    static engine::Result<AttackModel> load(const engine::Package& package);
    // `weapons`: what the hand holds makes a difference.
    std::optional<AttackShape> shape(const Entity& entity, const CombatRules& rules, double now,
                                     bool weapons = true) const;
    const Policy& policy() const { return policy_; }
    const AbilityVariant::Projectile& pulse() const { return pulse_; }

private:
    std::optional<AttackShape> by_player(const Entity& entity, const CombatRules& rules, bool acts, bool weapons) const;

    Policy policy_;
    AbilityVariant::Projectile pulse_;  // of abilities that say nothing else
    std::map<std::string, LimbPath, std::less<>> limbs_;
};

}  // namespace game
