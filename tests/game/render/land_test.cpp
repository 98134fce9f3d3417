#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/digest.h"
#include "engine/canvas/canvas.h"
#include "engine/host/egl_context.h"
#include "game/render/flora.h"
#include "game/render/ground.h"
#include "game/render/props.h"
#include "game/render/shadows.h"
#include "game/view/draw_order.h"

namespace game {
namespace {

using engine::Color;
using engine::Painter;
using engine::pi;
using engine::Vec2;
using engine::Vec3;

Navigation some_navigation() {
    return Navigation(HorizonCamera{.bake = {.pitch = pi / 6, .pixels_per_meter = 48},
                                    .focal = 6.6,
                                    .near = 2.6,
                                    .fog_start = 30,
                                    .fog_end = 40},
                      NavigationPolicy{});
}

LightingScene some_light() {
    LightingScene scene;
    scene.sun = {{0.6, -0.8, 0}, Color{}, 1, 0.3, 0.6};
    scene.ambient = {0.5, 0.5, 0.5}, scene.night_ambient = {0.1, 0.1, 0.3};
    scene.points.push_back({{0, 2, 0}, Color::rgb(0xff8000), 1, 5, 0.3});
    scene.limits = {1, 3, 24, 5, 0.4, 100, 1000000};
    return scene;
}

TEST(LightingTest, NightDarkensTheGroundButNoFigure) {
    Lighting lighting(some_light());
    const Vec2 far{20, 0}, under_lamp{0, 0};
    const Light day = lighting.ground_color(far);
    EXPECT_GT(lighting.ground_color(under_lamp).r, day.r);
    EXPECT_EQ(lighting.ground_color(under_lamp).b, day.b) << "the lamp has no blue";
    lighting.set_night(true);
    EXPECT_LT(lighting.ground_color(far).r, day.r / 2);
    EXPECT_GE(lighting.figure_light(far).r, 0.7f);
    EXPECT_NEAR(lighting.sun_shade(), 0.6 * 0.3, 1e-9);
}

// A pole of two pixels' width and two metres' height.
struct Pole {
    static constexpr int height = int(2 * 48 * 0.8660254);
    std::vector<std::uint16_t> depth;
    Pole() {
        for (int y = 0; y < height; ++y) {
            const double up =
                (height - y - 0.5) / 48;  // in the picture; the pole leans towards the camera in its frame
            depth.insert(depth.end(), 2, std::uint16_t((6.9 - up * 0.5 / 0.8660254) * 6144));
        }
    }
    SpriteDepth sprite() const { return {depth.data(), 2, height, 2, {1, height}, 6.9}; }
    FigurePicture figure() const {
        return {std::make_shared<engine::Texture>(engine::Image(2, height)), {1, height}, depth, 6.9};
    }
};

TEST(GroundMaskTest, ShadowsFallAwayFromTheirLight) {
    const Pole pole;
    const GroundMask sun = throw_shadow(pole.sprite(), {{0.6, -0.8, 0}, {}, 5, 0.4});
    EXPECT_NEAR(sun.corner.x + sun.size().x, 1.5, 0.15) << "two metres by the slope of the light";
    EXPECT_NEAR(sun.corner.x, 0, 0.15);
    EXPECT_LT(sun.size().y, 0.4);
    const GroundMask lamp = throw_shadow(pole.sprite(), {{}, Vec3{1, 3, 0}, 5, 0.4});
    EXPECT_NEAR(lamp.corner.x, -2, 0.2) << "the other way";
    EXPECT_LE(throw_shadow(pole.sprite(), {{0.6, -0.8, 0}, {}, 0.5, 0.4}).size().x, 0.9) << "no farther than allowed";
}

struct LandTest : testing::Test {
    Navigation navigation = some_navigation();
    ScreenMapping screen{navigation, {0, 0, 640, 360}, {640, 576}};
    engine::DrawList list;
    Lighting lighting{some_light()};
};

TEST_F(LandTest, NewcomersCastNoShadowOnceThereAreTooMany) {
    Shadows shadows(lighting);
    const Pole pole;
    const FigurePicture figure = pole.figure();
    const auto frame = [&](double seconds, std::initializer_list<std::pair<int, Vec2>> casters) {
        list.clear();
        shadows.begin(Painter(list), screen, {}, seconds);
        for (const auto& [id, place] : casters) shadows.cast(static_cast<std::uint64_t>(id), figure, place);
        return shadows.casters();
    };
    EXPECT_EQ(frame(0, {{1, {0, 0}}, {2, {1, 0}}, {3, {1, 1}}, {4, {2, 0}}}), 3u);
    EXPECT_EQ(frame(0.1, {{4, {2, 0}}, {2, {1, 0}}}), 3u) << "places are kept for a moment";
    EXPECT_EQ(frame(0.2, {{4, {2, 0}}}), 2u) << "the others have left";
    EXPECT_EQ(frame(0.3, {{4, {0, 6}}, {2, {0, -25}}}), 0u) << "behind the camera, or too far away";
    EXPECT_TRUE(list.targets().front().list->commands().empty());
}

TEST_F(LandTest, OnlySoManyShadowsAreKept) {
    Shadows shadows(lighting);
    const Pole pole;
    const FigurePicture figure = pole.figure();
    for (int i = 0; i < 300; ++i) {  // somebody rises, and has another shadow in each frame
        list.clear();
        shadows.begin(Painter(list), screen, {}, i / 10.0);
        shadows.cast(1, figure, {8, 0}, i / 100.0);
        ASSERT_LE(shadows.shapes(), lighting.scene().limits.shapes + 11) << i;
    }
    EXPECT_GT(shadows.shapes(), 20u);
}

Scenery some_scenery() {
    Scenery scenery;
    scenery.catalog = {"view", {"red", "green"}, {"tree", "bench"}};
    scenery.tiles = {{0, 0}, {48, 0}};
    scenery.tile_levels = {};  // the same at every size
    engine::Image image(96, 48);
    for (int y = 0; y < 48; ++y)
        for (int x = 0; x < 96; ++x) image.at(x, y)[x < 48 ? 0 : 1] = 255, image.at(x, y)[3] = 255;
    scenery.texture = std::make_shared<engine::Texture>(std::move(image));
    for (const std::string& id : scenery.catalog.decoration) {
        SceneryKind kind{.id = id, .fades = id == "tree"};
        for (SceneryFrame& f : kind.frames) f = {{0, 0, 48, 48}, {24, 48}, {}, {}};
        scenery.kinds.push_back(kind);
    }
    return scenery;
}

TEST_F(LandTest, TheShaderPlacesTheGroundWhereTheMappingSaysItIs) {
    const auto context = engine::EglContext::create(640, 360);
    ASSERT_TRUE(context) << context.error();
    engine::Canvas canvas;
    const engine::SystemClock clock;
    engine::Scheduler scheduler(clock);
    engine::Slices slices(scheduler, 1e9);
    std::optional<GroundCover> cover;
    engine::Tasks tasks;
    tasks.start([](engine::Slices& s, const LightingScene& light, std::optional<GroundCover>& out) -> engine::Task<> {
        out.emplace(co_await GroundCover::make({-20, -20, 60, 60}, light, s));
    }(slices, lighting.scene(), cover));
    ASSERT_TRUE(cover);
    Ground ground(std::make_shared<Scenery>(some_scenery()), std::move(*cover));
    const engine::TextureRef no_shadows = std::make_shared<engine::Texture>(engine::Image(1, 1));
    MapDocument map;
    map.ground[MapDocument::cell(12, 8)] = 1;

    navigation.focus = {12.3, 8.9};
    for (const double angle : {0.0, pi / 2, 1.1, 4.0})
        for (const double zoom : {1.0, 0.7}) {
            navigation.render_angle = angle;
            const ScreenMapping seen(navigation, {0, 0, 640, 360}, {640, 500}, zoom);
            list.clear();
            ground.draw(Painter(list), seen, {MapDocument::area, map.ground}, lighting, no_shadows, 0);
            canvas.draw(list, {640, 360}, 640, 360, Color::rgb(0));
            const engine::Image picture = canvas.read_back(640, 360);
            const auto green = [&](Vec2 place) {
                const Vec2 pixel = seen.screen_pixel(place);
                const std::uint8_t* at = picture.at(int(pixel.x), int(pixel.y));
                return at[1] > at[0];
            };
            for (const double t : {0.1, 0.5, 0.9}) {
                EXPECT_TRUE(green({12.04, 8 + t}) && green({12.96, 8 + t}) && green({12 + t, 8.04}))
                    << angle << " " << t;
                EXPECT_FALSE(green({11.96, 8 + t}) || green({13.04, 8 + t}) || green({12 + t, 7.96}))
                    << angle << " " << t;
            }
        }
    auto builds = [&, before = ground.mesh_builds()]() mutable {
        ground.draw(Painter(list), screen, {MapDocument::area, map.ground}, lighting, no_shadows, 0);
        return ground.mesh_builds() - std::exchange(before, ground.mesh_builds());
    };
    EXPECT_EQ(builds(), 0);
    EXPECT_EQ(ground.mesh_builds(), 2) << "moving and turning cost no new mesh";
    map.ground[MapDocument::cell(3, 3)] = 1;
    EXPECT_EQ(builds(), 1) << "a new tile changes only the small one";
    lighting.set_night(true);
    EXPECT_EQ(builds(), 2);
}

// Nothing lies around what the map holds.
engine::Result<Chunks> no_chunks() {
    engine::MemoryPackage package;
    const std::string manifest = R"({"schema":"brackenfold.heightfield-world.v1","view":"client/v","viewSha256":")" +
                                 engine::sha256_hex(std::string_view()) +
                                 R"(","runtime":{"maxResidentChunks":1},"chunks":[]})";
    package.files["v"] = {};
    package.files["ports/pixel-landscape-v1/heightfield-start-v1/manifest-v1.json"] =
        engine::Bytes(manifest.begin(), manifest.end());
    return Chunks::load(package);
}

