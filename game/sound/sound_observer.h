#pragma once
// Turns what happens in the world into sound: blows, wounds, steps, things found, and the air of the place. What was
// already so when the world came into sight makes none.
#include "game/combat/combat_controller.h"
#include "game/live/live_controller.h"
#include "game/mobs/mobs.h"
#include "game/render/landscape.h"
#include "game/sound/footfall.h"
#include "game/sound/game_sound.h"

namespace game {

class SoundObserver {
public:
    struct Seen {
        WorldLink world;
        const LiveController& live;
        CombatController& combat;
        const Mobs& mobs;
        const Landscape& landscape;
    };
    SoundObserver(GameSound& sound, const Seen& seen);
    ~SoundObserver();

    void read();  // after each update of the world, once the fighters know of it
    void lose_world();
    void update(const Moment& now);
    bool boss_fight() const { return boss_fight_; }  // near the player

private:
    struct OwnState {
        std::optional<double> health;
        bool burst = false;
    };
    struct MobState {
        double health;
        std::int64_t life, hop_at, hit_at;
        double warned_at;
        bool strikes, notices;
    };
    struct Walk {
        engine::Vec3 position;
        bool airborne;
        std::string_view place;
        double floor;  // its height
    };

    void hear_blow(std::string_view actor_id, const CombatAction& action);
    void hear_own_blow();
    void hear_own_state(const OwnState& state);
    void hear_inventory(const Inventory& inventory);
    void hear_mobs();
    bool is_fought_boss(const Mob& mob) const;
    void hear_voice(const Mob& mob, std::string_view what);
    void hear_steps(const Moment& now);
    void play(std::string_view cue, engine::Vec3 place, double pitch = 1, GameSound::By by = GameSound::By::others);
    bool fresh(double at) const;

    GameSound& sound_;
    const Seen seen_;
    bool primed_ = false;  // the world has been seen once
    std::optional<OwnState> own_;
    double own_blow_at_ = 0;  // world milliseconds
    std::map<std::string, MobState, std::less<>> mobs_;
    bool boss_fight_ = false;
    std::shared_ptr<const Inventory> inventory_;
    std::optional<Walk> walk_;
    Footfall feet_;
    double since_tick_ = 0;  // seconds
    engine::Connections heard_;
};

}  // namespace game
