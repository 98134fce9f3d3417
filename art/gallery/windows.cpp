#include "art/gallery/windows.h"

namespace art::gallery {
namespace {

// `side`: of a corner, -1 or 1; 0 where the wall has none.
bool through(const Windows& windows, Vec3 p, Vec3 to_key, bool bars, double corner, double side) {
    const double before = p.z - side * (p.x - corner), nearer = side * to_key.x - to_key.z;
    if (before < 0 || nearer <= 0) return false;
    const Vec3 q = p + to_key * (before / nearer);  // where the light to p crosses the wall
    if (side * (q.x - corner) < 0) return false;
    for (const Opening& w : windows) {
        if (q.x < w.left || q.x > w.right || q.y < w.low || q.y > w.high) continue;
        const double u = (q.x - w.left) / (w.right - w.left) * w.across, v = (q.y - w.low) / (w.high - w.low) * w.down;
        const double bar_u = 2.2 * w.across / (w.right - w.left), bar_v = 2.6 * w.down / (w.high - w.low);
        return !bars || (std::fabs(u - std::floor(u + 0.5)) > bar_u && std::fabs(v - std::floor(v + 0.5)) > bar_v);
    }
    return false;
}

}  // namespace

void let_sun_through(Stage& s, const Windows& windows, Vec3 to_key) {
    const auto lit = [=, corner = s.corner](Vec3 p, bool bars) {
        if (!corner) return through(windows, p, to_key, bars, 0, 0);
        return through(windows, p, to_key, bars, *corner, -1) || through(windows, p, to_key, bars, *corner, 1);
    };
    s.rig.to_key = to_key;
    s.rig.open = [=](Vec3 p) { return lit(p, true); };
    s.rig.air = [=](Vec3 p) { return lit(p, false); };  // bars would flicker in the shafts
}

void cut_windows(Canvas& wall, const Windows& windows, Paint frame, Paint edge, const View& view) {
    for (const Opening& w : windows) {
        const int left = static_cast<int>(w.left), right = static_cast<int>(w.right);
        const int top = wall.height - static_cast<int>(w.high * view.cos_pitch);
        const int low = wall.height - static_cast<int>(w.low * view.cos_pitch);
        wall.fill(left - 5, top - 5, right - left + 10, low - top + 10, edge);
        wall.fill(left - 4, top - 4, right - left + 8, low - top + 8, frame);
        for (int i = 0; i < w.across; i++)
            for (int j = 0; j < w.down; j++) {
                const int a = left + (right - left) * i / w.across, b = left + (right - left) * (i + 1) / w.across;
                const int c = top + (low - top) * j / w.down, d = top + (low - top) * (j + 1) / w.down;
                wall.fill(a, c, b - a, d - c, edge);
                wall.fill(a + 1, c + 1, b - a - 2, d - c - 2, clear);
            }
    }
}

}  // namespace art::gallery
