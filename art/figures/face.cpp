#include "art/figures/face.h"

#include <initializer_list>

namespace art {
namespace {

// k eye, w glint, i iris, m mouth, b cheek, s closed lid
Paint ink(char c) {
    switch (c) {
        case 'k':
            return paint(night, 1);
        case 'w':
            return paint(cloth, 4);
        case 'i':
            return paint(violet, 2);
        case 'm':
            return paint(skin, 1);
        case 's':
            return paint(skin, 0);
        default:
            return paint(ember, 3);
    }
}

}  // namespace

void stamp_face(Sprite& sprite, const Skeleton& skeleton, const View& view) {
    const Frame& head = skeleton.head;
    const double r = skeleton.build.head;
    const Vec3 c = view.seen(head.at);
    const std::uint8_t skull = 0;  // the body's first part
    auto on = [&](double compass, double height) {
        return view.seen(head.axes * (yaw(compass) * Vec3{0, sine(height), cosine(height)}));
    };
    auto stamp = [&](double x, int width, int y, std::initializer_list<const char*> rows) {
        const int x0 = whole(sprite.foot_x + c.x + x - width / 2.0);
        for (const char* row : rows) {
            for (int i = 0; i < width; i++) {
                const Pixel p = sprite.get(x0 + i, y);
                if (row[i] != ' ' && p.solid() && p.part == skull) sprite.at(x0 + i, y).paint = ink(row[i]);
            }
            y++;
        }
    };
    const Mood mood = skeleton.pose.mood;
    const Vec3 up = view.seen(head.axes.y);
    if (up.y <
        0.8 * std::sqrt(up.x * up.x + up.y * up.y)) {  // the head lies on its side: each feature finds its own place
        auto put = [&](double compass, double height, int width, std::initializer_list<const char*> rows) {
            const Vec3 at = on(compass, height);
            if (at.z > 0.2)
                stamp(at.x * r * 0.94, width, sprite.foot_y - whole(c.y + at.y * r * 0.94) - width / 2, rows);
        };
        const bool upright = std::fabs(up.x) > std::fabs(up.y);
        for (const double s : side) {
            if (mood == hurt)
                put(s * 27, -6, 3, {"k k", " k ", "k k"});
            else if (upright)
                put(s * 27, -6, 3, {" s ", " s ", " s "});
            else
                put(s * 27, -6, 3, {"   ", "sss", "   "});
            put(s * 46, -22, 2, {"bb", "bb"});
        }
        put(0, -32, 2, {"mm", "mm"});
        return;
    }
    // From the side the eyes sit two pixels lower than geometry says, or the fringe hides them.
    const int lower = static_cast<int>(2.5 * (1 - std::fabs(head.axes.z.z)));
    const int row = sprite.foot_y - whole(c.y) - whole(on(0, -10).y * r) - 2 + lower;
    for (int i : {0, 1}) {
        const Vec3 eye = on(side[i] * 26, 0);
        const double x = eye.x * r * 0.98;
        if (eye.z < 0.15) continue;
        if (mood == hurt && i == 0)
            stamp(x, 3, row + 1, {"kk ", "  k", "kk "});
        else if (mood == hurt)
            stamp(x, 3, row + 1, {" kk", "k  ", " kk"});
        else if (mood == blink)
            stamp(x, eye.z > 0.62 ? 3 : 2, row + 2, {"sss"});
        else if (eye.z > 0.62)
            stamp(x, 3, row, {"kkk", "kwk", "kki", "kii"});
        else if (eye.z > 0.3)
            stamp(x, 2, row, {"kk", "wk", "ki", "ii"});
        else
            stamp(x, 1, row, {"k", "k", "i", "i"});
    }
    const double mouth = on(0, -30).x * r;
    if (mood == effort && on(0, 0).z > 0.3)
        stamp(mouth, 2, row + 5, {"mm", "mm"});
    else if (mood == hurt && on(0, 0).z > 0.85)
        stamp(mouth, 4, row + 5, {" mm ", "m  m"});
    else if (on(0, 0).z > 0.85)
        stamp(mouth, 4, row + 5, {"m  m", " mm "});
    else if (on(0, -30).z > 0.3)
        stamp(mouth, 2, row + 5, {"mm"});
    for (int i : {0, 1})
        if (on(side[i] * 44, 0).z > 0.3) stamp(on(side[i] * 44, 0).x * r * 0.95, 2, row + 4, {"bb"});
}

}  // namespace art
