#pragma once
// The stage of the gallery: solids, foliage and painted planes stand in one world, are lit together and seen by the
// camera of all pictures. Everything throws shadows on everything else; light decides a pixel's tone and its tint, both
// in flat steps.
// World: x is the column on the screen, y up, z toward the viewer; floor and back wall meet at row `base`.
#include <deque>
#include <optional>

#include "art/core/render.h"
#include "art/gallery/canvas.h"
#include "art/gallery/light.h"

namespace art::gallery {

inline constexpr int screen_width = 640, screen_height = 360;  // shown at 2:1

struct Cloud {  // of leaves or blossom
    Vec3 at, size;
    Material material;

    // Where a line enters and leaves it.
    bool crosses(Vec3 from, Vec3 way, double& in, double& out) const;
};

struct Thing {
    Vec3 at;  // where its own frame stands
    std::vector<Sculpt> layers = std::vector<Sculpt>(1);
    std::vector<Cloud> clouds;
    std::function<void(Sprite&)> stamp;  // draws a face onto the first layer
    bool casts = true;                   // throws shadows
    Light least;                         // it never gets less: figures before ground
    Axes axes;                           // of its own frame, for what stands askew

    Sculpt& operator()() { return layers[0].part(); }
    // A cloud with smaller ones around its rim, so that no outline is a plain oval.
    Thing& puff(Vec3 at, Vec3 size, Material material);
};

class Stage {
public:
    // `frame`: of all that moves in the picture; 0 is the picture at rest.
    Stage(const View& view, int base, int frame = 0) : view_(view), base_(base), frame_(frame) {}

    // ---------------------------------------------------------------- building
    Rig rig;
    // The column in which the back wall has a corner: on both sides it comes toward the viewer. None: it is seen square
    // on, and has its foot at z = 0.
    std::optional<double> corner;
    double wall_z(double x) const { return corner ? std::fabs(x - *corner) : 0; }
    int wall_rows() const;  // how many of its rows show, at most
    // So far before it (or behind), looking into the room.
    Frame at_wall(double x, double y = 0, double out = 0) const;

    Thing& add(Vec3 at);
    Thing& add_turned(const Frame& at);
    void back_wall(Canvas art);  // its columns are those of the screen, also where it is seen aslant
    void wall(Canvas art, int left, int top, double z, bool glows = false);
    void floor(Canvas art, int left, int top, double y, bool glows = false);

    const View& view() const { return view_; }
    int base() const { return base_; }
    int frame() const { return frame_; }
    // What goes up and down: 0, 1, 2, 1. Neighbours with another number aren't in step.
    double bob(int number = 0) const { return 2 - std::abs((frame_ + number) % 4 - 2); }
    Vec3 spot(double x, double row, double y = 0) const;  // the place at height y that shows there
    Vec3 screen(Vec3 p) const;                            // column, row and nearness

    void develop();

    // ---------------------------------------------------------------- what comes over the developed picture
    void over(int x, int y, Light c, double share = 1);
    void draw(const Canvas& art, int x, int y);
    void shafts(Light c, double share, double full);  // `full`: how much lit air makes the brightest step
    // Wet ground: what stands above the floor also shows at its mirrored place, shifted by waves, and fades with
    // height.
    void mirror(double level, const std::function<double(int, int)>& share, Light deep, double waves, double fade);
    void ripple(Vec3 middle, double radius, Light c, double share);
    void steam(int x, int y, int height, int seed);
    void halo(Vec3 at, double radius, Light c);  // a lamp's shine on what lies behind it
    void halos(double share);                    // of all lamps that shine
    // Specks between two corners of the world: f draws one at its pixel unless something stands before it.
    void specks(int count, Vec3 low, Vec3 high, const std::function<void(int, Vec3, int, int)>& draw_one);

    Picture picture() const;

private:
    struct Plane {
        Canvas art;
        int left, top;
        bool upright;
        double level;  // z of a wall, y of a floor
        bool glows;
        bool back = false;
    };
    struct Actor {  // a thing with what the stage finds out about it
        Thing thing;
        std::vector<Placed> solids;  // in the world
        Vec3 middle;
        double radius = 0;
        Sprite sprite;
        Grid<Light> tints;
    };
    struct Lit {
        int lift;  // tones up, in strong light
        Light tint;
    };
    struct Shot {  // one layer on its way into the sprite
        Sprite sprite;
        Grid<Light> tints;
    };

    static bool holds(int x, int y) { return x >= 0 && y >= 0 && x < screen_width && y < screen_height; }
    Vec3 world(double x, double row, double nearness) const;
    Vec3 shown(int x, int row) const { return world(x + 0.5, row + 0.5, depth_.at(x, row)); }
    bool lies(int x, int row, double level) const;

    void gather(Vec3 p, Vec3 way, double far, double radius, Neighbours& near) const;
    bool blocked(Vec3 p, Vec3 way, double far, Neighbours& near) const;
    Lit light(Vec3 p, Vec3 normal, Vec3 from) const;

    void settle(Actor& actor, int number) const;
    void render_solids(const Actor& actor, int layer, Shot& into) const;
    void render_clouds(const Actor& actor, Shot& into) const;
    void bake(Actor& actor) const;
    void develop_plane_row(const Plane& plane, int y);
    void put(int x, int y, double nearness, Light c);

    View view_;
    int base_, frame_;
    std::deque<Actor> actors_;
    std::vector<Plane> planes_;
    Grid<Light> out_{screen_width, screen_height};
    Grid<double> depth_{screen_width, screen_height, -1e9};
};

}  // namespace art::gallery
