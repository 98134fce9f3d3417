#pragma once
// The icons of the interface: flat drawings, and things that are baked like everything in the world.
#include <span>
#include <string>
#include <string_view>

#include "art/core/solids.h"
#include "art/core/view.h"
#include "art/interface/pen.h"

namespace art {

struct IconDrawing {
    std::string_view role;
    void (*draw)(Pen&);
};
std::span<const IconDrawing> icon_drawings();

// 16, 24 and 32 pixels: each size is drawn anew, none is scaled.
inline constexpr int icon_sizes[] = {16, 24, 32};
Picture icon(std::string_view role, int size);

// Clothes, weapons and other things to wear, as large as fits into a square.
struct ItemModel {
    std::string_view name;
    Sculpt (*model)();
};
std::span<const ItemModel> item_models();
std::span<const ItemModel> flasks();  // likewise: each has the name of its potion
Picture item(const ItemModel& item, const View& view, int size);

}  // namespace art
