// People who cross the start screen behind the petals: a row each, eight frames of their walk to the right.
#include "art/figures/motion.h"
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"

namespace art::gallery {
namespace {

constexpr int cell_width = 72, cell_height = 96, foot_row = 84;

Sprite portrait(Who who, const Pose& pose, double facing, const View& view) {
    const Skeleton bones(build_of(who), pose, facing, view);
    Hero hero{bones, view};
    dress(hero, who);
    hero.layers[weapon] = {};
    Sprite all(cell_width, cell_height, cell_width / 2, foot_row);
    for (std::size_t layer = 0; layer < hero.layers.size(); layer++) {
        Sprite one(cell_width, cell_height, cell_width / 2, foot_row);
        render(one, hero.layers[layer], view, static_cast<int>(layer) * 32, {bones.head.at, bones.build.head});
        calm(one);
        const Face face{paint(night, 1), hero.iris, hero.mouth, hero.cheek};
        if (layer == body) stamp_mood(one, bones.head, bones.build.head, face, Mood::calm, view);
        merge(all, one);
    }
    return inked(all);
}

}  // namespace

Picture walkers(const View& view) {
    const Clip clip = walk(Hold::free);
    Picture out(cell_width * static_cast<int>(clip.frames.size()), cell_height * 2);
    int row = 0;
    for (Who who : {Who::leaf_girl, Who::street_kid}) {
        int column = 0;
        for (const Still& still : clip.frames)
            stamp(out, coloured(portrait(who, still.pose, 90, view)), column++ * cell_width, row * cell_height);
        row++;
    }
    return out;
}

}  // namespace art::gallery
