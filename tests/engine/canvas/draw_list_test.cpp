/*
 * Checks how recorded painting becomes draw calls and how outlines become triangles. The draw list
 * cases record through a Painter into a DrawList, let Batches arrange it, and then look at the
 * order of the indices or at the number of batches. The triangulation cases add up the areas of
 * the triangles that come back and compare the sum with the known area of the outline.
 */
#include <gtest/gtest.h>

#include "engine/canvas/batches.h"
#include "engine/canvas/triangulate.h"

namespace engine {
namespace {

std::shared_ptr<Texture> texture(int size = 8) { return std::make_shared<Texture>(Image(size, size)); }

std::size_t calls(const DrawList& list) {
    Batches batches;
    batches.arrange(list);
    return batches.batches().size();
}

TEST(DrawListTest, SortsByLayerThenOrderThenWriting) {
    struct Place {
        int layer, order;
    };
    DrawList list;
    Painter painter(list);
    // Each rectangle gets its place in the table as its x, so the left edge of a drawn one tells
    // which entry it was.
    double x = 0;
    // Entries 1 and 3 share layer and order, as do 0 and 7, so they show that equals stay in the
    // order of writing. Entry 4 has a high order on the lowest layer, and 70000 doesn't fit into
    // 16 bits.
    for (Place place : {Place{2, 0}, {0, 1500}, {0, -2}, {0, 1500}, {-1, 70000}, {0, 0}, {0, 70000}, {2, 0}})
        painter.on_layer(place.layer).at(place.order).rect({x++, 0, 1, 1}, {});

    Batches batches;
    batches.arrange(list);
    std::vector<int> drawn;
    // A rectangle takes six indices for its two triangles, so every sixth one begins a new
    // rectangle. It has to point to a corner on the left edge for x to name the entry.
    for (std::size_t i = 0; i < batches.indices().size(); i += 6)
        drawn.push_back(int(list.vertices()[batches.indices()[i]].x));
    // Layer -1 gives 4; layer 0 gives 2, 5, 1, 3, 6 for the orders -2, 0, 1500, 1500, 70000; layer
    // 2 gives 0 and 7.
    EXPECT_EQ(drawn, (std::vector<int>{4, 2, 5, 1, 3, 6, 0, 7}));
}

TEST(DrawListTest, DrawsTogetherWhatTheCardCanMix) {
    auto a = texture(), b = texture();
    // Both materials share one shader, so a split between them comes from the material alone.
    auto shader = std::make_shared<Shader>("own", "", "");
    auto own = std::make_shared<Material>(shader), other = std::make_shared<Material>(shader);
    auto mesh = std::make_shared<Mesh>(std::vector<MeshVertex>(3), std::vector<std::uint32_t>{0, 1, 2});
    auto target = std::make_shared<Target>(8, 8);
    const Rect box{0, 0, 8, 8};
    struct Case {
        const char* what;
        std::size_t calls;
        std::function<void(Painter&)> draw;
    };
    for (const Case& row : {
             Case{"nothing", 0, [](Painter&) {}},
             Case{"textures by turns with plain colour", 1,
                  [&](Painter& p) {
                      for (auto& t : {a, b, a, b}) p.picture(t, box), p.rect(box, {});
                  }},
             Case{"more textures than fit", 2,
                  [&](Painter& p) {
                      // Each turn makes a texture of its own, so five different ones are asked for
                      // and one batch can't hold them all.
                      for (int i = 0; i < 5; ++i) p.picture(texture(), box);
                  }},
             Case{"an own shader between", 3,
                  [&](Painter& p) { p.picture(a, box), p.with(own).picture(a, box), p.picture(a, box); }},
             Case{"one material twice, then another", 2,
                  [&](Painter& p) {
                      for (auto& m : {own, own, other}) p.with(m).picture(a, box);
                  }},
             Case{"meshes", 2, [&](Painter& p) { p.mesh(mesh), p.mesh(mesh); }},
             Case{"a target between", 3, [&](Painter& p) { p.rect(box, {}), p.picture(target, box), p.rect(box, {}); }},
             Case{"a large piece between", 3,
                  [&](Painter& p) {
                      // The small plain rectangles above join the pictures around them; this one
                      // differs by its size alone and gets a call of its own.
                      p.picture(a, box), p.rect({0, 0, 640, 360}, {}), p.picture(a, box);
                  }},
             Case{"a clip that cuts", 2,
                  [&](Painter& p) {
                      p.rect(box, {}), p.clipped({4, 4, 9, 9}).rect(box, {});
                  }},
             Case{"a clip that cuts nothing", 1,
                  [&](Painter& p) {
                      // The clip runs from -1 to 8, so it ends exactly on the edge of the box and
                      // must not cost a second call.
                      p.rect(box, {}), p.clipped({-1, -1, 9, 9}).rect(box, {});
                  }},
             Case{"a clip that leaves nothing", 0,
                  [&](Painter& p) {
                      // The clip begins at 8, where the box ends: they touch but share no area.
                      p.clipped({8, 0, 9, 9}).rect(box, {});
                  }},
         }) {
        DrawList list;
        Painter painter(list);
        row.draw(painter);
        EXPECT_EQ(calls(list), row.calls) << row.what;
    }
}

TEST(TriangulateTest, FillsConcaveOutlinesOnce) {
    struct Case {
        const char* what;
        std::vector<Vec2> outline;
        double area;
    };
    // Rows are copies because the outline is turned round in place. The areas can be counted: the
    // frame is 100 less 3 at each corner, the comb 35 less gaps of 4 and 8.
    for (Case row : {
             Case{"square", {{0, 0}, {4, 0}, {4, 4}, {0, 4}}, 16},
             Case{"frame with notched corners",
                  {{2, 0},  {8, 0},  {8, 1}, {9, 1}, {9, 2}, {10, 2}, {10, 8}, {9, 8}, {9, 9}, {8, 9},
                   {8, 10}, {2, 10}, {2, 9}, {1, 9}, {1, 8}, {0, 8},  {0, 2},  {1, 2}, {1, 1}, {2, 1}},
                  88},
             Case{"comb with a doubled and a needless corner",
                  {{0, 0},
                   {7, 0},
                   {7, 5},
                   {6, 5},
                   {6, 1},
                   {5, 1},
                   {5, 5},
                   {3, 5},
                   {3, 5},
                   {3, 1},
                   {1, 1},
                   {1, 3},
                   {1, 5},
                   {0, 5}},
                  23},
             Case{"line", {{0, 0}, {1, 1}, {2, 2}}, 0},
             Case{"too few corners", {{0, 0}, {1, 1}}, 0},
         })
        for (bool backwards : {false, true}) {
            // Forwards comes first, so a single reversal gives the other winding, and the indices
            // below refer to the outline as it then stands.
            if (backwards) std::reverse(row.outline.begin(), row.outline.end());
            std::vector<std::uint32_t> triangles = triangulate(row.outline);
            double filled = 0;  // more than the area when triangles overlap or reach outside
            for (std::size_t i = 0; i < triangles.size(); i += 3) {
                Vec2 a = row.outline[triangles[i]];
                Vec2 b = row.outline[triangles[i + 1]] - a, c = row.outline[triangles[i + 2]] - a;
                // Half the cross product of two sides is the area; the absolute value makes it
                // independent of the winding.
                filled += std::abs(b.x * c.y - b.y * c.x) / 2;
            }
            EXPECT_DOUBLE_EQ(filled, row.area) << row.what << (backwards ? ", backwards" : "");
        }
}

}  // namespace
}  // namespace engine
