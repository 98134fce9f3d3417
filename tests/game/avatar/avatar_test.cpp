/*
 * Follows a figure from what it owns to what is seen. LoadoutResolver turns masks, saved
 * inventories and the rows of peers into a Loadout or a reason, SpriteClip picks a frame, and
 * compose lays the layers over each other. The last test joins these in a Wardrobe made from baked
 * data, which Avatar and IdleFigure share. There a package that holds files back shows what
 * figures wear while they wait; its steps build on each other and can't be reordered.
 */
#include <gtest/gtest.h>

#include "game/avatar/idle_figure.h"

namespace game {
namespace {

using engine::Json;

// Coat and boots can be named by a mask, 1 and 2. The scarf has no bit, so it can only come in by
// its kind.
ItemPolicy some_items() {
    ItemPolicy policy{.max_pieces = 15};
    policy.items["coat"] = {.bit = 1};
    policy.items["boots"] = {.bit = 2};
    policy.items["scarf"] = {};  // worn without a bit
    return policy;
}

struct LoadoutTest : testing::Test {
    ItemPolicy items = some_items();
    engine::MemoryPackage package;
    LoadoutTest() {
        const std::string catalog = R"({"kinds":{"tamrik":{"slot":"weapon","bit":0},"blaster":{"slot":"weapon","bit":0},
            "white_levitation_wings":{"slot":"mount","bit":0},"futuristic_cycle":{"slot":"mount","bit":0}}})";
        package.files["inventory-dor119.json"] = engine::Bytes(catalog.begin(), catalog.end());
    }
    LoadoutResolver resolver() const {
        // There are bakes for the masks 0 and 3 and for no weapon but the tamrik, so the blaster
        // and the bow lack one.
        return LoadoutResolver(items, {"none", "tamrik"}, {{"bare", 0}, {"full", 3}}, package);
    }
};

TEST_F(LoadoutTest, MasksBecomePiecesAndNameWhatIsMissing) {
    const auto all = resolver().resolve_inventory(3, "tamrik");
    EXPECT_EQ(all.loadout.armor, (std::vector<std::string>{"boots", "coat"}));
    EXPECT_EQ(all.loadout.weapon, "tamrik");
    EXPECT_EQ(all.reason, "");
    // Mask 5 is 1 + 4: the coat is found, but no item has bit 4. What is known is still worn, the
    // bow falls back to "none", and both reasons are joined.
    const auto partly = resolver().resolve_inventory(5, "bow");
    EXPECT_EQ(partly.loadout.armor, std::vector<std::string>{"coat"});
    EXPECT_EQ(partly.loadout.weapon, "none");
    EXPECT_EQ(partly.reason, "Some equipped gear is still awaiting a fitted bake · Weapon bake pending: bow");
}

TEST_F(LoadoutTest, InventoriesAreCheckedBeforeTheyAreWorn) {
    const auto saved = [&](const char* items_json, const char* mount = "{}") {
        // Doubled braces are literal ones for fmt. The arguments go in as they are, so the default
        // mount needs no doubling.
        Json snapshot = *engine::parse_json(fmt::format(R"({{"items":{},"mount":{}}})", items_json, mount));
        // The inventory is read first and must be readable here; even a doubled identity gets past
        // that and is refused by the resolver.
        return resolver().resolve_saved(*Inventory::read(snapshot));
    };
    const auto worn = saved(R"([{"id":"1","kind":"tamrik","equipped":true},{"id":"2","kind":"scarf","equipped":true},
                                {"id":"3","kind":"coat","equipped":true},{"id":"4","kind":"boots"}])");
    EXPECT_TRUE(worn.supported);
    // The boots are owned but not equipped, so they stay off.
    EXPECT_EQ(worn.loadout, (Loadout{.armor = {"coat", "scarf"}, .weapon = "tamrik"}));

    const char* winged = R"([{"id":"1","kind":"white_levitation_wings","equipped":true}])";
    // Wings show on the back as soon as they are equipped; only an active mount turns them into
    // flight.
    EXPECT_EQ(saved(winged).loadout.mobility, Mobility::ground);
    EXPECT_EQ(saved(winged).loadout.back, wings);
    EXPECT_EQ(saved(winged, R"({"active":true})").loadout.mobility, Mobility::flight);

    struct Case {
        const char *items, *mount, *reason;
    };
    // In the last case the mount names a cycle while the wings are what is equipped, so the two
    // contradict each other.
    for (const Case& c : std::initializer_list<Case>{
             {R"([{"id":"1","kind":"coat"},{"id":"1","kind":"coat"}])", "{}",
              "Invalid or duplicated owned item identity"},
             {R"([{"id":"1","kind":"tamrik","equipped":true},{"id":"2","kind":"blaster","equipped":true}])", "{}",
              "Conflicting equipped weapons"},
             {winged, R"({"active":true,"equippedKind":"futuristic_cycle"})", "Stale mount and inventory ownership"}}) {
        const auto refused = saved(c.items, c.mount);
        EXPECT_FALSE(refused.supported) << c.reason;
        EXPECT_EQ(refused.reason, c.reason);
    }
}

