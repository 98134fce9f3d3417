#include "art/gallery/windows.h"

namespace art::gallery {
namespace {

bool through(const Windows& windows, Vec3 p, Vec3 to_key, bool bars) {
    const Vec3 q = p + to_key * (p.z / -to_key.z);  // where the light to p crosses the wall
    for (const Opening& w : windows) {
        if (p.z < 0 || q.x < w.left || q.x > w.right || q.y < w.low || q.y > w.high) continue;
        const double u = (q.x - w.left) / (w.right - w.left) * w.across, v = (q.y - w.low) / (w.high - w.low) * w.down;
        const double bar_u = 2.2 * w.across / (w.right - w.left), bar_v = 2.6 * w.down / (w.high - w.low);
        return !bars || (std::fabs(u - std::floor(u + 0.5)) > bar_u && std::fabs(v - std::floor(v + 0.5)) > bar_v);
    }
    return false;
}

}  // namespace

void let_sun_through(Rig& rig, const Windows& windows, Vec3 to_key) {
    rig.to_key = to_key;
    rig.open = [=](Vec3 p) { return through(windows, p, to_key, true); };
    rig.air = [=](Vec3 p) { return through(windows, p, to_key, false); };  // bars would flicker in the shafts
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
