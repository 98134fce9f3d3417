// What comes over a developed picture: light in the air, wet ground, steam and specks.
#include "art/gallery/stage.h"

namespace art::gallery {

void Stage::over(int x, int y, Light c, double share) {
    if (holds(x, y)) out_.at(x, y) = blend(out_.at(x, y), c, share);
}

void Stage::draw(const Canvas& art, int x, int y) {
    for (int j = 0; j < art.height; j++)
        for (int i = 0; i < art.width; i++)
            if (art.at(i, j) != clear) over(x + i, y + j, shown_as(art.at(i, j)));
}

// In three flat steps, by how much of the air between the eye and the picture is lit.
void Stage::shafts(Light c, double share, double full) {
    constexpr double stride = 5;
    const Vec3 to_eye = view_.unseen({0, 0, 1});
    for (int y = 0; y < screen_height; y++)
        for (int x = 0; x < screen_width; x++) {
            double lit = 0;
            for (int i = 1; i <= 120; i++) {
                const Vec3 p = shown(x, y) + to_eye * (i * stride);
                if (p.y > 300 || p.z > 500) break;
                if (rig.air(p)) lit += stride;
            }
            over(x, y, c, std::min(3, static_cast<int>(lit / full * 3)) * share);
        }
}

void Stage::mirror(double level, const std::function<double(int, int)>& share, Light deep, double waves, double fade) {
    struct Image {
        Light c;
        double nearness = -1e9, height = 400;
    };
    Grid<Image> image(screen_width, screen_height);
    const auto place = [&](int x, int row, const Image& i) {
        if (holds(x, row) && i.nearness > image.at(x, row).nearness) image.at(x, row) = i;
    };
    const auto mirrored = [&](int x, int row) {
        const Vec3 p = shown(x, row);
        return screen({p.x, 2 * level - p.y, p.z});
    };
    for (int y = 0; y < screen_height; y++)
        for (int x = 0; x < screen_width; x++) {
            const double height = shown(x, y).y - level;
            if (height < 0.8) continue;
            const Light c = out_.at(x, y);
            const Vec3 q = mirrored(x, y), above = mirrored(x, std::max(0, y - 1));
            const bool slope = std::fabs(above.z - q.z) < 14 && above.y - q.y < 24;  // it must leave no gap
            const int first = static_cast<int>(q.y);
            for (int row = first; row <= first || (slope && row < static_cast<int>(above.y)); row++)
                place(x, row, {c, q.z, height});
            if (height < 18 && lies(x, y + 1, level))  // the underside, in shade
                for (int row = y + 1; row < first; row++) place(x, row, {c * 0.75, q.z + 60, height});
        }

    const Grid<Image> combed = image;  // narrow gaps between two nearer pixels close
    for (int y = 0; y < screen_height; y++)
        for (int x = 4; x < screen_width - 4; x++) {
            const double nearer = std::max(combed.at(x, y).nearness + 30, -1e8);
            int left = 1, right = 1;
            while (left < 4 && combed.at(x - left, y).nearness < nearer) left++;
            while (right < 4 && combed.at(x + right, y).nearness < nearer) right++;
            if (combed.at(x - left, y).nearness >= nearer && combed.at(x + right, y).nearness >= nearer)
                image.at(x, y) = combed.at(x - left, y);
        }

    for (int y = 0; y < screen_height; y++)
        for (int x = 0; x < screen_width; x++) {
            if (!lies(x, y, level)) continue;
            const int shift = whole((noise(x * 0.04, y / 2 * 0.9, 9) - 0.5) * waves);
            const Image& i = image.at(std::clamp(x + shift, 0, screen_width - 1), y);
            over(x, y, blend(i.c, deep, std::min(4.0, std::floor(i.height / fade)) / 4), share(x, y));
        }
}

void Stage::ripple(Vec3 middle, double radius, Light c, double share) {
    const int points = static_cast<int>(radius * 7);
    for (int i = 0; i < points; i++) {
        const double turn = i * 360.0 / points;
        const Vec3 q = screen(middle + Vec3{cosine(turn) * radius, 0, sine(turn) * radius});
        const int x = static_cast<int>(q.x), y = static_cast<int>(q.y);
        if (noise(turn * 0.045, radius, 12) > 0.42 && lies(x, y, middle.y)) over(x, y, c, share);
    }
}

void Stage::specks(int count, Vec3 low, Vec3 high, const std::function<void(int, Vec3, int, int)>& draw_one) {
    const Vec3 size = high - low;
    for (int i = 0; i < count; i++) {
        const Vec3 p = low + Vec3{size.x * chance(i, 1, 3), size.y * chance(i, 2, 3), size.z * chance(i, 3, 3)};
        const Vec3 q = screen(p);
        const int x = static_cast<int>(q.x), y = static_cast<int>(q.y);
        if (holds(x, y) && q.z > depth_.at(x, y)) draw_one(i, p, x, y);
    }
}

void Stage::steam(int x, int y, int height, int seed) {
    for (int i = 0; i < height; i++) {
        const int sway = whole(sine(i * 28.0 + seed * 70 + frame_ * 90) * (1 + i * 0.1));
        const int thick = i * 3 < height || i * 3 > height * 2 ? 1 : 2;
        for (int k = 0; k < thick; k++) over(x + sway + k, y - i, shown_as(paint(cloth, 4)), 0.5 - 0.3 * i / height);
    }
}

void Stage::halo(Vec3 at, double radius, Light c) {
    const Vec3 q = screen(at);
    for (double r : {radius, radius * 0.55})  // two flat discs
        for (int y = whole(q.y - r); y <= whole(q.y + r); y++)
            for (int x = whole(q.x - r); x <= whole(q.x + r); x++) {
                const double dx = x + 0.5 - q.x, dy = y + 0.5 - q.y;
                if (holds(x, y) && dx * dx + dy * dy < r * r && depth_.at(x, y) <= q.z)
                    out_.at(x, y) = out_.at(x, y) + c;
            }
}

void Stage::halos(double share) {
    for (const Lamp& lamp : rig.lamps)
        if (lamp.shine > 0) halo(lamp.at, lamp.shine, lamp.light * share);
}

}  // namespace art::gallery
