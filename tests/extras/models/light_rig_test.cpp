/*
 * Loads a small light document from a package in memory into a scene and checks that the sun and
 * the point lights come out as written.
 */
#include "extras/models/light_rig.h"

#include <gtest/gtest.h>

namespace models {
namespace {

TEST(LightRigTest, ShinesLikeTheDocument) {
    const std::string text = R"({
        "sun": {"id": "noon", "direction": [0.6, -0.8, 0], "color": "#ffffff", "energy": 1.2},
        "ambient": {"color": "#8080ff", "energy": 0.5}, "limits": {"maxPointLights": 1},
        "points": [{"id": "a", "position": [1, 2, 3], "color": "#ff8000", "energy": 0.4, "rangeMeters": 5},
                   {"id": "b", "position": [9, 2, 3], "color": "#ff8000", "energy": 0.4, "rangeMeters": 5}]})";
    engine::MemoryPackage package;
    package.files["light.json"] = engine::Bytes(text.begin(), text.end());
    engine::model::Scene scene;
    const auto rig = LightRig::populate(scene, package, "light.json");
    ASSERT_TRUE(rig) << rig.error();
    // A light shines along the negative z axis of its frame, so the axis is turned around before
    // it is compared. The direction in the document already has length 1.
    const engine::Vec3 way = rig->sun->global().basis.z * -1;
    EXPECT_NEAR((way - engine::Vec3(0.6, -0.8, 0)).length(), 0, 1e-9);
    EXPECT_EQ(rig->sun->name, "noon");
    // maxPointLights is 1, so of the two points only the first, "a", is in the list.
    ASSERT_EQ(rig->points.size(), 1u) << "the rest throws no shadows";
    EXPECT_EQ(rig->points[0]->space.origin, engine::Vec3(1, 2, 3));
    EXPECT_EQ(rig->points[0]->children().size(), 1u) << "its flame";
}

}  // namespace
}  // namespace models
