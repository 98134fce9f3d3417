// What the world's tables put in the way.
#include "game/movement/contact_solver.h"
#include "game/places/places.h"
#include "tests/support/scripted_world.h"

namespace game {
namespace {

using engine::pi;
using engine::Vec3;
using testing::ElementsAre;
using testing::IsEmpty;

struct ContactTest : ScriptedWorld {
    ContactTest() { contact.go_to(places[0]); }
    void tell(const char* table, const std::vector<Json>& rows) {
        for (const Json& fields : rows) {
            const auto read = tables.add_rows(table, row(table, fields));
            EXPECT_TRUE(read) << read.error();
        }
        contact.apply_snapshot(tables, "me");
    }
    std::vector<double> radii() const {
        std::vector<double> all;
        for (const ContactBody& body : contact.bodies()) all.push_back(body.radius);
        return all;
    }

    Tables tables{connection->schema().tables};
    const Places places = *Places::load(package);
    ContactSolver contact = *ContactSolver::load(package);
    const double king =
        0.3 + package.read_json("ports/king-slime-v1/policy-v1.json")->at("boss").at("bodyRadius").get<double>();
};

TEST_F(ContactTest, TheLivingAreInTheWay) {
    tell("world_mobs", {{{"mobId", "meadow:green:1"}, {"health", 5}},
                        {{"mobId", "meadow:king"}, {"health", 900}},
                        {{"mobId", "meadow:green:2"}, {"health", 0}},
                        {{"mobId", "meadow:green:3"}, {"health", 1}, {"x", INFINITY}}});
    EXPECT_THAT(radii(), ElementsAre(0.75, king)) << "the King is larger, the fallen and the nowhere are none";
    tell("world_combat_enemies_v1", {{{"actorId", "a"}, {"state", R"({"health":1,"x":2,"z":3})"}},
                                     {{"actorId", "b"}, {"state", R"({"x":2,"z":3})"}},
                                     {{"actorId", "c"}, {"state", "nonsense"}}});
    EXPECT_EQ(contact.bodies().size(), 3u);
    tell("world_assets", {{{"assetKey", "giant@1"}, {"definition", R"({"collider":{"assetId":"barrel","version":2}})"}},
                          {{"assetKey", "barrel@2"}, {"definition", R"({"radius":0.5})"}}});
    tell("world_entity_assets", {{{"entityId", "him"}, {"assetKey", "giant@1"}}});
    tell("world_players", {{{"actorId", "me"}}, {{"actorId", "him"}}, {{"actorId", "her"}}});
    EXPECT_EQ(contact.radius("him"), 0.5);
    EXPECT_THAT(radii(), ElementsAre(0.75, king, 0.3 + 0.5, 0.3 + 0.3, 0.8));
}

TEST_F(ContactTest, RidersAreAsLongAsWhatTheyRide) {
    // Yaws are counted from a diagonal: he looks to the right.
    tell("world_players", {{{"actorId", "me"}},
                           {{"actorId", "him"}, {"x", -20000}, {"z", 5}, {"rotation", -pi / 4}},
                           {{"actorId", "her"}, {"x", -20000}, {"z", 9}}});
    tell("world_mounts_v1", {{{"actorId", "me"}, {"mounted", true}, {"kind", "futuristic_cycle"}},
                             {{"actorId", "him"}, {"mounted", true}, {"kind", "futuristic_cycle"}},
                             {{"actorId", "her"}, {"mounted", true}, {"kind", "white_levitation_wings"}}});
    ASSERT_EQ(contact.hulls().size(), 1u) << "wings are no longer than their owner, and one isn't in one's own way";
    const Hull& cycle = contact.hulls()[0];
    EXPECT_EQ(cycle.id, "mount:him");
    EXPECT_GT(cycle.half_length, cycle.half_width);
    const Vec3 beside{-20000 - cycle.half_length - 0.35, 0, 5};
    EXPECT_NEAR(contact.move(beside, beside + Vec3{0.2, 0, 0}, false).position.x, beside.x, 0.06);
    const Vec3 inside{-20000 - cycle.half_length, 0, 5};
    EXPECT_EQ(contact.move(inside, inside, false).position, inside) << "who is ridden into isn't carried away";
}

TEST_F(ContactTest, AnAreaHasItsOwnEdges) {
    const Place elsewhere{.id = "elsewhere", .bounds = {90, -5, 20, 10}};
    contact.go_to(elsewhere);
    EXPECT_EQ(contact.move({100, 0, 0}, {100.5, 0, 0}, false).position, (Vec3{100.5, 0, 0}));
    EXPECT_EQ(contact.move({109, 0, 0}, {109.5, 0, 0}, false).position.x, 109.2);
    EXPECT_EQ(contact.support({100, 5, 0}), 0);
    EXPECT_EQ(contact.move({100, 0, 0}, {NAN, 0, 0}, false).position, (Vec3{100, 0, 0}));
}

// Where one comes to from a point in steps of half a metre, as the walker does them.
struct Reached {
    std::set<std::pair<int, int>> cells;
    bool holds(double x, double z) const {
        return cells.contains({static_cast<int>(std::lround(x * 2)), static_cast<int>(std::lround(z * 2))});
    }
};
Reached walk_everywhere(const ContactSolver& contact, Vec3 start) {
    Reached reached;
    std::vector<Vec3> open{start};
    while (!open.empty()) {
        const Vec3 at = open.back();
        open.pop_back();
        if (!reached.cells.emplace(std::lround(at.x * 2), std::lround(at.z * 2)).second) continue;
        for (const Vec3 way : {Vec3{0.5, 0, 0}, Vec3{-0.5, 0, 0}, Vec3{0, 0, 0.5}, Vec3{0, 0, -0.5}}) {
            Vec3 next = at;
            for (int i = 0; i < 5; ++i) next = contact.move(next, next + way * 0.2, false).position;
            if (std::abs(next.y - start.y) < 0.01) open.push_back(next);
        }
    }
    return reached;
}

TEST_F(ContactTest, EveryFloorOfTheTowerCanBeWalked) {
    for (const auto& [id, name, height] : places.lift().floors) {
        SCOPED_TRACE(name);
        contact.go_to(places[places.find({-21000, height, 0})]);
        const Vec3 lift{-21006, height, -22};
        EXPECT_EQ(contact.support(lift), height);
        const Reached reached = walk_everywhere(contact, lift);
        EXPECT_GT(reached.cells.size(), 800u) << "of a quarter of a square metre";
        EXPECT_EQ(reached.holds(-21000, 38), height == 0) << "the way out";
    }
}

}  // namespace
}  // namespace game