TEST_F(LandTest, OnlyCrownsThatHideTheCharacterFade) {
    const auto scenery = std::make_shared<Scenery>(some_scenery());
    const auto chunks = no_chunks();
    ASSERT_TRUE(chunks) << chunks.error();

    Props props(scenery, {{}, {"9:9"}});
    MapDocument map;
    map.decorations = {{"tree", 3, 4, 0}, {"tree", 3, 2, 0}, {"bench", 3, 5, 0}, {"bench", 9, 9, 0}};
    props.gather(map, *chunks);
    EXPECT_EQ(props.all().size(), 3u) << "one is hidden";

    const Vec2 character{3.5, 4.2};
    navigation.focus = character;
    props.draw(Painter(list), ScreenMapping(navigation, {0, 0, 1280, 720}, {640, 576}), lighting, character, 0);
    std::map<int, int> opacity;  // by draw order
    for (const auto& command : list.commands())
        opacity[command.order] = int(list.vertices()[command.first_vertex].color >> 24);
    ASSERT_EQ(opacity.size(), 4u);
    EXPECT_LT(opacity[navigation.depth_order(character) - 1], 140) << "in front of the character";
    EXPECT_EQ(opacity[navigation.depth_order({3.5, 4.5})], 255) << "the foot of its trunk";
    EXPECT_EQ(opacity[navigation.depth_order({3.5, 2.5})], 255) << "behind it";
    EXPECT_EQ(opacity[navigation.depth_order({3.5, 5.5})], 255) << "no tree";
}