TEST_F(LoadoutTest, PeersWearWhatTheirRowsSay) {
    // The coat comes both from mask 1 and by name, yet is worn once. The unknown kind is left out
    // without spoiling the rest.
    const auto peer = resolver().resolve_peer(1, "", {"scarf", "coat", "unknown"}, {true, "futuristic_cycle"});
    EXPECT_EQ(peer.loadout, (Loadout{.armor = {"coat", "scarf"}, .mobility = Mobility::cycle}));
    EXPECT_EQ(resolver().resolve_peer(0, "", {}, {true, "donkey"}).reason, "Mount pose bake pending: donkey");
}

TEST(SpriteClipTest, LoopsAndStops) {
    SpriteClip clip{.duration = 1, .loop = true};
    for (double seconds : {0.0, 0.25, 0.5, 0.75}) clip.frames.push_back({.seconds = seconds});
    // Frames start at 0, 0.25, 0.5 and 0.75. When looping, 1.3 becomes 0.3 and shows frame 1, and
    // -0.2 becomes 0.8 and shows frame 3. Without looping, times beyond either end stay on the
    // first or last frame.
    for (auto [seconds, loops, stops] : std::vector<std::tuple<double, std::size_t, std::size_t>>{
             {0, 0, 0}, {0.3, 1, 1}, {1.3, 1, 3}, {-0.2, 3, 0}, {1, 0, 3}}) {
        clip.loop = true;
        EXPECT_EQ(clip.frame_at(seconds), loops) << seconds;
        clip.loop = false;
        EXPECT_EQ(clip.frame_at(seconds), stops) << seconds;
    }
}

// One layer of one colour a row: enough to see who is in front, and where ink runs.
LayerPage page(std::initializer_list<std::pair<const char*, int>> rows) {
    LayerPage made{.width = 3, .height = static_cast<int>(rows.size())};
    for (const auto& [paints, depth] : rows)
        for (int x = 0; x < 3; ++x) {
            made.paint.push_back(paints[x] == '.' ? 255 : static_cast<std::uint8_t>(paints[x] - 'a'));
            made.depth.push_back(static_cast<std::uint16_t>(depth));
        }
    return made;
}

TEST(ComposeTest, TheNearestLayerWinsAndInkFollows) {
    const LayerPage body = page({{"ddd", 1000}, {"ddd", 1000}, {"ddd", 1000}}),
                    coat = page({{"...", 0}, {"iii", 100}, {"iii", 2000}});
    const SpriteFrame frame{.pivot = {1, 3}, .width = 3, .height = 3};
    const WornLayer layers[] = {{&body, &frame, WornLayer::Role::body}, {&coat, &frame, WornLayer::Role::worn}};
    const FigurePicture picture = compose(layers, 400);
    // The picture has a margin of two pixels on each side, so layer coordinates are moved by 2,
    // just as the pivot goes from (1, 3) to (3, 5).
    const auto red = [&](int x, int y) { return int{picture.texture->image().at(x + 2, y + 2)[0]}; };
    EXPECT_EQ(picture.pivot, (engine::Vec2{3, 5}));
    EXPECT_EQ(red(1, 1), 0x95) << "the coat lies over the body";
    EXPECT_EQ(red(1, 2), 0x16) << "the body below it, two tones darker where the coat throws its line";
    EXPECT_EQ(picture.texture->image().at(3, 1)[3], 255) << "an outline around";
    // The outline is one pixel wide, so the outer row of the margin stays clear.
    EXPECT_EQ(picture.texture->image().at(3, 0)[3], 0);
}

// As in a browser: some files come when somebody has read them in vain.
struct LatePackage final : engine::Package {
    const engine::Package& shipped;
    bool complete = true;
    std::set<std::string, std::less<>> here;
    // Reading is const in the interface, yet has to note what was asked for.
    mutable std::set<std::string, std::less<>> ordered;
    explicit LatePackage(const engine::Package& all) : shipped(all) {}
    bool has(std::string_view path) const override {
        // Only pages and pieces are held back. Everything else is there from the start, even while
        // the package is incomplete.
        const bool rare = path.find("/pages/") != path.npos || path.find("/pieces/") != path.npos;
        return (complete || !rare || here.contains(path)) && shipped.has(path);
    }
    engine::Result<engine::Bytes> read(std::string_view path) const override {
        if (has(path)) return shipped.read(path);
        ordered.emplace(path);
        return engine::Error{"not yet"};
    }
};

