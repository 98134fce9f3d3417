#pragma once
// What stands on the land: the map's decorations and the props of the chunks around them, in one list that changes
// only with either, drawn among the figures by how near it is.
#include <string>
#include <vector>

#include "engine/canvas/painter.h"
#include "game/render/chunks.h"
#include "game/render/ground_cover.h"
#include "game/render/scenery.h"
#include "game/view/screen_mapping.h"

namespace game {

struct Prop {
    const SceneryKind* kind;
    std::string key;
    engine::Vec2 ground;
    int turn;

    const GroundMask& shadow() const { return kind->shadows[static_cast<std::size_t>(turn)]; }
};

// The shadows that the first lamps throw of all that stands near them. They are taken back before a lamp moves.
void shade_by_lamps(GroundCover& cover, const std::vector<Prop>& props, const LightingScene& light);
void clear_shade_by_lamps(GroundCover& cover, const LightingScene& light);

// What other places of the game keep free.
struct PropRules {
    std::vector<House> houses;        // no chunk's props in these
    std::vector<std::string> hidden;  // keys

    static engine::Result<PropRules> load(const engine::Package& package, const Place& outdoors);
};

// Underground the far things lose their colours, and end in the mist.
struct Gloom {
    engine::Color far_things;  // a tint
    double reach = 0;          // metres from the focus

    engine::Color at(const Navigation& view, engine::Vec2 ground) const;  // clear: nothing is seen there
};

class Props {
public:
    explicit Props(std::shared_ptr<const Scenery> scenery, PropRules rules = {}, std::optional<Gloom> gloom = {})
        : scenery_(std::move(scenery)), rules_(std::move(rules)), gloom_(gloom) {}

    void gather(const MapDocument& map, const Chunks& chunks);
    void add(std::string key, std::string_view asset, engine::Vec2 ground, int turn);
    const std::vector<Prop>& all() const { return all_; }

    void draw(const engine::Painter& painter, const ScreenMapping& screen, const Lighting& lighting,
              engine::Vec2 character, double seconds);
    // Of the last picture: whether what stands there gave way to the own character, and the order for a picture that
    // none of them hides.
    bool gave_way(engine::Vec2 ground) const;
    int order_before(const engine::Rect& picture, int order) const;
    // One that lies flat on the ground for a while, with its middle there, and isn't on the map.
    void draw_flat(engine::Painter painter, const ScreenMapping& screen, const Lighting& lighting,
                   std::string_view asset, engine::Vec2 ground, float opacity, bool over_feet) const;

private:
    std::shared_ptr<const Scenery> scenery_;
    PropRules rules_;
    std::optional<Gloom> gloom_;
    std::vector<Prop> all_;
    struct Seen {
        engine::Vec2 ground;
        engine::Rect place;
        int order;
        bool gave_way;
    };
    std::vector<Seen> seen_;
};

}  // namespace game
