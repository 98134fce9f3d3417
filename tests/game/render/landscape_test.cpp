// The land follows a changed map, and is as before once the map is.
#include "game/render/landscape.h"

#include <gtest/gtest.h>

#include "game/places/places.h"
#include "tests/support/machine.h"

namespace game {
namespace {

using engine::Vec2;

struct LandscapeMapTest : testing::Test {
    LandscapeMapTest() {
        tasks.start([](LandscapeMapTest& test) -> engine::Task<> {
            auto loaded = co_await Landscape::load(test.package, test.scheduler, test.places.outdoors());
            if (loaded)
                test.land = *std::move(loaded);
            else
                ADD_FAILURE() << loaded.error();
        }(*this));
        for (int i = 0; i < 10000 && !land; ++i) clock.advance(0.02), scheduler.run();
    }

    // What lies on the ground: shade, worn ways and lamplight.
    engine::Image cover() {
        engine::DrawList list;
        land->draw(engine::Painter(list), ScreenMapping(view, {0, 0, 640, 360}, {640, 400}), view.focus, 0);
        for (const auto& target : list.targets())
            for (const auto& look : target.list->looks())
                if (const auto* texture = look.material ? look.material->get("cover") : nullptr)
                    return std::get<engine::TextureRef>(*texture)->image();
        return {};
    }
    bool shaded(const engine::Image& cover, Vec2 ground) const {
        return *cover.at(int((ground.x + 20) * GroundMask::texels), int((ground.y + 32) * GroundMask::texels)) & 1;
    }

    const engine::FolderPackage package{{BAKED_DATA, "data"}};
    const Places places = *Places::load(package);
    engine::ManualClock clock;
    engine::Scheduler scheduler{clock};
    engine::Tasks tasks;
    std::unique_ptr<Landscape> land;
    Navigation view{*HorizonCamera::load(package), *NavigationPolicy::load(package)};
};

TEST_F(LandscapeMapTest, OnlyWhatDiffersIsMadeAnew) {
    ASSERT_TRUE(land);
    view.focus = {12, 8};
    const MapDocument first = land->map();
    const engine::Image before = cover();
    const std::vector<PointLight> lamps = land->lighting().scene().points;
    const Vec2 way{3, 7.5};  // to the square
    EXPECT_TRUE(land->way_at(way));

    MapDocument map = first;
    map.decorations = {{"lantern", 12, 8, 0}, {"sakura-large", 20, 8, 0}};
    map.ground.fill(2);
    land->set_map(map);
    const engine::Image changed = cover();
    EXPECT_TRUE(shaded(changed, {20.5, 8.4}));
    EXPECT_FALSE(shaded(changed, {5.5, 8.4})) << "where another tree stood";
    EXPECT_FALSE(land->way_at(way)) << "another ground covers it";
    const auto lit = [&](Vec2 ground) {
        return std::ranges::count(land->lighting().scene().points, ground, &PointLight::ground);
    };
    EXPECT_EQ(lit({12.5, 8.5}), 1);
    EXPECT_EQ(lit({9.5, 0.5}), 0) << "its lantern is gone";

    land->set_map(first);
    EXPECT_EQ(cover().pixels, before.pixels);
    EXPECT_TRUE(land->way_at(way));
    EXPECT_EQ(land->lighting().scene().points, lamps);
}

}  // namespace
}  // namespace game
