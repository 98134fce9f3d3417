#include "art/gallery/cast.h"

namespace art::gallery {
namespace {

using Rows = std::vector<const char*>;

struct Eyes {
    int width, lower;  // pixels below the row that all eyes share
    Rows rows;
};

// k lid and pupil, w glint, i iris, m mouth, r tongue, b cheek
Eyes front_eyes(Mood mood, bool left) {
    switch (mood) {
        case Mood::joy:
            return {4, 1, {" kk ", "k  k"}};
        case Mood::asleep:
            return {4, 2, {"k  k", " kk "}};
        case Mood::shock:
            return {4, -1, {" ww ", "wwww", "wkkw", "wkkw", " ww "}};
        case Mood::hurt:
            return left ? Eyes{3, 1, {" kk", "k  ", " kk"}} : Eyes{3, 1, {"kk ", "  k", "kk "}};
        case Mood::fierce:
            return left ? Eyes{4, -1, {"  kk", "kk  ", "kwk ", "kki ", "kii "}}
                        : Eyes{4, -1, {"kk  ", "  kk", " kwk", " kki", " kii"}};
        default:
            return {3, 0, {"kkk", "kwk", "kki", "kii"}};
    }
}

Eyes side_eyes(Mood mood) {
    switch (mood) {
        case Mood::joy:
            return {2, 1, {"kk", "k "}};
        case Mood::asleep:
            return {2, 3, {"kk"}};
        case Mood::shock:
            return {2, 0, {"ww", "wk", "wk", "ww"}};
        default:
            return {2, 0, {"kk", "wk", "ki", "ii"}};
    }
}

}  // namespace

void stamp_mood(Sprite& sprite, const Frame& head, double radius, const Face& face, Mood mood, const View& view) {
    const Vec3 middle = view.seen(head.at);
    const auto on = [&](double compass, double height) {
        return view.seen(head.axes * (yaw(compass) * Vec3{0, sine(height), cosine(height)}));
    };
    const auto ink = [&](char c) {
        switch (c) {
            case 'k':
                return face.eye;
            case 'w':
                return paint(cloth, 4);
            case 'i':
                return face.iris;
            case 'm':
                return face.mouth;
            case 'r':
                return paint(ember, 2);
            default:
                return face.cheek;
        }
    };
    const auto stamp = [&](double x, int width, int y, const Rows& rows) {
        const int left = whole(sprite.foot_x + middle.x + x - width / 2.0);
        for (const char* row : rows) {
            for (int i = 0; i < width; i++) {
                const Pixel p = sprite.get(left + i, y);
                if (row[i] != ' ' && p.solid() && p.part == 0) sprite.at(left + i, y).paint = ink(row[i]);
            }
            y++;
        }
    };

    // From the side the eyes sit two pixels lower than geometry says, or the fringe hides them.
    const int lower = static_cast<int>(2.5 * (1 - std::fabs(head.axes.z.z)));
    const int row = sprite.foot_y - whole(middle.y) - whole(on(0, -10).y * radius) - 2 + lower;
    for (int i : {0, 1}) {
        const Vec3 eye = on(side[i] * 26, 0), cheek = on(side[i] * 44, 0);
        const Eyes eyes = eye.z > 0.5 ? front_eyes(mood, i == 1) : side_eyes(mood);
        if (eye.z > 0.15) stamp(eye.x * radius * 0.98, eyes.width, row + eyes.lower, eyes.rows);
        if (cheek.z > 0.3) stamp(cheek.x * radius * 0.95, 2, row + 4, {"bb"});
    }
    const Vec3 mouth = on(0, -30);
    if (mouth.z < 0.3) return;
    const bool from_the_front = on(0, 0).z > 0.85;
    if (mood == Mood::joy)
        stamp(mouth.x * radius, from_the_front ? 4 : 2, row + 5,
              from_the_front ? Rows{"mmmm", " rr "} : Rows{"mm", "rr"});
    else if (mood == Mood::calm && from_the_front)
        stamp(mouth.x * radius, 4, row + 5, {"m  m", " mm "});
    else
        stamp(mouth.x * radius, 2, row + 5, mood == Mood::shock ? Rows{"mm", "mm"} : Rows{"mm"});
}

}  // namespace art::gallery
