// What one finds, wears, drinks and leaves behind: in a window, and with fingers on a phone held either way.
#include "tests/play/whole_game.h"

namespace {

using engine::Screen;
using local_world::Item;

// The name becomes the end of the test's name, so it may hold only letters and digits. Whether the
// screen has `touch` decides if `press` uses a finger or the mouse.
struct Device {
    const char* name;
    Screen screen;
};

// Everything is done through the controls that a player sees, but checked in the world's own
// store. The two keep their own time, so the test waits for the one and then for the other.
class BelongingsOn : public test::WholeGame, public testing::WithParamInterface<Device> {
protected:
    void press(std::string_view control) {
        if (GetParam().screen.touch)
            player().touch(control);
        else
            player().click(control);
        player().wait(0.3);
    }
    // Of the character: a kind of a tier, worn or not.
    std::int64_t count(std::string_view kind, std::string_view rarity = "", bool worn = false) {
        // Adds up quantities, not entries: one stack of three potions counts as 3. An empty
        // `rarity` isn't a wildcard but matches only items without one, and `worn` must fit
        // exactly too, so `count("tamrik")` sees neither the uncommon blade nor one in the hand.
        std::int64_t count = 0;
        server->inside([&](const auto& workings) {
            const auto bag = workings.store.items(workings.world.visitor_of(1)->account);
            for (const Item& item : *bag)
                if (item.kind == kind && item.rarity == rarity && item.equipped == worn) count += item.quantity;
        });
        return count;
    }
    void expect_count(std::int64_t wanted, std::string_view kind, std::string_view rarity = "", bool worn = false) {
        // The message counts anew, after the wait has failed, so its number can be later than the
        // last one compared.
        EXPECT_TRUE(player().wait_until([&] { return count(kind, rarity, worn) == wanted; }, 15))
            << kind << " " << rarity << ": " << count(kind, rarity, worn) << " instead of " << wanted;
    }
    // What lies on the ground, once it has landed.
    local_world::Point lying(std::string_view kind) {
        local_world::Point place;
        const auto landed = [&] {
            bool found = false;
            server->inside([&](const auto& workings) {
                workings.world.tables.ground_loot.each([&](const local_world::LootRow& row) {
                    // Loot that is still in the air has a row already, so rows whose time hasn't
                    // come are passed over. Of several that fit, the last one visited gives the
                    // place.
                    if (row.kind != kind || row.available_at > workings.world.now()) return;
                    place = row.place;
                    found = true;
                });
            });
            return found;
        };
        EXPECT_TRUE(player().wait_until(landed)) << kind;
        return place;
    }
    // Another player, who has no use for it any more.
    void leave_a_better_blade() {
        server->inside([](const auto& workings) {
            auto& world = workings.world;
            const std::int64_t now = world.now();
            local_world::Point place = world.tables.players.find(world.visitor_of(1)->actor)->place;
            // Within reach of where the visitor stands: the test then finds the blade in the bag
            // without pressing anything.
            place.z -= 0.5f;
            world.transact([&] {
                world.tables.ground_loot.put({.id = "pdrop:of-a-friend",
                                              .kind = "tamrik",
                                              .rarity = "uncommon",
                                              .name = "Pump Tamrik",
                                              .place = place,
                                              .created_at = now,
                                              .available_at = now,
                                              .protected_until = now,
                                              .expires_at = now + 90'000});
            });
        });
    }
};

TEST_P(BelongingsOn, WhatIsFoundIsWornUsedAndLeft) {
    reach_world();
    player().set_screen(GetParam().screen);
    player().wait(0.5);

    beat(find_mob("green"), [this] { press("Strike with Pump Tamrik"); });
    stand_at(lying("hp_potion"));
    expect_count(3, "hp_potion");
    leave_a_better_blade();
    expect_count(1, "tamrik", "uncommon");

    // With touch the bag is one press further in than in a window.
    const auto open_bag = [&] {
        press("Inventory");
        if (GetParam().screen.touch) press("Bag");
    };
    open_bag();
    press("Pump Tamrik");
    EXPECT_TRUE(player().sees("Uncommon"));
    press("Equip");
    expect_count(1, "tamrik", "uncommon", true);

    // `expect_count` asks the world, which can be ahead of the window. Before the next press the
    // cards have to catch up, or it would meet the old ones.
    const auto answered = [&] { return !player().sees("Updating cards…"); };
    player().wait_until(answered);
    // Both blades have the same name, and pressing it brings up the one that isn't worn at the
    // time. That is why "Uncommon" and "Common" take turns here after each "Equip".
    press("Pump Tamrik");  // the old one, which nobody else can get
    EXPECT_TRUE(player().sees("Common"));
    EXPECT_FALSE(running->application.services().ui.find("Drop 1")->enabled());
    press("Equip");
    expect_count(1, "tamrik", "", true);
    player().wait_until(answered);
    press("Pump Tamrik");
    EXPECT_TRUE(player().sees("Uncommon"));
    press("Drop 1");
    expect_count(0, "tamrik", "uncommon");
    player().wait_until(answered);
    press("Health potion");
    // The first press only asks, the second one does it: 3 potions become 2.
    press("Destroy 1");
    EXPECT_TRUE(player().sees("Permanently destroy one Health potion?"));
    press("Destroy 1");
    expect_count(2, "hp_potion");
    press("OK");
    // Time enough for the dropped blade to come back by itself, as the friend's blade came in
    // before.
    player().wait(2);
    EXPECT_EQ(count("tamrik", "uncommon"), 0) << "it stays where it was put";

    const auto unhurt = [&] { return player().sees("HP 100"); };
    // Whole again after the first fight, so that any loss seen next comes from standing beside
    // this one.
    EXPECT_TRUE(player().wait_until(unhurt, 60));
    stand_beside(find_mob("horn"));
    EXPECT_TRUE(player().wait_until([&] { return !unhurt(); }, 30));
    press("Health potion");
    player().wait_for("Used Health potion");
    expect_count(1, "hp_potion");
}

INSTANTIATE_TEST_SUITE_P(
    Devices, BelongingsOn,
    testing::Values(Device{"window", {.width = 960, .height = 540}},
                    Device{"upright", {.width = 390, .height = 844, .dots_per_inch = 160, .touch = true}},
                    Device{"sideways", {.width = 844, .height = 390, .dots_per_inch = 160, .touch = true}}),
    [](const auto& device) { return std::string(device.param.name); });

}  // namespace
