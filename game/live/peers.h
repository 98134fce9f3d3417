#pragma once
// Other players near the own character: the nearest ones, each dressed as its rows say and walking evenly where they
// lead.
#include <vector>

#include "game/avatar/avatar.h"
#include "game/live/live_policy.h"
#include "game/live/outfits.h"
#include "game/live/player_columns.h"
#include "game/live/poses.h"
#include "game/live/track.h"
#include "game/movement/contact_solver.h"
#include "game/view/navigation.h"

namespace game {

struct Peer {
    std::string actor_id, name;
    Track track;
    int revision = 0;
    engine::Vec3 position;  // as drawn, in the world
    Facing direction = Facing::front;
    Avatar avatar;
    Outfit outfit;  // as the rows say
    std::string weapon;
    Loadout loadout, at_ease;  // made of them, and the same without the weapon; the avatar follows
    const Loadout& wanted() const;

    std::string animation;  // as drawn
    double animation_seconds = 0;
    Jolt jolt;
};

class Peers {
public:
    Peers(std::shared_ptr<Wardrobe> wardrobe, const LivePolicy& policy, const engine::Clock& clock)
        : wardrobe_(std::move(wardrobe)), policy_(policy), clock_(clock) {}

    // Keeps the nearest rows around the centre.
    void choose(const Tables& tables, std::string_view self, engine::Vec3 center, const Outfits& outfits,
                const ContactSolver::Present& present);
    // Moves and poses them; `acting` as the live session has it.
    void update(double dt, const Navigation& view, const std::function<Acting(std::string_view actor_id)>& acting);
    void rest();  // they stand until the next rows say what they do
    void clear() { peers_.clear(); }

    const std::vector<std::unique_ptr<Peer>>& list() const { return peers_; }
    const Peer* find(std::string_view actor_id) const;  // null: not near

private:
    void dress_next();
    void take(Peer& peer, const Row& row, const PlayerColumns& column);
    void take(Peer& peer, const Outfit& outfit, std::string_view weapon);
    void stride(Peer& peer, double dt, double share);

    std::shared_ptr<Wardrobe> wardrobe_;
    const LivePolicy& policy_;
    const engine::Clock& clock_;
    struct Candidate {
        double distance;
        const Row* row;
    };
    Playback playback_;
    std::vector<std::unique_ptr<Peer>> peers_;
    std::vector<Candidate> near_;                // while they are chosen; kept for their memory
    std::vector<std::unique_ptr<Peer>> chosen_;  // likewise
};

}  // namespace game
