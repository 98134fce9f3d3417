// Real pictures, drawn without a window.
#include "engine/canvas/canvas.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "art/interface/truetype.h"
#include "engine/canvas/still_texture.h"
#include "engine/host/egl_context.h"

namespace engine {
namespace {

constexpr Color red = Color::rgb(0xff0000), green = Color::rgb(0x00ff00), blue = Color::rgb(0x0000ff);

struct CanvasTest : testing::Test {
    static constexpr int width = 64, height = 48;
    std::unique_ptr<EglContext> context = *EglContext::create(width, height);
    Canvas canvas;
    DrawList list;
    Painter painter{list};
    Image picture;

    void show(double detail = 1) {
        canvas.draw(list, {width, height}, width, height, Color::rgb(0), detail);
        picture = canvas.read_back(width, height);
    }
    std::uint32_t at(int x, int y) const {
        const std::uint8_t* p = picture.at(x, y);
        return std::uint32_t(p[0]) << 16 | std::uint32_t(p[1]) << 8 | p[2];
    }
    int count(std::uint32_t color) const {
        int found = 0;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) found += at(x, y) == color;
        return found;
    }
};

// Two by two pixels: red, green, blue, white.
std::shared_ptr<Texture> four_colors() {
    Image image(2, 2);
    image.pixels = {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255};
    return std::make_shared<Texture>(std::move(image));
}

TEST_F(CanvasTest, RegionsTintMirrorAndFilter) {
    auto texture = four_colors();
    painter.picture(texture, {0, 0, 8, 8});
    painter.region(texture, {0, 0, 2, 1}, {8, 0, 8, 8}, {}, true);
    painter.tinted({1, 1, 1, 0.5f}).region(texture, {1, 1, 1, 1}, {16, 0, 8, 8}, Color::rgb(0xff8000));
    painter.filtered(Filter::linear).region(texture, {0, 0, 2, 1}, {24, 0, 8, 8});
    show();
    EXPECT_EQ(at(0, 0), 0xff0000u);
    EXPECT_EQ(at(7, 0), 0x00ff00u);
    EXPECT_EQ(at(0, 7), 0x0000ffu);
    EXPECT_EQ(at(7, 7), 0xffffffu);
    EXPECT_EQ(at(8, 0), 0x00ff00u) << "mirrored";
    EXPECT_EQ(at(20, 4), 0x804000u) << "tinted and half faded";
    EXPECT_THAT(at(28, 0) >> 16, testing::AllOf(testing::Gt(64u), testing::Lt(192u))) << "between the colours";
}

TEST_F(CanvasTest, APictureThatRecedesIsSqueezedWhereItIsFar) {
    painter.quad(four_colors(), {Vertex{.x = 0, .y = 0, .u = 0, .v = 0},
                                 {.x = 40, .y = 0, .u = 1, .v = 0, .depth = 3},
                                 {.x = 40, .y = 8, .u = 1, .v = 1, .depth = 3},
                                 {.x = 0, .y = 8, .u = 0, .v = 1}});
    show();
    EXPECT_EQ(at(29, 1), 0xff0000u);
    EXPECT_EQ(at(30, 1), 0x00ff00u) << "its middle lies at three quarters";
}

TEST_F(CanvasTest, AFarPatternIsCalmAndANearOneSharp) {
    Image stripes(64, 64);
    for (int i = 0; i < 64 * 64; ++i) std::fill_n(&stripes.pixels[std::size_t(i) * 4], 3, i % 2 ? 255 : 0);
    for (int i = 0; i < 64 * 64; ++i) stripes.pixels[std::size_t(i) * 4 + 3] = 255;
    const auto texture = std::make_shared<Texture>(std::move(stripes));
    Painter calm = painter.filtered(Filter::averaged);
    calm.picture(texture, {0, 0, 8, 8});
    calm.region(texture, {0, 0, 16, 16}, {16, 0, 32, 32});
    show();
    for (int x = 0; x < 8; ++x) EXPECT_NEAR(at(x, 4) & 255, 128, 40) << x;
    EXPECT_EQ(at(17, 4), 0u);
    EXPECT_EQ(at(18, 4), 0xffffffu);
}

TEST_F(CanvasTest, HigherOrdersCoverAndClipsHold) {
    painter.at(2).rect({0, 0, 10, 10}, green);
    painter.at(1).rect({5, 0, 10, 10}, red);
    painter.clipped({20, 5, 5, 50}).moved({0, 1}).clipped({0, 9, 64, 4}).rect({0, 0, 64, 48}, blue);
    show();
    EXPECT_EQ(at(7, 5), 0x00ff00u);
    EXPECT_EQ(at(12, 5), 0xff0000u);
    EXPECT_EQ(count(0x0000ff), 5 * 4);
    EXPECT_EQ(at(20, 10), 0x0000ffu);
    EXPECT_EQ(at(24, 13), 0x0000ffu);
}

TEST_F(CanvasTest, LessDetailDrawsFewerPixelsAndEnlargesThem) {
    painter.rect({0, 0, 4, 4}, red);
    painter.rect({9, 10, 1, 20}, green);  // half as wide as what is drawn
    show(0.5);
    EXPECT_EQ(count(0xff0000), 4 * 4);
    EXPECT_EQ(at(3, 3), 0xff0000u) << "the right way up";
    EXPECT_EQ(count(0x00ff00), 2 * 20);
    show();
    EXPECT_EQ(count(0x00ff00), 20);
}

TEST_F(CanvasTest, AReplayedListLooksAsItDid) {
    auto colors = four_colors(), black = std::make_shared<Texture>(Image(1, 1));
    DrawList kept;
    Painter pen(kept);
    pen.rect({0, 0, 4, 4}, red);
    pen.picture(colors, {4, 0, 4, 4});
    painter.picture(black, {0, 8, 4, 4});
    painter.replay(kept);
    painter.rect({0, 4, 4, 4}, green);
    show();
    EXPECT_EQ(canvas.last_cost().draw_calls, 1);
    EXPECT_EQ(at(1, 1), 0xff0000u);
    EXPECT_EQ(at(7, 0), 0x00ff00u);
    EXPECT_EQ(at(1, 5), 0x00ff00u);
}

TEST_F(CanvasTest, TranslucentOutlinesHaveNoDarkerJoints) {
    const std::vector<Vec2> outline{{4.5, 4.5}, {40.5, 4.5}, {40.5, 20.5}, {30.5, 20.5}, {30.5, 40.5}, {4.5, 40.5}};
    painter.polygon(outline, Color::rgb(0x404040));
    painter.polyline(outline, {1, 1, 1, 0.5f}, 1, true);
    show();
    EXPECT_EQ(at(20, 30), 0x404040u);
    EXPECT_EQ(at(35, 30), 0u) << "outside, in the notch";
    std::set<std::uint32_t> colors;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) colors.insert(at(x, y));
    EXPECT_LE(colors.size(), 4u) << "ground, fill, and the line over each of them";
}

