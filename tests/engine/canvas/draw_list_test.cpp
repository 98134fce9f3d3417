#include <gtest/gtest.h>

#include "engine/canvas/batches.h"

namespace engine {
namespace {

// Rectangles of which each has its writing number as x.
std::vector<int> drawn_order(const DrawList& list) {
    Batches batches;
    batches.arrange(list);
    std::vector<int> order;
    for (std::size_t i = 0; i < batches.indices().size(); i += 6)
        order.push_back(int(list.vertices()[batches.indices()[i]].x));
    return order;
}

TEST(DrawListTest, SortsByLayerThenOrderThenWriting) {
    DrawList list;
    Painter painter(list);
    struct Place {
        int layer, order;
    };
    double x = 0;
    for (Place place : {Place{2, 0}, {0, 1500}, {0, -2}, {0, 1500}, {-1, 70000}, {0, 0}, {0, 70000}, {2, 0}})
        painter.on_layer(place.layer).at(place.order).rect({x++, 0, 1, 1}, {});
    EXPECT_EQ(drawn_order(list), (std::vector<int>{4, 2, 5, 1, 3, 6, 0, 7}));
}

}  // namespace
}  // namespace engine
