#pragma once
// The shared world on this side of the wire: takes each snapshot, predicts and publishes the own character, keeps the
// others nearby, and asks for the inventory now and then.
#include "game/live/own_character.h"
#include "game/live/peers.h"
#include "game/net/world_connection.h"

namespace game {

class LiveController {
public:
    LiveController(WorldConnection& connection, std::shared_ptr<Wardrobe> wardrobe, LivePolicy policy,
                   ContactSolver contact, const engine::Clock& clock);

    void start();  // takes the tables as they are, or connects
    void move(engine::Vec2 axis, double dt);
    void update_peers(double dt, const Navigation& view);
    bool press(std::string_view action);  // "jump"
    void publish_now();                   // before the server is asked for something that depends on the place

    // The room's ground has its origin where the policy says.
    engine::Vec2 local(engine::Vec3 world) const { return {world.x - policy_.origin.x, world.z - policy_.origin.y}; }
    engine::Vec3 global(engine::Vec2 local) const {
        return {local.x + policy_.origin.x, own_.position().y, local.y + policy_.origin.y};
    }

    std::string summary() const;  // the status line
    const std::string& status() const { return status_; }
    OwnCharacter& own() { return own_; }
    const OwnCharacter& own() const { return own_; }
    const Peers& peers() const { return peers_; }
    ContactSolver& contact() { return contact_; }

private:
    void apply(const Tables& tables);
    void on_status(const std::string& message);
    void refresh_inventory();
    engine::Task<> ask_inventory();
    void receive_inventory(const engine::Json& reply);
    MovementPose current_pose() const;

    WorldConnection& connection_;
    std::shared_ptr<Wardrobe> wardrobe_;
    const LivePolicy policy_;
    ContactSolver contact_;
    Outfits outfits_;
    OwnCharacter own_;
    Peers peers_;
    std::string status_ = "Connecting…", visual_warning_;
    std::int64_t level_ = 1, experience_ = 0;
    double since_sent_ = 0, since_inventory_ = 0;  // seconds
    bool inventory_busy_ = false;
    engine::Connections connections_;
    engine::Tasks tasks_;
};

}  // namespace game
