#pragma once
// Draws one icon for one size. Coordinates run from 0 to 16 in every size and settle on whole pixels, the same on both
// sides of the middle; lines are 2, 3 and 4 pixels wide at 16, 24 and 32. Parts lie on each other like paper: each gets
// a lighter edge above left and a darker one below right, and a line around it.
#include <vector>

#include "art/core/picture.h"

namespace art {

class Pen {
public:
    struct Point {
        double x, y;
    };
    using Points = std::vector<Point>;

    explicit Pen(int size) : size_(size), paper_(size, size, clear), mask_(size, size) {}

    // Begins a part of one colour; what follows adds to it.
    Pen& part(Ramp ramp, int tone);
    Pen& flat();  // one tone only
    Pen& bare();  // a mark on the thing below: one tone and no line around it
    Pen& cut();   // what follows takes away
    Pen& join();

    Pen& box(double left, double top, double right, double bottom, int corner = 0);
    Pen& oval(double left, double top, double right, double bottom);
    Pen& poly(Points corners);
    Pen& line(Points points, double width = 2);  // 2: as wide as all lines, 1: half of that
    // A ring, or the piece of it toward (dx, dy): a quarter, less if that vector is short.
    Pen& ring(double x, double y, double radius, double width = 2, double dx = 0, double dy = 0);

    Grid<Paint> done();

private:
    int snap(double v) const;
    int stroke(double width) const;
    double centre(double v, int width) const;
    template <class Inside>
    Pen& fill(Inside inside);
    void finish();

    int size_;
    Grid<Paint> paper_;
    Grid<char> mask_;
    Ramp ramp_ = cloth;
    int tone_ = 4;
    bool inked_ = true, shaded_ = true, adds_ = true;
};

}  // namespace art
