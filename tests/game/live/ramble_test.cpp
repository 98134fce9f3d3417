// People ramble through every place: they walk, run, dash and jump against all that stands there, and onto it, among
// others who stand about, over a bad network. The game and the world have to agree at every moment on where they are,
// and nothing may hold them.
#include "game/live/whereabouts.h"
#include "tests/game/live/bad_network.h"

namespace game {
namespace {

using engine::pi;
using engine::Vec2;
using engine::Vec3;

class RambleTest : public BadNetwork, public testing::WithParamInterface<std::vector<double>> {
protected:
    RambleTest() {
        frames = GetParam();
        world.transact([&] { world.tables.players.erase("friend"); });
        where.read(connection->tables(), connection->actor_id());
        live.present = [this](const Row& player) { return where.shares(player); };
        heard.push_back(connection->snapshot.connect([this](const Tables& tables) {
            if (where.read(tables, connection->actor_id())) live.go_to(where.place());
        }));
        live.own().may_jump = [this] {
            jumped_at = clock.seconds();
            highest = jumped_from = place().y;
            live.publish_now();  // as before every deed
            return connection->call_reducer("combat_action_v_1", {{"skill", "jump"},
                                                                  {"targetId", ""},
                                                                  {"dx", 0.0},
                                                                  {"dz", 0.0},
                                                                  {"motionRevision", live.own().revision()}}) >= 0;
        };
        world.on_call("combat_action_v_1",
                      [this](local_world::Visitor& who, const std::string&, const std::string&, double, double,
                             std::uint32_t) -> engine::Result<void> {
                          movement.jump(who.actor);
                          return {};
                      });
        live.acting = [this](std::string_view) {
            Acting now;
            if (clock.seconds() < dashes_until) now.dash = dashes_to, now.pace = 2.4;
            return now;
        };
    }

    void ramble_in(std::size_t index, int walks) {
        const Place& there = places[index];
        const engine::Rect& all = there.bounds;
        HullSweep::Hulls found;
        there.solids->find({all.x, 0, all.y}, {all.right(), 0, all.bottom()}, 0, found);
        std::vector<Hull> things;
        for (const Hull* thing : found)
            if (thing->top > there.floor.height && thing->bottom < there.floor.height + 2) things.push_back(*thing);
        for (int walk = 0; walk < walks; ++walk) {
            about = fmt::format("{} {}, walk {}", there.id, there.floor.name, walk);
            const Vec3 start = free_point(there, things);
            gather_round(there, start);
            if (!start_at(start)) continue;
            for (const double until = clock.seconds() + 8; clock.seconds() < until;) wander(things);
            rest();
        }
    }

    std::map<std::string, std::vector<std::string>> troubles;  // by kind

private:
    void complain(const std::string& what, double amount = 0) {
        const Vec3 at = place();
        troubles[what].push_back(fmt::format("{} at {:.3f} {:.3f} {:.3f}: {:.3f}", about, at.x, at.y, at.z, amount));
    }

    // Where there is room, mostly beside a thing or on it.
    Vec3 free_point(const Place& there, const std::vector<Hull>& things) {
        for (;;) {
            const engine::Rect& all = there.bounds;
            Vec3 point{chance.between(all.x, all.right()), there.floor.height, chance.between(all.y, all.bottom())};
            if (!things.empty() && chance.unit() < 0.9) {
                const Hull& thing = any_of(things);
                point = thing.world(
                    {chance.between(-1, 1) * (thing.half_width + 1), chance.between(-1, 1) * (thing.half_length + 1)},
                    chance.unit() < 0.3 ? thing.top : there.floor.height);
            }
            point.y = there.solids->floor(point);
            if (there.holds(point) && &places[places.find(point)] == &there && !is_inside_a_thing(there, point, 0.5))
                return point;
        }
    }
    // Others stand about there, where there is room for them.
    void gather_round(const Place& there, Vec3 point) {
        world.transact([&] {
            for (int i = 0; i < crowd; ++i) {
                local_world::PlayerRow row = *world.tables.players.find(visitor->actor);
                row.actor = fmt::format("other {}", i);
                Vec3 at = point;
                for (int tries = 0; tries < 50; ++tries) {
                    at = point + Vec3{chance.between(-3, 3), 0, chance.between(-3, 3)};
                    at.y = there.solids->floor(at);
                    if (there.holds(at) && planar_distance(at, point) > 1 && !is_inside_a_thing(there, at, 0.4)) break;
                }
                row.place = local_world::Point::at(at);
                row.clip = "idle";
                row.speed = 0;
                row.updated_at = world.now();
                world.tables.players.put(row);
            }
        });
    }
    const Hull& any_of(const std::vector<Hull>& things) {
        return things[static_cast<std::size_t>(chance.integer(0, static_cast<std::int64_t>(things.size()) - 1))];
    }
    bool is_inside_a_thing(const Place& there, Vec3 point, double radius) const {
        HullSweep::Hulls near;
        there.solids->find(point, point, radius, near);
        return std::ranges::any_of(near, [&](const Hull* thing) { return sweep.penetrates(*thing, point, radius); });
    }

    bool start_at(Vec3 point) {
        world.transact([&] {
            local_world::PlayerRow row = *world.tables.players.find(visitor->actor);
            row.place = local_world::Point::at(point);
            ++row.motion_revision;
            row.updated_at = world.now();
            world.tables.players.put(row);
        });
        way.clear();
        jumped_at = dashes_until = 0;
        for (int i = 0; i < 400 && (place() - point).length() > 0.01; ++i) play();
        if ((place() - point).length() > 0.01) return complain("can't be put there"), false;
        for (const double until = clock.seconds() + 1; clock.seconds() < until;) go({});
        return true;
    }

