#pragma once
// What one sees in the club: floor and walls with their moving lights, the chart, the stage, everybody who dances there
// but players, and names over the nearest. It moves twelve times a second; in between the last picture is shown again.
#include "engine/base/task.h"
#include "game/avatar/own_shape.h"
#include "game/club/chart_picture.h"
#include "game/club/club_plan.h"
#include "game/render/early_pictures.h"
#include "game/render/faces.h"
#include "game/render/still_picture.h"
#include "game/ui/design_theme.h"
#include "game/view/moment.h"

namespace game {

class ClubHall {
public:
    // In slices between frames. The plan has to outlive the hall.
    static engine::Task<engine::Result<std::unique_ptr<ClubHall>>> load(const engine::Package& package,
                                                                        engine::Scheduler& scheduler,
                                                                        const ClubPlan& plan, const GameFonts& fonts);

    // What goes on at this moment.
    struct Show {
        const Crowd& crowd;
        const Envelope& music;
        const Prices& prices;
        std::optional<double> jockey;  // seconds into the dance of who plays the records; none: nobody does
        double seconds;                // since the player came in
        bool still;                    // for players who want no motion
    };
    void draw(engine::Painter painter, const Moment& now, const Show& show, OwnShape& own);
    void prepare(const engine::Painter& painter) { early_.draw(painter); }  // in each frame before one enters

private:
    using Pages = std::array<engine::TextureRef, ClubPlan::sides>;  // by the side from which things are seen
    struct Pictures {
        engine::TextureRef floor, reflections, north, south, west, east, fields;
        Pages things, crowd, balls, beams;
    };
    struct Name {
        engine::Vec2 place;  // of its robot
        std::string text;
    };
    struct Sprite {
        engine::Rect source, target;  // the latter empty: it isn't seen
        int order = 0;
    };
    struct Pen;

    ClubHall(const ClubPlan& plan, const GameFonts& fonts, Pictures pictures, ChartArt chart);
    void draw_surfaces(const engine::Painter& painter, const ScreenMapping& screen, const Show& show, double turned);
    void draw_things(const Pen& pen, const Show& show, double angle, double turned) const;
    void draw_crowd(const Pen& pen, const Show& show, std::size_t side, int jockey);
    void draw_names(const engine::Painter& painter, const Moment& now);

    const ClubPlan& plan_;
    const Pictures pictures_;
    ChartPicture chart_;
    const engine::Lettering letters_;
    EarlyPictures early_;
    std::vector<Face> surfaces_;                                          // that never change
    Face reflections_, screen_;                                           // the latter shows the chart
    std::array<std::array<Face, 2 * ClubPlan::field_frames>, 4> fields_;  // of each wall
    std::vector<Name> names_;                                             // the nearest first
    std::vector<engine::Rect> written_;                                   // where those that are shown stand
    StillPicture picture_;
    std::vector<Sprite> robots_;  // in that picture
    std::pair<int, int> step_;    // of everything, and of the one at the turntables, that it shows
};

}  // namespace game
