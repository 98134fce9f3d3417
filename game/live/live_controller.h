#pragma once
// The shared world on this side of the wire: takes each snapshot, predicts and publishes the own character, and keeps
// the others nearby.
#include "game/controls/action.h"
#include "game/live/own_character.h"
#include "game/live/peers.h"
#include "game/net/world_connection.h"
#include "game/view/moment.h"

namespace game {

class LiveController {
public:
    LiveController(WorldConnection& connection, std::shared_ptr<Wardrobe> wardrobe, LivePolicy policy,
                   ContactSolver contact, const engine::Clock& clock);

    void read(const Tables& tables);
    void lose_world();
    void wear(const Inventory& inventory);
    void go_to(
        const Place& place);  // which has to stay: its rules hold from now on, and nobody of the last one is here

    // What a fight makes of a character, asked before it is posed. Unset: nobody fights.
    std::function<Acting(std::string_view actor_id)> acting;
    ContactSolver::Present present;  // who of the others is seen and solid

    void move(engine::Vec2 axis, double dt);  // first in a frame, so that a key shows in this very frame
    void update(const Moment& now);           // the others, for the view as it is then
    bool press(Action action);
    void look(engine::Vec2 axis);  // before it does something, where it does that
    void publish_now();            // before the server is asked for something that depends on the place

    OwnCharacter& own() { return own_; }
    const OwnCharacter& own() const { return own_; }
    const Peers& peers() const { return peers_; }
    std::optional<engine::Vec3> feet_of(std::string_view actor_id) const;  // of who is drawn
    const MotionLog& log() const { return log_; }
    ContactSolver& contact() { return contact_; }
    const ContactSolver& contact() const { return contact_; }
    const std::string& visual_warning() const { return visual_warning_; }  // what of the gear can't be shown

private:
    void put_on();
    MovementPose current_pose() const;

    WorldConnection& connection_;
    std::shared_ptr<Wardrobe> wardrobe_;
    const LivePolicy policy_;
    ContactSolver contact_;
    Outfits outfits_;
    MotionLog log_;
    OwnCharacter own_;
    Peers peers_;
    const engine::Clock& clock_;
    std::optional<Loadout> awaited_;  // what the own character will wear once its pages are there
    std::string visual_warning_;
    double since_sent_ = 0;  // seconds
};

}  // namespace game