    // One wish of the hands, for a moment.
    void wander(const std::vector<Hull>& things) {
        double yaw = chance.between(-pi, pi);
        if (!things.empty() && chance.unit() < 0.6) {
            Hull goal = any_of(things);
            for (int i = 0; i < 30; ++i)
                if (const Hull& other = any_of(things); away(other) < away(goal)) goal = other;
            yaw = std::atan2(goal.x - place().x, goal.z - place().z);
        }
        const Vec2 axis = Vec2{std::sin(yaw), std::cos(yaw)} * (chance.unit() < 0.8 ? 1 : 0.5);
        const double until = clock.seconds() + chance.between(0.05, 1);
        if (chance.unit() < 0.6)
            live.press(Action::jump);
        else if (chance.unit() < 0.3 && !live.own().airborne())
            dashes_to = axis, dashes_until = clock.seconds() + 0.38;
        while (clock.seconds() < until) go(axis);
    }
    double away(const Hull& thing) const {
        return std::hypot(thing.x - place().x, thing.z - place().z, thing.bottom - place().y);
    }

    void go(Vec2 axis) {
        const Vec3 before = place();
        const int corrections = live.log().count(MotionLog::Kind::correction);
        play(axis);
        way.push_back(place());
        if (way.size() > 1000) way.pop_front();
        if (live.log().count(MotionLog::Kind::correction) != corrections)
            complain("set back", live.log().events().back().amount);
        if (const Vec3 inside = where.place().clamped(place()); planar_distance(place(), inside) > 0.001)
            complain("out of the place");
        highest = std::max(highest, place().y);
        if (jumped_at > 0 && clock.seconds() - jumped_at > 0.5) {
            jumped_at = 0;
            if (highest < jumped_from + 0.3) complain("a jump came to nothing", highest - jumped_from);
        }
        hangs = live.own().airborne() && place().y == before.y ? hangs + dt : 0;
        if (hangs > 0.5) hangs = 0, complain("hangs in the air");
        compare();
    }

    // What the world shows is where the character was a moment ago.
    void compare() {
        const local_world::PlayerRow& row = *world.tables.players.find(visitor->actor);
        if (std::exchange(shown_at, row.updated_at) == row.updated_at || way.empty()) return;
        double off = 1000;
        for (const Vec3 at : way)
            if (std::hypot(at.x - row.place.x, at.z - row.place.z) < 0.002 &&
                std::abs(row.place.y - at.y) < std::abs(off))
                off = row.place.y - at.y;
        if (off == 1000)
            complain("shown elsewhere");
        else if (off > 0.05)
            complain("shown too high", off);
        else if (off < -0.05 && std::ranges::max(frames) < 0.1)  // else they jump on where they land, between two poses
            complain("shown too low", off);
    }

    // Then one stands, where the world shows it, and can go on.
    void rest() {
        for (const double until = clock.seconds() + 2.5; clock.seconds() < until;) go({});
        const Vec3 here = place();
        if (live.own().airborne()) complain("doesn't come down");
        if (const double height = here.y - live.contact().support(here); std::abs(height) > 0.001)
            complain("stands in the air", height);
        if (const Vec3 off = in_the_world() - here; off.length() > 0.003) complain("stands elsewhere", off.length());
        if (is_inside_a_thing(where.place(), here, live.contact().radius("") - 0.03)) complain("stands in a thing");
        double went = 0;
        for (int side = 0; side < 8 && went < 0.2; ++side) {
            for (const double until = clock.seconds() + 0.2; clock.seconds() < until;)
                go({std::sin(side * pi / 4), std::cos(side * pi / 4)});
            went = planar_distance(place(), here);
        }
        if (went < 0.2) complain("is stuck");
    }

    Whereabouts where{places};
    static constexpr int crowd = 4;
    const HullSweep sweep{*SweepRules::load(shipped())};
    std::string about;
    std::deque<Vec3> way;  // of late
    Vec2 dashes_to;
    double dashes_until = 0, jumped_at = 0, jumped_from = 0, highest = 0, hangs = 0;  // the last: seconds
    std::int64_t shown_at = 0;
};

INSTANTIATE_TEST_SUITE_P(Frames, RambleTest,
                         testing::Values(std::vector{0.016, 0.017, 0.033, 0.008, 0.016, 0.045},  // usual, slow, short
                                         std::vector{0.1, 0.12, 0.25, 0.09},
                                         std::vector{0.004, 0.003, 0.005, 0.002, 0.2, 0.002}));

TEST_P(RambleTest, TheWorldAndTheGameAgreeEverywhere) {
    const int walks = std::getenv("WHOLE_RUN") ? 1000 : 15;
    std::size_t index = 0;
    for (; !places[index].is(SluicePlan::id); ++index) ramble_in(index, walks);
    for (const std::size_t open : {std::size_t{0}, SluicePlan::pack_count}) {
        places.shut_gates(0, open);
        ramble_in(index, walks);
    }
    for (const auto& [what, times] : troubles) {
        ADD_FAILURE() << what << ", " << times.size() << " times:";
        for (std::size_t i = 0; i < std::min<std::size_t>(times.size(), 8); ++i) fmt::print("    {}\n", times[i]);
    }
}

}  // namespace
}  // namespace game
