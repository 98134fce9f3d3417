#pragma once
// What one sees of the sluice: its place once one is in it, the way in outdoors, and the rings where one can leave.
// Its pictures are read when the player comes near.
#include "engine/app/services.h"
#include "game/mobs/mobs.h"
#include "game/sluice/expedition.h"
#include "game/sluice/sluice_land.h"

namespace game {

class SluiceView {
public:
    SluiceView(engine::Services& services, Landscape& landscape, const SluicePlan& plan, Clipper clipper)
        : services_(services), landscape_(landscape), plan_(plan), clipper_(std::move(clipper)) {}
    ~SluiceView() { light(false); }

    void arrive(const Expedition& expedition);  // whenever the character comes in
    void leave() { light(false); }
    void update(const Moment& now);
    void draw(const engine::Painter& painter, const Moment& now, const Expedition& expedition, const Mobs& mobs);
    bool reads() const { return !tasks_.empty(); }  // its pictures are on their way

private:
    engine::Task<> load();
    void light(bool inside);
    void draw_ring(engine::Painter painter, const Moment& now, engine::Vec2 middle, double radius,
                   engine::Color color) const;

    engine::Services& services_;
    Landscape& landscape_;
    const SluicePlan& plan_;
    const Clipper clipper_;

    std::unique_ptr<SluiceLand> land_;  // null until it is read
    bool asked_ = false, lit_ = false;  // lit: the landscape has its lighting
    std::size_t stage_ = 0;             // as last heard
    engine::Tasks tasks_;
};

}  // namespace game
