#pragma once
// What stands on the land: the map's decorations and the props of the chunks around them, in one list that changes
// only with either, drawn among the figures by how near it is.
#include <string>
#include <vector>

#include "engine/canvas/painter.h"
#include "game/render/chunks.h"
#include "game/render/scenery.h"
#include "game/view/screen_mapping.h"

namespace game {

struct Prop {
    const SceneryKind* kind;
    std::string key;
    engine::Vec2 ground;
    int turn;
};

// What other places of the game keep free.
struct PropRules {
    engine::Rect club_front;          // no chunk's props here, metres on the map
    std::vector<std::string> hidden;  // keys

    static engine::Result<PropRules> load(const engine::Package& package);
};

class Props {
public:
    Props(std::shared_ptr<const Scenery> scenery, PropRules rules)
        : scenery_(std::move(scenery)), rules_(std::move(rules)) {}

    void gather(const MapDocument& map, const Chunks& chunks);
    const std::vector<Prop>& all() const { return all_; }

    void draw(const engine::Painter& painter, const ScreenMapping& screen, const Lighting& lighting,
              engine::Vec2 character) const;

private:
    void add(std::string key, std::string_view asset, int x, int z, int turn);

    std::shared_ptr<const Scenery> scenery_;
    PropRules rules_;
    std::vector<Prop> all_;
};

}  // namespace game
