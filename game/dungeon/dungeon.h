#pragma once
// The party dungeon in the game: the way in and out, what its place looks like and where it is solid, and how far the
// expedition is. The world decides all that happens in it; the character is inside while its row is.
#include "game/dungeon/dungeon_view.h"
#include "game/dungeon/expedition_dialog.h"
#include "game/hud/progress_banner.h"
#include "game/live/live_controller.h"
#include "game/ui/glass_button.h"

namespace game {

class Dungeon {
public:
    struct Parts {
        DungeonTemplate plan;
        Clipper clipper;
        static Parts read(engine::Documents& documents) {
            return {documents.load<DungeonTemplate>(), documents.load<Clipper>()};
        }
    };
    // `announce`: news that the player mustn't miss.
    Dungeon(engine::Services& services, const Interface& interface, Landscape& landscape, WorldConnection& connection,
            LiveController& live, const Company& company, Parts parts, std::function<void(std::string)> announce);

    void read(const Tables& tables, const Place& place);  // after the character went there
    void update(const Moment& now);
    void draw(const engine::Painter& painter, const Moment& now, const Mobs& mobs);
    void lay_out(const HudSpace& space);

    bool prompts() const { return prompt_.visible(); }
    bool activate();  // what the prompt offers; false: it offers nothing
    // Why the world keeps a gate shut is said where the player has knocked. False: they didn't.
    bool take_refusal(std::string_view reason);

private:
    bool available(const Moment& now) const;
    void furnish(const Place& place);
    void travel(std::string_view portal);
    void show_progress();
    const Expedition& expedition() const;  // an empty one while there is none

    WorldConnection& connection_;
    LiveController& live_;
    const DungeonTemplate plan_;
    const std::function<void(std::string)> announce_;
    DungeonView view_;
    ProgressBanner banner_;
    ExpeditionDialog dialog_;
    HudLayer layer_;
    GlassButton& prompt_;

    std::optional<Expedition> expedition_;  // as last heard
    std::optional<std::uint64_t> revision_;
    struct Furnished {
        std::string place;  // empty: outside
        std::size_t stage = 0;
        friend bool operator==(const Furnished&, const Furnished&) = default;
    } furnished_;  // whose gates and things stand in the way
    std::size_t stage_ = 0;
    std::string rewarded_run_;
    bool inside_ = false, travels_ = false;  // travels: the player has asked for it, and is on the way
    std::string refusal_;
    double refusal_left_ = 0;  // seconds
    engine::Tasks tasks_;
};

}  // namespace game
