#include "art/figures/drawing.h"

#include "art/figures/face.h"

namespace art {

Sculpt sewn(const Wearable& thing, const Pose& pose, double facing, const View& view) {
    const Skeleton skeleton({}, pose, facing, view);
    Tailor tailor(skeleton, view);
    thing.sew(tailor);
    return tailor.work;
}

Sprite draw(const Wearable& thing, const Pose& pose, int facing, const View& view) {
    const Skeleton skeleton({}, pose, facing * 45.0, view);
    Tailor tailor(skeleton, view);
    thing.sew(tailor);
    Sprite out = rendered(tailor.work, view, {skeleton.head.at, skeleton.build.head});
    calm(out);
    if (thing.face) stamp_face(out, skeleton, view);
    settle(out, thing.rank);
    return out;
}

Sprite draw(const std::vector<Wearable>& things, const Pose& pose, int facing, const View& view) {
    if (things.size() == 1) return draw(things[0], pose, facing, view);
    Sprite all(canvas_width, canvas_height, foot_x, foot_y);
    for (const Wearable& thing : things) merge(all, draw(thing, pose, facing, view));
    return all;
}

void dye(Grid<Pixel>& pixels, const std::vector<Dye>& dyes) {
    if (dyes.empty()) return;
    for (Pixel& p : pixels.cells)
        for (const Dye& d : dyes)
            if (p.solid() && ramp_of(p.paint) == d.from) {
                p.paint = paint(d.to, tone_of(p.paint) + d.lighter);
                break;
            }
}

Sprite dressed(const std::vector<Sprite>& layers) {
    Sprite all(canvas_width, canvas_height, foot_x, foot_y);
    for (Sprite layer : layers) {
        for (Pixel& p : layer.cells) p.part = 0;  // parts are not stored
        merge(all, layer);
    }
    return inked(all);
}

}  // namespace art
