#pragma once
// Controls that arrange their children. Hidden children take no room, unless they keep it. A gap that isn't given is
// the theme's.
#include "engine/ui/control.h"

namespace engine {

// One below the other, or side by side. Free room goes to children that expand.
class Box : public Control {
public:
    enum class Axis { across, along };
    explicit Box(Axis axis, std::optional<double> gap = {}) : axis_(axis), gap_(gap) {}
    void set_axis(Axis axis);
    void set_gap(double gap) { gap_ = gap, remeasure(); }
    // Where the children stand when none expands.
    void set_packing(Align packing) { packing_ = packing, remeasure(); }

protected:
    double measure_width() const override;
    double measure_height(double width) const override;
    void arrange() override;

private:
    std::vector<double> lengths(const std::vector<Control*>& cells, Vec2 room) const;
    double gap() const { return gap_ ? *gap_ : look(&Look::gap); }
    Axis axis_;
    std::optional<double> gap_;
    Align packing_ = Align::start;
};
class Column : public Box {
public:
    explicit Column(std::optional<double> gap = {}) : Box(Axis::along, gap) {}
};
class Row : public Box {
public:
    explicit Row(std::optional<double> gap = {}) : Box(Axis::across, gap) {}
};

// A row that goes on in the next line when it is full.
class Flow : public Control {
public:
    explicit Flow(std::optional<double> gap = {}) : gap_(gap) {}

protected:
    double measure_width() const override;
    double measure_height(double width) const override;
    void arrange() override;

private:
    // Calls visit(child, place) for each, and returns the height.
    double flow(double width, const std::function<void(Control&, const Rect&)>& visit) const;
    std::optional<double> gap_;
};

// Columns as wide as their widest cell; those with a child that expands share the free width.
class Grid : public Control {
public:
    explicit Grid(int columns, std::optional<Vec2> gap = {}) : columns_(columns), gap_(gap) {}
    void set_columns(int columns) { columns_ = columns, remeasure(); }
    void set_gap(Vec2 gap) { gap_ = gap, remeasure(); }

protected:
    double measure_width() const override;
    double measure_height(double width) const override;
    void arrange() override;
    bool folds_ = false;

private:
    std::vector<double> columns(double width) const;
    std::vector<double> columns(int count, double width) const;
    std::vector<double> rows(const std::vector<double>& columns, double height) const;
    Vec2 gap() const { return gap_ ? *gap_ : Vec2{look(&Look::gap), look(&Look::gap)}; }
    int columns_;
    std::optional<Vec2> gap_;
};

// So many columns, or fewer where the cells need the room.
class FoldingGrid : public Grid {
public:
    explicit FoldingGrid(int columns, std::optional<Vec2> gap = {}) : Grid(columns, gap) { folds_ = true; }
};

// Gives its children the room within its margins, by their alignment: one above the other.
class Margin : public Control {
public:
    explicit Margin(Insets margins = {}) : margins_(margins) {}
    explicit Margin(double all) : Margin(Insets{all, all, all, all}) {}
    void set_margins(Insets margins);
    const Insets& margins() const { return margins_; }

protected:
    explicit Margin(Kind kind) : Control(kind) {}
    virtual Insets inner_margins() const { return margins_; }
    double measure_width() const override;
    double measure_height(double width) const override;
    void arrange() override;

private:
    Insets margins_;
};

// A margin with a ground of its own, whose style sets the margins.
class Panel : public Margin {
public:
    explicit Panel(Kind kind = Kind::panel) : Margin(kind) { set_pointer_use(PointerUse::stop); }

protected:
    Insets inner_margins() const override { return look(&Look::panel).margins; }
    void draw(const Painter& painter) const override;
};

}  // namespace engine