TEST_F(CanvasTest, LinesAndFramesKeepTheirWidthOnAnyScale) {
    for (double scale : {1.0, 1.25, 1.5, 2.0}) {
        Font::set_screen_scale(scale);
        list.clear();
        Painter pen(list);
        pen.frame({3, 3, 20, 10}, red);
        pen.line({2, 20.3}, {30, 20.3}, green);
        canvas.draw(list, {width / scale, height / scale}, width, height, Color::rgb(0));
        picture = canvas.read_back(width, height);
        int thick = int(std::lround(scale));
        auto run = [&](int x, int y, int dx, int dy, std::uint32_t color) {
            while (at(x, y) != color) x += dx, y += dy;
            int length = 0;
            while (at(x, y) == color) x += dx, y += dy, ++length;
            return length;
        };
        EXPECT_EQ(run(int(12 * scale), 0, 0, 1, 0xff0000), thick) << scale;
        EXPECT_EQ(run(0, int(8 * scale), 1, 0, 0xff0000), thick) << scale;
        EXPECT_EQ(run(int(12 * scale), int(15 * scale), 0, 1, 0x00ff00), thick) << scale;
    }
    Font::set_screen_scale(1);
}

TEST_F(CanvasTest, TargetsKeepTheirPictureAndTranslucency) {
    auto target = std::make_shared<Target>(8, 8);
    Painter inside = painter.into(target);
    inside.rect({0, 0, 8, 4}, {1, 0, 0, 0.5f});
    painter.rect({0, 0, 64, 8}, {1, 1, 1, 1});
    painter.picture(target, {0, 0, 16, 16});
    show();
    EXPECT_EQ(at(2, 2), 0xff7f7fu) << "as if it were drawn here, right way up";
    EXPECT_EQ(at(2, 12), 0u);

    list.clear();
    painter.picture(target, {0, 0, 8, 8});
    show();
    EXPECT_EQ(at(2, 2), 0x800000u) << "painted in an earlier frame";
}