TEST_F(LandTest, FlatThingsLieBelowWhoeverStandsOnThem) {
    const auto scenery = std::make_shared<Scenery>(some_scenery());
    scenery->kinds.back().flat = true;
    const auto chunks = no_chunks();
    ASSERT_TRUE(chunks) << chunks.error();
    Props props(scenery, {});
    MapDocument map;
    map.decorations = {{"bench", 3, 4, 0}};
    props.gather(map, *chunks);

    const Vec2 character{3.5, 3.5};
    navigation.focus = character;
    for (navigation.quarter = 0; navigation.quarter < 4; ++navigation.quarter) {
        list.clear();
        props.draw(Painter(list), ScreenMapping(navigation, {0, 0, 1280, 720}, {640, 576}), lighting, character, 0);
        ASSERT_EQ(list.commands().size(), 1u);
        EXPECT_LT(list.commands()[0].order, order::focus);
    }
}

TEST(ChunksTest, OneThatIsDamagedKeepsNoOtherAway) {
    const auto chunk = [](std::string_view prop) {
        return fmt::format(R"({{"cellMeters":1,"cells":[1,1],"surfaces":["stone"],"props":[)"
                           R"({{"id":"{}","asset":"tree","turn":0,"cell":[0,0]}}]}})",
                           prop);
    };
    const auto row = [&](std::string_view id, double x, const std::string& pinned) {
        return fmt::format(R"({{"id":"{}","file":"{}.json","sha256":"{}","bounds":[{},0,-4,{},0,4]}})", id, id,
                           engine::sha256_hex(pinned), x - 20012, x - 20004);
    };
    engine::MemoryPackage package;
    const std::string folder = "ports/pixel-landscape-v1/heightfield-start-v1/";
    const auto put = [&](const std::string& path, const std::string& text) {
        package.files[path] = engine::Bytes(text.begin(), text.end());
    };
    put("v", "");
    put(folder + "manifest-v1.json",
        fmt::format(R"({{"schema":"brackenfold.heightfield-world.v1","view":"client/v","viewSha256":"{}",)"
                    R"("runtime":{{"maxResidentChunks":9}},"chunks":[{},{}]}})",
                    engine::sha256_hex(std::string_view()), row("near", 0, chunk("oak")), row("far", 8, chunk("elm"))));
    put(folder + "near.json", "damaged");
    put(folder + "far.json", chunk("elm"));

    auto chunks = Chunks::load(package);
    ASSERT_TRUE(chunks) << chunks.error();
    EXPECT_FALSE(chunks->update({1, 0}));
    EXPECT_EQ(chunks->held().at("far").props.size(), 1u);
    EXPECT_TRUE(chunks->update({2, 0})) << "it isn't read in every frame";
    put(folder + "near.json", chunk("oak"));
    EXPECT_TRUE(chunks->update({100, 0}));
    EXPECT_TRUE(chunks->update({1, 0}));
    EXPECT_EQ(chunks->held().at("near").props.size(), 1u);
}

