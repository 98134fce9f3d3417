// What hangs in the air about a head: an idea, stars, sweat, steam. Whole pixels, with depth, so that they get ink.
#include <initializer_list>

#include "art/mobs/mobs.h"

namespace art::mobs {
namespace {

void set(Sprite& sprite, Vec3 at, Ramp ramp, std::initializer_list<const char*> rows, const View& view) {
    const Vec3 c = view.seen(at);
    const int height = static_cast<int>(rows.size()), width = static_cast<int>(std::string(*rows.begin()).size());
    int y = sprite.foot_y - whole(c.y + height / 2.0);
    for (const char* row : rows) {
        for (int i = 0; i < width; i++) {
            const int x = sprite.foot_x + whole(c.x - width / 2.0) + i;
            const auto depth = static_cast<std::int16_t>(c.z * 16);
            if (row[i] == ' ' || !sprite.holds(x, y) || sprite.at(x, y).depth > depth) continue;
            sprite.at(x, y) = {paint(ramp, row[i] - '0'), 200, depth};
        }
        y++;
    }
}

}  // namespace

void add_air(Sculpt& s, const Pose& p, Vec3 crest, double wide, Material jelly) {
    const Material brass{gold, 2, Finish::satin}, cloud{cloth, 2};
    switch (p.air) {
        case Air::mark:
            s.part()
                .limb(crest + Vec3{0, 44, 0}, crest + Vec3{0, 60, 0}, 2.8, 5, brass)
                .ball({crest + Vec3{0, 34, 0}, {}}, {}, {3.6, 3.6, 3.6}, brass, 0);
            break;
        case Air::steam:
            for (double way : {-1.0, 1.0}) {
                const Vec3 at = crest + Vec3{way * (wide * 0.62 + p.beat * 4), 4.0 + p.beat * 5, 0};
                s.part()
                    .ball({at, {}}, {}, {6, 5, 5}, cloud)
                    .ball({at, {}}, {way * 6, 3, 0}, {5, 5, 5}, cloud)
                    .ball({at, {}}, {way * 2, 5, 0}, {4, 4, 4}, cloud);
            }
            break;
        case Air::drops:  // of jelly, thrown up and out, then lying around
            for (int k = 0; k < 7; k++) {
                const double r = 4 + k % 3 * 1.5, high = std::max(r * 0.6, (14.0 + k % 3 * 22) * (1 - 0.5 * p.beat));
                s.part().ball({yaw(k * 51 + 25) * Vec3{0, high, wide * (1.08 + 0.1 * p.beat)}, {}}, {},
                              {r, p.beat > 1 ? r * 0.6 : r, r}, jelly);
            }
            break;
        default:
            break;
    }
}

void draw_air(Sprite& sprite, const Pose& p, Vec3 crest, double wide, Ramp jelly, Ramp trim, const View& view) {
    const bool large = wide > 30;
    switch (p.air) {
        case Air::mark:
            if (!large)
                set(sprite, crest + Vec3{0, 19, 0}, gold,
                    {"443", "443", "443", "443", "443", "   ", "   ", "443", "433"}, view);
            break;
        case Air::stars:
            for (int k = 0; k < 3; k++) {
                const Vec3 at = crest + yaw(p.beat * 40 + k * 120 + 20) * Vec3{0, large ? 13.0 : 8.0, wide * 0.95};
                if (large)
                    set(sprite, at, gold,
                        {"     4     ", "    443    ", "    443    ", "44444443333", " 444443333 ", "  4444333  ",
                         "  4443333  ", " 4443 3333 ", " 43     33 "},
                        view);
                else
                    set(sprite, at, gold, {"  4  ", "44433", " 443 ", " 3 3 "}, view);
            }
            break;
        case Air::sweat:
            for (double way : {-1.0, 1.0})
                set(sprite, crest + Vec3{way * (wide * 0.9 + 2 * p.beat), 4.0 + p.beat * 2, 2}, neon,
                    {" 4 ", "443", "433"}, view);
            break;
        case Air::steam:
            for (double way : {-1.0, 1.0})
                if (!large)
                    set(sprite, crest + Vec3{way * (wide * 1.2 + p.beat * 2), -11.0 + p.beat, 8}, cloth,
                        {" 44 ", "4443", "4433", " 33 "}, view);
            break;
        case Air::drops:
            for (int k = 0; k < 6 && !large; k++) {
                const double far = wide * (1.1 + 0.3 * p.beat),
                             high = std::max(1.0, 6.0 * (1 + k % 3) * (1 - 0.45 * p.beat));
                set(sprite, yaw(k * 60 + 25) * Vec3{0, high, far}, jelly, {" 33 ", "3432", "3322", " 22 "}, view);
            }
            break;
        case Air::health:  // health that comes back, in the colour of the ring to stand in
            for (int k = 0; k < 4; k++)
                set(sprite, crest + Vec3{(k - 1.5) * wide * 0.6, (k * 7 + p.beat * 5) % 15 + 4.0, 20}, neon,
                    {"  443  ", "  443  ", "4444433", "4444333", "3443333", "  433  ", "  333  "}, view);
            break;
        case Air::ring:  // petals or flames, flat over the ground
            for (int k = 0; k < 9; k++) {
                const Vec3 at = yaw(k * 40 + 10) * Vec3{0, 2 + k % 2 * 2.0, wide * (1.15 + 0.35 * p.beat)};
                set(sprite, at, trim, {" 44 ", "4443", "3433"}, view);
            }
            break;
        default:
            break;
    }
}

}  // namespace art::mobs
