/*
 * Draws one sheet of small canvas demonstrations, from plain lines to shaders and render targets.
 * The constructor builds the material, the target and the mesh once, and draw only uses them, so
 * it can run again at any time. Within draw a local helper hands out the next cell, so the order
 * of its calls decides the layout. The star texture is shared by several cells and by the icon.
 */
#include "samples/canvas_sheet.h"

#include "samples/pages.h"

namespace samples {
namespace {

using namespace engine;

constexpr Color ink = Color::rgb(0xfff8ee), teal = Color::rgb(0x6be3d4), pink = Color::rgb(0xeb95ae),
                gold = Color::rgb(0xf7d271), leaf = Color::rgb(0x3a8556), night = Color::rgb(0x16203a);

TextureRef star() {
    static constexpr const char* rows[] = {".....#.....", "....#+#....", "....#+#....", "#####+#####",
                                           "#+++++++++#", ".#+++++++#.", "..#+++++#..", "..#+++++#..",
                                           ".#+++#+++#.", ".#+##.##+#.", "###.....###"};
    // Built on the first call and shared afterwards, so draw can ask for the star repeatedly
    // without making new textures.
    static const TextureRef texture = [] {
        Image image(11, 11);
        for (int y = 0; y < 11; ++y)
            for (int x = 0; x < 11; ++x) {
                if (rows[y][x] == '.') continue;
                const bool rim = rows[y][x] == '#';
                // Four bytes in the order red, green, blue, alpha. The filling 247, 210, 113 is
                // the same colour as gold above, 0xf7d271.
                const std::uint8_t pixel[] = {rim ? std::uint8_t{107} : std::uint8_t{247},
                                              rim ? std::uint8_t{61} : std::uint8_t{210},
                                              rim ? std::uint8_t{31} : std::uint8_t{113}, 255};
                std::copy(std::begin(pixel), std::end(pixel), image.at(x, y));
            }
        return std::make_shared<Texture>(std::move(image));
    }();
    return texture;
}

// A wheel of coloured wedges.
MeshRef color_wheel() {
    // Vertex 0 is the hub, and the rim vertex of wedge i has index i + 1.
    constexpr int wedges = 24;
    std::vector<MeshVertex> vertices{{{0, 0, 0, 1}, {}, 0, 0, 0xffeef8ff}};
    std::vector<std::uint32_t> indices;
    for (int i = 0; i < wedges; ++i) {
        const double angle = 2 * pi * i / wedges;
        // The cosine gives values from 1 to 255, so each fits one byte of the packed colour and
        // never turns negative before the cast. The shifts 0, 2 and 4 lie roughly a third of a
        // turn apart.
        const auto hue = [angle](double shift) {
            return static_cast<std::uint32_t>(128 + 127 * std::cos(angle + shift));
        };
        vertices.push_back({{float(60 * std::cos(angle)), float(60 * std::sin(angle)), 0, 1},
                            {},
                            0,
                            0,
                            0xff000000 | hue(2) << 16 | hue(4) << 8 | hue(0)});
        // The remainder closes the wheel: wedge 0 uses corners 0, 1, 2, and wedge 23 uses 0, 24,
        // 1.
        for (const int corner : {0, i + 1, (i + 1) % wedges + 1}) indices.push_back(static_cast<std::uint32_t>(corner));
    }
    return std::make_shared<Mesh>(std::move(vertices), std::move(indices));
}

// step gives 0 below the sine curve's value and 1 from there on, so the picture splits into two
// flat colours. With a height of 0.2 the border runs between 0.3 and 0.7 of uv.y.
constexpr std::string_view wave_shader = R"(
uniform float height;
uniform vec4 colors[2];
vec4 fragment(vec2 uv, vec4 color) {
    float wave = step(0.5 + height * sin(uv.x * 18.0), uv.y);
    return color * mix(colors[0], colors[1], wave);
})";

}  // namespace

Icon sample_icon() { return {star(), {0, 0, 11, 11}, {22, 22}}; }

