// Fights of whole games against the rules of the real world.
#include "game/world/world_room.h"
#include "tests/play/whole_game.h"

namespace {

class Fights : public test::WholeGame {
protected:
    // The way there is another test's.
    void put_beside(const std::string& mob, int visitor = 1, float x = 0, float z = 1.5f) {
        server->inside([&](const auto& workings) {
            auto& tables = workings.world.tables;
            workings.world.transact([&] {
                local_world::PlayerRow row = *tables.players.find(workings.world.visitor_of(visitor)->actor);
                row.place = tables.mobs.find(mob)->place;
                row.place.x += x, row.place.z += z;
                ++row.motion_revision;
                row.updated_at = workings.world.now();
                tables.players.put(std::move(row));
            });
        });
    }
    std::string find(std::string_view kind) {
        std::string found;
        server->inside([&](const auto& workings) {
            workings.world.tables.mobs.each([&](const local_world::MobRow& row) {
                if (found.empty() && row.id.find(kind) != std::string::npos) found = row.id;
            });
        });
        return found;
    }
    int health_of(const std::string& mob) {
        int health = 0;
        server->inside([&](const auto& workings) { health = workings.world.tables.mobs.find(mob)->health; });
        return health;
    }
    // As that game knows it.
    static int health_of(const std::string& mob, Program& program) {
        auto& room = dynamic_cast<game::WorldRoom&>(*program.application.services().stage.current());
        const game::Table& mobs = room.connection().tables()["world_mobs"];
        const game::Row* row = mobs.find(mobs.column("mobId"), mob);
        return row ? static_cast<int>((*row)["health"].number()) : -1;
    }
};

TEST_F(Fights, AFirstOneIsWonAndALostOneForgiven) {
    reach_world();
    const std::string slime = find("green");
    for (int tries = 0; tries < 10 && health_of(slime) > 0; ++tries) {
        put_beside(slime);
        player().wait(0.2);
        for (int blows = 0; blows < 4; ++blows) {
            player().click("Strike");
            player().wait(0.5);
        }
    }
    EXPECT_EQ(health_of(slime), 0);

    put_beside(find("horn"));  // and its friends are near
    player().wait_for("YOU DIED", 60);
    EXPECT_TRUE(player().wait_until([&] { return !player().sees("YOU DIED"); }, 15));
    player().click("Strike");
    player().wait(0.3);
    EXPECT_FALSE(player().sees("back on your feet"));
}

TEST_F(Fights, TwoWhoStrikeTheSameSlimeSeeTheSameHealth) {
    reach_world();
    engine::MemoryUserFiles files;
    const auto other = start_program(files);
    other->reach_world();
    const std::string slime = find("green");
    const int whole = health_of(slime);
    put_beside(slime, 1, 0.3f);
    put_beside(slime, 2, -0.3f);
    const auto both_wait = [&](double seconds) {
        for (double left = seconds; left > 0; left -= 1.0 / 60) player().frame(), other->player.frame();
    };
    both_wait(0.3);
    for (int blows = 0; blows < 8 && health_of(slime) > whole / 3; ++blows) {
        player().click("Strike");
        other->player.click("Strike");
        both_wait(0.7);
        EXPECT_EQ(health_of(slime, *running), health_of(slime));
        EXPECT_EQ(health_of(slime, *other), health_of(slime));
    }
    EXPECT_LT(health_of(slime), whole);
}

}  // namespace