TEST_F(LandTest, GrassGrowsAtTheSameSpotsForEverybody) {
    MapDocument map;
    map.walkable.fill(true);
    const auto scenery = std::make_shared<Scenery>(some_scenery());
    scenery->catalog.bodies["bench"] = {0.5, 0.4, 0.3};
    std::vector<Prop> props;
    const auto grown = [&] {
        Tufts tufts(scenery, std::make_shared<GrassRules>(GrassRules{{-20, -32, 64, 64}}));
        tufts.draw(Painter(list), screen, map, props, {}, 0);
        std::vector<bool> found;
        for (const Vec2 place : {Vec2{0.374, 0.374}, Vec2{2.159, 1.36}, Vec2{-0.782, 3.944}})
            found.push_back(std::any_of(tufts.places().begin(), tufts.places().end(),
                                        [&](Vec2 tuft) { return (tuft - place).length() < 1e-6; }));
        return found;
    };
    EXPECT_THAT(grown(), testing::ElementsAre(true, true, true));
    map.ground[MapDocument::cell(2, 0)] = 1;  // leaves would hang over the stone
    map.decorations = {{"bench", 0, 4, 0}};
    EXPECT_THAT(grown(), testing::ElementsAre(true, false, false));
    map.decorations.clear();
    props = {{scenery->kind("bench"), "bench", {0.374, 1.2}, 0}};
    EXPECT_THAT(grown(), testing::ElementsAre(false, false, true)) << "none out of what is solid";
}

}  // namespace
}  // namespace game