CanvasSheet::CanvasSheet()
    : waves_(std::make_shared<Material>(std::make_shared<Shader>("waves", "", std::string(wave_shader)))),
      stamp_(std::make_shared<Target>(64, 64)),
      wheel_(color_wheel()) {
    set_minimum_size({1180, 560});
    // Both names must match the uniforms declared in wave_shader.
    waves_->set("height", 0.2f);
    waves_->set("colors", std::vector<Vec4f>{{0.12f, 0.19f, 0.36f, 1}, {0.42f, 0.89f, 0.83f, 1}});
}

void CanvasSheet::draw(const Painter& painter) const {
    constexpr double cell = 190;
    int count = 0;
    // Cells fill rows of six by whole-number division: the eighth call has count 7, so it lands in
    // column 1, row 1, at {190, 190}. The returned painter starts below the title, inside the
    // card.
    const auto next = [&](std::string_view title) {  // the next place on the sheet, with its title
        const Vec2 at{cell * (count % 6), cell * (count / 6)};
        ++count;
        Painter pen = painter.moved(at);
        pen.rect({0, 0, cell - 12, cell - 12}, night);
        pen.text(font(), 16, title, {10, 20}, ink);
        return pen.moved({15, 35});
    };

    Painter lines = next("Lines");
    for (int i = 0; i < 6; ++i) lines.line({0, i * 22.0}, {148, 110 - i * 22.0}, i % 2 ? teal : pink, i % 3 + 1);

    Painter shapes = next("Polygons");
    const Vec2 arrow[] = {{0, 40}, {80, 40}, {80, 0}, {148, 60}, {80, 120}, {80, 80}, {0, 80}, {30, 60}};
    shapes.polygon(arrow, leaf);
    shapes.polyline(arrow, gold, 2, true);

    Painter round = next("Circles and arcs");
    round.circle({74, 60}, 34, pink);
    // Ten arcs start every pi / 5, about 0.63, and span 0.5, which leaves a gap between
    // neighbours.
    for (int i = 0; i < 10; ++i) round.arc({74, 60}, 48, i * pi / 5, i * pi / 5 + 0.5, i < 7 ? teal : leaf, 8);

    Painter regions = next("Regions");
    regions.picture(star(), {0, 0, 66, 66});
    regions.region(star(), {0, 0, 6, 11}, {74, 0, 36, 66}, teal, true);
    regions.filtered(Filter::linear).picture(star(), {0, 70, 55, 55});
    regions.faded(0.4f).picture(star(), {74, 70, 55, 55});

    Painter turned = next("Turned and clipped");
    // The rectangle is centred on the origin, so the star turns about its own middle before it is
    // moved to {50, 60}.
    turned.transformed(Transform::translation({50, 60}) * Transform::rotation(0.5)).picture(star(), {-33, -33, 66, 66});
    turned.clipped({100, 20, 40, 50}).picture(star(), {80, 10, 88, 88});

    Painter texts = next("Text");
    for (int i = 1; i <= 3; ++i) texts.text(font(), 8 * i, "Sakura", {0, 12.0 * i * i / 2 + 10}, i == 2 ? gold : ink);
    texts.text(font(), 16, "Zażółć gęślą", {0, 90}, teal);
    texts.text(font(), 16, "↻ ← → ♪ ✓ ✕", {0, 115}, pink);

    next("A mesh").moved({74, 60}).mesh(wheel_);

    next("A shader").with(waves_).picture(star(), {0, 0, 148, 120});

    Painter copies = next("A target");
    // The stamp is drawn once in its own 64 by 64 coordinates, then shown four times. Whole-number
    // i % 2 and i / 2 choose the column and the row.
    Painter inside = copies.into(stamp_);
    inside.rect({0, 0, 64, 64}, leaf);
    inside.circle({32, 32}, 24, gold);
    inside.text(font(), 16, "once", {12, 38}, night);
    for (int i = 0; i < 4; ++i) copies.picture(stamp_, {i % 2 * 74.0, i / 2 * 64.0, 64, 60});

    Painter order = next("Order over writing");
    // The order falls from 5 to 1 while the squares are written, so it runs against the sequence
    // of the calls where they overlap.
    for (int i = 0; i < 5; ++i) order.at(5 - i).rect({i * 24.0, i * 16.0, 50, 50}, i % 2 ? teal : pink);
}

}  // namespace samples
