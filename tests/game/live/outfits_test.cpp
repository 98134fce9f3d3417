#include "game/live/outfits.h"

#include "tests/support/scripted_world.h"

namespace game {
namespace {

using OutfitsTest = ScriptedWorld;

TEST_F(OutfitsTest, AHandHoldsOneWeapon) {
    enter();
    tell("world_equipment", {{{"actorId", "saber"}, {"lightsaber", true}},
                             {{"actorId", "both"}, {"lightsaber", true}},
                             {{"actorId", "fighter"}, {"lightsaber", true}},
                             {{"actorId", "nothing"}, {"lightsaber", false}}});
    tell("world_guns", {{{"actorId", "both"}, {"equipped", true}}, {{"actorId", "saber"}, {"equipped", false}}});
    tell("world_combat_actors_v1", {{{"actorId", "fighter"}, {"state", R"({"loadout":{"weapon":"tamrik"}})"}},
                                    {{"actorId", "both"}, {"state", R"({"loadout":{}})"}}});
    Outfits outfits;
    outfits.read(connection->tables());
    for (const auto& [who, weapon] : {std::pair{"saber", "lightsaber"},
                                      {"both", "pixel_blaster"},
                                      {"fighter", "tamrik"},
                                      {"nothing", ""},
                                      {"nobody", ""}})
        EXPECT_EQ(outfits.weapon(who), weapon) << who;
}

}  // namespace
}  // namespace game
