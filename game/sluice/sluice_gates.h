#pragma once
// The sluice's gates: bars of light that go out one after the other once the pack before them is beaten.
#include "engine/canvas/painter.h"
#include "game/mobs/mob_atlas.h"
#include "game/places/sluice_plan.h"
#include "game/view/clipper.h"
#include "game/view/moment.h"

namespace game {

class SluiceGates {
public:
    static engine::Result<SluiceGates> load(const engine::Package& package);

    void arrive(std::size_t stage);  // as they are when somebody comes in
    void draw(const engine::Painter& painter, const Moment& now, const SluicePlan& plan, const Clipper& clipper,
              std::size_t stage);

private:
    void draw_bars(const engine::Painter& painter, const Moment& now, double z, double since_opened) const;

    engine::TextureRef texture_;
    MobClip shut_, opening_, open_;
    std::vector<double> bars_;                                // x of each
    double delay_ = 0;                                        // seconds that a bar waits for each metre from the middle
    std::array<double, SluicePlan::pack_count> opened_at_{};  // seconds of the game; infinite: shut
};

}  // namespace game
