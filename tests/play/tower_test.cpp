// The company tower in whole games: in by the door, up and down, out again, and who is seen on the way.
#include "engine/canvas/image.h"
#include "game/world/world_room.h"
#include "tests/play/whole_game.h"

namespace {

constexpr local_world::Point before_door{-20000, 0, -26}, inside_door{-21000, 0, 37}, at_lift{-21006, 0, -22};

class Tower : public test::WholeGame {
protected:
    void ride(std::string_view floor, float to) {
        take("Tamrik Corp · Elevator");
        player().click(floor);
        EXPECT_TRUE(player().wait_until([&] { return row_of().place.y == to; }))
            << floor << " | " << player().screen_text();
    }
};

TEST_F(Tower, InUpDownAndOut) {
    reach_world();
    stand_at(before_door);
    player().wait_for("Enter Tamrik Corp");
    player().tap(engine::Key::e);
    player().wait_for("Exit Tamrik Corp");
    stand_at(at_lift);
    ride("5 · Roof garden", 32);
    EXPECT_FALSE(player().sees("Exit Tamrik Corp"));
    ride("1 · Lobby", 0);
    stand_at(inside_door);
    take("Exit Tamrik Corp");
    player().wait_for("Enter Tamrik Corp");
}

TEST_F(Tower, TwoSeeEachOtherUntilOneRidesOn) {
    reach_world();
    engine::MemoryUserFiles files;
    const auto other = start_program(files);
    other->reach_world();
    const local_world::Point place{-21006, 0, -20};
    stand_at(place, 2);

    // Where the other one would stand, two metres to the left: nothing else moves there.
    const auto beside = [&] {
        for (int i = 0; i < 30; ++i) player().frame(), other->player.wait(0.05);
        const std::filesystem::path file = folder / "beside.png";
        other->player.picture(file);
        const engine::FolderPackage pictures({folder});
        const engine::Image picture = *engine::decode_image(*pictures.read("beside.png"));
        engine::Bytes part;
        for (int y = 230; y < 285; ++y) part.insert(part.end(), picture.at(205, y), picture.at(245, y));
        return part;
    };
    const engine::Bytes alone = beside();
    stand_at({place.x + 2, 0, place.z});
    EXPECT_NE(beside(), alone);
    ride("2 · Canteen", 8);
    EXPECT_EQ(beside(), alone);
}

}  // namespace
