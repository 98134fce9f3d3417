// The wave of light that a blow of the second form sends: one row a facing, four pictures in which it appears, and from
// the last of them on three that repeat.
#include "art/core/files.h"
#include "art/figures/packages.h"

namespace art {
namespace {

constexpr int cell = 64, frames = 6;

Sprite wave(int frame, double facing, const View& view) {
    constexpr double reach[frames] = {24, 46, 66, 80, 84, 78}, thick[frames] = {1.6, 2.6, 3.6, 4.2, 3.8, 4.4};
    constexpr Material stripes[] = {{cloth, 3, Finish::glow}, {neon, 2, Finish::glow}, {neon, 1, Finish::glow}};
    const Frame f{{}, pitch(38) * yaw(facing) * roll(14)};  // tipped toward the viewer: its bow shows from all sides
    Sculpt s;
    for (int k = 0; k < 3; k++) {  // from the white edge in front to the tail
        s.part();
        const double wide = reach[frame] * (1 - 0.06 * k);
        for (double a = -wide; a <= wide; a += 3) {
            const double full = cosine(a / wide * 88), body = thick[frame] * full * (k ? 1 : 0.6);
            const double r = 27 - 3.3 * k * full;
            if (body >= 0.6) s.ball(f, {sine(a) * r, 0, cosine(a) * r - 12}, Vec3{1, 0.5, 1} * body, stripes[k], 0);
        }
    }
    for (int i = 0; i < 3 && frame > 2; i++)  // sparks fall behind
        s.part().ball(f, {sine(-40 + 40 * i + 9 * (frame - 4)) * 17, 0, -14.0 - (frame + i) % 3 * 4}, {1.4, 1.2, 1.4},
                      {neon, 2, Finish::glow});
    Sprite out(cell, cell, cell / 2, cell / 2);
    render(out, s, view);
    calm(out);
    return inked(out);
}

}  // namespace

void write_slash_waves(Tray& tray) {
    const View view = View::read(tray.json(view_file));
    Picture atlas(frames * cell, 8 * cell);
    for (int facing = 0; facing < 8; facing++)
        for (int frame = 0; frame < frames; frame++)
            stamp(atlas, coloured(wave(frame, facing * 45.0, view)), frame * cell, facing * cell);
    tray.write("ports/bankai-ranged-v1/assets/slash-atlas-v1.png", png(atlas));
}

}  // namespace art
