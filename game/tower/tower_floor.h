#pragma once
// One floor of the tower as its document lays it out: pieces with faces, and things that always turn to the viewer.
// How light each face is, is painted into its picture once.
#include "engine/base/slices.h"
#include "engine/files/files.h"
#include "game/render/early_pictures.h"
#include "game/render/faces.h"
#include "game/render/still_picture.h"

namespace game {

class TowerFloor {
public:
    // What is seen past the edges of the floor and over its walls.
    struct Surroundings {
        engine::Color by_day = engine::Color::rgb(0x142c30), by_night = by_day;
        enum { ceiling, sky, stars } above = ceiling;  // stars: it is always night there
    };

    // In slices between frames. Pieces that the documents lack are left out, and a line of output names the first.
    static engine::Task<engine::Result<std::unique_ptr<TowerFloor>>> load(const engine::Package& package,
                                                                          engine::Scheduler& scheduler,
                                                                          std::string file, double height);

    // What stands before the focus fades.
    void draw(const engine::Painter& painter, const ScreenMapping& screen, double time, bool night = false);
    void prepare(const engine::Painter& painter) { early_.draw(painter); }  // in each frame before one enters
    const Surroundings& surroundings() const { return surroundings_; }
    const std::vector<engine::Rect>& rooms() const { return rooms_; }  // their floors: x and z in the place

    struct Frame {
        engine::Rect source;             // of the page
        engine::Vec2 foot;               // from its corner, in pixels of the page
        double scale = 1;                // pixels of the usual size to one of its own
        std::vector<engine::Vec2> next;  // of what moves: where the source lies in turn, each for so many seconds
        double seconds = 0;

        engine::Rect at(double time) const;
    };
    struct Thing {
        engine::Vec2 ground;
        double height = 0;
        int turn = 0;
        bool fades = false;           // tall enough to hide somebody
        std::array<Frame, 4> frames;  // as it is seen, by quarter turns

        bool moves() const { return !frames[0].next.empty(); }
    };

    struct Side {  // of a piece
        Face face;
        bool by_day = true, by_night = true;  // when it is there
    };

private:
    using Pages = std::array<engine::TextureRef, 2>;  // by day, by night
    TowerFloor(Surroundings surroundings, Pages pages, std::vector<Side> sides, std::vector<Thing> things,
               std::vector<engine::Rect> rooms);
    void light(bool night);
    void draw_thing(const engine::Painter& painter, const ScreenMapping& screen, const Thing& thing, double time) const;

    const Surroundings surroundings_;
    const Pages pages_;
    std::vector<Side> sides_;
    const std::vector<Thing> things_;
    const std::vector<engine::Rect> rooms_;
    EarlyPictures early_;
    StillPicture picture_;
    bool night_ = false;  // that it is lit for
};

}  // namespace game
