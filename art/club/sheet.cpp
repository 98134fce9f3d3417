// Contact sheets: the crowd in all poses from all sides, the props, and every flat picture.
#include "art/club/crowd.h"
#include "art/core/files.h"

namespace art::club {
namespace {

// Fills rows from the left, each as high as its highest picture.
class Sheet {
public:
    Sheet(int width, int height) : out_(width, height, flat(night, 1)) {}
    void add(const Picture& p, int zoom = 1) {
        if (x_ + p.width * zoom > out_.width) next_row();
        stamp(out_, p, x_, y_, zoom);
        x_ += p.width * zoom + gap, row_ = std::max(row_, p.height * zoom);
    }
    // The highest picture of the row decides: after a row at y = 8 with pictures 60 and 100 high,
    // the next starts at 8 + 100 + 8 = 116.
    void next_row() { x_ = gap, y_ += row_ + gap, row_ = 0; }
    void write(Tray& tray, const std::string& file) {
        // Fills the top eight bits of each pixel in the sheet itself, so write comes after the
        // last add.
        for (Colour& c : out_.cells) c |= 0xff000000;
        tray.write(file, png(out_));
    }

private:
    static constexpr int gap = 8;
    Picture out_;
    int x_ = gap, y_ = gap, row_ = 0;
};

}  // namespace

void draw_sheet(Tray& tray) {
    // Read through the tray, so a changed view has the sheets drawn again.
    const View view = View::read(tray.json(view_file));
    Sheet crowd(1900, 1700);
    for (int figure = 0; figure < crowd_size; figure++) crowd.add(draw_robot(figure, Hop::rest, figure % 3, view).art);
    crowd.next_row();
    for (const int figure : {0, 1, 2, 3, dj})
        for (const Hop pose : {Hop::rest, Hop::up, Hop::down}) {
            for (int side = 0; side < sides; side++) crowd.add(draw_robot(figure, pose, side, view).art);
            // Figures 0 and 2 go on without a break, so the next figure's first pose follows
            // straight after their last; the others start a new row after each pose.
            if (figure != 0 && figure != 2) crowd.next_row();
        }
    crowd.write(tray, "club-crowd.png");

    Sheet things(1900, 2200);
    // The four speakers share one builder, so only speaker-west is drawn. The first two sides show
    // all states, the rest only state 0: a prop with three states takes sides + 4 pictures instead
    // of 3 * sides.
    for (const Prop& p : props())
        if (!p.id.starts_with("speaker-far") && p.id != "speaker-east")
            for (int side = 0; side < sides; side++)
                for (int state = 0; state < p.states; state++)
                    if (side < 2 || state == 0) things.add(draw(p, state, side, view).art);
    for (int side = 0; side < sides; side++) things.add(draw_ball(side, view).art);
    things.add(draw_beams(0, view).art), things.add(draw_beams(1, view).art);
    things.write(tray, "club-things.png");

    Sheet flats(1900, 3400);
    flats.add(paint_chart_ground()), flats.add(paint_stamps().page, 3), flats.next_row();
    for (const Face face : {Face::front, Face::west, Face::back, Face::east}) flats.add(paint_outside(face).art, 2);
    flats.add(paint_roof()), flats.add(paint_forecourt().art, 2);
    for (const End end : {End::stage, End::door, End::plain}) flats.add(paint_wall(end).art);
    flats.add(paint_field(0, false)), flats.add(paint_field(0, true)), flats.add(paint_field(1, true));
    flats.add(paint_floor().art), flats.add(paint_reflections());
    flats.write(tray, "club-flats.png");
}

}  // namespace art::club
