// A coat on somebody who walks.
#include <gtest/gtest.h>

#include "engine/base/digest.h"
#include "engine/canvas/canvas.h"
#include "engine/host/egl_context.h"
#include "extras/models/garment_bake.h"
#include "extras/space/gltf.h"
#include "extras/space/scene_view.h"

namespace models {
namespace {

using engine::Vec3;
using namespace engine::model;

// The members build on each other from top to bottom: the package gives the file, the file gives
// the digest and the actor, the actor gives the skeleton, and the coat needs both. Members are
// initialized in the order of their declaration, so moving one up would make it read another that
// doesn't exist yet.
struct GarmentTest : testing::Test {
    const engine::FolderPackage package{{MODEL_DATA, "data"}};
    engine::Result<GarmentSway::Data> data = GarmentSway::Data::load(package);
    const engine::Bytes file = *package.read("assets/wearer.glb");
    const std::string sha = engine::sha256_hex(file);
    Scene scene;
    Node& actor = *put(to_node(*read_glb(file), "wearer"));
    Skeleton& skeleton = *dynamic_cast<MeshNode&>(*actor.children()[0]).skeleton;
    MeshNode& coat = wear("coat_body");
    std::vector<GarmentSway::Worn> worn{{&coat, "wardrobe", {"hat", "verdant_coat"}, {}}};

