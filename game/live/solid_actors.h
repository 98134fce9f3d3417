#pragma once
// One actor of the shared world is solid, and no table tells where it stands: the server is asked now and then. Its
// hull goes to the contact solver, its footprint onto the ground.
#include "engine/canvas/painter.h"
#include "game/movement/contact_solver.h"
#include "game/net/world_link.h"
#include "game/view/clipper.h"
#include "game/view/moment.h"

namespace game {

class SolidActors {
public:
    struct Policy {
        std::string endpoint, actor;
        engine::Json request;
        double poll_seconds = 1;
        std::size_t most = 0;  // rows of a reply that count
        engine::Vec2 offset;   // of the hull from the actor, in its own frame
        double half_width = 0, half_length = 0, height = 0;
        Clipper clipper{0, 0};

        static engine::Result<Policy> load(const engine::Package& package);
    };
    SolidActors(Policy policy, WorldLink world, ContactSolver& contact, engine::FontRef font)
        : policy_(std::move(policy)), world_(world), contact_(contact), font_(std::move(font)) {}

    void update(const Moment& now);
    void draw(engine::Painter painter, const Moment& now) const;

    const std::vector<Hull>& hulls() const { return hulls_; }
    const std::string& error() const { return error_; }  // of the last reply; the hulls before it stay

private:
    engine::Task<> ask(engine::Vec2 origin);
    bool accept(const engine::Json& reply, engine::Vec2 origin);
    void publish(std::vector<Hull> hulls);
    Hull hull(engine::Vec3 place, double yaw) const;

    const Policy policy_;
    const WorldLink world_;
    ContactSolver& contact_;
    const engine::FontRef font_;
    std::vector<Hull> hulls_;
    std::string error_;
    double wait_ = 0;            // seconds until the next question
    double newest_ = -1;         // stamp of the server
    std::uint64_t session_ = 0;  // the connection's generation that the hulls belong to
    bool asking_ = false;
    engine::Tasks tasks_;
};

}  // namespace game
