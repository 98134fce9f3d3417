// One look for a whole scene, and everything as it was afterwards.
#include <gtest/gtest.h>

#include "engine/canvas/canvas.h"
#include "engine/host/egl_context.h"
#include "extras/models/style/render_style.h"

namespace models::style {
namespace {

using engine::Color;
using engine::Json;
using engine::Vec3;
using namespace engine::model;

// Each call makes a new material, so comparing the pointers in a test tells which material a mesh
// wears, even where two have the same colour.
std::shared_ptr<StandardMaterial> colored(std::uint32_t color) {
    auto made = std::make_shared<StandardMaterial>();
    made->albedo = Color::rgb(color);
    return made;
}
// The box keeps the pointer it is given, so a test that holds the material can change it
// afterwards and the mesh sees the change.
GeometryRef body(MaterialRef material) {
    return std::make_shared<Geometry>(std::vector{box({1, 1, 1}, std::move(material))});
}

// A small scene drawn into an offscreen context, with a style at work on it. Members go in reverse
// order, so the style is gone before the scene, view and camera it was given, and the canvas
// before its context.
struct StyleTest : testing::Test {
    static constexpr int width = 96, height = 64;
    std::unique_ptr<engine::EglContext> context = *engine::EglContext::create(width, height);
    engine::Canvas canvas;
    Scene scene;
    CameraNode& camera = scene.add<CameraNode>("camera");
    SceneView view{scene, camera, width, height};
    const std::shared_ptr<StandardMaterial> red = colored(0xd03020);
    MeshNode& mesh = scene.add<MeshNode>("box", body(red));
    // Optional, so that it can be made after the camera is placed and the air is added, and so
    // that a test can end it early and look at what it leaves behind.
    std::optional<RenderStyle> style;
    StyleTest() {
        // Five units back from a box at the origin: the middle pixel (48, 32) shows the box, and
        // (2, 2) near the corner shows what is behind it.
        camera.space.origin = {0, 0, 5};
        scene.add<AirNode>("air");
        style.emplace(scene, view, camera, RenderStyle::Policy{{"hair"}, {}});
    }
    // Draws a whole new frame on each call and reads one pixel of it as red, green and blue. Two
    // calls around a change therefore compare the scene before and after it. The frame is cleared
    // to black first.
    std::array<int, 3> at(int x, int y) {
        engine::DrawList list;
        view.draw(engine::Painter(list), {0, 0, width, height});
        canvas.draw(list, {width, height}, width, height, Color::rgb(0));
        const engine::Image picture = canvas.read_back(width, height);
        const std::uint8_t* p = picture.at(x, y);
        return {p[0], p[1], p[2]};
    }
};

TEST_F(StyleTest, EachLookDrawsAndTheLastPutsEverythingBack) {
    // Names of looks are matched with their case, and an unknown one is refused by returning
    // false.
    EXPECT_FALSE(style->set_mode("Ink"));
    EXPECT_TRUE(style->set_mode("ink"));
    const auto ink = at(48, 32);
    // The source is strongly red (0xd0 against 0x30), so equal channels show that ink drops the
    // hue.
    EXPECT_EQ(ink[0], ink[1]);
    EXPECT_GT(ink[0], 10) << "the shader compiles";
    EXPECT_GT(at(2, 2)[0], 230) << "on paper";
    style->set_enabled(true);
    const auto palette = at(48, 32);
    EXPECT_GT(palette[0], palette[1] + 20) << "still red";
    // The mesh wears a substitute while source_material still finds the material it was made from.
    EXPECT_NE(mesh.material(0), red);
    EXPECT_EQ(source_material(mesh, 0), red);
    style->set_mode("toon");
    // The very same pointer is back, not an equal copy.
    EXPECT_EQ(mesh.material(0), red);
    EXPECT_EQ(at(2, 2), (std::array{0x1b, 0x24, 0x40}));
}

TEST_F(StyleTest, FollowsWhatOthersChange) {
    style->set_mode("palette");
    // The source is changed in place and its pointer stays the same, so update has to look at its
    // values to notice. Red is now 0x20 and blue 0xd0.
    red->albedo = Color::rgb(0x2040d0);
    style->update(0.01);
    const auto seen = at(48, 32);
    EXPECT_GT(seen[2], seen[0] + 20) << "a source that got another colour";
    // The count taken after the first update must stand still on the second. That keeps a scene at
    // rest from costing writes on each frame.
    const int writes = style->snapshot().uniform_writes;
    style->update(0.01);
    EXPECT_EQ(style->snapshot().uniform_writes, writes) << "nothing changed, nothing written";

    const auto green = colored(0x20c040);
    // One change puts another material over a mesh already known, the next adds a mesh after the
    // look was set. A single update has to find both.
    mesh.materials.over_all = green;
    auto& late = scene.add<MeshNode>("late", body(green));
    style->update(0.01);
    EXPECT_EQ(source_material(mesh), green);
    EXPECT_EQ(mesh.material(0), late.material(0)) << "one for all that share a source";
    EXPECT_NE(late.material(0), green);
    // The substitute for red no longer counts, since no mesh wears red any more. Green counts once
    // for its two meshes.
    EXPECT_EQ(style->snapshot().patched_materials, 1);
    // Ending the style is enough to put things back. The mesh returns to green, which it was given
    // meanwhile, and not to the red it wore when the style began.
    style.reset();
    EXPECT_EQ(mesh.material(0), green);
    EXPECT_FALSE(mesh.own);
}

TEST_F(StyleTest, ShadersOfTheSceneKeepWhatTheyCompute) {
    auto prop = std::make_shared<ShaderMaterial>();
    // The scene's own shader moves its corners and computes its own colour. A substitute has to
    // keep both functions and the values set for them, such as tint.
    prop->shader = std::make_shared<std::string>(R"(render lambert;
uniform vec2 prop_center;
uniform vec3 tint;
void vertex(inout Corner corner) { corner.place.x += prop_center.x; }
void fragment(inout Surface surface) { surface.albedo = tint; })");
    prop->values["tint"] = std::array{0.f, 0.5f, 0.f};
    auto own = std::make_shared<ShaderMaterial>();
    own->shader = std::make_shared<std::string>("void fragment(inout Surface surface) { surface.albedo = vec3(1.0); }");
    auto& rocks = scene.add<CrowdNode>("rocks:rock", body(prop));
    // The only rock stands 1.4 to the left, so column 30, left of the middle at 48, sees it
    // instead of the red box.
    rocks.places = {{{}, {-1.4, 0, 0}}};
    auto& other = scene.add<MeshNode>("other", body(own));
    // Hidden, so its white cannot get into the picture. The look still comes across the node and
    // must leave its material alone.
    other.visible = false;
    style->set_mode("palette");
    const auto seen = at(30, 32);
    EXPECT_GT(seen[1], seen[0] + 20) << "green, in its place";
    EXPECT_EQ(other.material(0), own) << "of no known kind";
    // The kind is read from the material alone: the name of the node is not passed.
    EXPECT_EQ(kind(*prop), "prop");
}

TEST_F(StyleTest, FogGoesByThePlaceAndLightsRest) {
    auto& lamp = scene.add<LightNode>("lamp");
    SceneOverrides& overrides = style->overrides();
    // A range whose two ends are equal has no extent and is refused.
    EXPECT_FALSE(overrides.set_fog_range(5, 5));
    // The far end of the fog depends on x. At -10001 it is 180 and at -10000 already 350, so the
    // border value belongs to the second zone. At -3000 it is 1350, and at 4000.5 it falls to 310.
    for (const auto& [x, far] : std::map<double, float>{{-10001, 180}, {-10000, 350}, {-3000, 1350}, {4000.5, 310}}) {
        // The function stays set after the loop, so it takes a copy of x rather than refer to a
        // pair that will be gone.
        overrides.player_position = [x = x] { return Vec3(x, 0, 0); };
        // Setting the look that is already on is enough to have the place read again.
        style->set_mode("palette");
        // A cast to a reference throws if the mesh wears some other class, so the test fails here
        // and does not read a wrong object.
        const auto& shown = dynamic_cast<const ShaderMaterial&>(*mesh.material(0));
        EXPECT_EQ((std::get<std::array<float, 2>>(shown.values.at("source_fog_range"))[1]), far) << x;
    }
    // An ordinary light is put out while this look is on. Below, the override brings it back for
    // as long as its owner holds it.
    EXPECT_FALSE(lamp.visible);
    // The owner is only an address used as a key. The same one has to be passed to switch the lamp
    // and to release it.
    EXPECT_TRUE(overrides.register_scoped_headlamp(lamp, this));
    EXPECT_TRUE(overrides.set_scoped_headlamp(this, true));
    EXPECT_TRUE(lamp.visible);
    const auto& shown = dynamic_cast<const ShaderMaterial&>(*mesh.material(0));
    EXPECT_EQ(std::get<int>(shown.values.at("dor119_headlamp_enabled")), 1);
    EXPECT_TRUE(overrides.release_scoped_headlamp(this));
    // Read through the reference taken before the release: the value is written into the living
    // material at once, with no update in between.
    EXPECT_EQ(std::get<int>(shown.values.at("dor119_headlamp_enabled")), 0);
    style->set_mode("toon");
    // The release put the lamp's override away, yet leaving the look restores the visibility the
    // lamp had at first.
    EXPECT_TRUE(lamp.visible);
}

TEST_F(StyleTest, OneClockMovesACrowd) {
    // With this mark the material belongs to a crowd and carries its own time.
    red->marks["dor119Crowd"] = {{"time", 1.5}};
    SceneOverrides& overrides = style->overrides();
    EXPECT_TRUE(overrides.set_shared_crowd_clock(mesh, 2, 1.5, {red}));
    // Epoch 2 holds the clock already, so a late call from epoch 1 cannot take it back.
    EXPECT_FALSE(overrides.set_shared_crowd_clock(mesh, 1, 1.5, {red})) << "an earlier epoch";
    // No look has been set here, so the mesh gets a substitute even under the one the style starts
    // with.
    style->apply();
    EXPECT_NE(mesh.material(0), red) << "figures of a crowd keep their shader in every look";
    style->update(0.01);
    const auto& shown = dynamic_cast<const ShaderMaterial&>(*mesh.material(0));
    EXPECT_EQ(std::get<int>(shown.values.at("crowd_use_shared_clock")), 1);
    // The material's own time moves to 2.5 before the shared clock is cleared. Afterwards
    // crowd_time is 2.5 and not 1.5, so the crowd doesn't jump back.
    red->marks["dor119Crowd"]["time"] = 2.5;
    EXPECT_TRUE(overrides.advance_shared_crowd_clock(mesh, 2, 2.5));
    EXPECT_TRUE(overrides.clear_shared_crowd_clock(mesh, 2));
    EXPECT_EQ(std::get<int>(shown.values.at("crowd_use_shared_clock")), 0);
    EXPECT_EQ(std::get<float>(shown.values.at("crowd_time")), 2.5f) << "its own again";
}

// The shared clock has one holder among all styles, even when they style different scenes. The
// newcomer takes it, and the earlier holder's calls fail from then on.
TEST_F(StyleTest, AnotherLookTakesTheClockOver) {
    red->marks["dor119Crowd"] = {{"time", 1.5}};
    ASSERT_TRUE(style->overrides().set_shared_crowd_clock(mesh, 1, 1.5, {red}));
    style->apply();
    style->update(0.01);
    // Looks up the material again on each call, so it holds even if the mesh has been given
    // another.
    const auto on_clock = [this] {
        const auto& shown = dynamic_cast<const ShaderMaterial&>(*mesh.material(0));
        return std::get<int>(shown.values.at("crowd_use_shared_clock"));
    };
    ASSERT_EQ(on_clock(), 1);
    Scene elsewhere;
    CameraNode& eye = elsewhere.add<CameraNode>("eye");
    SceneView sight(elsewhere, eye, 8, 8);
    {
        // Lives only to the end of this block, while its scene and view last longer. Its end frees
        // the clock.
        RenderStyle second(elsewhere, sight, eye, {});
        // The same epoch number as the first one used, and it still wins: epochs are not compared
        // between two styles.
        ASSERT_TRUE(second.overrides().set_shared_crowd_clock(eye, 1, 9.5, {}));
        EXPECT_EQ(on_clock(), 0) << "it has its own time again";
        EXPECT_FALSE(style->overrides().advance_shared_crowd_clock(mesh, 1, 2.5));
    }
    // Epoch 1 is accepted again, since nobody else holds the clock now.
    EXPECT_TRUE(style->overrides().set_shared_crowd_clock(mesh, 1, 1.5, {red})) << "the second is gone";
}

TEST_F(StyleTest, TheGroundIsTiledInEveryLook) {
    // Two pixels, the left one red and the right one blue, so a single tile has one clear edge in
    // it.
    engine::Image halves(2, 1);
    const std::uint8_t pixels[] = {200, 30, 30, 255, 30, 30, 200, 255};
    std::copy(std::begin(pixels), std::end(pixels), halves.pixels.begin());
    const auto tiles = ground_material(std::make_shared<engine::Texture>(std::move(halves)));
    // The camera stands about 5 away, well before the fade starts at 50. In linear light red has a
    // luma of about 0.13 and blue about 0.05, so the centre of 0.08 lies between them. The large
    // scale drives them apart: red gets lighter and blue darker.
    const PaintedSurfaces painted(
        {.world = {
             {"ground", {.fade_start = 50, .fade_end = 100, .detail = 0.9, .luma_center = 0.08, .luma_scale = 99}}}});
    // The painting is written into the shader's text, and the material must still be known as
    // ground after that.
    tiles->shader = std::make_shared<std::string>(painted.ground_shader(*tiles->shader));
    EXPECT_EQ(kind(*tiles), "ground");
    mesh.materials.over_all = tiles;
    scene.add<LightNode>("sun").sun = true;
    for (const char* look : {"toon", "palette"}) {
        style->set_mode(look);
        // Columns 50 and 44 lie on either side of the middle at 48. Red is the left half of the
        // image but is seen on the right, as with a tile that starts at the middle and repeats.
        const auto red_half = at(50, 32), blue_half = at(44, 32);
        EXPECT_GT(red_half[0], red_half[2]) << look;
        EXPECT_GT(blue_half[2], blue_half[0]) << look;
        PaintedSurfaces::set_enabled(scene, true);
        EXPECT_GT(at(50, 32)[0], red_half[0]) << look << ": red is the lighter of the two";
        EXPECT_LT(at(44, 32)[2], blue_half[2]) << look;
        // Off again, or the next look would take its values for comparison from ground that is
        // painted already.
        PaintedSurfaces::set_enabled(scene, false);
    }
}

TEST_F(StyleTest, BrushworkOnStoneIsTurnedOnForTheWholeScene) {
    const PaintedSurfaces painted({.world = {{"stone", {.fade_start = 50, .fade_end = 100, .broad = 0.5}}}});
    auto stone = std::make_shared<ShaderMaterial>();
    // Unshaded and of one colour, so light cannot vary it and what changes in the row of pixels
    // comes from the brushwork.
    stone->shader = std::make_shared<std::string>(painted.stone_shader(R"(render unshaded;
uniform vec2 prop_center;
void vertex(inout Corner corner) { corner.place.x += prop_center.x; }
void fragment(inout Surface surface) { surface.albedo = vec3(0.2); })"));
    mesh.materials.over_all = stone;
    const auto seen = [this] {
        // Seven pixels, columns 42 to 54, since a single one could happen to lie where the brush
        // changes nothing.
        std::vector<int> row;
        for (int x = 42; x < 56; x += 2) row.push_back(at(x, 32)[0]);
        return row;
    };
    const std::vector<int> plain = seen();
    // The 0.2 of the shader would be 51 if written as it is, and is about 124 as sRGB. More than
    // 64 therefore means that the colour was encoded, too.
    EXPECT_GT(plain[0], 0x40) << "the shader compiles";
    PaintedSurfaces::set_enabled(scene, true);
    EXPECT_NE(seen(), plain);
    PaintedSurfaces::set_enabled(scene, false);
    EXPECT_EQ(seen(), plain);
    style->set_mode("ink");
    EXPECT_GT(seen()[0], 10) << "in another look, too";
}

// Nothing is drawn here, so there is no fixture and no graphics context. The shader is only looked
// at as text.
TEST(PaintedSurfacesTest, MarkDeclaredClothAndForgetItWithTheLastMesh) {
    PaintedSurfaces painted({.cloth = {{"cloth",
                                        {.source_sha256 = "aa",
                                         .mesh_names = {"coat"},
                                         .authored_targets = {{"coat.glb", "wool", 0}},
                                         .grain = 0.1}}},
                             .models = {{"hero", "bb"}},
                             .characters = {{"hero", "bb"}, {"stranger", "bb"}}});
    Scene scene;
    const auto wool = colored(0x808080);
    wool->name = "wool";
    // A value from before, to see that the mark is put back and not merely removed.
    wool->marks["web122PaintedCloth"] = "before";
    auto& coat = scene.add<MeshNode>("coat", body(wool));
    const PaintedSurfaces::Declaration good{.kind = "cloth",
                                            .character_key = "hero",
                                            .model_sha256 = "bb",
                                            .source_sha256 = "aa",
                                            .asset = "coat.glb",
                                            .mesh_name = "coat"};
    // A copy that differs in the model's hash alone, so that this alone can be the reason for the
    // refusal.
    auto wrong = good;
    wrong.model_sha256 = "cc";
    EXPECT_FALSE(painted.prepare_cloth(coat, wrong));
    EXPECT_TRUE(painted.prepare_cloth(coat, good));
    // Preparing the same mesh again succeeds but adds no second target.
    EXPECT_TRUE(painted.prepare_cloth(coat, good)) << "once more";
    EXPECT_EQ(painted.live_targets().size(), 1u);
    EXPECT_EQ(painted.cloth_kind(*wool), "cloth");
    StyleShaders shaders(&painted);
    EXPECT_NE(shaders.shader_for(*wool, Mode::palette)->find("painted_gain"), std::string::npos);
    coat.marks["dor119SourceName"] = "coat";
    EXPECT_EQ(painted.prepare_equipment("hero", {{&coat, "aa"}}), 1);
    EXPECT_EQ(painted.prepare_equipment("hero", {{&coat, "dd"}}), 0) << "of another source";
    // The stranger is listed among the characters with the same hash as the hero, but is missing
    // from the models. That is enough to prepare nothing.
    EXPECT_EQ(painted.prepare_equipment("stranger", {{&coat, "aa"}}), 0) << "whose model nobody has measured";
    // The test holds the wool itself, so the material outlives its last mesh. tidy then finds it
    // unused, restores the mark and forgets its kind.
    scene.take(coat);
    painted.tidy();
    EXPECT_EQ(wool->marks["web122PaintedCloth"], "before");
    EXPECT_EQ(painted.cloth_kind(*wool), "");
}

}  // namespace
}  // namespace models::style