    Node* put(std::unique_ptr<Node> node) {
        // The address is taken before the move, because the unique_ptr is empty afterwards. The
        // scene owns the node from then on, and the pointer lives only as long as the node stays
        // there.
        Node* kept = node.get();
        scene.adopt(std::move(node));
        return kept;
    }
    MeshNode& wear(const std::string& name) {
        Model model = *read_glb(*package.read("assets/" + name + ".glb"));
        auto& mesh = actor.add<MeshNode>(name, std::make_shared<Geometry>(std::move(model.surfaces)));
        // The garment borrows the skeleton of its wearer and has none of its own, so one pose
        // moves both.
        mesh.skeleton = &skeleton;
        mesh.skin = std::move(model.skin);
        mesh.marks["dor119Kind"] = "verdant_coat";
        return mesh;
    }
};

TEST_F(GarmentTest, SwingsBehindItsWearer) {
    ASSERT_TRUE(data) << data.error();
    const GeometryRef before = coat.geometry;
    GarmentSway sway(*data);
    const auto prepared = sway.prepare(actor, skeleton, worn, sha, 1);
    ASSERT_TRUE(prepared) << prepared.error();
    EXPECT_NE(coat.geometry, before);
    const Surface& cloth = coat.geometry->surfaces()[0];
    for (std::size_t i = 0; i < cloth.positions.size(); ++i)
        EXPECT_EQ(cloth.free[i].x > 0, cloth.positions[i].y < 1.05) << "nothing swings above the waist";
    // Ten samples against a limit of 8: the two oldest are dropped, and the contacts are refreshed
    // once for the whole batch.
    std::vector<GarmentSway::Sample> samples(10, {.dt = 1.0 / 60, .acceleration = {0, 0, 12}});
    ASSERT_TRUE(sway.update(samples, {}, 8));
    EXPECT_EQ(sway.driver_samples(), 8) << "the newest";
    EXPECT_EQ(sway.contact_refreshes(), 1);
    sway.reset();
    // The same ten samples now refresh the contacts as they go, so the count reaches 11 where
    // update() left it at 1.
    ASSERT_TRUE(sway.update_committed(samples, {}));
    EXPECT_EQ(sway.contact_refreshes(), 11) << "after each";
    EXPECT_EQ(sway.driver_samples(), 8);
    // The body speeds up along positive z, so the cloth must lag toward negative z, which is the
    // second number of the offset.
    const auto offset = std::get<std::array<float, 2>>(sway.garments()[0].shown[0]->values.at("garment_offset"));
    EXPECT_LT(offset[1], -0.01f);
    sway.dispose();
    EXPECT_EQ(coat.geometry, before);
    EXPECT_FALSE(coat.materials.over_all);
    EXPECT_EQ(sway.update(samples, {}, 8).error(), "Active Virivar adapter is not prepared");
}

TEST_F(GarmentTest, WhateverGoesWrongPutsTheClothesBack) {
    const GeometryRef before = coat.geometry;
    GarmentSway sway(*data);
    EXPECT_FALSE(sway.prepare_from_actor(actor, skeleton, worn, 1)) << "nothing says which model it is";
    // A segment with nothing but an id makes the preparation fail, though the digest is right.
    // Without any segments the digest alone is enough, as the call after the erase shows.
    actor.marks["actorPhysicalBody"] = {{"modelSha256", sha}, {"segments", {{{"id", "thigh_l"}}}}};
    EXPECT_FALSE(sway.prepare_from_actor(actor, skeleton, worn, 1));
    EXPECT_EQ(coat.geometry, before);
    actor.marks["actorPhysicalBody"].erase("segments");
    EXPECT_TRUE(sway.prepare_from_actor(actor, skeleton, worn, 1));
    MeshNode& sleeves = wear("coat_sleeves");
    // One metre aside, the sleeves no longer share the frame of the actor. The coat comes first in
    // the list and is fine by itself, yet it must get its old geometry back too: a preparation
    // holds for all garments or for none.
    sleeves.space.origin.x = 1;
    std::vector<GarmentSway::Worn> two = worn;
    two.push_back({&sleeves, "wardrobe", {"verdant_coat"}, {}});
    EXPECT_EQ(sway.prepare(actor, skeleton, two, sha, 1).error(), "Active Virivar source mesh frame is not canonical");
    EXPECT_EQ(coat.geometry, before);
    EXPECT_EQ(sway.prepare(actor, skeleton, worn, "00", 1).error(), "Active Virivar model is unsupported: 00");
    EXPECT_EQ(sway.prepare(actor, skeleton, {{&coat, "attic", {"verdant_coat"}, {}}}, sha, 1).error(),
              "Active Virivar equipment source key mismatch");
    // The hat is skipped without complaint when it is listed beside the coat, but a list that
    // holds nothing else leaves no garment to prepare.
    EXPECT_EQ(sway.prepare(actor, skeleton, {{&coat, "wardrobe", {"hat"}, {}}}, sha, 1).error(),
              "Active Virivar has no supported garment rows");
    ASSERT_TRUE(sway.prepare(actor, skeleton, worn, sha, 1));
    // A bad sample also ends the preparation and puts the old geometry back, which is why
    // prepare() has to run again before the next check.
    EXPECT_EQ(sway.update({{.dt = 0}}, {}, 2).error(), "Invalid committed motion sample");
    EXPECT_EQ(coat.geometry, before);
    ASSERT_TRUE(sway.prepare(actor, skeleton, worn, sha, 1));
    // An axis of length 2 stretches the actor, and the contacts refuse such a frame.
    actor.space.basis.x = {2, 0, 0};
    EXPECT_FALSE(sway.refresh_contacts());
    EXPECT_EQ(coat.geometry, before);
}

TEST_F(GarmentTest, ABakeStepsForwardAtSixtyASecond) {
    GarmentBake bake(*data);
    const auto motion = Motion::load(package, "wearer-motion.json");
    ASSERT_TRUE(motion) << motion.error();
    ClipMixer playback(skeleton, *motion);
    coat.visible = false;
    EXPECT_FALSE(bake.configure(actor, skeleton, worn, sha, 1));
    coat.visible = true;
    ASSERT_TRUE(bake.configure(actor, skeleton, worn, sha, 1));
    ASSERT_TRUE(bake.prepare(playback, "walk", 1.2, true, 1.4));
    // Preparing already takes steps, at 60 a second. The looping clip gets 144, twice the 72 that
    // fill 1.2 s; the one that doesn't loop gets 30, half a second.
    EXPECT_EQ(bake.steps(), 144);
    ASSERT_TRUE(bake.prepare(playback, "walk", 1, false, 1.4));
    EXPECT_EQ(bake.steps(), 30);
    // 0.025 s is one and a half steps and ends on tick 2. Time only runs forward from here, so
    // 0.02 is refused. Going on to 0.5 s makes 30 steps, which with the 30 of the preparation
    // gives 60.
    ASSERT_TRUE(bake.sample(0.025));
    EXPECT_EQ(bake.tick(), 2);
    EXPECT_EQ(bake.sample(0.02).error(), "Backward garment sample requires prepare");
    ASSERT_TRUE(bake.sample(0.5));
    EXPECT_EQ(bake.steps(), 60);
    const engine::Json told = bake.snapshot();
    EXPECT_EQ(told["time"], 0.5);
    EXPECT_EQ(told["rows"], 1);
    EXPECT_EQ(told["states"][0]["kind"], "verdant_coat");
    const auto first = bake.sway().garments()[0].state;
    // Preparing again is the way back to the start. This run goes to 0.5 s in one call, while the
    // first stopped at 0.025 s on its way, so equal states also show that such stops change
    // nothing.
    ASSERT_TRUE(bake.prepare(playback, "walk", 1, false, 1.4));
    ASSERT_TRUE(bake.sample(0.5));
    EXPECT_EQ(bake.sway().garments()[0].state, first) << "the same each time";
}

TEST_F(GarmentTest, ItsDepthCanBeDrawnToo) {
    constexpr int side = 64;
    const auto context = *engine::EglContext::create(side, side);
    engine::Canvas canvas;
    auto& camera = scene.add<CameraNode>("camera");
    SceneView view(scene, camera, side, side);
    camera.space.origin = {0, 1.2, -3};  // behind the wearer
    camera.look_at({0, 1.2, 0});
    GarmentSway sway(*data);
    ASSERT_TRUE(sway.prepare(actor, skeleton, worn, sha, 1));
    ASSERT_TRUE(sway.refresh_contacts());
    // Draws the coat with its depth as color and reads the pixel in the middle. Red holds the high
    // byte and green the low one, so the result runs up to 255 * 256 + 255 = 65535.
    const auto code = [&](double near, double far) {
        coat.materials = {depth_material(*sway.garments()[0].shown[0], near, far), {}};
        engine::DrawList list;
        view.draw(engine::Painter(list), {0, 0, side, side});
        canvas.draw(list, {side, side}, side, side, engine::Color::rgb(0));
        const engine::Image picture = canvas.read_back(side, side);
        const std::uint8_t* p = picture.at(side / 2, side / 2);
        EXPECT_EQ(p[2], 0);
        return p[0] * 256 + p[1];
    };
    EXPECT_EQ(code(10, 20), 1) << "nearer than all";
    EXPECT_EQ(code(0.1, 0.5), 65535) << "farther than all";
    // Codes 1 to 65535 span the range from near to far, hence the 1 taken off and the 65534 steps.
    // With 1 and 5 m, a code of 29491 gives 0.45 * 4 + 1 = 2.8 m.
    const double meters = (code(1, 5) - 1) / 65534.0 * 4 + 1;
    EXPECT_NEAR(meters, 2.8, 0.1) << "the back of the coat";
}

}  // namespace
}  // namespace models