TEST_F(CanvasTest, MeshesAndShadersGetTheirInputs) {
    auto shader = std::make_shared<Shader>("inputs", R"(
        uniform float steps[16];
        void vertex(inout vec2 position) { position.x += steps[15] + mesh_extra.x; })",
                                           R"(
        uniform bool on; uniform int three; uniform vec2 pair; uniform vec4 tones[16]; uniform sampler2D page;
        uniform float missing;
        vec4 fragment(vec2 uv, vec4 color) {
            bool fine = on && three == 3 && pair == vec2(1, 2) && missing == 0.0 && texture(page, uv).g == 1.0;
            return fine ? tones[15] : color.aaaa;
        })");
    std::vector<float> steps(16);
    steps[15] = 10;
    std::vector<Vec4f> tones(16);
    tones[15] = {0, 1, 0, 1};
    Image page(1, 1, 2);
    page.pixels = {0, 255};
    auto material = std::make_shared<Material>(shader);
    material->set("steps", steps);
    material->set("on", 1);
    material->set("three", 3);
    material->set("pair", std::array<float, 2>{1, 2});
    material->set("tones", tones);
    material->set("page", std::make_shared<Texture>(std::move(page)));
    material->set("unknown", 1.0f);

    std::vector<MeshVertex> corners;
    for (auto [x, y] : {std::pair{0.f, 0.f}, {8.f, 0.f}, {8.f, 8.f}, {0.f, 8.f}})
        corners.push_back({{x, y, 0, 1}, {5, 0, 0, 0}, 0, 0, 0xffffffff});
    auto mesh = std::make_shared<Mesh>(corners, std::vector<std::uint32_t>{0, 1, 2, 0, 2, 3});
    painter.with(material).transformed(Transform::scaling(2)).mesh(mesh);
    show();
    EXPECT_EQ(count(0x00ff00), 16 * 16);
    EXPECT_EQ(at(30, 0), 0x00ff00u) << "moved by the shader, then scaled";

    int first = canvas.last_cost().uploaded_bytes;
    show();
    EXPECT_LT(canvas.last_cost().uploaded_bytes, first) << "the mesh stays on the card";
}

TEST_F(CanvasTest, SimpleShadersKeepTheirColorsApart) {
    auto material = std::make_shared<Material>(
        std::make_shared<Shader>("swapped", "", "vec4 fragment(vec2 uv, vec4 color) { return color.bgra; }"));
    painter.with(material).rect({0, 0, 64, 48}, Color::rgb(0xff8000));
    show();
    EXPECT_EQ(at(10, 10), 0x0080ffu);
}

TEST_F(CanvasTest, ABrokenShaderIsNamedOnceAndDrawsNothing) {
    auto broken = std::make_shared<Material>(
        std::make_shared<Shader>("lantern glow", "", "vec4 fragment(vec2 uv) { return 1; }"));
    painter.with(broken).rect({0, 0, 64, 48}, red);
    painter.rect({0, 0, 8, 8}, green);
    testing::internal::CaptureStderr();
    show();
    show();
    std::string said = testing::internal::GetCapturedStderr();
    EXPECT_THAT(said, testing::HasSubstr("\"lantern glow\""));
    EXPECT_EQ(said.find("lantern"), said.rfind("lantern"));
    EXPECT_EQ(count(0xff0000), 0);
    EXPECT_EQ(at(4, 4), 0x00ff00u);
}

