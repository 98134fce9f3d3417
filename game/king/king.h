#pragma once
// The King Slime as this player meets him: his looks and his crown, what he threatens on the ground, how the fight
// goes, and the news of his fall.
#include "engine/canvas/resources.h"
#include "game/effects/fight.h"
#include "game/hud/victory_band.h"
#include "game/items/ground_loot.h"
#include "game/king/king_banner.h"
#include "game/king/king_policy.h"
#include "game/king/king_pose.h"
#include "game/mobs/mobs.h"
#include "game/sound/game_sound.h"
#include "game/ui/foreground.h"

namespace game {

class King {
public:
    struct Parts {
        KingPolicy policy;
        engine::TextureRef crown;
        static engine::Result<Parts> load(const engine::Package& package);
    };
    King(const Foreground& front, WorldLink world, Mobs& mobs, Fight& fight, GameSound& sound, Parts parts);

    void read(const Tables& tables) { news_.read(tables, world_.actor_id()); }
    void update(const Moment& now, FoundLoot& found);  // after mobs and fight
    // After the figures.
    void draw(const engine::Painter& painter, const Moment& now, const Landscape& landscape) const;
    // Over whom he is after, if it is that one: a crown, or a call if they provoked him.
    void mark(const engine::Painter& painter, const Moment& now, std::string_view actor_id, engine::Vec3 place) const;
    void lay_out(const HudSpace& space) { banner_.lay_out(space); }

    // For a puddle drawn with that opacity: it dries up pixel by pixel, and keeps its colour on the grass.
    static const std::shared_ptr<const engine::Material>& drying();

    engine::Signal<const Victory&> won;
    const KingNews& news() const { return news_; }
    const KingPolicy& policy() const { return parts_.policy; }
    void arrive() { evening_ = 0; }  // none follows who is taken elsewhere
    double evening() const;          // he fights in the evening, whatever the hour: how far it has come, 0 to 1
    // World milliseconds when the player can use that skill again; none: another role has it.
    std::optional<double> ready_at(std::string_view skill) const;

private:
    struct Puddle {
        engine::Vec2 place;  // on the ground of the world
        double at;           // world milliseconds
    };
    void spill(const KingState::Boss* boss, const Moment& now);
    void dress(const KingState::Boss* boss, const Moment& now);
    void speak(const KingState::Boss& boss, double away);
    void tell(const KingState::Boss* near, const Moment& now);
    void spill_loot(const KingState::Boss& boss, const Moment& now, FoundLoot& found);
    void bring_evening(const KingState::Boss* near, const Moment& now);

    const WorldLink world_;
    Mobs& mobs_;
    Fight& fight_;
    GameSound& sound_;
    const std::optional<engine::Icon> prey_, caller_;  // marks
    const Parts parts_;
    KingNews news_;
    KingPose pose_;
    KingBanner banner_;
    struct Told {
        std::uint64_t news;
        bool open;
        friend bool operator==(const Told&, const Told&) = default;
    };
    std::optional<Told> told_;              // on the banner; none: it is hidden
    std::optional<KingCast> spit_;          // on its way
    std::vector<Puddle> puddles_;           // where others have landed
    double spoke_at_ = 0;                   // world milliseconds: of the last cast that was heard
    std::int64_t mourned_ = 0;              // the life whose end was told
    double fell_at_ = -1e9;                 // world milliseconds
    std::shared_ptr<const Inventory> bag_;  // as it was known last
    double evening_ = 0;                    // how far it has come
    double fought_at_ = -1e9;               // world milliseconds
};

}  // namespace game
