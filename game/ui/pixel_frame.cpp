/*
 * Builds the outline of a box with stepped corners and paints it in layers: the fill, the outer
 * stroke, the thin inner line and, on large boxes, the two bars. Fill and lines take their
 * outlines from points(), so they have the same steps.
 */
#include "game/ui/pixel_frame.h"

namespace game {

using engine::Color;
using engine::Rect;
using engine::Vec2;

std::array<Vec2, 20> PixelFrame::points(const Rect& area, double cut) {
    // n is the whole cut and s one step of it: an area of 40 by 24 with a cut of 12 gets n = 6 and
    // s = 3.
    const double n = std::min(cut, std::min(area.width, area.height) / 4), s = n / 2;
    const double left = area.x, top = area.y, right = area.right(), bottom = area.bottom();
    return {{{left + n, top},         {right - n, top},        {right - n, top + s},   {right - s, top + s},
             {right - s, top + n},    {right, top + n},        {right, bottom - n},    {right - s, bottom - n},
             {right - s, bottom - s}, {right - n, bottom - s}, {right - n, bottom},    {left + n, bottom},
             {left + n, bottom - s},  {left + s, bottom - s},  {left + s, bottom - n}, {left, bottom - n},
             {left, top + n},         {left + s, top + n},     {left + s, top + s},    {left + n, top + s}}};
}

void PixelFrame::draw(const engine::Painter& painter, const Rect& area) const {
    if (area.width <= 2 * inner_inset || area.height <= 2 * inner_inset) return;
    engine::Painter pen = painter;
    if (!outline_only) pen.polygon(points(area, notch), fill);
    // The path goes in by half the width, so that the stroke ends at the edge of the area instead
    // of reaching over it.
    pen.polyline(points(area.grown(-outer_width / 2), notch), stroke, outer_width, true);
    if (inner_width > 0)  // its outer edge is on the inset, so that it falls on the same pixels at all sides
        pen.polyline(points(area.grown(-inner_inset - inner_width / 2), std::max(2.0, notch - inner_inset)), inner,
                     inner_width, true);
    if (accents && !outline_only && area.width >= 120 && area.height >= 80) {
        pen.rect({area.x + 14, area.y + 5, 28, 2}, (*accents)[0]);
        pen.rect({area.x + 46, area.y + 5, 42, 2}, (*accents)[1]);
    }
}

}  // namespace game
