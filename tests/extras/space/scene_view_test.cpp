// Scenes as a camera sees them.
#include "extras/space/scene_view.h"

#include <gtest/gtest.h>

#include "engine/canvas/canvas.h"
#include "engine/host/egl_context.h"

namespace engine::model {
namespace {

// Without shading a pixel keeps exactly the colour given here, so the tests can compare whole
// values instead of ranges.
MaterialRef plain(std::uint32_t color) {
    auto made = std::make_shared<StandardMaterial>();
    made->albedo = Color::rgb(color);
    made->shaded = false;
    return made;
}
GeometryRef body(Surface surface) { return std::make_shared<Geometry>(std::vector{std::move(surface)}); }

struct SceneViewTest : testing::Test {
    static constexpr int width = 96, height = 64;
    // The context comes before the canvas because members are made in this order and destroyed in
    // reverse: what the canvas holds on the graphics side needs a context at both ends.
    std::unique_ptr<EglContext> context = *EglContext::create(width, height);
    Canvas canvas;
    DrawList list;
    Scene scene;
    CameraNode& camera = scene.add<CameraNode>("camera");
    // The view is built from the scene and its camera, so both must be declared above it.
    SceneView view{scene, camera, width, height};
    Image picture;

    void show() {
        // A second show in one test would otherwise draw the first picture's commands again.
        list.clear();
        view.draw(Painter(list), {0, 0, width, height});
        canvas.draw(list, {width, height}, width, height, Color::rgb(0));
        picture = canvas.read_back(width, height);
    }
    // Packs red, green and blue as 0xrrggbb and leaves alpha out.
    std::uint32_t at(int x, int y) const {
        const std::uint8_t* p = picture.at(x, y);
        return std::uint32_t(p[0]) << 16 | std::uint32_t(p[1]) << 8 | p[2];
    }
};

TEST_F(SceneViewTest, WhatIsNearHidesWhatIsFar) {
    camera.space.origin = {0, 0, 6};
    // The near box reaches from x = 0 to 1, so it covers the far one just right of the middle
    // column 48. Left of it, at 40, the far box shows.
    scene.add<MeshNode>("near", body(box({1, 1, 1}, plain(0xff0000)))).space.origin = {0.5, 0, 1};
    scene.add<MeshNode>("far", body(box({3, 1, 1}, plain(0x00ff00)))).space.origin = {0, 0, -1};
    scene.add<MeshNode>("above", body(ball({0.5, 0.5, 0.5}, 12, plain(0x0000ff)))).space.origin = {0, 1.5, 0};
    show();
    EXPECT_EQ(at(55, 32), 0xff0000u);
    EXPECT_EQ(at(40, 32), 0x00ff00u);
    EXPECT_EQ(at(48, 12), 0x0000ffu) << "up is up";
    // The canvas itself is cleared to black, so this colour comes from the view.
    EXPECT_EQ(at(2, 60), 0x1b2440u) << "the background";
}

// A rod along the x axis: its left half hangs on one bone, its right half on another.
TEST_F(SceneViewTest, BonesBendWhatHangsOnThem) {
    camera.space.origin = {0, 0, 6};
    auto& skeleton = scene.add<Skeleton>("skeleton");
    skeleton.bones = {{"root", -1, {}}, {"tip", 0, {.position = {0.1, 0, 0}}}};
    Surface rod = box({3, 0.4, 0.4}, plain(0xff0000));
    for (const Vec3& corner : rod.positions) {
        rod.bones.push_back({0, 1, 0, 0});
        // The box reaches from x = -1.5 to 1.5, and each corner hangs with full weight on a single
        // bone, the left ones on the first entry and the right ones on the second.
        rod.weights.push_back(corner.x < 0 ? std::array{1.f, 0.f, 0.f, 0.f} : std::array{0.f, 1.f, 0.f, 0.f});
    }
    auto& mesh = scene.add<MeshNode>("rod", body(rod));
    mesh.skeleton = &skeleton;
    // Each entry pairs a bone with the inverse of its resting place. At rest the two cancel out,
    // so the rod looks as if it had no skin. This must be taken before the bone is moved.
    mesh.skin = Skin{{{0, {}}, {1, skeleton.bone_space(1).inverse()}}};
    show();
    EXPECT_EQ(at(60, 32), 0xff0000u) << "as it was drawn while at rest";
    skeleton.bones[1].pose.position = {0.1, 1.5, 0};
    show();
    EXPECT_NE(at(64, 32), 0xff0000u);
    EXPECT_EQ(at(64, 15), 0xff0000u) << "the tip went up";
    EXPECT_EQ(at(28, 32), 0xff0000u) << "the root stayed";
}

TEST_F(SceneViewTest, ShadersOfTheirOwnMoveAndColour) {
    camera.space.origin = {0, 0, 6};
    auto material = std::make_shared<ShaderMaterial>();
    material->shader = std::make_shared<std::string>(R"(
render unshaded, hide_nothing;
uniform float lift;
uniform sampler2D pattern : nearest;
global vec3 season;
varying float high;
void vertex(inout Corner corner) { corner.place.y += lift; high = corner.place.y; }
void fragment(inout Surface surface) { surface.albedo = season * texture(pattern, surface.uv).rgb * step(1.0, high); }
)");
    // Lifted by 1.5, the box reaches from y = 1 to 2, so step(1.0, high) lets its colour through
    // and the middle of the picture is left empty. No value is set for the pattern, and full green
    // comes out only if it then reads as white in that channel.
    material->values["lift"] = 1.5f;
    scene.globals["season"] = std::array{0.f, 1.f, 0.f};
    scene.add<MeshNode>("box", body(box({1, 1, 1}, material)));
    show();
    EXPECT_EQ(at(48, 14), 0x00ff00u);
    EXPECT_EQ(at(48, 32), 0x1b2440u);
}

TEST_F(SceneViewTest, TheFinishReadsHowFarThingsAre) {
    camera.space.origin = {0, 0, 6};
    scene.add<MeshNode>("box", body(box({1, 1, 1}, plain(0xff0000))));
    // The step gives 1 where the depth is at most 0.9999, so whatever was drawn turns green and
    // the empty distance, at the far end of the range, turns black.
    view.finish_with(std::make_shared<Material>(std::make_shared<Shader>("depth", "", R"(
uniform sampler2D depth;
vec4 fragment(vec2 uv, vec4 color) { return vec4(0.0, step(texture(depth, uv).r, 0.9999), 0.0, 1.0); }
)")));
    show();
    EXPECT_EQ(at(48, 32), 0x00ff00u);
    EXPECT_EQ(at(5, 5), 0u);
}

// Braces have to be counted: the first closing brace after "vertex" belongs to the inner if. A
// stage that the text lacks gives an empty string.
TEST(ShaderTexts, AStatementGoesBeforeTheClosingBraceOfItsStage) {
    const std::string text = "void vertex(inout Corner c) { if (a) { b(); } }\nvoid fragment(inout Surface s) {}";
    EXPECT_EQ(insert_at_end(text, "vertex", "x();"),
              "void vertex(inout Corner c) { if (a) { b(); } x();\n}\nvoid fragment(inout Surface s) {}");
    EXPECT_EQ(insert_at_end(text, "light", "x();"), "");
}

}  // namespace
}  // namespace engine::model