TEST_F(CanvasTest, TexturesUploadWhatChangedAndEverythingAfterALostContext) {
    auto texture = std::make_shared<Texture>(Image(32, 32));
    painter.picture(texture, {0, 0, 32, 32});
    show();
    int unchanged = (show(), canvas.last_cost().uploaded_bytes);

    Image dot(2, 1);
    std::fill(dot.pixels.begin(), dot.pixels.end(), std::uint8_t{255});
    texture->paint(3, 4, dot);
    show();
    EXPECT_EQ(canvas.last_cost().uploaded_bytes - unchanged, 2 * 4);
    EXPECT_EQ(count(0xffffff), 2);
    EXPECT_EQ(at(4, 4), 0xffffffu);

    context = *EglContext::create(width, height);
    canvas.context_lost();
    show();
    EXPECT_EQ(count(0xffffff), 2);
}

TEST_F(CanvasTest, StillTexturesAreSpreadOutForEachGraphicsContext) {
    MemoryPackage files;
    files.files = {{"sound.png", encode_png(four_colors()->image())}, {"damaged.png", Bytes(64, 0)}};
    const TextureRef few = std::make_shared<PaletteTexture>(*PaletteImage::of(four_colors()->image()));
    for (const TextureRef& still : {*PackedTexture::read(files, "sound.png"), few}) {
        list.clear();
        painter.picture(still, {0, 0, 32, 32});
        for (int contexts = 0; contexts < 2; ++contexts) {
            show();
            for (std::uint32_t color : {0xff0000, 0x00ff00, 0x0000ff, 0xffffff}) EXPECT_EQ(count(color), 16 * 16);
            context = *EglContext::create(width, height);
            canvas.context_lost();
        }
    }
    EXPECT_FALSE(PackedTexture::read(files, "damaged.png"));
}

// Every pixel of a pixel font covers a block of whole screen pixels, wherever the text stands.
TEST_F(CanvasTest, PixelTextStaysWholeAtEveryScale) {
    const art::PixelFont& letters = art::pixel_font("text");
    auto font = *Font::load(art::write_truetype(art::outlined(letters, "Test")));
    struct Case {
        double scale, size;
        int block;
    };
    for (Case row : {Case{1, 8, 1}, {1, 20, 3}, {1.5, 8, 2}, {2, 8, 2}, {3, 7, 3}, {1.001, 16, 2}}) {
        Font::set_screen_scale(row.scale);
        list.clear();
        Vec2 baseline{3.37, 10.2};
        Painter(list).text(font, row.size, "Fé", baseline);
        canvas.draw(list, {width / row.scale, height / row.scale}, width, height, Color::rgb(0));
        picture = canvas.read_back(width, height);
        ASSERT_GT(count(0xffffff), 8) << row.scale;
        EXPECT_EQ(count(0xffffff) + count(0), width * height) << "no greys at scale " << row.scale;

        int left = int(std::lround(baseline.x * row.scale)), base = int(std::lround(baseline.y * row.scale));
        for (int y = 0; y < height; ++y)
            for (int x = left; x < width; ++x) {
                int corner_x = left + (x - left) / row.block * row.block;
                int corner_y = base + int(std::floor(double(y - base) / row.block)) * row.block;
                if (corner_y < 0) continue;
                ASSERT_EQ(at(x, y), at(corner_x, corner_y)) << row.scale << " at " << x << ", " << y;
            }
        EXPECT_DOUBLE_EQ(font->width("Fé", row.size) * row.scale, (letters.width("Fé") + 1) * row.block);
    }
    Font::set_screen_scale(1);
}

}  // namespace
}  // namespace engine