// The set that the bakers make.
TEST(WardrobeTest, DressesEveryFamilyOfTheBakedSet) {
    const engine::FolderPackage shipped({BAKED_DATA, "data"});
    LatePackage package(shipped);
    // The package is still complete here, and at_once runs the loading to its end before the test
    // goes on.
    const std::shared_ptr<Wardrobe> wardrobe =
        *engine::at_once([&](engine::Scheduler& frames) { return Wardrobe::load(package, frames); });

    const std::vector<std::string> verdant = wardrobe->resolver().pieces_of("verdant_set");
    for (const Loadout& loadout :
         {Loadout{}, Loadout{.armor = verdant, .weapon = "tamrik"},
          Loadout{.armor = wardrobe->resolver().pieces_of("metal_set")},
          Loadout{.back = std::string(wings), .mobility = Mobility::flight}, Loadout{.mobility = Mobility::cycle},
          Loadout{.armor = verdant, .weapon = "dual_tamrik"}}) {
        Avatar avatar(wardrobe);
        ASSERT_TRUE(avatar.set_loadout(loadout)) << avatar.error();
        for (const std::string& animation : avatar.look()->body().animations) {
            // A picture is there only after present, so every animation is presented before it is
            // checked.
            avatar.present({Facing::front_right, animation, 0.1});
            ASSERT_NE(avatar.picture(), nullptr) << avatar.look()->family << " " << animation << ": " << avatar.error();
        }
    }
    Avatar avatar(wardrobe);
    ASSERT_TRUE(avatar.set_loadout({.armor = verdant, .weapon = "tamrik"}));
    // Flight without wings is refused as a whole: the error is set, and armor and weapon remain as
    // they were.
    EXPECT_FALSE(avatar.set_loadout({.mobility = Mobility::flight}));
    EXPECT_EQ(avatar.error(), "Flight requires equipped wings");
    EXPECT_EQ(avatar.loadout().armor, verdant) << "the last good look stays";

    IdleFigure beside_bag(wardrobe);
    ASSERT_TRUE(beside_bag.wear({.armor = verdant}));
    const Loadout rare{.armor = {"hoodie_violet"}};
    package.complete = false;
    EXPECT_FALSE(avatar.set_loadout(rare));
    // Empties the list of orders, so that anything found there after the second try would be a
    // repeated request.
    const auto ordered = std::exchange(package.ordered, {});
    EXPECT_FALSE(avatar.set_loadout(rare));
    EXPECT_TRUE(package.ordered.empty()) << "it waits for what it has asked for";
    EXPECT_FALSE(beside_bag.wear(rare));
    EXPECT_TRUE(beside_bag.awaits_clothes());
    EXPECT_NE(beside_bag.picture(), nullptr) << "until they come it wears the last";
    package.here = ordered;
    // One delivery can lead to requests for more files, so this goes round until the look is
    // complete. The limit of 100 makes a look that never completes fail instead of hanging the
    // test.
    for (int deliveries = 0; deliveries < 100 && !avatar.set_loadout(rare); ++deliveries)
        package.here.merge(package.ordered);
    EXPECT_TRUE(avatar.set_loadout(rare)) << "all has come that it asked for";
    EXPECT_TRUE(beside_bag.wear(rare));
    EXPECT_FALSE(beside_bag.awaits_clothes());

    // Who takes the second form before its pictures are there goes on in the first.
    Avatar fighter(wardrobe);
    ASSERT_TRUE(fighter.set_loadout({.armor = verdant, .weapon = "tamrik"}));
    // Asks for the second form each time. The picture must still change between 0 and 0.4 seconds,
    // so the walk goes on while the form stays normal.
    const auto walks = [&](double seconds) {
        fighter.present({Facing::front, "walk", seconds, Form::burst});
        return fighter.picture();
    };
    const FigurePicture* const step = walks(0);
    EXPECT_NE(walks(0.4), step);
    EXPECT_EQ(fighter.form(), Form::normal);

    // Who comes into the world on a slow line isn't seen before its clothes are there.
    const Loadout late{.armor = {"hoodie_teal"}};
    Avatar stranger(wardrobe);
    // Dressing comes before presenting, as in one frame of play. The pair says whether the wanted
    // clothes are on and whether anything is seen at all.
    const auto seen = [&](double now) {
        const bool dressed = stranger.dress(late, now);
        stranger.present({});
        return std::pair(dressed, stranger.picture() != nullptr);
    };
    EXPECT_EQ(seen(100), std::pair(false, false));
    EXPECT_EQ(seen(104), std::pair(false, false));
    EXPECT_EQ(seen(106), std::pair(false, true)) << "nobody is invisible for long";
    EXPECT_EQ(stranger.loadout().armor, verdant);
    package.complete = true;
    EXPECT_EQ(seen(107), std::pair(true, true));
    EXPECT_EQ(stranger.loadout(), late);
}

}  // namespace
}  // namespace game
