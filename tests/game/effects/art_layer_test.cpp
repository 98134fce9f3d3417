// Flat lights over the world, and what earlier builds did otherwise with them.
#include "game/effects/art_layer.h"

#include "tests/support/feature_test.h"

namespace game {
namespace {

using engine::Vec2;
using engine::Vec3;
using Crossed = ArtLayer::Manner::Crossed;

struct ArtLayerTest : FeatureTest {
    // The corners that a quad has on the screen, in art pixels.
    std::vector<Vec2> drawn(const ArtLayer::Manner& manner, const std::array<Vec3, 4>& corners) {
        engine::DrawList list;
        ArtLayer lights(manner);
        const Moment now = moment();
        lights.begin(engine::Painter(list), now);
        lights.quad(corners, {});
        lights.end();
        std::vector<Vec2> seen;
        for (const auto& target : list.targets())
            for (const engine::Vertex& corner : target.list->vertices()) seen.emplace_back(corner.x, corner.y);
        return seen;
    }
    // Places on the ground around the own character.
    Vec3 at(double x, double z, double y = 0) const { return place.global({self.x + x, self.y + z}, y); }
};

TEST_F(ArtLayerTest, WhereSidesCrossThereIsAHullOrNothing) {
    const std::array<Vec3, 4> bow{at(-1, -1), at(1, 1), at(1, -1), at(-1, 1)};
    EXPECT_EQ(drawn({Crossed::dropped}, bow).size(), 0u);
    EXPECT_EQ(drawn({Crossed::dropped}, {bow[0], bow[2], bow[1], bow[3]}).size(), 4u) << "in another order";
    const auto area = [](const std::vector<Vec2>& p) {
        double twice = 0;
        for (std::size_t i = 0; i < p.size(); ++i) {
            const Vec2 a = p[i], b = p[(i + 1) % p.size()];
            twice += a.x * b.y - a.y * b.x;
        }
        return std::abs(twice) / 2;
    };
    const auto as_it_is = drawn({Crossed::filled}, bow), hull = drawn({Crossed::as_hull}, bow);
    ASSERT_EQ(as_it_is.size(), 4u);
    ASSERT_EQ(hull.size(), 4u);
    EXPECT_GT(area(hull), 4 * area(as_it_is));
}

TEST_F(ArtLayerTest, WhatPassesTheCameraIsCutOrDrawnFarBelow) {
    const std::array<Vec3, 4> strip{at(-1, 0), at(-1, 9), at(1, 9), at(1, 0)};
    const auto lowest = [&](bool cuts) {
        double y = 0;
        for (const Vec2 corner : drawn({.cuts = cuts}, strip)) y = std::max(y, corner.y);
        return y;
    };
    EXPECT_LT(lowest(true), 5000);
    EXPECT_GT(lowest(false), 50000);
}

TEST_F(ArtLayerTest, HeightsCountFromTheFloorOneIsOn) {
    place.floor.height = 60;
    const std::array<Vec3, 4> tile{at(-1, -1), at(1, -1), at(1, 1), at(-1, 1)};
    EXPECT_EQ(drawn({}, tile).size(), 4u);
    EXPECT_EQ(drawn({.from_floor = false}, tile).size(), 0u) << "far above the eye";
}

}  // namespace
}  // namespace game
