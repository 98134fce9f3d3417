#pragma once
// Over the heads of the demo party: who they are, and what they do in a fight.
#include "engine/ui/lettering.h"
#include "game/live/peers.h"
#include "game/view/moment.h"

namespace game {

class RoleLabels {
public:
    explicit RoleLabels(engine::FontRef font);
    void draw(const engine::Painter& painter, const Moment& now, const Peer& peer);

private:
    const engine::Lettering letters_;
    std::map<std::string, std::string, std::less<>> texts_;  // by actor
};

}  // namespace game
