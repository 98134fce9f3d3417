#pragma once
// The enemies near the player: pictures in depth order with light and shadow, and what has to be known of them.
#include "game/avatar/own_shape.h"
#include "game/fighting/mob_kinds.h"
#include "game/mobs/mob.h"
#include "game/mobs/mob_labels.h"
#include "game/places/sluice_plan.h"
#include "game/render/landscape.h"

namespace game {

struct MobPolicy {
    std::string atlas;                                      // of who has no page of its own
    std::map<std::string, std::string, std::less<>> pages;  // profile → atlas
    double interest_meters = 0;
    std::size_t maximum_actors = 0;
    MobKinds kinds;
    SluicePlan sluice;  // where they are as strong as the party

    static engine::Result<MobPolicy> load(const engine::Package& package);
};

class Mobs {
public:
    Mobs(const engine::Package& package, engine::Scheduler& scheduler, Landscape& landscape, const GameFonts& fonts,
         MobPolicy policy);

    void read(const Tables& tables);
    void lose_world();
    void update(const Moment& now);
    // `aimed_at`: the one that a strike would turn to, if any.
    void draw(engine::Painter painter, const Moment& now, OwnShape& own, Captions& captions, std::string_view aimed_at);
    const engine::Rect& aimed() const { return aimed_; }  // where that one stood on the screen; empty: it wasn't seen

    const std::map<std::string, Mob, std::less<>>& list() const { return mobs_; }  // by id
    Mob* find(std::string_view id);                                                // null: not near
    const MobKind& kind(const Mob& mob) const { return policy_.kinds.of(mob.row().id); }
    double most_health(const MobRow& row) const;

private:
    void choose(const Moment& now);
    struct Page {
        double asked_at = 0, used_at = 0;       // seconds of the game
        std::shared_ptr<const MobAtlas> atlas;  // null: on the way, or it can't be read
    };
    const Page& page_of(const std::string& profile, double seconds);
    void forget_pages(double seconds);
    engine::Task<> load(std::string page);
    bool draw_body(engine::Painter& painter, const Moment& now, const Mob& mob, const MobAtlas& atlas, OwnShape& own);
    // What one sees of an enemy that has no pictures.
    engine::Rect draw_plain(const engine::Painter& painter, const Moment& now, const Mob& mob) const;
    engine::Rect standing(const Moment& now, const Mob& mob, const MobAtlas& atlas) const;
    MobLabels::About about(const Mob& mob, const engine::Rect& body, double away, bool is_aimed) const;

    const engine::Package& package_;
    engine::Scheduler& scheduler_;
    Landscape& landscape_;
    const MobPolicy policy_;
    const MobLabels labels_;

    Mirror<MobRow> rows_{"world_mobs"};
    Mirror<MobWarning> warnings_{"world_combat_enemies_v1"};
    std::vector<std::pair<double, const MobRow*>> near_;  // of this frame, with their distances
    std::map<std::string, Mob, std::less<>> mobs_;
    std::map<std::string, Page, std::less<>> pages_;
    engine::Rect aimed_;
    engine::Tasks tasks_;
};

}  // namespace game
